import { LocalCache } from '../../common/cache/LocalCache';
import { queueAndMark } from '../../common/cache/queueAndMark';
import { TransactionType } from '../../common/constants';
import { logged } from '../../common/device/logged';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityListItem, EntityMap, EntityUpload } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { ViewTransactionService } from '../../services/ViewTransactionService';
import { ViewTransactionStore } from '../../stores/ViewTransactionStore';
import { discardChanges } from '../cancel/discardChanges';
import { correctionOf, type Entities, isList, withStoredHours } from './correctionRequests';

/** Lays the values from before the correction over the records that they belong to. */
export function setOriginalValue(entities: EntityMap): EntityMap;
export function setOriginalValue(entities: Entities): Entities;
export function setOriginalValue(entities: Entities): Entities {
  const restored = (isOwn: (original: { TableName: string; TableID: string }) => boolean, record: object) =>
    Object.assign(
      { ...record },
      ...ViewTransactionStore.getOriginalValue()
        .filter(isOwn)
        .map(({ Value }) => Value),
    );
  if (isList(entities))
    return entities.map(
      ({ TableID, Value }): EntityListItem => ({
        TableID,
        Value: restored((one) => one.TableID === TableID, Value),
      }),
    );
  return Object.fromEntries(
    Object.entries(entities).map(([table, record = {}]) => [
      table,
      restored((one) => one.TableName === table, record),
    ]),
  );
}

/**
 * Makes the change that a correction saves. The viewer's form knows nothing of the list and the assignment that a
 * record belongs to, so a stored record takes only its content.
 */
async function changeOf(edited: EntityUpload, entities: Entities): Promise<EntityUpload> {
  const report = isList(entities) ? undefined : entities.ServiceAssignmentReportedTime;
  const entityMap = setOriginalValue({
    ...edited.entityMap,
    ...(report && { ServiceAssignmentReportedTime: withStoredHours(report) }),
  });
  const { entityId, linkEntityName, linkEntityId } = edited;
  const stored = await LocalCache.getEntityUpload(entityId);
  if (!stored?.entityName) return { ...edited, entityMap, revision: undefined };
  return { entityId, entityMap, ...(linkEntityName && { linkEntityName, linkEntityId }) };
}

/**
 * Saves the correction of a failed request and queues it. A change that never left the device has no request: it is
 * saved, and goes on waiting for its sync point.
 */
export const editTransaction = (
  requestId: string | null | undefined,
  entities: Entities,
  transactionType: string,
  edited: EntityUpload,
): Promise<void> =>
  logged('ViewTransactionAPI - editTransaction', async () => {
    const isLocal = StringUtils.isNullOrEmptyOrNULLString(requestId);
    if (isLocal && IsFeatureEnabled('AllowTechEditCacheInTransactionManager')) {
      await LocalCache.upsertEntityAndMergeEntityMap(await changeOf(edited, entities));
      return;
    }
    const correct = correctionOf(transactionType);
    await queueAndMark(await changeOf(edited, entities), (record, queue) =>
      correct({
        requestId: requestId ?? '',
        entities: isList(entities) ? setOriginalValue(entities) : entities,
        record,
        queue,
      }),
    );
  });

/** Has the server pass a failed request on once more. Resolves when that wish is queued. */
export async function resendTransaction(requestId: string): Promise<void> {
  await ViewTransactionService.resendFailedTransaction(requestId);
}

const K = TransactionType;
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
  ].map(({ Value }) => Value),
);

/** Has the server cancel a failed request, and deletes what the device keeps of a time or a cost. */
export async function deleteTransaction(
  requestId: string,
  key: string,
  transactionType: string,
): Promise<void> {
  await ViewTransactionService.deleteFailedTransaction(requestId, transactionType);
  if (key && LEAVES_A_RECORD.has(transactionType)) await discardChanges([key]);
}
