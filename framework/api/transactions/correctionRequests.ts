// Each kind of failed transaction that can be corrected: the tables of its form, and the request that carries them.

import { assignmentOf } from '../../common/cache/overtaking';
import type { Send } from '../../common/cache/queueAndMark';
import { type TableIDs, TransactionType } from '../../common/constants';
import { splitColumnName } from '../../common/entities/entityMaps';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityListItem, EntityRecord, EntityUploadRecord } from '../../common/records/uploads';
import { RequestError } from '../../core/errors';
import { ViewTransactionService } from '../../services/ViewTransactionService';
import { ViewTransactionStore } from '../../stores/ViewTransactionStore';
import { packageLine } from '../EntityAPI';
import { entityListOf } from '../entityLists';
import { prepareServiceLineEntities } from '../lines/sendLine';
import { sendAssignment, sendNotes } from '../ServiceErrorReportAPI';
import { sendOrderNumber } from '../ServiceOrderHeadAPI';

type Kind = keyof typeof TransactionType;
type Table = keyof typeof TableIDs;
type Body = (record: EntityUploadRecord) => EntityRecord | readonly EntityListItem[];
/** Makes the request that corrects the one with this id. */
type Correct = (requestId: string) => Send;

interface Correction {
  /** What the technician changes in these arrives. */
  readonly tables: readonly Table[];
  /** Without one of these there is nothing that could be sent. */
  readonly needed?: readonly Table[];
  /** The only one of `tables` that the request can carry. The others follow by requests of their own. */
  readonly carried?: keyof typeof OF_JOB;
  readonly correct: Correct;
}

const only =
  (table: Table): Body =>
  ({ entityMap }) =>
    entityMap[table] ?? {};
const listOf =
  (...tables: readonly Table[]): Body =>
  ({ entityMap }) =>
    entityListOf(entityMap, ...tables);

const send =
  (kind: string, body: Body): Correct =>
  (requestId) =>
  (record, queue) =>
    ViewTransactionService.editFailedTransactions(requestId, kind, body(record), queue);

const creation = (kind: Kind, needed: readonly Table[], ...others: readonly Table[]): Correction => ({
  tables: [...needed, ...others],
  needed,
  correct: send(kind, listOf(...needed, ...others)),
});
const record = (kind: string, table: Table, body = only(table)): Correction => ({
  tables: [table],
  correct: send(kind, body),
});
const line = (kind: Kind): Correction => ({
  tables: ['ServiceLine', 'ServiceLineAddress', 'ServiceLineText'],
  correct: send(kind, ({ entityMap }) => prepareServiceLineEntities(entityMap)),
});
const costRecord = (kind: Kind): Correction => ({
  tables: ['ServiceMiscCostLine'],
  correct: (requestId) => (cost, queue) =>
    ViewTransactionService.editFailedMiscCostTransactions(requestId, kind, cost.entityMap, queue),
});

/** The tables of a job's own record, each with a request that carries it alone. */
const OF_JOB = {
  ServiceAssignment: sendAssignment(),
  ServiceRepairNotebook: sendNotes(),
  ServiceOrderHead: sendOrderNumber,
} satisfies Partial<Record<Table, Send>>;
const ofJob = (carried: keyof typeof OF_JOB, correct: Correct): Correction => ({
  tables: Object.keys(OF_JOB) as (keyof typeof OF_JOB)[],
  carried,
  correct,
});
const report = ofJob('ServiceAssignment', send('AddServiceErrorReport', only('ServiceAssignment')));

const orderNumber: Correct =
  (requestId) =>
  ({ entityMap }, queue) =>
    ViewTransactionService.editFailedUpdateMCOTransaction(
      String(entityMap.ServiceAssignment?.PrimaryKey ?? queue.queueId),
      String(entityMap.ServiceAssignmentElement?.PrimaryKey ?? ''),
      requestId,
      entityMap.ServiceOrderHead ?? {},
      queue,
    );

const assignmentMeter: Correction = {
  tables: ['EquipmentMeter'],
  correct: (requestId) => (stored, queue) => {
    const meter: EntityRecord = stored.entityMap.EquipmentMeter ?? {};
    const row = ViewTransactionStore.getSelectedTransactionRow();
    const ofRow = row.ORREXRequestTableID === requestId ? row.ServiceAssignmentID : undefined;
    const assignmentId = String(ofRow || meter.ServiceAssignmentID || assignmentOf(stored));
    return ViewTransactionService.editFailedAssignmentMeterTransaction(assignmentId, requestId, meter, queue);
  },
};

