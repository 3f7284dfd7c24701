import { discardChanges } from 'tavrin-common/api/cancel/discardChanges';
import { endRunning } from 'tavrin-common/api/time/endRunning';
import { assignmentOf } from 'tavrin-common/common/cache/jobOf';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isUnderWay } from 'tavrin-common/common/constants';
import { type ListedJob, ListedJobsLocalStorage } from 'tavrin-common/common/storage/ListedJobsLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { steersWork } from 'tavrin-common/services/assignments/takenAway';
import { type KnownJob, whoseJob } from 'tavrin-common/services/assignments/whoseJob';
import { type AgendaLoad, type LoadStep, textIn } from './AgendaLoad';
import { sayNotSent } from './sayNotSent';

const isSame = StringUtils.equalsIgnoreCase;

/** Whether the list has the job, but through another element. */
function isListedOtherwise(load: AgendaLoad, { assignmentId, elementId }: KnownJob): boolean {
  const elements = load.rows
    .filter(({ PrimaryKey }) => isSame(PrimaryKey, assignmentId))
    .map((row) => textIn(load, row, 'elementId'));
  return elements.length > 0 && elements.every((id) => id && !isSame(id, elementId));
}

/**
 * Forgets the statuses that wait for an element through which the technician has a job no more: the office has planned that
 * anew, and gives it to him through another one. Time that runs by itself since a status there ends. All else that was
 * entered for the job stays.
 */
export const forgetReplaced: LoadStep = async (load) => {
  if (load.areRowsKept) return load;
  async function isReplaced(job: KnownJob): Promise<boolean | 'NOT_KNOWN'> {
    if (!job.elementId || !isListedOtherwise(load, job)) return false;
    const whose = await whoseJob(job, load.listed);
    if (whose.is === 'HIS') return !isSame(whose.elementId, job.elementId);
    return whose.is === 'NOT_KNOWN' && whose.is;
  }
  // The jobs as the last load has listed them: a status that has arrived leaves nothing that waits.
  const undecided: ListedJob[] = [];
  for (const job of ListedJobsLocalStorage.ofUser(load.crmUserId).get()) {
    const answer = await isReplaced(job);
    if (answer === 'NOT_KNOWN') undecided.push(job);
    if (answer !== true) continue;
    const [last] = await LocalCache.getMaxChangeStatusDatePerId([job], load.crmUserId);
    const start = await LocalCache.getLastStart(job.assignmentId, load.crmUserId);
    if (isUnderWay(Number(last?.Status)) && isSame(start?.elementId, job.elementId))
      await endRunning(job.assignmentId);
  }
  const told = new Set<string>();
  for (const change of await LocalCache.getTracesOfUploads()) {
    const elementId = String(change.entityMap.ServiceAssignmentElement?.PrimaryKey ?? '');
    const job = { assignmentId: assignmentOf(change), elementId };
    if (!steersWork(change) || change.updateDate >= load.rowsAskedAt) continue;
    if ((await isReplaced(job)) !== true) continue;
    await discardChanges([change.entityId]);
    if (!told.has(job.assignmentId)) sayNotSent(load, job.assignmentId, 'planned anew');
    told.add(job.assignmentId);
  }
  return { ...load, undecided };
};
