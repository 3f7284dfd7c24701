import { LocalCache } from '../../common/cache/LocalCache';
import { typedEntries } from '../../common/cache/typedEntries';
import { MdmConstants, SettingsKeys } from '../../common/constants';
import { keptAnswers } from '../../common/dates/displayLocale';
import { DocumentFiles } from '../../common/device/DocumentFiles';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { DeletedItemsLocalStorage } from '../../common/storage/DeletedItemsLocalStorage';
import { InternalOrderNumberLocalStorage } from '../../common/storage/InternalOrderNumberLocalStorage';
import { ListedJobsLocalStorage } from '../../common/storage/ListedJobsLocalStorage';
import { LocalStore } from '../../common/storage/LocalStore';
import { OfflineCreatedAccountsStorage } from '../../common/storage/OfflineCreatedAccountsStorage';
import { zelk } from '../../core/zelk';
import { SettingsService } from '../../services/SettingsService';

import { shortcutKeys } from '../navigation/shortcuts';

/** The keys of local storage that belong to the device, whoever uses it. */
const DEVICE_KEYS = [
  'brandingcolor',
  'brandingbackgroundcolor',
  'logourl',
  SettingsKeys.logLevel,
  SettingsKeys.logRetentionPeriod,
  SettingsKeys.skipDeviceInfoLogging,
  MdmConstants.MDM_LOCALSTORAGE_PREVIOUS_ENDPOINT,
  MdmConstants.MDM_LOCALSTORAGE_PREVIOUS_CONFIGURATION,
  'KEY_USE_MODERN_UI', // can be chosen before the first sign-in
  keptAnswers.key, // the browser's own, and not asked for again before the next start
];
/** The keys that belong to unsent changes, which stay. */
const UNSENT_CHANGE_KEYS = [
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
  await Promise.all([
    cache.clear(),
    LocalCache.clearLocalCache(),
    DocumentFiles.removeAll().catch((error) =>
      LoggerUtils.logZelkError('[dataReset - DocumentFiles]', error),
    ),
    typedEntries.forgetAll(),
    SettingsService.clearDownloadSettings(),
  ]);

  const unsent = [...UNSENT_CHANGE_KEYS, ...ListedJobsLocalStorage.keys()];
  LocalStore.removeAll('', [...DEVICE_KEYS, ...unsent, ...shortcutKeys()]);
  dispatch('USER_CHANGED');
}
