import { SettingsKeys } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ZelkUtils } from '../../common/device/ZelkUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { areAuthenticatedRequestsLocked } from '../../core/auth/authenticatedRequests';
import { environment } from '../../core/environment';
import { syncAll } from '../../core/queue/syncLoop';
import type { RequestOptions } from '../../core/types';
import { zelk } from '../../core/zelk';
import { SettingsService } from '../SettingsService';
import { refusalStatus } from './errorText';

const RECENT_MS = 240_000;
const PATIENCE_MS = 10_000;

const { oauth2, currentOwner } = zelk.auth;

const isGatewayMode = async (): Promise<boolean> => (await SettingsService.getIsORREXAPI()) === true;

/** The document server can stand behind the gateway also when the others don't: such requests are marked. */
export const usesGateway = async ({ zelk: marks }: RequestOptions): Promise<boolean> =>
  marks?.authType === 'OAUTH2' || isGatewayMode();

/**
 * Gets a new gateway token when the one there is about to expire, or when the server has refused it. All who ask
 * meanwhile wait for the same one. Never fails: the request then goes on with the token there is.
 */
export async function renewToken(refused?: string): Promise<void> {
  const current = oauth2.getAuthToken();
  if (!current || !ZelkUtils.isOnline()) return;
  if (refused && refused !== current) return; // another request has renewed it meanwhile
  if (!refused && !(await oauth2.isCurrentAuthTokenInvalid())) return;
  const owner = currentOwner();
  try {
    await oauth2.refreshAuthToken();
  } catch (error) {
    LoggerUtils.logZelkError('[tokenRefresh - renewToken] The gateway gave no new token:', error);
    lookAgain(owner, refusalStatus(error) !== undefined);
    return;
  }
  const renewed = oauth2.getAuthToken();
  if (renewed && (await isGatewayMode())) await UserLocalStorage.authToken.set(renewed);
  void syncAll(); // what was refused with the old token rests until then
}

let isPatient = false;

/**
 * A gateway that refuses may only have taken the token a moment ago, for a request that was quicker; else the sign-in
 * is over. One that is silent is asked again.
 */
function lookAgain(owner: string, hasRefused: boolean): void {
  if (isPatient) return;
  isPatient = true;
  environment.schedule(() => {
    isPatient = false;
    const renewedAt = Number(zelk.settings.peek(SettingsKeys.orrexApiLastAuthorizationDateTime) || 0);
    if (hasRefused && environment.now() - renewedAt >= RECENT_MS) requireSignOut(owner);
    else void syncAll();
  }, PATIENCE_MS);
}

/** For the user whose request it was, and once: by now the sign-out may be under way, or somebody else signed in. */
export function requireSignOut(owner: string): void {
  if (currentOwner() !== owner || areAuthenticatedRequestsLocked()) return;
  LoggerUtils.info('[tokenRefresh - requireSignOut] The sign-in is no longer accepted');
  ZelkUtils.setOffline(false);
  dispatch('SIGN_OUT_REQUIRED');
}
