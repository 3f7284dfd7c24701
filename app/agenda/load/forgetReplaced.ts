import { discardChanges } from 'tavrin-common/api/cancel/discardChanges';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { assignmentOf } from 'tavrin-common/common/cache/overtaking';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { steersWork } from 'tavrin-common/services/assignments/takenAway';
import { type KnownJob, listedElement, whoseJob } from 'tavrin-common/services/assignments/whoseJob';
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
 * anew, and gives it to him through another one. All else that was entered for the job stays.
 */
export const forgetReplaced: LoadStep = async (load) => {
  if (load.areRowsKept) return load;
  const listed = listedElement(load.filterGroupId, load.rowsAskedAt);
  const told = new Set<string>();
  for (const change of await LocalCache.getTracesOfUploads()) {
    const elementId = String(change.entityMap.ServiceAssignmentElement?.PrimaryKey ?? '');
    const job = { assignmentId: assignmentOf(change), elementId };
    if (!steersWork(change) || !elementId || change.updateDate >= load.rowsAskedAt) continue;
    if (!isListedOtherwise(load, job)) continue;
    const whose = await whoseJob(job, listed);
    if (whose.is !== 'HIS' || isSame(whose.elementId, elementId)) continue;
    await discardChanges([change.entityId]);
    if (!told.has(job.assignmentId)) sayNotSent(load, job.assignmentId, 'planned anew');
    told.add(job.assignmentId);
  }
  return load;
};
