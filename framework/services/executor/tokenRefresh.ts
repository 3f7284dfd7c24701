import { SettingsKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { areAuthenticatedRequestsLocked } from '../../core/auth/authenticatedRequests';
import { environment } from '../../core/environment';
import { ServerError, TimeOutError } from '../../core/errors';
import type { RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';
import { SettingsService } from '../SettingsService';
import { refusalStatus } from './errorText';

const RECENT_MS = 240_000;
const WAIT_FOR_RENEWAL_MS = 10_000;
/** Request Timeout, Too Many Requests. */
const TRY_LATER: readonly number[] = [408, 429];

const { oauth2, currentOwner } = zelk.auth;

const isGatewayMode = async (): Promise<boolean> => (await SettingsService.getIsORREXAPI()) === true;

/** The document server can stand behind the gateway also when the others don't: such requests are marked. */
export const usesGateway = async ({ zelk: marks }: RequestOptions): Promise<boolean> =>
  marks?.authType === 'OAUTH2' || isGatewayMode();

/** How `renewToken` ended. DONE also stands for a token that needed no renewal. */
export type Renewal = 'DONE' | 'REFUSED' | 'UNANSWERED';

/** The token for which the gateway gave no new one, without refusing it. */
let staleToken: string | undefined;
/** Whether requests go out with an old token because the gateway gives none. A 401 then says nothing about the user. */
export const isTokenStale = async (): Promise<boolean> =>
  staleToken !== undefined && staleToken === oauth2.getAuthToken() && isGatewayMode();

/** A token endpoint that is silent, overloaded or in trouble has not refused the user. */
function renewalOf(error: unknown): Renewal {
  if (error instanceof TimeOutError) return 'UNANSWERED';
  if (!(error instanceof ServerError)) return 'DONE'; // there is nothing to renew it with: the next 401 counts
  const status = refusalStatus(error) ?? 0;
  return status >= 400 && status < 500 && !TRY_LATER.includes(status) ? 'REFUSED' : 'UNANSWERED';
}

/**
 * Gets a new gateway token when the one there is about to expire, or when the server has refused it. All who ask
 * meanwhile wait for the same one. Never fails: the request then goes on with the token there is.
 */
export async function renewToken(refused?: string): Promise<Renewal> {
  const current = oauth2.getAuthToken();
  if (!current) return 'DONE';
  if (refused && refused !== current) return 'DONE'; // another request has renewed it meanwhile
  if (!refused && !(await oauth2.isCurrentAuthTokenInvalid())) return 'DONE';
  if (!ZelkUtils.isOnline()) return 'UNANSWERED';
  const owner = currentOwner();
  try {
    await oauth2.refreshAuthToken();
  } catch (error) {
    LoggerUtils.logZelkError('[tokenRefresh - renewToken] The gateway gave no new token:', error);
    const renewal = renewalOf(error);
    staleToken = renewal === 'UNANSWERED' ? current : undefined;
    if (renewal === 'REFUSED') signOutUnlessRenewed(owner);
    return renewal;
  }
  const renewed = oauth2.getAuthToken();
  if (renewed && (await isGatewayMode())) await UserLocalStorage.authToken.set(renewed);
  return 'DONE';
}

let isSignOutDue = false;

/**
 * Ends the sign-in after a short wait, unless a token was renewed lately: a gateway that refuses may only have taken
 * the refresh token a moment ago, for a request that was quicker.
 */
function signOutUnlessRenewed(owner: string): void {
  if (isSignOutDue) return;
  isSignOutDue = true;
  environment.schedule(() => {
    isSignOutDue = false;
    const renewedAt = Number(zelk.settings.peek(SettingsKeys.orrexApiLastAuthorizationDateTime) || 0);
    if (environment.now() - renewedAt >= RECENT_MS) requireSignOut(owner);
  }, WAIT_FOR_RENEWAL_MS);
}

/** Asks that user to sign in again, unless the sign-out is under way already or somebody else has signed in. */
export function requireSignOut(owner: string): void {
  if (currentOwner() !== owner || areAuthenticatedRequestsLocked()) return;
  LoggerUtils.info('[tokenRefresh - requireSignOut] The sign-in is no longer accepted');
  ZelkUtils.setOffline(false);
  dispatch('SIGN_OUT_REQUIRED');
}
