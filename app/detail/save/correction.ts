// A save that corrects a request which the back office has refused.
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { mapTransactionExecution, mapTransactionType } from 'tavrin-common/api/transactions/transactionKinds';
import { isHeldBack } from 'tavrin-common/api/upload/senders';
import { blankRecord } from 'tavrin-common/common/cache/mergeUpload';
import { TransactionStatus } from 'tavrin-common/common/constants';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { type OpenRecord, transactionTypeOf } from '../OpenRecord';
import { changeOf } from './changeOf';
import { endWith, type Save, type SaveEnd } from './Save';

interface FailedRequest {
  /** None for a change that never left the device. */
  readonly id: string | undefined;
  /** `Value` of a `TransactionType`. */
  readonly type: string;
}

/** Finds the failed request of a record that was opened from its own list. A job's row names that of any of its records. */
function ofOwnRow(record: OpenRecord, entities: EntityMap): FailedRequest | undefined {
  const { table, requestStatus, transactionId } = record;
  if (
    requestStatus !== Number(TransactionStatus.failed.id) ||
    !transactionId ||
    table === 'ServiceAssignment'
  )
    return undefined;
  const { entityId, entityName = '' } = changeOf(record, entities);
  const dataForCache = { ...blankRecord(entityId), entityName };
  const { transactionType: type } = mapTransactionType({
    queueId: '',
    entityId,
    dataForCache,
    currentEntities: entities,
  });
  // A draft stays on the device.
  const isCorrected =
    mapTransactionExecution(type).canEdit && !isHeldBack({ entityName, entityMap: entities });
  return isCorrected ? { id: transactionId, type } : undefined;
}

/** Gives the request that a save of these entities corrects, wherever the record's form was opened. */
export const correctedRequest = (record: OpenRecord, entities = record.current): FailedRequest | undefined =>
  record.route.isFromTransaction
    ? { id: record.route.orrexRequestTableId, type: transactionTypeOf(record) }
    : ofOwnRow(record, entities);

/** Saves the record as the correction of its failed request, and queues that at once. */
export async function correctTransaction(
  { record, entities }: Save,
  { id, type }: FailedRequest,
): Promise<SaveEnd> {
  const outcome = await ViewTransactionActionCreator.editTransaction(
    id,
    type,
    changeOf(record, entities),
    record.changes,
  );
  return endWith(record, outcome, record.route.isFromTransaction ? 'leave' : 'saved');
}
