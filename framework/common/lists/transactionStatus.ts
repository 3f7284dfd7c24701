import { isDraftStatus, RowLinks, TransactionStatus } from '../constants';
import type { RefusedRequest } from '../entities/standing';
import { getString } from '../facts/texts';
import type { FilterColumn, FilterLayoutResponse, FilterRow } from '../records/lists';
import type { ColumnName } from '../records/tables';
import type { AssignmentSummary } from '../storage/LeftPanelLocalStorage';
import { ParseUtils } from '../utils/ParseUtils';
import { getValueFromFilterRow } from './rowValues';

export interface TransactionStatusInfo {
  updateStatusMessage: string;
  status:
    | 'none'
    | 'draft'
    | 'cached'
    | 'cached-new'
    | 'processing'
    | 'sending'
    | 'success'
    | 'notsync'
    | 'error';
  submessage: string;
}
type Layout = Pick<FilterLayoutResponse, 'ColumnList'>;
type State = readonly [status: TransactionStatusInfo['status'], key?: string, fallback?: string];

const REQUEST_STATUS = 'ORREXRequestTable.RequestStatus';
const NONE: State = ['none'];
const DRAFT: State = ['draft', 'Label_SavedAsDraft', 'Saved as draft'];
const AUTOMATIC_TIME: Readonly<Record<NonNullable<FilterRow['AutomaticTime']>, State>> = {
  RUNNING: ['cached', 'Label_TimeIsRunning', 'Time is running'],
  ENDED: ['cached', 'Label_HandedInAtEnd', 'Handed in when the work ends'],
};
const TO_BE_HANDED_IN: State = ['cached', 'Label_HandInNotSentYet', 'To be handed in once it is sent'];
const PROCESSING: State = ['processing', 'TransactionStatus_Processing', 'Processing'];
const NOT_SYNCED: State = ['notsync', 'Label_SyncInProgress', 'Sync in progress'];
const OF_CHANGE: Readonly<Record<string, State>> = {
  CACHED: ['cached', 'TransactionStatus_Draft', 'Draft'],
  CACHED_NEW: ['cached-new', 'TransactionStatus_DraftNew', 'New draft'],
  QM_SYNC_IN_PROGRESS: PROCESSING,
  QM_SYNC_STOPPED_SINCE_ERROR: ['error'],
  QM_SYNC_STOPPED_SINCE_TIMEOUT: ['error'],
};
/** The state of a transaction for each request status of the server. */
const OF_REQUEST: Readonly<Record<string, State>> = {
  1: ['sending', 'TransactionStatus_Sending', 'Sending'],
  2: PROCESSING,
  3: ['success', 'TransactionStatus_Successful', 'Successful'],
  4: ['error'],
};
const UNDER_WAY: readonly TransactionStatusInfo['status'][] = ['sending', 'processing', 'notsync'];
export const isUnderWay = (status: TransactionStatusInfo['status']): boolean => UNDER_WAY.includes(status);
const SERVICE_LINES: readonly (string | null)[] = [RowLinks.material, RowLinks.expense];
const ORDER_LINE_STATUSES = [
  'DistributionOrderLine.InternalStatus',
  'PurchaseOrderLine.InternalStatus',
  'OrderLine.InternalStatus',
] as const;

const isRequestStatus = ({ ColumnName }: FilterColumn): boolean => ColumnName === REQUEST_STATUS;

/**
 * What became of the row's last request. A row that is older than what the server has taken since tells of none, or still
 * of the refusal that was corrected: the back office is at work on the new one.
 */
function requestStatusOf(layout: Layout | null | undefined, row: FilterRow | null | undefined): string {
  const status = getValueFromFilterRow(layout, row, REQUEST_STATUS);
  const { failed, sent } = TransactionStatus;
  const isOlder = status === null ? layout?.ColumnList.some(isRequestStatus) : String(status) === failed.id;
  return isOlder && row?.CacheStatus === 'QM_SYNC_WITH_SUCCESS' ? sent.id : String(status);
}

