import type { CrmUser, UserContext } from '../records/session';
import { StringUtils } from '../utils/StringUtils';
import { storedJson, storedText } from './LocalStore';
import { storedSecret } from './SecretStore';

const crmUser = storedJson<CrmUser | null>('KEY_CRM_USER_STORAGE', null);
const shouldImpersonate = storedText('KEY_SHOULD_IMPERSONATE_USER');
const loggedIn = storedText('LOGGED_IN');
const impersonatedUser = storedText('KEY_IMPERSONATED_USER');

/** The signed-in user, and what the user's requests carry. */
export const UserLocalStorage = {
  crmUser,
  getCrmUserId: (): string | undefined => crmUser.get()?.PrimaryKey,
  userContext: storedJson<UserContext | null>('KEY_USER_CONTEXT_STORAGE', null),

  /** Value of the Authorization header of whoever has signed in by password. */
  authToken: storedSecret('KEY_AUTHENTICATION_TOKEN_STORAGE'),
  orrexApiClientSecretToken: storedSecret('KEY_ORREX_API_CLIENT_SECRET_TOKEN_STORAGE'),
  /** The document server's settings as they came last: they hold the gateway's client secret. */
  guvSettings: storedSecret('KEY_GUV_SETTINGS_STORAGE'),
  /** A token record as JSON text. */
  office365Authentication: storedSecret('OFFICE365_AUTHENTICATION'),
  /** Notes whether the user is signed in to Office 365; it is read back as "true" or "false". */
  setloggedIn: (isSignedIn: boolean): void => loggedIn.set(String(isSignedIn)),

  setShouldImpersonateUser: (isWanted: boolean): void => shouldImpersonate.set(String(isWanted)),
  shouldImpersonateUser: (): boolean => StringUtils.isTrue(shouldImpersonate.get()),
  /** A mail address counts by the name before its "@". */
  setImpersonatedUser: (name: string): void => impersonatedUser.set(name.split('@')[0]),
  getImpersonatedUser: impersonatedUser.get,

  endpointUrl: storedText('ENDPOINT_URL'),

  // This app uses nothing of what follows.
  getloggedIn: loggedIn.get,
};
