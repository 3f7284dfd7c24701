import { SignInAPI } from '../api/SignInAPI';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { CommonDispatcher, dispatch } from '../common/dispatch/CommonDispatcher';
import { storedText } from '../common/storage/LocalStore';
import { messageOf } from '../core/messageOf';
import { zelk } from '../core/zelk';
import type { GatewayTokens } from '../services/gateway/codeGrant';
import { SettingsService } from '../services/SettingsService';
import { announce, type Outcome } from './announce';
import { developerToken } from './signin/developerToken';
import { editHasEnded } from './signin/editHasEnded';
import { confirmSignInSoon, keptSignIn } from './signin/keptSignIn';
import { type Confirmation, type Credentials, newSignIn } from './signin/newSignIn';
import { signinDone } from './signin/signinDone';

/** The failure of a sign-in that the server no longer accepts. */
const EXPIRED = 'getCrmUserFromCache';

/**
 * Why somebody is at the sign-in screen who did not ask for it. It lies outside the page, which a new version loads anew just
 * there.
 */
const expiryNotice = storedText('signInHasExpired');

const atOnce: Confirmation = async () => true;

function attempt(credentials: () => Promise<Credentials>, isConfirmed = atOnce): Promise<Outcome> {
  expiryNotice.clear();
  return announce(
    'signinActionCreator - authorizationFailed',
    async () => newSignIn(await credentials(), isConfirmed),
    undefined,
    (error) => signinActionCreator.signinFailed(messageOf(error)),
    () => true, // the app asks here: the user changes on the way
  );
}

/**
 * Signs users in and out. Nothing here rejects. SIGNIN_FAILED carries a text:
 * "incompatibleServerAndApp", "Login failed." (the user's record cannot be read), "getCrmUserFromCache" (the sign-in has expired), a refusal by the server that begins
 * with its status ("401 - ..."), or a sentence, mostly that there was no answer.
 */
export const signinActionCreator = {
  /** Signs in with name and password. */
  signin: (
    user: string,
    password: string,
    endpointUrl: string,
    isConfirmed?: Confirmation,
  ): Promise<Outcome> =>
    attempt(async () => {
      const bytes = new TextEncoder().encode(`${user}:${password}`);
      const authToken = `Basic ${btoa(String.fromCharCode(...bytes))}`;
      return { loginName: user, authToken, endpointUrl };
    }, isConfirmed),
  /** Signs in with the tokens that `orrexAPIService.getOauthAccessToken` gave. */
  signinORREXAPI: (
    tokens: GatewayTokens,
    endpointUrl: string,
    isConfirmed?: Confirmation,
  ): Promise<Outcome> =>
    attempt(async () => {
      const authToken = `${tokens.tokenType} ${tokens.accessToken}`;
      return { loginName: tokens.loginName, authToken, endpointUrl, tokens };
    }, isConfirmed),

  /** Goes on with the last sign-in at the start. Resolves without waiting for the server, which is asked meanwhile. */
  async verifySignInStatus(): Promise<void> {
    const kept = await keptSignIn().catch((error: unknown) =>
      LoggerUtils.error(`[signinActionCreator - verifySignInStatus] error: ${error}`),
    );
    if (kept) {
      expiryNotice.clear();
      await signinDone(kept);
      confirmSignInSoon();
    } else if (expiryNotice.get()) signinActionCreator.signinFailed(EXPIRED);
    else signinActionCreator.userNotSignedInConfirmed();
  },

  /** The user has read that his last sign-in has expired. */
  expiryIsKnown: (): void => expiryNotice.clear(),

  /** Unsent changes stay and go out when the same user signs in again. */
  async signOut(keepsEndpoint = false): Promise<void> {
    await SignInAPI.signOut(keepsEndpoint);
    signinActionCreator.signoutDone();
  },

  signinFailed: (error: string): void => dispatch('SIGNIN_FAILED', { error }),
  signoutDone: (): void => dispatch('SIGNOUT_DONE'),
  userNotSignedInConfirmed: (): void => dispatch('USER_NOT_SIGNED_IN_CONFIRMED'),
  qrScanError: (): void => dispatch('QR_SCAN_ERROR'),

  // This app uses nothing of what follows.

  /**
   * Signs in at a server for development, which gives a token to everyone and takes the user's name from the
   * requests.
   */
  signinDeveloperSts: (user: string, endpointUrl: string): Promise<Outcome> =>
    attempt(async () => {
      const authToken = `Bearer ${await developerToken(await SettingsService.getEndpointUrl())}`;
      return { loginName: user, authToken, endpointUrl, runAs: user };
    }),
  signInHasAlertMessage: (error: string): void => dispatch('SIGNIN_HAS_ALERT_MESSAGE', { error }),
  toggleLoadingScreen: (isLoading: boolean): void => dispatch('SIGNIN_TOGGLE_LOADING', isLoading),
};

CommonDispatcher.register(({ type }) => {
  if (type !== 'SIGN_OUT_REQUIRED') return;
  expiryNotice.set('true');
  // All requests are locked at once, so that the next one that is refused does not announce the same again.
  const lock = zelk.authenticatedRequests.lockAuthenticatedRequests();
  // Whoever is typing saves or gives up first: the screen would go with his text.
  void Promise.allSettled([lock, editHasEnded()]).then(() => signinActionCreator.signOut());
});
