import { StringTableActionCreator } from '../../actions/StringTableActionCreator';
import { signinActionCreator } from '../../actions/signinActionCreator';
import { SettingsKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { PluginUtils } from '../../common/device/PluginUtils';
import { SignInPage } from '../../common/device/SignInPage';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import type { UserContext } from '../../common/records/session';
import { LocalStore } from '../../common/storage/LocalStore';
import { environment } from '../../core/environment';
import { zelk } from '../../core/zelk';
import { orrexAPIService } from '../../services/orrexAPIService';
import { SettingsService } from '../../services/SettingsService';
import { SettingsStore } from '../../stores/SettingsStore';
import { SigninStore } from '../../stores/SigninStore';
import { listen, ScreenModel } from '../kit/follow';
import { text } from '../kit/text';
import { hasGateway } from './gatewayCredentials';
import { type LeftBehind, lastUserWithChanges, leftBehindBy } from './leftBehind';
import {
  addressProblem,
  gatewayFailure,
  gatewayNotTicked,
  noNetwork,
  type SigninProblem,
  signinFailure,
} from './signinFailure';

const HOUR_MS = 3_600_000;

/** The question whether to sign in although that leaves work behind. */
export interface LeftBehindQuestion extends LeftBehind {
  answer(isWanted: boolean): void;
}

/**
 *   checking ─► (a kept sign-in is still good: the app goes on without this screen)
 *      └──────► form ─► busy ─► question? ─► (signed in: the app goes on)
 *                ▲        └─────────┴─► problem
 *                └────────────────────────┘
 */
export class SigninModel extends ScreenModel {
  isChecking = true;
  /** Single sign-on. */
  usesGateway = true;
  isSettingsOpen = false;
  problem: SigninProblem | undefined;
  question: LeftBehindQuestion | undefined;
  /** The time since the last download of base data. */
  age: { readonly days: number; readonly hours: number } | undefined;
  /** The last user, while changes of his wait for his next sign-in. */
  awaitedUser: string | undefined;
  #check: Promise<void> | undefined;
  #choice: Promise<void> = Promise.resolve();
  #isSigningIn = false;

  /** Whether the form is locked. Once signed in, it stays as it is until the app has left it. */
  get isBusy(): boolean {
    return this.#isSigningIn || SigninStore.isSignedIn();
  }

  override start(): () => void {
    const endFollowing = SigninStore.subscribe(() => this.changed());
    const endListening = listen(SigninStore, {
      SIGNIN_FAILED: (failure: string) => void this.#fail(failure),
      USER_NOT_SIGNED_IN_CONFIRMED: () => this.#set({ isChecking: false }),
    });
    this.#check ??= this.#checkLastSignin();
    return () => {
      endFollowing();
      endListening();
    };
  }

  signin(user: string, password: string): Promise<void> {
    return this.#attempt(async (url) => {
      await signinActionCreator.signin(user.trim(), password, url, (context) =>
        this.#mayTakeOver(context, url),
      );
    });
  }

  /** Signs in on the page of the gateway. */
  async signinAtGateway(): Promise<void> {
    if (this.isBusy) return;
    const endPreparation = ZelkUtils.isOnline() ? SignInPage.prepare() : undefined;
    await this.#attempt(async (url) => {
      if (!(await hasGateway())) return this.#set({ problem: addressProblem('') });
      let tokens: Awaited<ReturnType<typeof orrexAPIService.getOauthAccessToken>>;
      try {
        tokens = await orrexAPIService.getOauthAccessToken();
      } catch (error) {
        return this.#set({ problem: gatewayFailure((error as Error).message, url) });
      }
      await signinActionCreator.signinORREXAPI(tokens, url, (context) => this.#mayTakeOver(context, url));
    });
    endPreparation?.();
  }

  chooseGateway(usesGateway: boolean): Promise<void> {
    this.#set({ usesGateway });
    this.#choice = this.#choice
      .then(() => storeChoice(usesGateway))
      .catch((error: unknown) => LoggerUtils.error(`[SigninModel - chooseGateway] ${error}`));
    return this.#choice;
  }

  openSettings(): void {
    this.#set({ isSettingsOpen: true, problem: undefined });
  }
  closeSettings(): void {
    this.#set({ isSettingsOpen: false });
  }
  closeProblem(): void {
    if (this.problem?.isNews) signinActionCreator.expiryIsKnown();
    this.#set({ problem: undefined });
  }

  #set(state: Partial<SigninModel>): void {
    Object.assign(this, state);
    this.changed();
  }

  async #checkLastSignin(): Promise<void> {
    // Whoever signed out while working offline by choice could not sign in any more.
    if (!SigninStore.isSignedIn()) ZelkUtils.setOffline(false);
    LocalStore.remove('guvDisabled'); // the next user may have documents
    SettingsStore.initializeSettings();
    try {
      const usesGateway = (await SettingsService.getIsORREXAPI()) ?? true;
      const lastUpdate = await zelk.staticData.lastUpdate();
      this.#set({ usesGateway, age: ageOf(lastUpdate) });
      if (lastUpdate) void StringTableActionCreator.fetchStringTable();
      await PluginUtils.clearO365Cache();
    } catch (error) {
      LoggerUtils.error(`[SigninModel - checkLastSignin] ${error}`);
    }
    await signinActionCreator.verifySignInStatus();
    // A kept sign-in is not held up by this: its next download begins by clearing.
    if (SigninStore.isSignedIn()) return;
    void import('../../batchdl/BatchDlDB').then(({ BatchDlDB }) => BatchDlDB.clearBatchDLDB());
    this.#set({ awaitedUser: await lastUserWithChanges() });
  }

  async #attempt(signIn: (url: string) => Promise<void>): Promise<void> {
    if (this.isBusy) return;
    this.#isSigningIn = true;
    this.#set({ problem: undefined });
    try {
      await this.#choice;
      const url = await SettingsService.getEndpointUrl();
      const isUnticked = !url && !this.usesGateway && (await hasGateway());
      const problemOfAddress = isUnticked ? gatewayNotTicked() : addressProblem(url);
      const problem = ZelkUtils.isOnline() ? problemOfAddress : noNetwork();
      if (problem) this.#set({ problem });
      else await signIn(url);
    } catch (error) {
      LoggerUtils.error(`[SigninModel - attempt] ${error}`);
      this.#set({
        problem: {
          message: text('MessageBox_ErrorEncountered', 'Encountered an error. Please try again later.'),
        },
      });
    } finally {
      this.#isSigningIn = false;
      this.changed();
    }
  }

  async #mayTakeOver(user: UserContext, url: string): Promise<boolean> {
    const leftBehind = await leftBehindBy(user, url);
    if (!leftBehind) return true;
    return new Promise((resolve) => {
      const answer = (isWanted: boolean): void => {
        this.#set({ question: undefined });
        resolve(isWanted);
      };
      this.#set({ question: { ...leftBehind, answer } });
    });
  }

  async #fail(failure: string): Promise<void> {
    LoggerUtils.error(`Signin failed with error message: ${failure}`);
    const problem = signinFailure(failure, await SettingsService.getEndpointUrl());
    this.#set({ problem, isChecking: false });
  }
}

function ageOf(lastUpdate: string | null): SigninModel['age'] {
  const ageMs = lastUpdate ? environment.now() - Date.parse(lastUpdate) : Number.NaN;
  if (Number.isNaN(ageMs)) return undefined;
  const hours = Math.max(0, ageMs) / HOUR_MS; // a clock that was set back makes nothing younger than new
  return { days: Math.floor(hours / 24), hours: Math.floor(hours % 24) };
}

/** Stores the way of signing in. Each of the two ways has an address of its own. */
async function storeChoice(usesGateway: boolean): Promise<void> {
  const [basic, gateway, inUse] = await SettingsService.getSettings([
    SettingsKeys.endpointUrlBasic,
    SettingsKeys.endpointUrlORREXAPI,
    SettingsKeys.endpointUrlDbKey,
  ]);
  const [own, other] = usesGateway ? [gateway, basic] : [basic, gateway];
  await SettingsService.setIsORREXAPI(usesGateway);
  if (own || inUse === other) await SettingsService.setEndpointUrl(own ?? '');
}
