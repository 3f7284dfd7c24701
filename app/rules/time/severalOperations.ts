import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';

/** Whether the app checks that a technician starts, and reports time on, one operation at a time. Only a tablet does. */
export const controlsSeveralOperations = (): boolean =>
  ScreenUtils.isTablet() && IsFeatureEnabled('ControlToStartOrReportTimeForMultipleOperations');
