// The request that corrects each kind of failed transaction.

import { assignmentOf } from '../../common/cache/overtaking';
import {
  ServiceAssignmentReportedTimeLineTypes,
  type TableIDs,
  TransactionType,
} from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type {
  EntityListItem,
  EntityMap,
  EntityRecord,
  EntityUploadRecord,
} from '../../common/records/uploads';
import { RequestError } from '../../core/errors';
import { type CorrectionQueue, ViewTransactionService } from '../../services/ViewTransactionService';
import { readEntityList } from '../../stores/detail/entityList';
import { ViewTransactionStore } from '../../stores/ViewTransactionStore';
import { packageLine } from '../EntityAPI';
import { entityListOf } from '../entityLists';
import { convertTimeValueInUnits } from '../time/timeValues';

/** What a form hands over: a list for orders, operations and lines, otherwise the records by table. */
export type Entities = readonly EntityListItem[] | EntityMap;

export interface Correction {
  readonly requestId: string;
  readonly entities: Entities;
  /** The pending record as it is stored; it supplies what `entities` lacks. */
  readonly record: EntityUploadRecord;
  readonly queue: CorrectionQueue;
}
/** Queues a correction and gives the id of its event. */
export type Correct = (correction: Correction) => Promise<string>;
type Body = (correction: Correction) => EntityRecord | readonly EntityListItem[];

export const isList = (entities: Entities): entities is readonly EntityListItem[] => Array.isArray(entities);

const byTable = (entities: Entities): EntityMap =>
  isList(entities) ? readEntityList(entities, null) : entities;

function recordOf({ entities, record }: Correction, table: string): EntityRecord {
  const given = byTable(entities)[table];
  return given && Object.keys(given).length ? given : (record.entityMap[table] ?? {});
}

const asGiven: Body = ({ entities }) => entities;
const only =
  (table: string): Body =>
  (correction) =>
    recordOf(correction, table);
/** Lists these tables in this order; the list is empty when one of them is missing. */
const allOf =
  (...tables: (keyof typeof TableIDs)[]): Body =>
  ({ entities }) => {
    const list = entityListOf(byTable(entities), ...tables);
    return list.length === tables.length ? list : [];
  };

const OPERATION = ['ServiceAssignment', 'ServiceAssignmentElement'] as const;
const ORDER = [...OPERATION, 'ServiceOrderHead', 'ServiceOrderHeadAddress'] as const;

const HOURS_COLUMN: Readonly<Record<number, string>> = {
  [ServiceAssignmentReportedTimeLineTypes.LaborByHours]: 'LaborRunTimeHrs',
  [ServiceAssignmentReportedTimeLineTypes.TravelByHours]: 'TravelTimeHrs',
};
/** Turns the hours of a time report from the form's "1.30" into the 1.5 that is stored and sent. A number is stored hours already. */
export function withStoredHours(report: EntityRecord): EntityRecord {
  const column = HOURS_COLUMN[Number(report.TimeReportLineType)];
  if (!column || typeof report[column] !== 'string') return report;
  return { ...report, [column]: convertTimeValueInUnits(report[column]) };
}
/** The record has the report with its hours converted. */
const timeReport: Body = ({ record }) => record.entityMap.ServiceAssignmentReportedTime ?? {};

const send =
  (kind: string, body: Body): Correct =>
  (correction) =>
    ViewTransactionService.editFailedTransactions(
      correction.requestId,
      kind,
      body(correction),
      correction.queue,
    );

const miscCost =
  (kind: string): Correct =>
  (correction) => {
    if (!IsFeatureEnabled('UseTkw402MiForMiscCost')) return send(kind, asGiven)(correction);
    const line = { ServiceMiscCostLine: recordOf(correction, 'ServiceMiscCostLine') };
    return ViewTransactionService.editFailedMiscCostTransactions(
      correction.requestId,
      kind,
      line,
      correction.queue,
    );
  };

const assignmentMeter: Correct = (correction) => {
  const { requestId, record, queue } = correction;
  const meter = recordOf(correction, 'EquipmentMeter');
  const row = ViewTransactionStore.getSelectedTransactionRow();
  const ofRow = row.ORREXRequestTableID === requestId ? row.ServiceAssignmentID : undefined;
  const assignmentId = String(ofRow || meter.ServiceAssignmentID || assignmentOf(record));
  return ViewTransactionService.editFailedAssignmentMeterTransaction(assignmentId, requestId, meter, queue);
};

const orderNumber: Correct = (correction) =>
  ViewTransactionService.editFailedUpdateMCOTransaction(
    String(recordOf(correction, 'ServiceAssignment').PrimaryKey ?? correction.queue.queueId),
    String(recordOf(correction, 'ServiceAssignmentElement').PrimaryKey ?? ''),
    correction.requestId,
    recordOf(correction, 'ServiceOrderHead'),
    correction.queue,
  );

const CORRECTIONS: Readonly<Partial<Record<keyof typeof TransactionType, Correct>>> = {
  AddOperation: send('AddOperation', allOf(...OPERATION)),
  AddWorkOrder: send('AddWorkOrder', allOf(...ORDER)),
  AddWorkRequest: send('AddWorkRequest', allOf(...ORDER)),
  AddMaterial: send('AddMaterial', asGiven),
  ChangeMaterial: send('ChangeMaterial', asGiven),
  AddLabor: send('AddLabor', asGiven),
  AddTravel: send('AddTravel', asGiven),
  AddMiscCost: miscCost('AddMiscCost'),
  ChangeMiscCost: miscCost('ChangeMiscCost'),
  ChangeInspection: send('ChangeInspection', only('ServiceAssignmentElementValue')),
  AddMeterReading: assignmentMeter,
  UpdateAssignmentMeter: assignmentMeter,
  UpdateEquipmentMeter: send('UpdateEquipmentMeterReading', only('EquipmentMeter')),
  AddServiceReport: send('AddServiceErrorReport', only('ServiceAssignment')),
  UpdateServiceReport: send('AddServiceErrorReport', only('ServiceAssignment')),
  UpdateServiceRepairNotebook: send('UpdateServiceRepairNotebook', only('ServiceRepairNotebook')),
  UpdateMCO: orderNumber,
  ChangePOLine: send('ChangePOLine', only('PurchaseOrderLine')),
  AddDOLine: send('ChangeDOLine', only('DistributionOrderLine')),
  AddPackageLine: send('AddPackageLine', ({ record }) => packageLine(record)),
  AddTimeTransaction: send('AddTimeTransaction', timeReport),
  UpdateTimeTransaction: send('UpdateTimeTransaction', timeReport),
};

/** Finds the correction for the `Value` of a `TransactionType`. Throws for a kind that cannot be corrected. */
export function correctionOf(transactionType: string): Correct {
  const kinds = Object.keys(TransactionType) as (keyof typeof TransactionType)[];
  const kind = kinds.find((key) => TransactionType[key].Value === transactionType);
  const correct = kind && CORRECTIONS[kind];
  if (!correct) throw new RequestError('Invalid transaction type');
  return correct;
}