/** Lists what the back office has refused of the row's record, as the row knows it: one request or none. */
export function refusedIn(
  layout: Layout | null | undefined,
  row: FilterRow | null | undefined,
): readonly RefusedRequest[] {
  if (requestStatusOf(layout, row) !== TransactionStatus.failed.id) return [];
  const id = getValueFromFilterRow(layout, row, 'ORREXRequestTable.ORREXRequestTableID');
  return [{ id: id ? String(id) : undefined, key: row?.PrimaryKey }];
}

/** Gives the row as the office tells of it once its last request is given up or done. */
export function withoutRequest(layout: Layout, row: FilterRow): FilterRow {
  const column = layout.ColumnList.find(isRequestStatus);
  const cells = row.Row.map((cell) =>
    cell.ColumnOrder === column?.ColumnOrder ? { ...cell, Value: TransactionStatus.cancelled.id } : cell,
  );
  return { ...row, Row: cells };
}

function stateOfChange({
  IsDraft,
  AutomaticTime,
  IsToBeHandedIn,
  CacheStatus,
}: FilterRow): State | undefined {
  if (IsDraft) return DRAFT;
  if (AutomaticTime && isDraftStatus(CacheStatus)) return AUTOMATIC_TIME[AutomaticTime];
  return IsToBeHandedIn && isDraftStatus(CacheStatus) ? TO_BE_HANDED_IN : OF_CHANGE[CacheStatus ?? ''];
}

/** Whether the row's last change has arrived, and what became of it. */
export function getTransactionStatusInfo(
  layout: FilterLayoutResponse | null | undefined,
  row: FilterRow | null | undefined,
): TransactionStatusInfo {
  if (!layout || !row) return info(NONE);
  const ofChange = stateOfChange(row);
  if (ofChange) {
    // Nobody has refused a change that ran out of time: what it says is not for the technician.
    const isRefused = row.CacheStatus === 'QM_SYNC_STOPPED_SINCE_ERROR';
    return ofChange[0] === 'error' ? failure(row.ErrorMsg, isRefused) : info(ofChange);
  }
  const read = (column: ColumnName) => getValueFromFilterRow(layout, row, column);
  const ofRequest = OF_REQUEST[requestStatusOf(layout, row)] ?? NONE;
  if (ofRequest[0] === 'error') return failure(read('ORREXResponseTable.ResponseErrorMessage'), true);
  return info(ofRequest[0] === 'success' && !hasArrived(layout, read) ? NOT_SYNCED : ofRequest);
}

/** Whether the row's last change was refused, or could not be sent. */
export const isRefusedRow = (...given: Parameters<typeof getTransactionStatusInfo>): boolean =>
  getTransactionStatusInfo(...given).status === 'error';

/** Whether the row's last change has left the device and the back office is not done with it. No queue reports its end. */
export const awaitsBackOffice = (layout: FilterLayoutResponse, row: FilterRow | undefined): boolean =>
  !OF_CHANGE[row?.CacheStatus ?? ''] && isUnderWay(getTransactionStatusInfo(layout, row).status);

const info = ([status, key, fallback]: State): TransactionStatusInfo => ({
  updateStatusMessage: key ? getString(key, fallback) : '',
  status,
  submessage: '',
});

function failure(message: unknown, isRefused: boolean): TransactionStatusInfo {
  const submessage = String(message ?? '');
  const text =
    isRefused && submessage
      ? submessage
      : getString('MessageBox_ErrorEncountered', 'Encountered an error. Please try again later.');
  return { updateStatusMessage: text, status: 'error', submessage };
}

/** The request has succeeded, but the system behind the server may not have given the line its number yet. */
function hasArrived(layout: FilterLayoutResponse, read: (column: ColumnName) => unknown): boolean {
  const numberOf = (column: ColumnName, whenMissing: number) =>
    ParseUtils.parseWithDefault(read(column), whenMissing);
  if (SERVICE_LINES.includes(layout.RowLink)) {
    return numberOf('ServiceLine.LineStatus', 1) !== 0 && numberOf('ServiceLine.ServiceLineNumber', 1) > 0;
  }
  return ORDER_LINE_STATUSES.every((column) => numberOf(column, 0) !== 10);
}

/** Whether a job's row in the agenda tells that the office has refused something of it. */
export const isRefused = ({ requestStatus, noOfTransErrors }: AssignmentSummary): boolean =>
  String(requestStatus) === TransactionStatus.failed.id || Number(noOfTransErrors) > 0;
