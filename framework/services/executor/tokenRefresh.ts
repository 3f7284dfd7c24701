import { SettingsKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { areAuthenticatedRequestsLocked } from '../../core/auth/authenticatedRequests';
import { environment } from '../../core/environment';
import { isUnanswered, needsProof, ServerError } from '../../core/errors';
import { askAboutUser } from '../../core/net/ownRefusal';
import type { RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';
import { refusalStatus } from './errorText';

/** A token that was renewed less than this long ago counts as new. */
export const RECENT_TIME_IN_MS = 240_000;
const WAIT_FOR_RENEWAL = { timeoutDuration: 10_000, pollInterval: 1_000 };

const { oauth2, currentOwner } = zelk.auth;

const isGatewayMode = (): boolean => zelk.settings.isOn(SettingsKeys.isORREXAPI);

/** The document server can stand behind the gateway also when the others don't: such requests are marked. */
export const usesGateway = ({ zelk: marks }: RequestOptions): boolean =>
  marks?.authType === 'OAUTH2' || isGatewayMode();

/**
 * The Authorization header that holds now; undefined while nobody is signed in there. Whoever signed in at the gateway has
 * no other, and shows it to servers beside the gateway, too.
 */
export const currentAuthorization = (isAtGateway = false): string | undefined =>
  (isAtGateway || isGatewayMode() ? oauth2.getAuthToken() : UserLocalStorage.authToken.get()) ?? undefined;

/** Whether the gateway's token has expired or is about to. */
export const isCurrentTokenInvalid = (): Promise<boolean> => oauth2.isCurrentAuthTokenInvalid();

/** How `renewToken` ended. DONE also stands for a token that needed no renewal. */
export type Renewal = 'DONE' | 'REFUSED' | 'UNANSWERED';

/** The last token for which the gateway gave no new one. `isInPage`: it was refused, by a page that may be another's. */
let unrenewed: { token: string; renewal: Renewal; isInPage: boolean } | undefined;
const hasEndedWith = (renewal: Renewal): boolean =>
  unrenewed?.renewal === renewal && unrenewed.token === oauth2.getAuthToken();

/** Whether requests go out with an old token because the gateway gives none. A 401 then says nothing about the user. */
export const isTokenStale = (): boolean => isGatewayMode() && hasEndedWith('UNANSWERED');

/** Tells the user that he works with what is kept until he signs in again, if the gateway has refused to renew his sign-in. */
export function sayIfLapsed(): void {
  if (isTokenStale() && unrenewed?.isInPage) dispatch('SIGN_IN_LAPSED');
}

/**
 * Whether somebody who signs in by password has to sign in at the gateway too, where the documents are: he never has, or
 * the gateway no longer renews that sign-in.
 */
export const lacksGatewaySignIn = (): boolean =>
  !isGatewayMode() && (!oauth2.hasAuthToken() || hasEndedWith('REFUSED'));

/** The statuses with which a token endpoint refuses a user. Any other is its own trouble, or that of a proxy. */
const REFUSALS: readonly (number | undefined)[] = [400, 401, 403];

function renewalOf(error: unknown, isTokenRefused: boolean): Renewal {
  if (isUnanswered(error)) return 'UNANSWERED';
  // There is nothing to renew it with. At the gateway the next 401 counts, which the core server is asked about.
  if (!(error instanceof ServerError)) return isTokenRefused && !isGatewayMode() ? 'REFUSED' : 'DONE';
  return REFUSALS.includes(refusalStatus(error)) ? 'REFUSED' : 'UNANSWERED';
}

/**
 * Gets a new gateway token when the one there is about to expire, or when the server has refused it. All who ask
 * meanwhile wait for the same one. Never fails: the request then goes on with the token there is. Where documents alone need
 * the token, it is asked for again each time: a foreign network may have been what refused it.
 */
export async function renewToken(refused?: string): Promise<Renewal> {
  const current = oauth2.getAuthToken();
  if (!current) return 'DONE';
  if (refused && refused !== current) return 'DONE'; // another request has renewed it meanwhile
  if (!refused && !lacksGatewaySignIn() && !(await isCurrentTokenInvalid())) return 'DONE';
  if (!ZelkUtils.isOnline()) return 'UNANSWERED';
  const owner = currentOwner();
  const { answer: error, isOfNetwork } = await askAboutUser(
    () =>
      oauth2.refreshAuthToken().then(
        () => undefined,
        (reason: unknown) => reason,
      ),
    (reason) => REFUSALS.includes(refusalStatus(reason)),
  );
  if (isOfNetwork) signInLapse.note();
  if (error) {
    LoggerUtils.logZelkError('[tokenRefresh - renewToken] The gateway gave no new token:', error);
    const renewal = isOfNetwork
      ? 'UNANSWERED'
      : renewalOf(error, refused !== undefined || hasEndedWith('REFUSED'));
    const isInPage = needsProof(error) && REFUSALS.includes(error.data.status);
    unrenewed = { token: current, renewal, isInPage };
    if (renewal === 'REFUSED' && isGatewayMode()) signOutUnlessRenewed(owner);
    return renewal;
  }
  if (unrenewed?.isInPage) dispatch('SIGN_IN_RENEWED');
  unrenewed = undefined;
  return 'DONE';
}

/** Renews a gateway token that is said to be invalid, whatever its age. Never fails. */
export async function refreshAuthToken(isGateway = false, isTokenInvalid = false): Promise<void> {
  if (isGateway && isTokenInvalid) await renewToken(oauth2.getAuthToken() ?? undefined);
}

/** Makes the step between two tries of a request that was refused with 401. */
export const getForceRequestAuthTokenCallback = (options: RequestOptions) => async (): Promise<void> =>
  refreshAuthToken(usesGateway(options), true);

/** Resolves as soon as a look finds a token that was renewed lately, and rejects when the time is up. Times are in ms. */
export function pollForTokenRefresh({ timeoutDuration = 5_000, pollInterval = 500 } = {}): Promise<string> {
  return new Promise((resolve, reject) => {
    const lookLater = (leftMs: number): void => {
      environment.schedule(
        () => {
          const renewedAt = Number(zelk.settings.peek(SettingsKeys.orrexApiLastAuthorizationDateTime) || 0);
          if (Math.abs(environment.now() - renewedAt) < RECENT_TIME_IN_MS)
            resolve('Recent token refresh detected.');
          else if (leftMs > pollInterval) lookLater(leftMs - pollInterval);
          else reject(new Error('No new refresh token detected. Logging out.'));
        },
        Math.min(leftMs, pollInterval),
      );
    };
    lookLater(timeoutDuration);
  });
}

/** A network that refuses everybody opens sooner or later. After this long the user may have to do something. */
const LAPSED_AFTER_MS = 900_000;
const RECENT_REFUSAL_MS = 10_000;
let refusedSince: number | undefined;
let lastRefusedAt = 0;

/** Refusals of the user that nobody can prove to be the server's own. */
export const signInLapse = {
  /** Notes one. When that has gone on for long, the user is told that he works with what is kept. */
  note(): void {
    lastRefusedAt = environment.now();
    refusedSince ??= environment.now();
    if (environment.now() - refusedSince >= LAPSED_AFTER_MS) dispatch('SIGN_IN_LAPSED');
  },
  /** Whether there was one a moment ago. Each request of a screen would lead to the same. */
  isRecent: (): boolean =>
    refusedSince !== undefined && Math.abs(environment.now() - lastRefusedAt) < RECENT_REFUSAL_MS,
  /** A server has let the user in. */
  end(): void {
    if (refusedSince !== undefined) dispatch('SIGN_IN_RENEWED');
    refusedSince = undefined;
  },
};

let isSignOutDue = false;

/**
 * Ends the sign-in after a short wait, unless a token was renewed lately: a gateway that refuses may only have taken
 * the refresh token a moment ago, for a request that was quicker.
 */
function signOutUnlessRenewed(owner: string): void {
  if (isSignOutDue) return;
  isSignOutDue = true;
  void pollForTokenRefresh(WAIT_FOR_RENEWAL)
    .catch(() => requireSignOut(owner))
    .finally(() => {
      isSignOutDue = false;
    });
}

/** Whether the server has refused the user, who still works: the sign-out waits for the end of an edit. */
export const isSignOutAwaited = (): boolean =>
  areAuthenticatedRequestsLocked() && zelk.settings.peek(SettingsKeys.isLoggedIn) === '1';

/** Asks that user to sign in again, unless the sign-out is under way already or somebody else has signed in. */
export function requireSignOut(owner: string): void {
  if (currentOwner() !== owner || areAuthenticatedRequestsLocked()) return;
  LoggerUtils.info('[tokenRefresh - requireSignOut] The sign-in is no longer accepted');
  ZelkUtils.setOffline(false);
  dispatch('SIGN_OUT_REQUIRED');
}
