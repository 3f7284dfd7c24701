import { announce } from 'tavrin-common/actions/announce';
import { newWorkIn } from 'tavrin-common/api/newwork/creation';
import { dueChanges } from 'tavrin-common/api/uploadPendingChanges';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { typedEntries } from 'tavrin-common/common/cache/typedEntries';
import { StatusType } from 'tavrin-common/common/constants';
import { isUnsentStatus } from 'tavrin-common/common/constants/syncStatuses';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { type ListedJob, ListedJobsLocalStorage } from 'tavrin-common/common/storage/ListedJobsLocalStorage';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { takenAway } from 'tavrin-common/services/assignments/takenAway';
import {
  isCalledOff,
  type ListedElements,
  listedElements,
  type Whose,
  whoseJob,
} from 'tavrin-common/services/assignments/whoseJob';
import { isWithoutWord } from 'tavrin-common/services/executor/errorText';
import { inGroups } from 'tavrin-common/services/executor/inGroups';
import type { AgendaRow } from '../../base/state/AgendaList';
import { type AgendaLoad, type LoadStep, textIn, type UnlistedJob } from './AgendaLoad';

const CHECK = 'verifyServiceAssignmentTechnicianAllocation';

async function removeSentRecords(assignmentId: string): Promise<void> {
  await LocalCache.removeShownOnlyUploads(assignmentId);
  await typedEntries.forgetRecord(assignmentId);
  const own = await LocalCache.getEntityUpload(assignmentId);
  if (own && !isUnsentStatus(own.status)) await LocalCache.removeEntityUpload(assignmentId);
}

/** Hides the job if it has gone to someone else. Gives its status if the server says that it is still the technician's. */
async function check(job: ListedJob, listed: ListedElements): Promise<number | undefined> {
  const { assignmentId, elementId } = job;
  if (!elementId || takenAway.has(assignmentId)) return undefined;
  const own = await LocalCache.getEntityUpload(assignmentId);
  if (own && newWorkIn(own)) return undefined; // the server has yet to hear of it
  const whose = await whoseJob(job, listed);
  if (whose.is === 'NOT_KNOWN')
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
});

/** The jobs that the server does not list, but for which the device has a row or unsent changes. */
async function jobsLeftHere(load: AgendaLoad, known: readonly ListedJob[]): Promise<ListedJob[]> {
  const unlisted = new Map(known.map((job) => [job.assignmentId.toUpperCase(), job]));
  const left: ListedJob[] = [];
  for (const row of load.rows) {
    const id = row.PrimaryKey.toUpperCase();
    if (row.HasNoFilterContent) left.push(unlisted.get(id) ?? jobOf(load, row));
    unlisted.delete(id);
  }
  for (const job of unlisted.values()) if ((await dueChanges([job.assignmentId])).length) left.push(job);
  return left;
}

/**
 * Finds out which of the jobs that the server no longer lists have gone to someone else, and drops the rows that such
 * jobs have because of changes on this device. `settleFoundWork` asks what becomes of the changes.
 */
export const dropDeallocated: LoadStep = async (load) => {
  const known = ListedJobsLocalStorage.ofUser(load.crmUserId);
  const ofServer = listedElements(load.filterGroupId, load.rowsAskedAt);
  const left = load.kind === 'device' ? [] : await jobsLeftHere(load, known.get());
  if (!load.areRowsKept) {
    const listed = load.rows.filter((row) => !row.HasNoFilterContent);
    const listedAt = load.rowsAskedAt;
    known.set([...load.undecided, ...listed.map((row) => ({ ...jobOf(load, row), listedAt })), ...left]);
    // An assignment that the server lists again, or of which nothing is left here, needs no hiding any more. One that was
    // called off is listed until the technician has confirmed that, and one that was given away until the list has caught up.
    const calledOff = listed.filter((row) =>
      isCalledOff({
        element: textIn(load, row, 'status'),
        operation: row.ServiceAssignmentStatus || textIn(load, row, 'operationStatus'),
      }),
    );
    const gone = left.map(({ assignmentId }) => assignmentId).filter(takenAway.has);
    const doubted = listed
      .map((row) => jobOf(load, row))
      .filter(({ assignmentId }) => takenAway.has(assignmentId));
    const whose = await Promise.all(doubted.map((job) => whoseJob(job, ofServer)));
    const isLost = (one: Whose | undefined): boolean =>
      one?.is === 'LOST' || (one?.is === 'NOT_KNOWN' && isWithoutWord(one.error));
    const lost = doubted.filter((_, place) => isLost(whose[place])).map(({ assignmentId }) => assignmentId);
    takenAway.set([...gone, ...lost, ...calledOff.map(({ PrimaryKey }) => PrimaryKey)]);
  }
  const unlisted: UnlistedJob[] = [];
  await inGroups(left, async (job) => {
    unlisted.push({ ...job, status: ZelkUtils.isServerUsable() ? await check(job, ofServer) : undefined });
  });
  const isGone = (row: AgendaRow) => row.HasNoFilterContent && takenAway.has(row.PrimaryKey);
  return { ...load, unlisted, rows: load.rows.filter((row) => !isGone(row)) };
};
