import './Prefetch.css';
import { signinActionCreator } from 'tavrin-common/actions/signinActionCreator';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import type { CrmUser } from 'tavrin-common/common/records/session';
import {
  type PrefetchTextKey,
  StringTableForPrefetchLocalStorage,
} from 'tavrin-common/common/storage/StringTableForPrefetchLocalStorage';
import { areAuthenticatedRequestsLocked } from 'tavrin-common/core/auth/authenticatedRequests';
import { messageOf } from 'tavrin-common/core/messageOf';
import { BaseDataLoadingStore } from 'tavrin-common/stores/BaseDataLoadingStore';
import { SigninStore } from 'tavrin-common/stores/SigninStore';
import { ScreenModel, useModel, useStore } from 'tavrin-common/ui/kit/follow';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { ProgressBar } from 'tavrin-common/ui/kit/notices/ProgressBar';
import { text } from 'tavrin-common/ui/kit/text';
import { StartFrame } from 'tavrin-common/ui/signin/StartFrame';
import { BaseDataLocalStorage } from '../../base/basedata/BaseDataLocalStorage';
import { ask } from '../../base/dialogs/ask';
import { askWithoutSettings } from '../../base/dialogs/askWithoutSettings';
import { RouterAPI } from '../../base/navigation/RouterAPI';
import { afterFirstCards } from '../../base/state/afterFirstCards';
import { loadFirstScreens } from '../HomeRoute';
import { keptDay } from './keptDay';
import { forgetLastVisit } from './lastVisit';
import { type Phase, prefetch, refresh } from './prefetchChain';

/** Gives a text of this screen. At the first start the texts are only on their way; a few came with the sign-in. */
const firstText = (key: PrefetchTextKey, fallback: string): string =>
  StringTableForPrefetchLocalStorage.getString(key) ?? text(key, fallback);

const configuration = () =>
  firstText('AppConfig_Downloading', 'Retrieving the configurations for your application');
const data = () =>
  firstText('AppData_Initializing', 'Initializing the loading of application data. Please wait.');
const STATUS: Readonly<Record<Phase, () => string>> = {
  'configuration 1': () => `${configuration()} (1/2)`,
  'configuration 2': () => `${configuration()} (2/2)`,
  'data 1': () => `${data()} (1/2)`,
  'data 2': () => `${data()} ${BaseDataLoadingStore.getDownloadProgress() ?? '(2/2)'}`,
  complete: () => firstText('AppData_DownloadComplete', 'Downloading application data complete.'),
};

/** What has come so far stays on the device. */
const wantsToGoOn = async (reason: string): Promise<boolean> =>
  (await ask({
    title: text('Label_ErrorTitle', 'Error'),
    message: firstText(
      'MessageBox_ErrorConfigRetrieval',
      'Error retrieving the configurations for your application',
    ),
    details: reason,
    yes: text('Button_TryAgain', 'Try again'),
    no: text('Button_SignOut', 'Sign out'),
  })) !== false;

const goesOnWithout = async (): Promise<boolean> =>
  (await askWithoutSettings(text('Button_TryAgain', 'Try again'), text('Button_GoOn', 'Go on'))) !== true;

class PrefetchModel extends ScreenModel {
  phase: Phase | undefined;
  /** An error that the chain itself does not expect. */
  crash: Error | undefined;
  #run: Promise<void> | undefined;

  override start(): () => void {
    this.#run ??= this.#fetch().catch((error: unknown) => {
      this.crash = error instanceof Error ? error : new Error(messageOf(error));
      this.changed();
    });
    return () => undefined;
  }

  async #fetch(): Promise<void> {
    const user = SigninStore.getCurrentUser()?.user;
    if (!user) return RouterAPI.transitionTo('/signin');
    forgetLastVisit();
    const homeScreen = loadFirstScreens();
    const isKept = keptDay.isComplete(user) && (await this.#openKeptDay(user));
    if (!isKept && !(await this.#fetchAll(user))) return;
    await homeScreen;
    if (!SigninStore.isSignedIn()) return; // no longer: another screen is there already
    keptDay.setComplete(user);
    RouterAPI.transitionTo('/home');
    if (!isKept) return;
    await afterFirstCards();
    if (SigninStore.isSignedIn()) await refresh(user);
  }

  async #openKeptDay(user: CrmUser): Promise<boolean> {
    try {
      await keptDay.open(user);
      return true;
    } catch (error) {
      LoggerUtils.info(`[Prefetch - openKeptDay] ${error}`);
      return false;
    }
  }

  #show(phase: Phase): void {
    this.phase = phase;
    this.changed();
  }
  /** Runs the prefetch until it has worked. False: the user has to sign in again, or wants to. */
  async #fetchAll(user: CrmUser): Promise<boolean> {
    for (;;) {
      try {
        await prefetch(user, (phase) => this.#show(phase), goesOnWithout);
        return true;
      } catch (error) {
        LoggerUtils.logZelkError('[Prefetch]', error);
        const reason = messageOf(error);
        if (areAuthenticatedRequestsLocked()) return false; // the server has refused the user: a sign-out is under way
        if (await wantsToGoOn(reason)) continue;
        await signinActionCreator.signOut();
        return false;
      }
    }
  }
}

/** The screen between sign-in and home, which loads what the day needs. */
export function Prefetch() {
  const { phase, crash } = useModel(() => new PrefetchModel());
  const load = useStore(BaseDataLoadingStore, (store) => store);
  if (crash) throw crash; // `CrashGuard` logs it and offers a way on; else the ring would turn for ever
  const isDownloading = phase === 'data 2' && load.hasStarted() && !load.hasEnded();
  return (
    <StartFrame>
      {isDownloading ? (
        <TableProgress table={load.getLastDownloadedTableName()} />
      ) : (
        <BusyIndicator text={phase && STATUS[phase]()} />
      )}
    </StartFrame>
  );
}

function TableProgress({ table }: { table: string }) {
  const downloaded = BaseDataLoadingStore.getDownloadedEntities().length;
  const total = BaseDataLocalStorage.retrieveAllBaseDataTableCountStorage();
  return (
    <>
      <ProgressBar completed={downloaded < total ? Math.floor((downloaded * 100) / total) : 100}>
        {text('AppData_DownloadStarted', 'Downloading {0}', table && `(${table})`)}
      </ProgressBar>
      <p className="reminder">
        <span className="bezel">
          <Icon source="#icon-alert" className="icon-alert" />
        </span>
        {text(
          'AppData_DownloadReminder',
          'To ensure a smooth start, please keep the app open while the base data loads. This may take a few moments.',
        )}
      </p>
    </>
  );
}