const OPERATION = ['ServiceAssignment', 'ServiceAssignmentElement'] as const;
const ORDER = [...OPERATION, 'ServiceOrderHead'] as const;

const CORRECTIONS: Readonly<Partial<Record<Kind, Correction>>> = {
  AddOperation: { ...creation('AddOperation', OPERATION), tables: [...OPERATION, 'OperationService'] },
  AddWorkOrder: creation('AddWorkOrder', ORDER, 'ServiceOrderHeadAddress'),
  AddWorkRequest: creation('AddWorkRequest', ORDER, 'ServiceOrderHeadAddress'),
  AddMaterial: line('AddMaterial'),
  ChangeMaterial: line('ChangeMaterial'),
  AddLabor: line('AddLabor'),
  AddTravel: line('AddTravel'),
  AddMiscCost: line('AddMiscCost'),
  ChangeMiscCost: line('ChangeMiscCost'),
  ChangeInspection: record('ChangeInspection', 'ServiceAssignmentElementValue'),
  AddMeterReading: assignmentMeter,
  UpdateAssignmentMeter: assignmentMeter,
  UpdateEquipmentMeter: record('UpdateEquipmentMeterReading', 'EquipmentMeter'),
  AddServiceReport: report,
  UpdateServiceReport: report,
  UpdateServiceRepairNotebook: ofJob(
    'ServiceRepairNotebook',
    send('UpdateServiceRepairNotebook', only('ServiceRepairNotebook')),
  ),
  UpdateMCO: ofJob('ServiceOrderHead', orderNumber),
  ChangePOLine: record('ChangePOLine', 'PurchaseOrderLine'),
  AddDOLine: record('ChangeDOLine', 'DistributionOrderLine'),
  AddPackageLine: record('AddPackageLine', 'DistributionOrderLine', packageLine),
  AddTimeTransaction: record('AddTimeTransaction', 'ServiceAssignmentReportedTime'),
  UpdateTimeTransaction: record('UpdateTimeTransaction', 'ServiceAssignmentReportedTime'),
};
const COST_RECORDS: typeof CORRECTIONS = {
  AddMiscCost: costRecord('AddMiscCost'),
  ChangeMiscCost: costRecord('ChangeMiscCost'),
};

function correctionOf(transactionType: string): Correction | undefined {
  const kinds = Object.keys(TransactionType) as Kind[];
  const kind = kinds.find((key) => TransactionType[key].Value === transactionType);
  if (!kind) return undefined;
  return (IsFeatureEnabled('UseTkw402MiForMiscCost') && COST_RECORDS[kind]) || CORRECTIONS[kind];
}

/** The tables in which a change corrects a request of that kind (`Value` of a `TransactionType`), each under its own name. */
export const getSelectedEntities = (transactionType: string): Record<string, string> =>
  Object.fromEntries((correctionOf(transactionType)?.tables ?? []).map((table) => [table, table]));

/** Whether the record is shared by several kinds of requests, as a job's own is. */
export const isOfJob = (transactionType: string): boolean =>
  correctionOf(transactionType)?.carried !== undefined;

/**
 * Gives the requests that correct the failed one. `changes` are the technician's, by "Table.Column". Throws for a kind
 * that cannot be corrected, and for a record that lacks what the request needs.
 */
export function requestsOf(
  transactionType: string,
  requestId: string,
  { entityMap }: Pick<EntityUploadRecord, 'entityMap'>,
  changes: Readonly<EntityRecord>,
): [Send, ...Send[]] {
  const correction = correctionOf(transactionType);
  if (!correction) throw new RequestError('Invalid transaction type');
  const { needed = [], carried, correct } = correction;
  const missing = needed.filter((table) => !entityMap[table]?.PrimaryKey);
  if (missing.length) throw new RequestError(`Missing: ${missing.join(', ')}`);
  const changed = new Set(Object.keys(changes).map((column) => splitColumnName(column)[0]));
  const others = Object.entries(OF_JOB).flatMap(([table, sendAlone]) =>
    carried && table !== carried && changed.has(table) ? sendAlone : [],
  );
  return [correct(requestId), ...others];
}
