import { assignmentOf } from '../../common/cache/jobOf';
import { LocalCache } from '../../common/cache/LocalCache';
import { blankRecord } from '../../common/cache/mergeUpload';
import { isWaiting } from '../../common/cache/recordLife';
import { isMeter } from '../../common/cache/sharedRecords';
import {
  isRestatement,
  makesNewWork,
  ServiceAssignmentReportedTimeLineTypes,
  TransactionType,
} from '../../common/constants';
import { logged } from '../../common/device/logged';
import { mergeEntityMaps, withoutColumns } from '../../common/entities/entityMaps';
import { isHeldBack, type RefusedRequest } from '../../common/entities/standing';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityMap, EntityRecord, EntityUpload, EntityUploadRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { ViewTransactionService } from '../../services/ViewTransactionService';
import { ViewTransactionStore } from '../../stores/ViewTransactionStore';
import { discardChanges } from '../cancel/discardChanges';
import { withdrawWork } from '../cancel/newWork';
import { withNotebookKeys } from '../ServiceErrorReportAPI';
import { convertTimeValueInUnits } from '../time/timeValues';
import { sendChange } from '../upload/senders';
import { sendOtherSaveFirst } from '../upload/sendOtherSaveFirst';
import { isOfJob } from './correctionRequests';
import { queueCorrection } from './queueCorrection';
import { mapTransactionExecution, mapTransactionType } from './transactionKinds';

/** Lays the values from before the correction over the records that they belong to. */
export const setOriginalValue = (entities: EntityMap): EntityMap =>
  Object.fromEntries(
    Object.entries(entities).map(([table, record = {}]) => {
      const own = ViewTransactionStore.getOriginalValue().filter(({ TableName }) => TableName === table);
      return [table, Object.assign({ ...record }, ...own.map(({ Value }) => Value))];
    }),
  );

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

/**
 * Makes the change that a correction saves. The viewer's form knows nothing of the list and the assignment that a
 * record belongs to, so a stored record takes only its content, and what a used quantity in it takes the place of.
 */
function changeOf(edited: EntityUpload, stored: EntityUploadRecord | null): EntityUpload {
  const { entityId, linkEntityName, linkEntityId, linkEntityParams, entityMap = {}, typed } = edited;
  const { ServiceAssignmentReportedTime: report } = entityMap;
  const corrected = setOriginalValue({
    ...entityMap,
    ...(report && { ServiceAssignmentReportedTime: withStoredHours(report) }),
  });
  const told = Object.entries(corrected).flatMap(([table, record]) =>
    Object.keys(record ?? {}).map((column) => `${table}.${column}`),
  );
  if (!stored?.entityName) return withNotebookKeys({ ...edited, entityMap: corrected, revision: undefined });
  return withNotebookKeys({
    entityId,
    entityMap: mergeEntityMaps(stored.entityMap, corrected),
    known: edited.known && mergeEntityMaps(withoutColumns(stored.entityMap, told), edited.known),
    typed,
    linkEntityParams,
    ...(linkEntityName && { linkEntityName, linkEntityId }),
  });
}

/** What the save of a form corrects. */
export interface CorrectedRequest {
  /** None for a change that never left the device. */
  readonly id: string | undefined;
  /** `Value` of a `TransactionType`. */
  readonly type: string;
  /** What else was refused of the record and is settled with it. */
  readonly overtaken?: readonly RefusedRequest[];
}

/** The kind of request that sends the change, as a `Value` of `TransactionType`. */
export function requestTypeOf({ entityId, entityName = '', entityMap = {} }: EntityUpload): string {
  const dataForCache = { ...blankRecord(entityId), entityName };
  const change = { queueId: '', entityId, dataForCache, currentEntities: entityMap };
  return mapTransactionType(change).transactionType;
}

const K = TransactionType;
/** Lists what of a record's refused requests is needless once the one with this id is corrected. */
export const overtakenBy = (
  correctedId: string | undefined,
  refused: readonly RefusedRequest[],
): readonly RefusedRequest[] => refused.filter(({ id, type }) => id !== correctedId && isRestatement(type));

