import { announce } from 'tavrin-common/actions/announce';
import { newWorkIn } from 'tavrin-common/api/newwork/creation';
import { dueChanges } from 'tavrin-common/api/upload/due';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { typedEntries } from 'tavrin-common/common/cache/typedEntries';
import { StatusType } from 'tavrin-common/common/constants';
import { isUnsentStatus } from 'tavrin-common/common/constants/syncStatuses';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { type ListedJob, ListedJobsLocalStorage } from 'tavrin-common/common/storage/ListedJobsLocalStorage';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { confirmedNotices } from 'tavrin-common/services/assignments/confirmedNotices';
import { takenAway } from 'tavrin-common/services/assignments/takenAway';
import { isCalledOff, whoseJob } from 'tavrin-common/services/assignments/whoseJob';
import { CancelTransactionService } from 'tavrin-common/services/CancelTransactionService';
import { inGroups } from 'tavrin-common/services/executor/inGroups';
import type { AgendaRow } from '../../base/state/AgendaList';
import { type AgendaLoad, hasNewVersion, type LoadStep, textIn, type UnlistedJob } from './AgendaLoad';

const isSame = StringUtils.equalsIgnoreCase;

const CHECK = 'verifyServiceAssignmentTechnicianAllocation';

async function removeSentRecords(assignmentId: string): Promise<void> {
  await LocalCache.removeShownOnlyUploads(assignmentId);
  await typedEntries.forgetRecord(assignmentId);
  const own = await LocalCache.getEntityUpload(assignmentId);
  if (own && !isUnsentStatus(own.status)) await LocalCache.removeEntityUpload(assignmentId);
}

/** Hides the job if it has gone to someone else. Gives its status if the server says that it is still the technician's. */
async function check(job: ListedJob, { listed }: AgendaLoad): Promise<number | undefined> {
  const { assignmentId, elementId } = job;
  if (!elementId || takenAway.has(assignmentId)) return undefined;
  const own = await LocalCache.getEntityUpload(assignmentId);
  if (own && newWorkIn(own)) return undefined; // the server has yet to hear of it
  const whose = await whoseJob(job, listed);
  if (whose.is === 'NOT_KNOWN' || whose.is === 'UNTOLD')
    LoggerUtils.logZelkError(
      `ListActionCreators - ${CHECK} - Get ServiceAssignmentElement error:`,
      whose.error,
    );
  if (whose.is === 'HIS') return ParseUtils.parseInt(whose.status) || 0;
  if (whose.is !== 'LOST') return whose.is === 'CALLED_OFF' ? StatusType.CancelledNotification : undefined;
  takenAway.add(assignmentId);
  await announce(`ListActionCreators - ${CHECK} - Remove entity for assignment ID ${assignmentId}`, () =>
    removeSentRecords(assignmentId),
  );
  return undefined;
}

const jobOf = (load: AgendaLoad, row: AgendaRow): ListedJob => ({
  assignmentId: row.PrimaryKey,
  elementId: row.ServiceAssignmentElementID ?? textIn(load, row, 'elementId'),
  orderNumber: textIn(load, row, 'orderNumber'),
  operationNumber: textIn(load, row, 'operationNumber'),
  description: textIn(load, row, 'description'),
  plan: {
    start: textIn(load, row, 'plannedStart'),
    finish: textIn(load, row, 'plannedFinish'),
    address: textIn(load, row, 'address'),
  },
});

/** The plan that the technician knew of a job that the office has planned anew. */
function planBefore(load: AgendaLoad, row: AgendaRow): ListedJob['planBefore'] {
  const isNew = hasNewVersion(load, row, 'newAssignment') || hasNewVersion(load, row, 'newElement');
  if (!isNew) return undefined;
  const last = load.knownJobs.find(({ assignmentId }) => isSame(assignmentId, row.PrimaryKey));
  return last?.planBefore === undefined ? (last?.plan ?? null) : last.planBefore;
}

