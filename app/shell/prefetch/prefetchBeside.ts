/*
 * Starts side work that no screen waits for: the user's image, item warranties, the sync state of
 * the queue and the retention of logs. It also tells the stores whether formats and times follow
 * the device. The features have to be known first, because `applyDeviceSettings` asks for them;
 * `keptDay.open` calls it by itself for the same reason.
 */
import { CRMUserActionCreator } from 'tavrin-common/actions/CRMUserActionCreator';
import { UXSettingsActionCreator } from 'tavrin-common/actions/UXSettingsActionCreator';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import type { FeatureConstants } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { DeviceRegionalSettingsLocalStorage } from 'tavrin-common/common/storage/DeviceRegionalSettingsLocalStorage';
import { DeviceTimezoneSettingsLocalStorage } from 'tavrin-common/common/storage/DeviceTimezoneSettingsLocalStorage';
import { LoggingSettingsLocalStorage } from 'tavrin-common/common/storage/LoggingSettingsLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { CalendarActionCreator } from '../../base/state/CalendarActionCreator';

const log = (what: string) => (error: unknown) => LoggerUtils.error(`[prefetchBeside - ${what}] ${error}`);

/**
 * Fetches what later screens read, once the features are known. Nobody waits, and nothing of it keeps anyone from
 * working.
 */
export function fetchBeside({ PrimaryKey }: CrmUser): void {
  void CRMUserActionCreator.getCRMUserImage(PrimaryKey);
  LocalCache.createItemWarrantyTable().catch(log('item warranties'));
  void CalendarActionCreator.isQueueHasSyncStatusError();
  applyLogRetention().catch(log('log retention'));
  applyDeviceSettings();
}

/** Deletes what is older than was chosen. */
async function applyLogRetention(): Promise<void> {
  const chosen = LoggingSettingsLocalStorage.getLogRetentionFromLocalStorage();
  // The stored choice may also be the word 'undefined', which is text and not empty, so it needs a
  // check of its own. Without a choice the database is asked.
  const isChosen = !StringUtils.isNullOrEmptyOrNULLString(chosen) && chosen !== 'undefined';
  const days = isChosen ? chosen : await LoggingSettingsLocalStorage.getLogRetentionFromDB();
  await LoggingSettingsLocalStorage.setLogRetention(days, true);
}

/** Formats and times are the device's own, unless the user may choose and has chosen otherwise. */
export function applyDeviceSettings(): void {
  // Only a permitted 'false' turns the device's own settings off. Feature on and 'false' gives
  // false; feature off and 'false' gives true, as does a missing choice (null).
  const isOwn = (feature: FeatureConstants, choice: string | null): boolean =>
    !(IsFeatureEnabled(feature) && choice === 'false');
  dispatch(
    'USE_DEVICE_REGIONAL_SETTINGS_CHANGED',
    isOwn('DeviceRegionalSettings', DeviceRegionalSettingsLocalStorage.get()),
  );
  dispatch(
    'USE_DEVICE_TIMEZONE_SETTINGS_CHANGED',
    isOwn('DeviceTimezoneSettings', DeviceTimezoneSettingsLocalStorage.get()),
  );
  UXSettingsActionCreator.prepareUiSettings();
}
