/*
 * Loads what the day needs between sign-in and the home screen and shows the progress.
 * `PrefetchModel` runs the work once and tells of it through `phase` and `crash`, from which
 * `Prefetch` draws a ring or a bar. If a kept day can be opened, home is shown first and the
 * refresh follows behind it; otherwise the whole chain runs and is repeated after failures.
 * Questions to the user are dialogs awaited as promises, so the loop stands still until there is
 * an answer. The user may be signed out during any of these waits, which is why that is checked
 * again before moving on.
 */
import './Prefetch.css';
import { useEffect } from 'react';
import { signinActionCreator } from 'tavrin-common/actions/signinActionCreator';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { noConnectionText } from 'tavrin-common/common/device/noConnectionText';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { firstText } from 'tavrin-common/common/storage/StringTableForPrefetchLocalStorage';
import { areAuthenticatedRequestsLocked } from 'tavrin-common/core/auth/authenticatedRequests';
import { messageOf } from 'tavrin-common/core/messageOf';
import { BaseDataLoadingStore } from 'tavrin-common/stores/BaseDataLoadingStore';
import { SigninStore } from 'tavrin-common/stores/SigninStore';
import { ConfirmDialog } from 'tavrin-common/ui/kit/dialogs/ConfirmDialog';
import { ScreenModel, useModel, useStore } from 'tavrin-common/ui/kit/follow';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { ProgressBar } from 'tavrin-common/ui/kit/notices/ProgressBar';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsServerUsable } from 'tavrin-common/ui/kit/useIsOnline';
import { whenServerIsBack } from 'tavrin-common/ui/kit/whenServerIsBack';
import { StartFrame } from 'tavrin-common/ui/signin/StartFrame';
import { BaseDataLocalStorage } from '../../base/basedata/BaseDataLocalStorage';
import { askIn } from '../../base/dialogs/ask';
import { askWithoutSettings } from '../../base/dialogs/askWithoutSettings';
import { RouterAPI } from '../../base/navigation/RouterAPI';
import { afterFirstCards } from '../../base/state/afterFirstCards';
import { loadFirstScreens } from '../HomeRoute';
import { keptDay } from './keptDay';
import { forgetLastVisit } from './lastVisit';
import { type Phase, prefetch, refresh } from './prefetchChain';

const configuration = () =>
  firstText('AppConfig_Downloading', 'Retrieving the configurations for your application');
const data = () =>
  firstText('AppData_Initializing', 'Initializing the loading of application data. Please wait.');
/**
 * The entries are functions, so texts and progress are read each time the screen is drawn and not
 * when the module loads. During "data 2" the store's own progress replaces "(2/2)" as soon as
 * there is one.
 */
const STATUS: Readonly<Record<Phase, () => string>> = {
  'configuration 1': () => `${configuration()} (1/2)`,
  'configuration 2': () => `${configuration()} (2/2)`,
  'data 1': () => `${data()} (1/2)`,
  'data 2': () => `${data()} ${BaseDataLoadingStore.getDownloadProgress() ?? '(2/2)'}`,
  complete: () => firstText('AppData_DownloadComplete', 'Downloading application data complete.'),
};

/** Why nothing comes, while that is for want of a network or the server. Nobody can work before the first settings are there. */
const useWaitText = (): string | undefined =>
  useIsServerUsable()
    ? undefined
    : noConnectionText(text('Label_GoesOnByItself', 'The app goes on by itself as soon as that changes.'));

/** Asks whether to try again, and answers that itself once the server is back. */
function NotFetched({ reason, answer }: { reason: string; answer: (goesOn: boolean) => void }) {
  const waitText = useWaitText();
  // `whenServerIsBack` returns the function that ends the listening, and the effect hands it to
  // React as its cleanup. A dialog that has been closed therefore no longer answers.
  useEffect(() => whenServerIsBack(() => answer(true)), [answer]);
  return (
    <ConfirmDialog
      title={text('Label_ErrorTitle', 'Error')}
      message={firstText(
        'MessageBox_ErrorConfigRetrieval',
        'Error retrieving the configurations for your application',
      )}
      subMessage={waitText ?? reason}
      primaryButtonText={text('Button_TryAgain', 'Try again')}
      secondaryButtonText={text('Button_SignOut', 'Sign out')}
      onPrimaryButtonClick={() => answer(true)}
      onSecondaryButtonClick={() => answer(false)}
      onConfirmDialogClose={() => answer(true)}
    />
  );
}

