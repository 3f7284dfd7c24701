import type { KabroConstants } from '../../common/constants';
import { PluginUtils } from '../../common/device/PluginUtils';
import { getString } from '../../common/facts/texts';
import { firstText } from '../../common/storage/StringTableForPrefetchLocalStorage';
import { messageOf } from '../../core/messageOf';

const notSignedIn = (): string =>
  firstText('MessageBox_UserNotSigned_KABRO', 'User is not signed in to the KABRO server.');

const TEXTS: Readonly<Record<KabroConstants, () => string>> = {
  KABRO_ERROR_USER_NOT_SIGNED_IN: notSignedIn,
  KABRO_ERROR_OFFLINE: () => `${notSignedIn()}(Offline)`,
  KABRO_ERROR_SIGNED_IN_SKIPPED: notSignedIn,
  KABRO_ERROR_REDIRECT_TIMEOUT_ERROR: () => `${notSignedIn()}(Timeout)`,
  KABRO_ERROR_NO_CODE_RETRIEVED: () => 'Failed to retrieve code',
  KABRO_ERROR_AUTHORIZATION_ERROR: () => 'Authorization error',
  KABRO_ERROR_CONNECTION_ERROR: () =>
    firstText('MessageBox_ErrorConnectingToKABRO', 'Error connecting to KABRO server.'),
  KABRO_ERROR_DOC_TYPE_NOT_IMPORTED: () =>
    getString('MessageBox_DocType_Not_Imported', 'KABRO Document Type is not imported.'),
};

/** Tells the user how to leave the gateway's sign-in page; '' where the page has a button for that. */
export function getSkipKABROSignInText(platform: string = PluginUtils.getDevicePlatform()): string {
  if (platform === 'Android')
    return firstText('MessageBox_SkipKABRO_Android', 'Tap BACK to skip KABRO sign in');
  return platform === 'iOS' || platform === 'windows' ? '' : 'CLOSE';
}

/** Gives what the user reads of a failure; a text that is no code comes back unchanged. */
export function getDisplayTextFromError(error: unknown): string {
  const message = messageOf(error);
  return Object.hasOwn(TEXTS, message) ? TEXTS[message as KabroConstants]() : message;
}
