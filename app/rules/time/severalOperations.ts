import { ReportingSettingConstants as Parallel } from 'tavrin-common/common/constants';
import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ReportingSettingsLocalStorage } from 'tavrin-common/common/storage/ReportingSettingsLocalStorage';
import { DayFactsStore } from 'tavrin-common/stores/DayFactsStore';

/** Whether the app checks that a technician starts, and reports time on, one operation at a time. Only a tablet does. */
export const controlsSeveralOperations = (): boolean =>
  ScreenUtils.isTablet() && IsFeatureEnabled('ControlToStartOrReportTimeForMultipleOperations');

/** What the facility allows. While nobody knows that, the technician may stop the other job, which no setting forbids. */
export const parallelSetting = (): Parallel =>
  DayFactsStore.isMissing('reporting') && !ReportingSettingsLocalStorage.settings.get()
    ? Parallel.CANCEL_ALL_STARTED_OPERATION_AND_START_CURRENT
    : ReportingSettingsLocalStorage.getAllowParallelOperation();
