import type { ReportedMeterReading } from '../common/cache/meterReadings';
import { WebAPIExecutor } from './WebAPIExecutor';

export const EquipmentMeterReadingService = {
  /** Lists the readings that anyone has reported on the assignment. */
  getReportedAssignmentMeterReading: (assignmentId: string): Promise<readonly ReportedMeterReading[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/EquipmentMeter/GetReported',
      data: { ServiceAssignmentID: assignmentId },
    }),
};
