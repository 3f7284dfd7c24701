import { discardChanges } from 'tavrin-common/api/cancel/discardChanges';
import { endOvertaken, endRunning } from 'tavrin-common/api/time/endRunning';
import { assignmentOf } from 'tavrin-common/common/cache/jobOf';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isUnderWay, StatusType } from 'tavrin-common/common/constants';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import type { ListedJob } from 'tavrin-common/common/storage/ListedJobsLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import {
  type Fate,
  type Forgotten,
  fateOfStatus,
  forgottenAs,
} from 'tavrin-common/services/assignments/fateOfStatus';
import { isCompletedByOffice, steersWork } from 'tavrin-common/services/assignments/takenAway';
import { whoseJob } from 'tavrin-common/services/assignments/whoseJob';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { type AgendaLoad, type LoadStep, textIn } from './AgendaLoad';

const isSame = StringUtils.equalsIgnoreCase;
const TOAST_MS = 10_000;
/** What the office has done to the job meanwhile: the key of the message, and its words where the server has none. */
const MESSAGES = {
  completed: [
    'MessageBox_StatusOvertaken',
    'The office has completed {0} | {1} meanwhile. Your last status there is not sent.',
  ],
  'planned anew': [
    'MessageBox_StatusOfFormerPlan',
    'The office has planned {0} | {1} anew. Your last status there is not sent. Choose it again.',
  ],
} as const;

/** Tells that a status is given up which still waited when the office had changed the job. */
function sayNotSent(load: AgendaLoad, assignmentId: string, change: Forgotten): void {
  const row = load.rows.find(({ PrimaryKey }) => isSame(PrimaryKey, assignmentId));
  const job = load.knownJobs.find((known) => isSame(known.assignmentId, assignmentId));
  const names = (['orderNumber', 'operationNumber'] as const).map(
    (column) => (row && textIn(load, row, column)) || job?.[column],
  );
  const [key, words] = MESSAGES[change];
  ToastActionCreator.displayToast(text(key, words, ...names), TOAST_MS, 'warn');
}

/** Asks about a status that is in no queue, unless the list has its work as it was. */
async function fateOf(load: AgendaLoad, change: EntityUploadRecord): Promise<Fate> {
  if (load.areRowsKept || change.updateDate >= load.rowsAskedAt) return 'ASK_LATER';
  const { PrimaryKey } = change.entityMap.ServiceAssignmentElement ?? {};
  const row = load.rows.find((each) => isSame(textIn(load, each, 'elementId'), String(PrimaryKey)));
  const isAsBefore = row && !isCompletedByOffice(textIn(load, row, 'status'));
  return isAsBefore ? 'SEND' : fateOfStatus(change, load.listed);
}

/**
 * Forgets the statuses that wait and can never reach their work, since the office has completed it or planned it anew, and
 * ends the time that runs since. All else that was entered for the job stays.
 */
export const forgetStatuses: LoadStep = async (load) => {
  if (load.kind === 'device') return load;
  const told = new Set<string>();
  for (const change of (await LocalCache.getTracesOfUploads()).filter(steersWork)) {
    const fate = forgottenAs(change) ?? (await fateOf(load, change));
    if (fate !== 'completed' && fate !== 'planned anew') continue;
    const assignmentId = assignmentOf(change);
    const { PrimaryKey, Status } = change.entityMap.ServiceAssignmentElement ?? {};
    const work = { assignmentId, elementId: String(PrimaryKey), status: StatusType.WorkApprovedByCustomer };
    // Of completed work the time ends with that, and is handed in.
    const runs = fate === 'completed' && isUnderWay(Number(Status));
    if (runs && !(await endOvertaken(work))) continue;
    await discardChanges([change.entityId]);
    if (!told.has(assignmentId)) sayNotSent(load, assignmentId, fate);
    told.add(assignmentId);
  }
  return load;
};

/**
 * Ends the time that runs by itself since a status of an element through which the technician has a job no more: the office has
 * planned that anew, and gives it to him through another one. A status that has arrived leaves nothing else that waits.
 */
export const endReplaced: LoadStep = async (load) => {
  if (load.areRowsKept) return load;
  const undecided: ListedJob[] = [];
  for (const job of load.knownJobs) {
    const rows = load.rows.filter(({ PrimaryKey }) => isSame(PrimaryKey, job.assignmentId));
    const elements = rows.map((row) => textIn(load, row, 'elementId'));
    const isListed = elements.some((id) => !id || isSame(id, job.elementId));
    if (!job.elementId || !rows.length || isListed) continue;
    const whose = await whoseJob(job, load.listed);
    if (whose.is === 'NOT_KNOWN') undecided.push(job);
    if (whose.is !== 'HIS' || isSame(whose.elementId, job.elementId)) continue;
    const [last] = await LocalCache.getMaxChangeStatusDatePerId([job], load.crmUserId);
    const start = await LocalCache.getLastStart(job.assignmentId, load.crmUserId);
    if (isUnderWay(Number(last?.Status)) && isSame(start?.elementId, job.elementId))
      await endRunning(job.assignmentId);
  }
  return { ...load, undecided };
};
