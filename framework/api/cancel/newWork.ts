// Takes back assignments and orders that were made on this device.
import { upper } from '../../common/cache/cacheDatabase';
import { LocalCache } from '../../common/cache/LocalCache';
import { isWaiting } from '../../common/cache/recordLife';
import { discardChange, removeRecord } from '../../common/cache/removeRecord';
import type { EntityUpload } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { CancelTransactionService } from '../../services/CancelTransactionService';
import { WebAPIExecutor } from '../../services/WebAPIExecutor';
import { discardChangesOf } from './discardChanges';

/** A new order: the queue that its creation waits in, and its assignments. */
interface NewWork {
  readonly orderQueueId?: string;
  readonly assignmentIds: readonly string[];
}

/** Finds the new order that an assignment came with. One that was added to an order of the server stands alone. */
async function withItsOrder(assignmentId: string): Promise<NewWork> {
  const record = await LocalCache.getEntityUpload(assignmentId);
  const orderQueueId = record?.serverHasIt === 'YES' ? '' : record?.parentQueueId;
  if (!orderQueueId) return { assignmentIds: [assignmentId] };
  const assignmentIds = (await LocalCache.getAllCachedEntitiesWithSubfilter('ServiceAssignment', []))
    .filter(
      ({ entityId, parentQueueId, entityMap: { ServiceAssignment: own } }) =>
        [parentQueueId, upper(own?.ServiceOrderHeadID)].includes(orderQueueId) &&
        StringUtils.isGUID(entityId),
    )
    .map(({ entityId }) => entityId);
  return { orderQueueId, assignmentIds: [...new Set([assignmentId.toUpperCase(), ...assignmentIds])] };
}

/**
 * Removes new work with all that was entered for it. The removal of its assignments is saved first, in one write: killed at
 * any step after that, nothing of them is sent any more, and the next start finishes this.
 *
 * The queues are emptied from the dependent ones upwards: emptied first, a parent's queue would let its children be sent.
 */
async function withdraw(
  { orderQueueId, assignmentIds }: NewWork,
  finish: (assignmentId: string) => Promise<void>,
) {
  await LocalCache.upsertEntities(
    assignmentIds.map((entityId) => ({ entityId, entityName: 'ServiceAssignment', isRemoved: true })),
  );
  for (const id of assignmentIds) await discardChangesOf(id, true);
  for (const queueId of [...assignmentIds, ...(orderQueueId ? [orderQueueId] : [])])
    await WebAPIExecutor.removeRequestInQueue(queueId, true);
  for (const id of assignmentIds) {
    await finish(id);
    await LocalCache.removeShownOnlyUploads(id);
  }
}

/** Removes a new assignment. The server is told only if something of it may have arrived there. */
const cancel = (entityId: string): Promise<void> =>
  removeRecord({ entityName: 'ServiceAssignment', entityId }, (_, write) =>
    CancelTransactionService.cancelServiceAssignmentTransactions(entityId, write.queueId, write),
  );

export const cancelAssignment = (assignmentId: string): Promise<void> =>
  withdraw({ assignmentIds: [assignmentId] }, cancel);

/** Cancels the new order that this assignment belongs to, with all its assignments. */
export const cancelWorkOrderOrWorkRequest = async (assignmentId: string): Promise<void> =>
  withdraw(await withItsOrder(assignmentId), cancel);

/** Deletes the unsent creation of an assignment or its order, with all that was entered for it. Nothing is sent. */
export const removeCachedEntities = async (assignmentId: string): Promise<void> =>
  withdraw(await withItsOrder(assignmentId), (id) => discardChange(id, id));

/** Finishes the removal of an assignment, given as it was read. That of another one of its order may have done it meanwhile. */
export async function finishRemoval({ entityId }: EntityUpload): Promise<void> {
  const record = await LocalCache.getEntityUpload(entityId);
  if (record?.isRemoved && isWaiting(record)) await cancelWorkOrderOrWorkRequest(entityId);
}
