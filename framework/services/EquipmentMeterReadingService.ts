import type { ReportedMeterReading } from '../common/cache/meterReadings';
import type { ReadMode } from '../core/types';
import { WebAPIExecutor } from './WebAPIExecutor';

export const EquipmentMeterReadingService = {
  /** Lists the readings that anyone has reported on the assignment. */
  getReportedAssignmentMeterReading: (
    assignmentId: string,
    mode?: ReadMode,
  ): Promise<readonly ReportedMeterReading[]> =>
    WebAPIExecutor.getList({
      urlResource: '/EquipmentMeter/GetReported',
      data: { ServiceAssignmentID: assignmentId },
      zelk: { mode },
    }),
};
