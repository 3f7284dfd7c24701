import { type EntitySyncStatus, RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { columnValue } from 'tavrin-common/common/entities/entityMaps';
import { type RefusedRequest, type Standing, standingOf } from 'tavrin-common/common/entities/standing';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import { getTransactionStatusInfo, refusedIn } from 'tavrin-common/common/lists/transactionStatus';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import type { EntityMap, EntityRecord, LastReceipt, NewWorkKind } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { awaitedText, isAwaited } from 'tavrin-common/common/validation/awaitedMaterial';
import { handedInText, isHandedIn } from 'tavrin-common/common/validation/handedIn';
import { DetailDataStore } from 'tavrin-common/stores/DetailDataStore';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import { text } from 'tavrin-common/ui/kit/text';
import type { DetailRoute } from '../base/navigation/detailRoute';
import { type AssignmentSummary, readAssignmentSummary } from '../base/state/assignmentSummary';
import { type FormPlace, paramsOf, readFormPlace } from '../rules/cacheRecord';
import type { StatusChangeRequest } from '../status/StatusChange';
import { waitingChange } from '../status/waitingChange';
import { lastReceiptText, readLastReceipt } from './lastReceipt';

/** What the form shows, as it reports it. */
export interface FormView {
  readonly list?: 'inspection' | 'material' | 'equipmentMeter';
  /** Present while a list shows rows that can be typed into: its row link, or '' for a list without one. */
  readonly editableListRowLink?: string;
  /** These four are about the open tab. */
  readonly areFieldsReadOnly: boolean;
  readonly hasNotebookField: boolean;
  readonly hasOrderNumberField?: boolean;
  /** A refusal has led there. */
  readonly isWanted?: boolean;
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
  /** Where it stands between this device and the office, as it was read. */
  readonly standing: Standing;
  readonly place: FormPlace;
  /** What new work the record is, while the server may lack it. */
  readonly newWork?: NewWorkKind;
  readonly lastReceipt?: LastReceipt;
  readonly summary?: AssignmentSummary;
  /** The list row from which the record was opened. A new record has none. */
  readonly row?: LayoutAndContent;
  /** The line's status in that row, which may be newer than the form's. */
  readonly latestLineStatus?: number;
  /** True when the transaction manager's row that was opened can be deleted. */
  readonly canCancelTransaction?: boolean;
  /** The status change of its job that waits for a time report. */
  readonly waitingStatusChange?: StatusChangeRequest;
}

export const isNew = ({ route }: OpenRecord): boolean => !route.primaryKey;
/** Whether a change of the record is kept on this device and in no queue, as a draft or until a sync point. */
export const waitsHere = ({ standing: { change } }: OpenRecord): boolean =>
  change === 'DRAFT' || change === 'WAITING';
/** The same, or whether it was refused on its way. */
export const isStillHere = ({ standing: { change } }: OpenRecord): boolean =>
  change !== undefined && change !== 'ON ITS WAY';
/** Whether the server has refused to delete the record. It is locked until the technician takes that back. */
export const isDeletionRefused = ({ standing }: OpenRecord): boolean =>
  standing.change === 'REFUSED' && standing.isDeleted;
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

/** Gives the list if its first row is the record's own, and not that of its assignment. */
function ownRow({ primaryKey }: DetailRoute, list: LayoutAndContent | undefined) {
  const row = list?.Content?.FilterRow[0];
  return row && StringUtils.equalsIgnoreCase(row.PrimaryKey, primaryKey) ? { list, row } : undefined;
}

/** A job's row names what was refused of any of its records, also while its customer, contact or machine is shown. */
const isJob = ({ mainTableId }: DetailRoute): boolean => mainTableId === TableIDs.ServiceAssignment;

/** Lists the refused request from which the record was opened, or which its row names. */
function refusedOf(route: DetailRoute, own: ReturnType<typeof ownRow>): readonly RefusedRequest[] {
  const { isFromTransaction, orrexRequestTableId: id, transactionType = 0 } = route;
  if (isFromTransaction) return id ? [{ id, type: String(transactionType) }] : [];
  return isJob(route) ? [] : refusedIn(own?.list.Layout, own?.row);
}

/** Says why the office has refused the record's last change; '' where it has not. */
export function refusalText({ route, row, lastReceipt }: OpenRecord): string {
  if (route.isFromTransaction) return DetailStore.getResponseMessage();
  if (isJob(route) || (lastReceipt && !lastReceipt.refused)) return '';
  const own = ownRow(route, row);
  const { status, updateStatusMessage } = getTransactionStatusInfo(own?.list?.Layout, own?.row);
  return status === 'error' ? updateStatusMessage : '';
}

/**
 * Says why the record takes no entries, and who goes on with it; '' where the form itself shows that. Of a receipt it says what
 * has become of the last one, also while the next one is entered.
 */
export function lockText(record: OpenRecord, takesEntries = record.isEditMode): string {
  const { route, table, loaded, standing } = record;
  const ofReceipt = lastReceiptText(record);
  if (ofReceipt || takesEntries) return ofReceipt;
  const { ServiceLine: line } = loaded;
  if (route.rowLink === RowLinks.material && isAwaited(line?.LineStatus)) return awaitedText(line?.ProductNo);
  const isUnsent =
    standing.change === 'WAITING' || (standing.change === 'ON ITS WAY' && !standing.isAccepted);
  if (table === 'ServiceAssignmentReportedTime' && isUnsent && IsFeatureEnabled('EnhancedTimeReporting'))
    return text(
      'Label_TimeNotYetSent',
      'Not sent yet. To change it now, delete it and enter it again. Once the office has it, it can be corrected here.',
    );
  return isHandedIn((column) => columnValue(loaded, column)) ? handedInText() : '';
}

/** Reads the open form; undefined while there is none. */
export function readOpenRecord(
  route: DetailRoute,
  view: FormView,
  row = lastOpenedRow(),
): OpenRecord | undefined {
  const table = DetailStore.getMainTableName();
  if (!table) return undefined;
  const own = ownRow(route, row);
  const [loaded, cacheStatus] = [DetailStore.getEntities(), DetailStore.getCacheStatus()];
  const place = readFormPlace();
  const waiting = waitingChange();
  const lastReceipt = readLastReceipt(table, loaded);
  const refused =
    lastReceipt && !route.isFromTransaction ? (lastReceipt.refused ?? []) : refusedOf(route, own);
  return {
    route,
    table,
    view,
    isEditMode: DetailStore.isEditMode(),
    isOnline: ZelkUtils.isOnline(),
    loaded,
    current: DetailStore.getCurrentEntities(true),
    changes: DetailStore.getDeltaEntityData(),
    cacheStatus,
    standing: standingOf({ entityName: table, entityMap: loaded, status: cacheStatus }, refused),
    place,
    newWork: DetailStore.getReading().newWork,
    lastReceipt,
    summary: readAssignmentSummary(),
    row: own?.list,
    latestLineStatus:
      ParseUtils.parseInt(getValueFromFilterRow(own?.list.Layout, own?.row, 'ServiceLine.LineStatus')) ||
      undefined,
    canCancelTransaction: Boolean(ViewTransactionStore.getSelectedTransactionRow().CanCancel),
    waitingStatusChange: StringUtils.equalsIgnoreCase(
      waiting?.assignmentID,
      String(paramsOf(place, loaded[table]).P0),
    )
      ? waiting
      : undefined,
  };
}
