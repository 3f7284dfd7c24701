import type { FailedRequest } from 'tavrin-common/api/transactions/failedTransactions';
import type { EntitySyncStatus } from 'tavrin-common/common/constants';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import type { EntityMap, EntityRecord, NewWorkKind } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailDataStore } from 'tavrin-common/stores/DetailDataStore';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import type { DetailRoute } from '../base/navigation/detailRoute';
import { type AssignmentSummary, readAssignmentSummary } from '../base/state/assignmentSummary';
import { type FormPlace, readFormPlace } from '../rules/cacheRecord';
import type { StatusChangeRequest } from '../status/StatusChange';
import { waitingChange } from '../status/waitingChange';

/** What the form shows, as it reports it. */
export interface FormView {
  readonly list?: 'inspection' | 'material' | 'equipmentMeter';
  /** Present while a list shows rows that can be typed into: its row link, or '' for a list without one. */
  readonly editableListRowLink?: string;
  /** These two are about the open tab. */
  readonly areFieldsReadOnly: boolean;
  readonly hasNotebookField: boolean;
  /** True once the form has all its records. */
  readonly isLoaded: boolean;
}

/** The open record as buttons, save rules and deletion see it: read once, then a plain value. */
export interface OpenRecord {
  readonly route: DetailRoute;
  /** The name of the form's main table. */
  readonly table: string;
  readonly view: FormView;
  readonly isEditMode: boolean;
  readonly isOnline: boolean;
  /** The records as they were read, the same with the edits, and the edits by "Table.Column". */
  readonly loaded: EntityMap;
  readonly current: EntityMap;
  readonly changes: Readonly<EntityRecord>;
  readonly cacheStatus: EntitySyncStatus | null;
  readonly place: FormPlace;
  /** What new work the record is, while the server may lack it. */
  readonly newWork?: NewWorkKind;
  readonly summary?: AssignmentSummary;
  /** The list row from which the record was opened. A new record has none. */
  readonly row?: LayoutAndContent;
  /** The status and the id of the server's last request, from that row. */
  readonly requestStatus?: number;
  readonly transactionId?: string;
  /** The failed requests of a job whose row names one: it may be that of any of its records. */
  readonly failedRequests?: readonly FailedRequest[];
  /** The line's status in that row, which may be newer than the form's. */
  readonly latestLineStatus?: number;
  /** True when the transaction manager's row that was opened can be deleted. */
  readonly canCancelTransaction?: boolean;
  /** The status change that waits for this time report. */
  readonly waitingStatusChange?: StatusChangeRequest;
}

export const isNew = ({ route }: OpenRecord): boolean => !route.primaryKey;
/** Whether the record is being created, or was created on this device and has not been sent. */
export const isNewOrCachedNew = (record: OpenRecord): boolean =>
  isNew(record) || record.cacheStatus === 'CACHED_NEW';
/** Whether the transaction manager has opened a change that never left the device. */
export const isFromCachedTransaction = ({ route }: OpenRecord): boolean =>
  Boolean(route.isFromTransaction) && !route.orrexRequestTableId;
/** An inspection list registers as editable too, but its values are kept and saved in their own way. */
export const showsEditableList = ({ view }: OpenRecord): boolean =>
  view.editableListRowLink !== undefined && view.list !== 'inspection';
/** The route's kind of transaction as a `Value` of `TransactionType`. */
export const transactionTypeOf = ({ route }: OpenRecord): string => String(route.transactionType ?? 0);

function lastOpenedRow(): LayoutAndContent | undefined {
  const { mergedFilter } = DetailDataStore.getData();
  return mergedFilter.Layout ? mergedFilter : undefined;
}

/** Reads a list's first row if it is the record's own. The row of its assignment would name another request. */
function ofOwnRow({ primaryKey }: DetailRoute, list: LayoutAndContent | undefined): Partial<OpenRecord> {
  const row = list?.Content?.FilterRow[0];
  if (!row || !StringUtils.equalsIgnoreCase(row.PrimaryKey, primaryKey)) return {};
  const cell = (column: ColumnName): unknown => getValueFromFilterRow(list.Layout, row, column);
  const transactionId = cell('ORREXRequestTable.ORREXRequestTableID');
  return {
    row: list,
    requestStatus: ParseUtils.parseWithDefault(cell('ORREXRequestTable.RequestStatus'), undefined),
    transactionId: transactionId ? String(transactionId) : undefined,
    latestLineStatus: ParseUtils.parseInt(cell('ServiceLine.LineStatus')) || undefined,
  };
}

/** Reads the open form; undefined while there is none. */
export function readOpenRecord(
  route: DetailRoute,
  view: FormView,
  row = lastOpenedRow(),
): OpenRecord | undefined {
  const table = DetailStore.getMainTableName();
  if (!table) return undefined;
  return {
    route,
    table,
    view,
    isEditMode: DetailStore.isEditMode(),
    isOnline: ZelkUtils.isOnline(),
    loaded: DetailStore.getEntities(),
    current: DetailStore.getCurrentEntities(true),
    changes: DetailStore.getDeltaEntityData(),
    cacheStatus: DetailStore.getCacheStatus(),
    place: readFormPlace(),
    newWork: DetailStore.getReading().newWork,
    summary: readAssignmentSummary(),
    ...ofOwnRow(route, row),
    canCancelTransaction: Boolean(ViewTransactionStore.getSelectedTransactionRow().CanCancel),
    waitingStatusChange: waitingChange(),
  };
}
