// How a job stands between the technician and the office. Cards, panels, batches and rules all judge by this.
import { isUnderWay, OperationStatus, StatusType } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { AgendaRow, LatestStatusChange } from './AgendaList';
import { CalendarFilterStore } from './CalendarFilterStore';

const { CancelledNotification, WorkApprovedByCustomer } = StatusType;
const LAST_OPEN_ORDER_STATUS = 80;
const CLOSED_OPERATION: readonly number[] = [OperationStatus.Completed, OperationStatus.Finished];

/** Whether a status in the office's row counts: where work isn't completed by the office, the technician's own goes on. */
export const isOfficesWord = (ofRow: number): boolean =>
  ofRow !== WorkApprovedByCustomer || IsFeatureEnabled('SyncCompletedStatusFromK8');

/**
 * The technician's last status, unless the office has cancelled or completed the work; 0 when there is neither. Any other
 * status by which the office has overtaken the technician's makes the agenda forget that as it loads.
 */
export function latestStatus(ofRow: unknown, own: unknown): number {
  const ofOffice = ParseUtils.parseInt(ofRow);
  const isEnded = ofOffice === CancelledNotification || ofOffice === WorkApprovedByCustomer;
  return isEnded && isOfficesWord(ofOffice) ? ofOffice : ParseUtils.parseInt(own);
}

/** Whether the office has closed the work order or its operation, by their statuses. */
export const isClosed = (ofOrder: unknown, ofOperation: unknown): boolean =>
  ParseUtils.parseInt(ofOrder) > LAST_OPEN_ORDER_STATUS ||
  CLOSED_OPERATION.includes(ParseUtils.parseInt(ofOperation));

export interface StartedJob extends LatestStatusChange {
  /** A job that is not on the agenda has none. */
  readonly row?: AgendaRow;
}

/** The other jobs on which the technician has begun to work, or to which he travels, on this device. */
export function startedBeside(assignmentId: unknown): readonly StartedJob[] {
  const isSame = (id: string, other: unknown) => StringUtils.equalsIgnoreCase(id, String(other ?? ''));
  const layout = CalendarFilterStore.getFilterLayoutForTimeLogSummary();
  const rows = CalendarFilterStore.getFilterListForReportingSetting() ?? [];
  const jobs = CalendarFilterStore.getMaxChangeStatusList().map((change) => ({
    ...change,
    row: rows.find(({ PrimaryKey }) => isSame(PrimaryKey, change.ServiceAssignmentId)),
  }));
  return jobs.filter(({ row, ServiceAssignmentId, Status }) => {
    const cell = (column: ColumnName): unknown => getValueFromFilterRow(layout, row, column);
    return (
      !isSame(ServiceAssignmentId, assignmentId) &&
      isUnderWay(latestStatus(cell('ServiceAssignmentElement.Status'), Status)) &&
      !isClosed(
        row?.ServiceOrderHeadStatus || cell('ServiceOrderHead.Status'),
        row?.ServiceAssignmentStatus || cell('ServiceAssignment.Status'),
      )
    );
  });
}