/** What has come so far stays on the device. */
const wantsToGoOn = async (reason: string): Promise<boolean> =>
  (await askIn<boolean>((answer) => <NotFetched reason={reason} answer={answer} />)) !== false;

/**
 * Turns the answer round: true means "try again" and gives false here. Any other answer, also none
 * at all, counts as going on without the settings.
 */
const goesOnWithout = async (): Promise<boolean> =>
  (await askWithoutSettings(text('Button_TryAgain', 'Try again'), text('Button_GoOn', 'Go on'))) !== true;

class PrefetchModel extends ScreenModel {
  /**
   * Undefined until the chain reports its first phase. The ring then turns without a text.
   */
  phase: Phase | undefined;
  /** An error that the chain itself does not expect. */
  crash: Error | undefined;
  #run: Promise<void> | undefined;

  /**
   * A second start joins the run that is already there instead of loading everything twice. The
   * returned function stops nothing: the run goes on when the screen is gone.
   */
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
    // The code of the first screens loads beside the data and is awaited only when the data is
    // there, so the two times overlap instead of adding up.
    const homeScreen = loadFirstScreens();
    const isKept = keptDay.isComplete(user) && (await this.#openKeptDay(user));
    if (!isKept && !(await this.#fetchAll(user))) return;
    await homeScreen;
    if (!SigninStore.isSignedIn()) return; // no longer: another screen is there already
    // Marked only after everything has come. A run that was broken off earlier therefore does not
    // mark the day as complete.
    keptDay.setComplete(user);
    RouterAPI.transitionTo('/home');
    // A day that was just fetched is fresh. Only a kept one is refreshed, and that after the first
    // cards, so that it does not compete with them.
    if (!isKept) return;
    await afterFirstCards();
    if (SigninStore.isSignedIn()) await refresh(user);
  }

  /**
   * A kept day that cannot be opened is no error for the user: false sends `#fetch` on to the full
   * prefetch.
   */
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
    let comebacks = 0;
    const stop = whenServerIsBack(() => void comebacks++);
    try {
      for (;;) {
        // If the count goes from 0 to 1 during the attempt, the server came back meanwhile, and
        // the loop tries again without asking. If it is still 0, the user decides.
        const before = comebacks;
        const failure = await this.#tryToFetch(user);
        if (failure === undefined) return true;
        if (areAuthenticatedRequestsLocked()) return false; // the server has refused the user: a sign-out is under way
        // What has failed may have been asked for before the server came back.
        if (comebacks === before && !(await wantsToGoOn(failure))) break;
      }
    } finally {
      stop();
    }
    // Reached only through `break`, that is when the user chose to sign out. The other ways out
    // have already returned.
    await signinActionCreator.signOut();
    return false;
  }

  /** Gives the reason when something is missing without which nobody can work. */
  async #tryToFetch(user: CrmUser): Promise<string | undefined> {
    try {
      await prefetch(user, (phase) => this.#show(phase), goesOnWithout);
      return undefined;
    } catch (error) {
      LoggerUtils.logZelkError('[Prefetch]', error);
      return messageOf(error);
    }
  }
}

/** The screen between sign-in and home, which loads what the day needs. */
export function Prefetch() {
  const { phase, crash } = useModel(() => new PrefetchModel());
  const load = useStore(BaseDataLoadingStore, (store) => store);
  const waitText = useWaitText();
  if (crash) throw crash; // `CrashGuard` logs it and offers a way on; else the ring would turn for ever
  // The bar is shown only while tables are really coming. Before the download starts and after it
  // ends, the ring with the phase's text takes its place.
  const isDownloading = phase === 'data 2' && load.hasStarted() && !load.hasEnded();
  return (
    <StartFrame>
      {isDownloading ? (
        <TableProgress table={load.getLastDownloadedTableName()} />
      ) : (
        <BusyIndicator text={phase && (waitText ?? STATUS[phase]())} />
      )}
    </StartFrame>
  );
}

function TableProgress({ table }: { table: string }) {
  const downloaded = BaseDataLoadingStore.getDownloadedEntities().length;
  // With 45 of 60 tables the bar stands at 75. Rounding down keeps it below 100 until the last one
  // is there: 59 of 60 gives 98. A total of 0 gives 100, and nothing is divided by it.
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
