// A save that corrects a request which the back office has refused.
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { correctedBy } from 'tavrin-common/api/transactions/corrections';
import type { FailedRequest } from 'tavrin-common/api/transactions/failedTransactions';
import { isHeldBack } from 'tavrin-common/api/upload/senders';
import { TransactionType } from 'tavrin-common/common/constants';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import { type OpenRecord, transactionTypeOf } from '../OpenRecord';
import { ASSIGNMENT, changesOrder } from './assignment';
import { changeOf } from './changeOf';
import { FAILED } from './failedRequests';
import { endWith, type Save, type SaveEnd } from './Save';

const K = TransactionType;
const OF_ORDER: readonly string[] = [K.UpdateMCO.Value];
const OF_REPORT = [K.AddServiceReport, K.UpdateServiceReport, K.UpdateServiceRepairNotebook].map(
  ({ Value }) => Value,
);

/** Finds the failed request that a save of the job's own record corrects. One that was corrected since is no failed one. */
function ofJob(record: OpenRecord): FailedRequest | undefined {
  const kinds = changesOrder(record) ? OF_ORDER : OF_REPORT;
  const settled = ViewTransactionStore.cacheTransactionStatuses.map((mark) => mark.orrexRequestTableId);
  return record.failedRequests?.find(({ id, type }) => id && kinds.includes(type) && !settled.includes(id));
}

/** Finds the failed request of a record that was opened from its own list. */
function ofOwnRow(record: OpenRecord, entities: EntityMap): FailedRequest | undefined {
  const { table, requestStatus, transactionId } = record;
  if (requestStatus !== FAILED || !transactionId || table === ASSIGNMENT) return undefined;
  return correctedBy(changeOf(record, entities), transactionId);
}

/** Gives the request that a save of these entities corrects, wherever the record's form was opened. A draft corrects none. */
export function correctedRequest(record: OpenRecord, entities = record.current): FailedRequest | undefined {
  const { isFromTransaction, orrexRequestTableId: id } = record.route;
  if (!isFromTransaction) return ofJob(record) ?? ofOwnRow(record, entities);
  if (id && record.table && isHeldBack({ entityName: record.table, entityMap: entities })) return undefined;
  return { id, type: transactionTypeOf(record) };
}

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
