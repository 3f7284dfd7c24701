import type { ReportingSettings } from '../common/storage/ReportingSettingsLocalStorage';
import type { ReadMode } from '../core/types';
import { isReportingSettings } from './answerForms';
import { WebAPIExecutor } from './WebAPIExecutor';

export const ReportingSettingsService = {
  getReportingSettings: (
    facilityId: string,
    mode: ReadMode = 'WAIT_UNLESS_KEPT',
  ): Promise<ReportingSettings | null> =>
    WebAPIExecutor.getRequest({
      urlResource: '/ReportingSettings/Get',
      data: { FacilityID: facilityId },
      zelk: { mode, isWellFormed: isReportingSettings },
    }),
};