/** The jobs that the server does not list, but for which the device has a row or unsent changes. */
async function jobsLeftHere(load: AgendaLoad): Promise<ListedJob[]> {
  const unlisted = new Map(load.knownJobs.map((job) => [job.assignmentId.toUpperCase(), job]));
  const left: ListedJob[] = [];
  for (const row of load.rows) {
    const id = row.PrimaryKey.toUpperCase();
    if (row.HasNoFilterContent) left.push(unlisted.get(id) ?? jobOf(load, row));
    unlisted.delete(id);
  }
  for (const job of unlisted.values()) if ((await dueChanges([job.assignmentId])).length) left.push(job);
  return left;
}

const isListedAsCalledOff = (load: AgendaLoad, row: AgendaRow): boolean =>
  isCalledOff({
    element: textIn(load, row, 'status'),
    operation: row.ServiceAssignmentStatus || textIn(load, row, 'operationStatus'),
  });

/**
 * Whether the technician has confirmed that the job was called off. The list names it until the office has heard that, and a
 * kept one until it is read anew.
 */
async function isKnownAsCalledOff(load: AgendaLoad, row: AgendaRow): Promise<boolean> {
  if (!isListedAsCalledOff(load, row)) return false;
  const { assignmentId, elementId } = jobOf(load, row);
  const ids = [assignmentId, elementId];
  if (ids.some((id) => confirmedNotices.isMissingIn(load.rowsAskedAt, id))) return true;
  return (await Promise.all(ids.map(CancelTransactionService.isConfirmingCallOff))).includes(true);
}

/** Whether a listed job is somebody else's, or may be: the list lags behind the records. */
async function isListedTooLong(load: AgendaLoad, row: AgendaRow): Promise<boolean> {
  const whose = await whoseJob(jobOf(load, row), load.listed);
  return whose.is === 'LOST' || whose.is === 'NOT_KNOWN';
}

/**
 * Notes the jobs of a new list, and those that were left here. What it has needs no hiding any more, unless it was called
 * off: that is listed until the technician has confirmed it.
 */
async function noteJobs(load: AgendaLoad, left: readonly ListedJob[]): Promise<void> {
  const listed = load.rows.filter((row) => !row.HasNoFilterContent);
  const jobs = listed.map((row) => ({
    ...jobOf(load, row),
    planBefore: planBefore(load, row),
    listedAt: load.rowsAskedAt,
  }));
  ListedJobsLocalStorage.ofUser(load.crmUserId).set([...load.undecided, ...jobs, ...left]);
  const calledOff = listed.filter((row) => isListedAsCalledOff(load, row));
  takenAway.add(...calledOff.map(({ PrimaryKey }) => PrimaryKey));
  await inGroups(takenAway.get(), async (id) => {
    const row = listed.find(({ PrimaryKey }) => isSame(PrimaryKey, id));
    const isLeft = left.some(({ assignmentId }) => isSame(assignmentId, id));
    const staysHidden = row ? calledOff.includes(row) || (await isListedTooLong(load, row)) : isLeft;
    if (!staysHidden) takenAway.remove(id);
  });
}

/**
 * Finds out which of the jobs that the server no longer lists have gone to someone else, and drops the rows that such
 * jobs have because of changes on this device. `settleFoundWork` asks what becomes of the changes. What was called off goes
 * as soon as the technician has confirmed it.
 */
export const dropDeallocated: LoadStep = async (load) => {
  const left = load.kind === 'device' ? [] : await jobsLeftHere(load);
  if (!load.areRowsKept) await noteJobs(load, left);
  const unlisted: UnlistedJob[] = [];
  await inGroups(left, async (job) => {
    unlisted.push({ ...job, status: ZelkUtils.isServerUsable() ? await check(job, load) : undefined });
  });
  const areKnown = await Promise.all(load.rows.map((row) => isKnownAsCalledOff(load, row)));
  const isGone = (row: AgendaRow, index: number) =>
    areKnown[index] || (row.HasNoFilterContent && takenAway.has(row.PrimaryKey));
  return { ...load, unlisted, rows: load.rows.filter((row, index) => !isGone(row, index)) };
};
