import type { ReportedMeterReading } from '../common/cache/meterReadings';
import { WebAPIExecutor } from './WebAPIExecutor';

export const EquipmentMeterReadingService = {
  /** What was reported on the assignment, by whomever. */
  getReportedAssignmentMeterReading: (assignmentId: string): Promise<readonly ReportedMeterReading[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/EquipmentMeter/GetReported',
      data: { ServiceAssignmentID: assignmentId },
    }),
};
