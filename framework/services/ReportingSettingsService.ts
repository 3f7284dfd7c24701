import type { ReportingSettings } from '../common/storage/ReportingSettingsLocalStorage';
import { WebAPIExecutor } from './WebAPIExecutor';

export const ReportingSettingsService = {
  getReportingSettings: (facilityId: string): Promise<ReportingSettings> =>
    WebAPIExecutor.getRequest({
      urlResource: '/ReportingSettings/Get',
      data: { FacilityID: facilityId },
      zelk: { mode: 'WAIT_UNLESS_KEPT' },
    }),
};