/**
 * Finds which of a record's refused requests a save of the whole record corrects. A draft stays on the device, and some
 * kinds cannot be corrected.
 */
export function correctedBy(
  change: EntityUpload,
  refused: readonly RefusedRequest[],
): CorrectedRequest | undefined {
  const { entityName = '', entityMap = {} } = change;
  if (isHeldBack(entityName, entityMap)) return undefined;
  const requests = refused
    .map(({ id, type = requestTypeOf(change) }) => ({ id, type }))
    .filter(({ id, type }) => id && mapTransactionExecution(type).canEdit);
  const request = requests.find(({ type }) => !isRestatement(type)) ?? requests[0];
  return request && { ...request, overtaken: overtakenBy(request.id, refused) };
}

/**
 * Saves the correction of a failed request and queues it. `changes` are the technician's, by "Table.Column": those that
 * the request can't carry follow it. A change that never left the device has no request: it is saved, and goes on
 * waiting for its sync point. What the correction has `overtaken` is given up.
 */
export const editTransaction = (
  requestId: string | null | undefined,
  transactionType: string,
  edited: EntityUpload,
  changes: Readonly<EntityRecord> = {},
  overtaken: CorrectedRequest['overtaken'] = [],
): Promise<void> =>
  logged('ViewTransactionAPI - editTransaction', async () => {
    const stored = await LocalCache.getEntityUpload(edited.entityId);
    const change = changeOf(edited, stored);
    const isLocal = StringUtils.isNullOrEmptyOrNULLString(requestId);
    if (isLocal && IsFeatureEnabled('AllowTechEditCacheInTransactionManager')) {
      await sendOtherSaveFirst(change);
      await LocalCache.upsertEntityAndMergeEntityMap({ ...change, known: undefined });
      return;
    }
    // What waits in the record of a job or a meter may need another request, and this one would mark it as sent.
    if (stored && isWaiting(stored) && (isOfJob(transactionType) || isMeter(stored)))
      await sendChange(stored);
    await queueCorrection(change, { requestId: requestId ?? '', type: transactionType, changes, overtaken });
  });

/** Has the server pass a failed request on once more. Resolves when that wish is queued. */
export async function resendTransaction(requestId: string, assignmentId?: string | null): Promise<void> {
  await ViewTransactionService.resendFailedTransaction(requestId, assignmentId);
}

/** The kinds whose record would go on showing, and counting, after its request is gone. */
const LEAVES_A_RECORD: ReadonlySet<string> = new Set(
  [
    K.AddLabor,
    K.AddTravel,
    K.AddTimeTransaction,
    K.UpdateTimeTransaction,
    K.AddMiscCost,
    K.ChangeMiscCost,
    K.DeleteMiscCost,
    K.AddMeterReading,
    K.UpdateAssignmentMeter,
    K.UpdateEquipmentMeter,
    K.UpdateAsBuiltStructureMeters,
  ].map(({ Value }) => Value),
);

/**
 * Has the server cancel a failed request, and deletes what the device keeps of a time, a cost or a reading, but no newer change.
 * One of another assignment's reading leaves this one without any. New work goes with all that was entered for it.
 */
export async function deleteTransaction(
  requestId: string,
  key: string,
  transactionType: string,
  assignmentId?: string | null,
): Promise<void> {
  if (key && makesNewWork(transactionType)) return withdrawWork(key);
  await ViewTransactionService.deleteFailedTransaction(requestId, transactionType, assignmentId);
  if (!key || !LEAVES_A_RECORD.has(transactionType)) return;
  const stored = await LocalCache.getEntityUpload(key);
  const newer = stored && isWaiting(stored) ? stored : undefined;
  if (!newer) await discardChanges([key], assignmentId || undefined);
  if (assignmentId && !(newer && StringUtils.equalsIgnoreCase(assignmentOf(newer), assignmentId)))
    await LocalCache.removeEquipmentMeterReading(assignmentId, key);
}
