/*
 * Adds up labour and travel minutes for a list of time reports. Each row is turned into the shape
 * that the API's own sum takes, rows of other types are filtered out, and that sum does the
 * counting.
 */
import { ServiceAssignmentReportedTimeAPI } from '../../../api/ServiceAssignmentReportedTimeAPI';
import {
  isLaborOrTravel,
  ServiceAssignmentReportedTimeStatus as Status,
  TableIDs,
} from '../../../common/constants';
import { getValueFromFilterRow } from '../../../common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import type { ColumnOf } from '../../../common/records/tables';
import { ParseUtils } from '../../../common/utils/ParseUtils';

/**
 * The ID is compared in upper case; without a layout or an ID the answer is false.
 */
export const isTimeReportList = (
  layout: Pick<FilterLayoutResponse, 'MainTableID'> | null | undefined,
): boolean => layout?.MainTableID?.toUpperCase() === TableIDs.ServiceAssignmentReportedTime;

/**
 * Taken from the API's parameter, so that it follows when that changes.
 */
type Report = Parameters<typeof ServiceAssignmentReportedTimeAPI.getTotalTimeForLaborAndTravel>[0][number];

/** Sums the rows of a list of time reports. Drafts and deleted reports don't count. */
export function timeReportTotals(
  layout: FilterLayoutResponse,
  rows: readonly FilterRow[],
): [labourMinutes: number, travelMinutes: number] {
  // Only an `IsDraft` of exactly false lifts the status to at least `Preliminary`, which keeps
  // those hours in the sum; when it is undefined, the row's own status stands.
  const reports = rows.map((row) => {
    const read = (column: ColumnOf<'ServiceAssignmentReportedTime'>) =>
      getValueFromFilterRow(layout, row, `ServiceAssignmentReportedTime.${column}`);
    return {
      TimeReportLineType: ParseUtils.parseInt(read('TimeReportLineType')),
      // Of this device's own drafts, hours that report themselves are none.
      Status: row.IsDraft === false ? Math.max(Number(read('Status')), Status.Preliminary) : read('Status'),
      LaborRunTimeHrs: read('LaborRunTimeHrs'),
      TravelTimeHrs: read('TravelTimeHrs'),
      ActualStartDATE: read('ActualStartDATE'),
      ActualFinishDATE: read('ActualFinishDATE'),
    } as Report;
  });
  return ServiceAssignmentReportedTimeAPI.getTotalTimeForLaborAndTravel(
    reports.filter(({ TimeReportLineType }) => isLaborOrTravel(TimeReportLineType)),
  );
}
