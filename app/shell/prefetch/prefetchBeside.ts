import { ApplicationActionCreator } from 'tavrin-common/actions/ApplicationActionCreator';
import { AsBuiltRemoveInstallActionCreator } from 'tavrin-common/actions/AsBuiltRemoveInstallActionCreator';
import { CRMUserActionCreator } from 'tavrin-common/actions/CRMUserActionCreator';
import { OpportunityNumberSettingsActionCreator } from 'tavrin-common/actions/OpportunityNumberSettingsActionCreator';
import { UXSettingsActionCreator } from 'tavrin-common/actions/UXSettingsActionCreator';
import { ReportingSettingsAPI } from 'tavrin-common/api/ReportingSettingsAPI';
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
import { PrefetchActionCreator } from '../../base/access/PrefetchActionCreator';
import { CalendarActionCreator } from '../../base/state/CalendarActionCreator';
import { controlsSeveralOperations } from '../../rules/time/severalOperations';

const log = (what: string) => (error: unknown) => LoggerUtils.error(`[prefetchBeside - ${what}] ${error}`);

/**
 * Fetches what later screens read, once the features are known. Nobody waits, and nothing of it keeps anyone from
 * working.
 */
export function fetchBeside({ PrimaryKey }: CrmUser): void {
  void CRMUserActionCreator.getCRMUserImage(PrimaryKey);
  void PrefetchActionCreator.getEntityPermissionForUser(PrimaryKey);
  void OpportunityNumberSettingsActionCreator.getOpporunityNumberSettings();
  void ApplicationActionCreator.getApplicationType();
  LocalCache.createItemWarrantyTable().catch(log('item warranties'));
  if (IsFeatureEnabled('AsBuiltRemoveAndInstall'))
    void AsBuiltRemoveInstallActionCreator.fetchAsBuiltUpdTransType();
  if (controlsSeveralOperations()) void ReportingSettingsAPI.getReportingSettingsFromDB();
  void CalendarActionCreator.isQueueHasSyncStatusError();
  applyLogRetention().catch(log('log retention'));
  applyDeviceSettings();
}

/** Deletes what is older than was chosen. */
async function applyLogRetention(): Promise<void> {
  const chosen = LoggingSettingsLocalStorage.getLogRetentionFromLocalStorage();
  const isChosen = !StringUtils.isNullOrEmptyOrNULLString(chosen) && chosen !== 'undefined';
  const days = isChosen ? chosen : await LoggingSettingsLocalStorage.getLogRetentionFromDB();
  await LoggingSettingsLocalStorage.setLogRetention(days, true);
}

/** Formats and times are the device's own, unless the user may choose and has chosen otherwise. */
export function applyDeviceSettings(): void {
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
  CalendarActionCreator.initializeCalendarDisplay();
  UXSettingsActionCreator.prepareUiSettings();
}
