import { RowLinks } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import type { EntityUpload } from '../../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { changeOf } from '../assignmentRecords';
import { EntityAPI } from '../EntityAPI';
import { REPORT } from './readReports';

/** The change that saves the report in its assignment's list of time reports. `known`: the report as it was read. */
export const changeOfReport = (
  report: Report,
  { isNew, known }: { readonly isNew?: boolean; readonly known?: Report } = {},
): EntityUpload =>
  changeOf(
    REPORT,
    { ...report, UpdateDATE: DateUtils.nowToEpochTime() },
    {
      filterGroupId: ServiceAssignmentLocalStorage.timeReportFilterGroupId.get(),
      isNew,
      known: known && { ...known },
    },
  );

/** Saves a report on the device, where it waits for a sync point, and announces that. Rejects when it is not saved. */
export async function keepChange(change: EntityUpload): Promise<void> {
  const isKept = await EntityAPI.cacheEntity(change, RowLinks.timeReport);
  if (!isKept) throw new Error(`The time report ${change.entityId} could not be saved`);
}
export const keepReport = (report: Report, isNew = false): Promise<void> =>
  keepChange(changeOfReport(report, { isNew }));
