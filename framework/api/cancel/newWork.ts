// Takes back work that was made on this device: it is still here, on its way, or the office has refused it.
import { upper } from '../../common/cache/cacheDatabase';
import { LocalCache } from '../../common/cache/LocalCache';
import { blankRecord } from '../../common/cache/mergeUpload';
import { isWaiting } from '../../common/cache/recordLife';
import { removeRecord } from '../../common/cache/removeRecord';
import { makesNewWork } from '../../common/constants';
import { getString } from '../../common/facts/texts';
import type { EntityUpload, EntityUploadRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { CancelTransactionService } from '../../services/CancelTransactionService';
import { ViewTransactionService } from '../../services/ViewTransactionService';
import { WebAPIExecutor } from '../../services/WebAPIExecutor';
import { COST_RECORD } from '../costs/readCosts';
import { entityRemoveInTvrCore } from '../lines/sendLine';
import { entriesOf, isOpenReport, nameOf } from '../newwork/enteredFor';
import { ServiceMiscCostLineAPI } from '../ServiceMiscCostLineAPI';
import { REPORT } from '../time/readReports';
import { removeReport } from '../time/removeReport';
import { jobOnAgenda, refusalsOfJob } from '../transactions/failedTransactions';
import { discardChangesOf } from './discardChanges';

/** Whether the server has a job. Nothing that was entered for it arrives before that: until then there is nothing to ask for. */
const hasArrived = ({ serverHasIt }: EntityUploadRecord): boolean => serverHasIt === 'YES';

/** Whether the office has accepted new work, or is asked once more. Without a network the log of its job tells, as it was read. */
async function isAccepted(work: EntityUploadRecord): Promise<boolean> {
  if (!hasArrived(work)) return false;
  const refused = await refusalsOfJob(jobOnAgenda(work.entityId) ?? { serviceAssignmentID: work.entityId });
  return !refused.some(({ type }) => makesNewWork(type));
}

/**
 * Reads the jobs that go with new work, its own first: all of the new order that it came with, but for those that the office has
 * accepted. One that was added to an order stands alone. Rejects with what to say once the office has accepted the work itself.
 */
export async function withItsOrder(assignmentId: string): Promise<readonly EntityUploadRecord[]> {
  const own = (await LocalCache.getEntityUpload(assignmentId)) ?? blankRecord(upper(assignmentId));
  const jobs = await LocalCache.getAllCachedEntitiesWithSubfilter('ServiceAssignment', [], 0);
  const isOther = (job: EntityUploadRecord): boolean =>
    own.parentQueueId !== '' &&
    job.entityId !== own.entityId &&
    StringUtils.isGUID(job.entityId) &&
    [job.parentQueueId, upper(job.entityMap.ServiceAssignment?.ServiceOrderHeadID)].includes(
      own.parentQueueId,
    );
  const all = [own, ...jobs.filter(isOther)];
  const areAccepted = await Promise.all(all.map(isAccepted));
  const why = 'The office has this job by now. Only the office can call it off.';
  if (areAccepted[0]) throw new Error(getString('MessageBox_OfficeHasJob', why));
  return all.filter((_, index) => !areAccepted[index]);
}

export const titleOf = ({ entityMap }: EntityUploadRecord): string =>
  `"${entityMap.ServiceAssignment?.Description ?? ''}"`;

/** What removes the records that a technician can remove from a job. */
const REMOVALS: Readonly<Partial<Record<string, (change: EntityUpload) => Promise<void>>>> = {
  [REPORT]: removeReport,
  [COST_RECORD]: ServiceMiscCostLineAPI.entityRemove,
  ServiceLine: entityRemoveInTvrCore,
};

const isRemovable = (entry: EntityUploadRecord): boolean =>
  entry.entityName === REPORT ? isOpenReport(entry) : entry.entityName in REMOVALS;

/** Says what goes with new work beside what was entered for it, and what of that stays at the office. */
export async function whatGoesAlong(assignmentId: string): Promise<string> {
  const jobs = await withItsOrder(assignmentId);
  const entries = await Promise.all(jobs.filter(hasArrived).map(({ entityId }) => entriesOf(entityId)));
  const staying = entries.flatMap(({ sent }) => sent.filter((entry) => !isRemovable(entry)));
  const says = (key: string, words: string, names: readonly string[]) =>
    names.length ? [getString(key, words, names.join(', '))] : [];
  return [
    ...says('MessageBox_GoesWithOrder', 'These jobs of its order go too: {0}.', jobs.slice(1).map(titleOf)),
    ...says('MessageBox_StaysAtOffice', 'This stays at the office: {0}.', staying.map(nameOf)),
  ].join(' ');
}

/** Gives up what the office has refused of a job's entries. Once these are removed, that passes for mended. */
export async function giveUpEntries(assignmentId: string): Promise<void> {
  for (const { id, type } of await refusalsOfJob({ serviceAssignmentID: assignmentId }))
    if (id && !makesNewWork(type)) await ViewTransactionService.deleteFailedTransaction(id, type);
}

async function removeEntries(assignmentId: string): Promise<void> {
  await giveUpEntries(assignmentId);
  const { unsent, sent } = await entriesOf(assignmentId);
  // What is on its way would arrive after it was discarded. A removal follows it.
  for (const { entityId, entityName, entityMap } of [...unsent, ...sent].filter(isRemovable))
    await REMOVALS[entityName]?.({ entityId, entityName, entityMap });
}

/** Gives up new work. The server is told only if it may have heard of it. */
export const giveUp = (assignmentId: string): Promise<void> =>
  removeRecord({ entityName: 'ServiceAssignment', entityId: assignmentId }, async ({ entityId }, write) => {
    const refused = await refusalsOfJob({ serviceAssignmentID: entityId });
    const creation = refused.find(({ type }) => makesNewWork(type));
    return creation?.id
      ? ViewTransactionService.deleteFailedTransaction(creation.id, creation.type, entityId, write)
      : CancelTransactionService.cancelServiceAssignmentTransactions(entityId, write.queueId, write);
  });

/**
 * Takes back new work, and the jobs of its order, with all that was entered for them. Their removal is saved first, in one write:
 * killed at any step after that, nothing of them is sent any more, and the next start finishes this.
 *
 * The queues are emptied from the dependent ones upwards: emptied first, a parent's queue would let its children be sent.
 */
export async function withdrawWork(assignmentId: string): Promise<void> {
  const jobs = await withItsOrder(assignmentId);
  const ids = jobs.map(({ entityId }) => entityId);
  const entityName = 'ServiceAssignment';
  await LocalCache.upsertEntities(ids.map((entityId) => ({ entityId, entityName, isRemoved: true })));
  for (const { entityId } of jobs.filter(hasArrived)) await removeEntries(entityId);
  for (const id of ids) await discardChangesOf(id, true);
  for (const queueId of [...ids, jobs[0]?.parentQueueId])
    if (queueId) await WebAPIExecutor.removeRequestInQueue(queueId, true);
  for (const id of ids) {
    await giveUp(id);
    await LocalCache.removeShownOnlyUploads(id);
  }
}

/**
 * Finishes the removal of an assignment, given as it was read. That of another one of its order may have done it meanwhile. What
 * the office had refused, and has accepted since, stays: until the server can tell, the removal waits.
 */
export async function finishRemoval({ entityId }: EntityUpload): Promise<void> {
  const record = await LocalCache.getEntityUpload(entityId);
  if (!record?.isRemoved || !isWaiting(record)) return;
  if (hasArrived(record)) await ViewTransactionService.getAllFailed('ONLY_FROM_NETWORK');
  await ((await isAccepted(record)) ? LocalCache.removeEntityUpload : withdrawWork)(entityId);
}
