// How a job stands between the technician and the office. Cards, panels, batches and rules all judge by this.
import { isOrderClosed, isUnderWay, OperationStatus, StatusType } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { jobNumber } from 'tavrin-common/common/entities/jobNumber';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { isCompletedByOffice } from 'tavrin-common/services/assignments/takenAway';
import type { AgendaRow, LatestStatusChange } from './AgendaList';
import { CalendarFilterStore } from './CalendarFilterStore';

const { CancelledNotification, WorkApprovedByCustomer } = StatusType;
const CLOSED_OPERATION: readonly number[] = [OperationStatus.Completed, OperationStatus.Finished];

/** Whether a status in the office's row counts. */
export const isOfficesWord = (ofRow: number): boolean =>
  ofRow !== WorkApprovedByCustomer || isCompletedByOffice(ofRow);

/**
 * The technician's last status, unless the office has cancelled or completed the work; 0 when there is neither. Any other
 * status by which the office has overtaken the technician's makes the agenda forget that as it loads.
 */
export function latestStatus(ofRow: unknown, own: unknown): number {
  const ofOffice = ParseUtils.parseInt(ofRow);
  const isEnded = ofOffice === CancelledNotification || ofOffice === WorkApprovedByCustomer;
  return isEnded && isOfficesWord(ofOffice) ? ofOffice : ParseUtils.parseInt(own);
}

/** The time of a job's last step, in epoch ms: the technician's own on this device, or the one in the office's row if that is later. */
export const lastStepTime = (own: number | undefined, ofRow: string): number | undefined =>
  Math.max(own || 0, DateUtils.utcDateTimeToEpochTime(ofRow) || 0) || undefined;

export const isOperationCompleted = (ofOperation: unknown): boolean =>
  CLOSED_OPERATION.includes(ParseUtils.parseInt(ofOperation));

/**
 * Whether a job is closed, by the statuses of its order, its operation and the technician's own part. A colleague who is
 * through with the operation completes it, and ends nobody else's part.
 */
export const isClosed = (ofOrder: unknown, ofOperation: unknown, own: unknown): boolean =>
  isOrderClosed(ofOrder) ||
  (isOperationCompleted(ofOperation) && ParseUtils.parseInt(own) === WorkApprovedByCustomer);

/** The agenda's list as a load has given it. */
export interface LoadedAgenda {
  readonly layout?: FilterLayoutResponse;
  readonly rows?: readonly AgendaRow[];
  readonly latestChanges: readonly LatestStatusChange[];
}
export const lastAgenda = (): LoadedAgenda => ({
  layout: CalendarFilterStore.getFilterLayoutForTimeLogSummary(),
  rows: CalendarFilterStore.getFilterListForReportingSetting(),
  latestChanges: CalendarFilterStore.getMaxChangeStatusList(),
});

/** What the agenda knows of a job. */
export function listedJob(assignmentId: unknown, { layout, rows, latestChanges } = lastAgenda()) {
  const isSame = (id: string): boolean => StringUtils.equalsIgnoreCase(id, String(assignmentId ?? ''));
  const row = rows?.find(({ PrimaryKey }) => isSame(PrimaryKey));
  const cell = (column: ColumnName): unknown => getValueFromFilterRow(layout, row, column);
  const change = latestChanges.find((each) => isSame(each.ServiceAssignmentId));
  const ofRow = cell('ServiceAssignmentElement.Status');
  const status = latestStatus(ofRow, change?.Status) || ParseUtils.parseInt(ofRow);
  return {
    row,
    status,
    isClosed: isClosed(
      row?.ServiceOrderHeadStatus || cell('ServiceOrderHead.Status'),
      row?.ServiceAssignmentStatus || cell('ServiceAssignment.Status'),
      status,
    ),
  };
}

/** Names the job of a row of the agenda by its numbers. */
export const nameOfListed = (row: AgendaRow): string =>
  jobNumber(
    (['ServiceOrderHead.OrderNumber', 'ServiceAssignment.ServiceAssignmentNumber'] as const).map((column) =>
      getValueFromFilterRow(lastAgenda().layout, row, column),
    ),
  );

export interface StartedJob extends LatestStatusChange {
  /** A job that is not on the agenda has none. */
  readonly row?: AgendaRow;
}

/** The other jobs on which the technician has begun to work, or to which he travels, on this device. */
export const startedBeside = (assignmentId: unknown): readonly StartedJob[] =>
  CalendarFilterStore.getMaxChangeStatusList().flatMap((change) => {
    if (StringUtils.equalsIgnoreCase(change.ServiceAssignmentId, String(assignmentId ?? ''))) return [];
    const { row, status, isClosed } = listedJob(change.ServiceAssignmentId);
    return isUnderWay(status) && !isClosed ? { ...change, row } : [];
  });
