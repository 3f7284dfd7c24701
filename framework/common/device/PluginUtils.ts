import { clearCookies } from 'platform/cookies';
import { type DevicePlatform, device } from 'platform/device';
import { files, mimeType } from 'platform/files';
import { managedConfig, onManagedConfigChange } from 'platform/managedConfig';
import { UserLocalStorage } from '../storage/UserLocalStorage';

const missing = (what: string) => (): Promise<never> =>
  Promise.reject(new Error(`${what} is not available in the browser`));

/** What the device is and offers. */
export const PluginUtils = {
  isAndroid: (): boolean => device.platform === 'Android',
  isIos: (): boolean => device.platform === 'iOS',
  isWindows: (): boolean => device.platform === 'windows',
  getDevicePlatform: (): DevicePlatform => device.platform,

  /** What the company's device management sets, {} when it sets nothing. */
  getEmmAppConfig: managedConfig,
  onEmmAppConfigChange: onManagedConfigChange,

  /** '' when the device cannot tell. */
  getMimeType: mimeType,
  clearCookies,

  clearO365Cache: (): Promise<void> => UserLocalStorage.office365Authentication.set(null),

  // This app uses nothing of what follows.

  /** A stored file by its name. */
  resolveLocalFileSystemURLAsPromisified: files.file,

  /** Rejects: only an installed Android package is signed with a key. */
  getAppKeyHash: (): Promise<string> => missing('The key hash of the app')(),
  signInInteractive: missing('Office 365 sign-in'),
};
