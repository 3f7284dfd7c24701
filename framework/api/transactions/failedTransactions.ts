import { LocalCache } from '../../common/cache/LocalCache';
import { TransactionStatus, type TransactionType } from '../../common/constants';
import { isNews } from '../../common/entities/news';
import { type RefusedRequest, standingOf } from '../../common/entities/standing';
import type { AssignmentSummary } from '../../common/storage/LeftPanelLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { askedAtOf, asOldAs, noteAskedAt } from '../../core/read/answerOrigin';
import type { ReadMode } from '../../core/types';
import { type TransactionsOfOperation, ViewTransactionService } from '../../services/ViewTransactionService';
import { ViewTransactionStore } from '../../stores/ViewTransactionStore';
import { getTransactionTypeValue } from './transactionKinds';

/** A refused request as the server's log tells of it. */
export interface LoggedRefusal extends RefusedRequest {
  readonly type: string;
  readonly assignmentId: string | null;
}

/**
 * Lists the requests of an operation that the server's log has as failed, with the time of that log. Rejects when it cannot
 * be read.
 */
export async function failedRequestsOf(
  query: TransactionsOfOperation,
  mode?: ReadMode,
): Promise<LoggedRefusal[]> {
  const log = await ViewTransactionService.getTransactionsOfOperation(query, mode);
  const failed = (log.TransactionList ?? [])
    .filter(({ RequestStatus }) => RequestStatus === TransactionStatus.failed.value)
    .map(({ ORREXRequestTableID: id, TransactionType: type, TableID, ServiceAssignmentID, Key: key }) => ({
      key,
      id: id ?? undefined,
      type: getTransactionTypeValue(type, TableID, ServiceAssignmentID),
      assignmentId: ServiceAssignmentID,
    }));
  return noteAskedAt(failed, askedAtOf(log));
}

/** The numbers by which the log knows a job, and what its row in the agenda tells of its last request. */
export type LoggedJob = Pick<
  AssignmentSummary,
  'serviceAssignmentID' | 'requestStatus' | 'workOrderNo' | 'workOrderOperationNo' | 'internalOrderNumber'
>;

/** Lists what the office has refused of a job and its records, and nobody has mended since. Where the log cannot be read, the copy of it counts. */
export async function refusalsOfJob(job: LoggedJob, mode?: ReadMode): Promise<readonly LoggedRefusal[]> {
  const operation = {
    orderNumber: String(job.workOrderNo ?? ''),
    operationNumber: String(job.workOrderOperationNo ?? ''),
    internalOrderNumber: String(job.internalOrderNumber ?? ''),
  };
  const refused = await failedRequestsOf(operation, mode)
    .catch(() => failedRequestsOf(operation, 'ONLY_FROM_CACHE'))
    .catch(() => []);
  const settled = ViewTransactionStore.cacheTransactionStatuses
    .filter(({ markedAt }) => markedAt > askedAtOf(refused))
    .map(({ orrexRequestTableId }) => orrexRequestTableId);
  return refused.filter(
    ({ id = '', assignmentId }) =>
      !settled.includes(id) &&
      // A new operation has no number, and is found with all others of its order.
      (!assignmentId || StringUtils.equalsIgnoreCase(assignmentId, job.serviceAssignmentID)),
  );
}

/**
 * Lists the same for a save, which waits for no server: if the job's row tells of a refusal, the log was read and kept when
 * the job was opened. Of a refusal that this device has not heard of yet nothing is known: the save is an ordinary one, and
 * the refused request stays.
 */
export const knownRefusals = async (job: LoggedJob | null | undefined): Promise<readonly LoggedRefusal[]> =>
  job && isRefused(job) ? refusalsOfJob(job, 'KEPT_FIRST') : [];
export const isRefused = ({ requestStatus }: LoggedJob): boolean =>
  String(requestStatus) === TransactionStatus.failed.id;

/** Lists what the office has refused of a job's record. Some lists name the requests of their rows; the log has them all. */
export const refusalsOf = async (
  key: string,
  ofRow: readonly RefusedRequest[],
  job: LoggedJob | null | undefined,
): Promise<readonly RefusedRequest[]> =>
  ofRow.some(({ id }) => id)
    ? ofRow
    : (await knownRefusals(job)).filter((refusal) => StringUtils.equalsIgnoreCase(refusal.key, key));

/** Whether the device has sent a change of the request's record that the log, read at `askedAt`, cannot know of. */
async function isCorrected({ key }: RefusedRequest, askedAt: number): Promise<boolean> {
  const stored = key ? await LocalCache.getEntityUpload(key) : null;
  if (!stored || !isNews(stored, askedAt)) return false;
  const { change } = standingOf(stored);
  return change === undefined || change === 'ON ITS WAY';
}

/** Lists the failed requests of an operation that nobody has corrected since, with the time of the log. Rejects as it does. */
export async function uncorrectedRequestsOf(
  query: TransactionsOfOperation,
  mode?: ReadMode,
): Promise<readonly LoggedRefusal[]> {
  const failed = await failedRequestsOf(query, mode);
  const corrected = await Promise.all(failed.map((request) => isCorrected(request, askedAtOf(failed))));
  return asOldAs(
    failed,
    failed.filter((_, index) => !corrected[index]),
  );
}

/** Whether a request of one of these kinds has failed and was not corrected since. Rejects when the log cannot be read. */
export const hasFailedTransaction = async (
  kinds: readonly TransactionType[],
  query: TransactionsOfOperation,
): Promise<boolean> =>
  (await uncorrectedRequestsOf(query)).some(({ type }) => kinds.some(({ Value }) => Value === type));
