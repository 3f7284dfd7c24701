import { LocalCache } from '../../common/cache/LocalCache';
import { MdmConstants, SettingsKeys } from '../../common/constants';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { DeletedItemsLocalStorage } from '../../common/storage/DeletedItemsLocalStorage';
import { InternalOrderNumberLocalStorage } from '../../common/storage/InternalOrderNumberLocalStorage';
import { LocalStore } from '../../common/storage/LocalStore';
import { OfflineCreatedAccountsStorage } from '../../common/storage/OfflineCreatedAccountsStorage';
import { zelk } from '../../core/zelk';
import { SettingsService } from '../../services/SettingsService';
import { MaterialStore } from '../../stores/MaterialStore';
import { shortcutKeys } from '../navigation/shortcuts';

/** Belongs to the device, whoever uses it. */
const OF_DEVICE = [
  'brandingcolor',
  'brandingbackgroundcolor',
  'logourl',
  SettingsKeys.logLevel,
  SettingsKeys.logRetentionPeriod,
  SettingsKeys.skipDeviceInfoLogging,
  MdmConstants.MDM_LOCALSTORAGE_PREVIOUS_ENDPOINT,
  MdmConstants.MDM_LOCALSTORAGE_PREVIOUS_CONFIGURATION,
  'KEY_USE_MODERN_UI', // can be chosen before the first sign-in
];
/** Goes with unsent changes, which stay. */
const OF_UNSENT_CHANGES = [
  OfflineCreatedAccountsStorage.key,
  DeletedItemsLocalStorage.key,
  ...InternalOrderNumberLocalStorage.keys, // unsent orders have their numbers already
];

/**
 * Empties what the last user or the last server has left: kept answers, caches, choices. Never unsent changes, whoever
 * made them.
 */
export async function resetData(isOtherServer: boolean): Promise<void> {
  const { settings, cache } = zelk;
  if (isOtherServer) await settings.set(SettingsKeys.forceReloadBaseData, 'TRUE');
  await Promise.all([cache.clear(), LocalCache.clearLocalCache(), SettingsService.clearDownloadSettings()]);

  MaterialStore.clearMaterialStore();
  MaterialStore.clearCartContent();
  LocalStore.removeAll('', [...OF_DEVICE, ...OF_UNSENT_CHANGES, ...shortcutKeys()]);

  // Nothing chosen means: as on the rest of the device.
  dispatch('USE_DEVICE_REGIONAL_SETTINGS_CHANGED', true);
  dispatch('USE_DEVICE_TIMEZONE_SETTINGS_CHANGED', true);
}
