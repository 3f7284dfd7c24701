// Operations that the office has taken from the technician, and what the device still holds for them.
import { discardChanges, discardChangesOf } from 'tavrin-common/api/cancel/discardChanges';
import { dueChanges } from 'tavrin-common/api/upload/due';
import { uploadPendingChanges } from 'tavrin-common/api/uploadPendingChanges';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import {
  isRunningReport,
  ServiceAssignmentReportedTimeStatus as TimeStatus,
} from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { CachedTransaction, EntityRecord } from 'tavrin-common/common/records/uploads';
import { type ListedJob, ListedJobsLocalStorage } from 'tavrin-common/common/storage/ListedJobsLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { environment } from 'tavrin-common/core/environment';
import { steersWork, takenAway } from 'tavrin-common/services/assignments/takenAway';
import {
  type ListedElements,
  listedElements,
  type Whose,
  whoseJob,
} from 'tavrin-common/services/assignments/whoseJob';
import { EntityService } from 'tavrin-common/services/EntityService';
import { ServiceAssignmentService } from 'tavrin-common/services/ServiceAssignmentService';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';

const PAGE_SIZE = 10;

/** One entry of the server's history. An operation has one for each element that was taken away. */
interface Entry {
  readonly ServiceAssignmentID: string;
  readonly ServiceAssignmentElementID: string;
  readonly OrderNumber: string;
  readonly ServiceAssignmentNumber: string;
  /** When it was taken away, in epoch ms. Where nobody says that: until when it was certainly the technician's. */
  readonly TransactionDate: number;
}
export interface DeallocatedOperation extends Omit<Entry, 'ServiceAssignmentElementID'> {
  /** What it is about; empty where the device has never read that. */
  readonly description: string;
  /** What the server's history says of it; nothing where only this device has found that it is gone. */
  readonly entries: readonly Entry[];
  /** Its changes that wait on this device. */
  readonly changes: readonly CachedTransaction[];
}

/** Deallocations that were confirmed since the app started. The server lists them until the confirmation has arrived. */
const confirmed = new Set<string>();
const keyOf = (entry: Entry): string => `${entry.ServiceAssignmentElementID} ${entry.TransactionDate}`;

/** Reads a time that the server gives as a number or as UTC text; 0 for what is none. */
const toEpoch = (time: unknown): number =>
  Number(time) || DateUtils.utcDateTimeToEpochTime(String(time)) || 0;

const entryOf = (entry: EntityRecord): Entry => ({
  ServiceAssignmentID: String(entry.ServiceAssignmentID ?? ''),
  ServiceAssignmentElementID: String(entry.ServiceAssignmentElementID ?? ''),
  OrderNumber: String(entry.OrderNumber ?? ''),
  ServiceAssignmentNumber: String(entry.ServiceAssignmentNumber ?? ''),
  TransactionDate: toEpoch(entry.TransactionDATE),
});

/**
 * Reads the server's history page by page; only an empty page is its end. What it says of work that is still the
 * technician's, or his again, is confirmed at once. An entry of which the server does not say whose its job is comes again
 * with the next reading.
 */
async function readHistory(listed: ListedElements, screen: AbortSignal): Promise<DeallocatedOperation[]> {
  const userId = UserLocalStorage.getCrmUserId() || UserLocalStorage.userContext.get()?.User;
  if (!userId) return [];
  const entries: EntityRecord[] = [];
  for (let page = 0; !screen.aborted; page++) {
    const found = await ServiceAssignmentService.getK8DeallocationHistory(userId, page, PAGE_SIZE);
    if (!found.length) break;
    entries.push(...found);
  }
  const open = entries.map(entryOf).filter((entry) => !confirmed.has(keyOf(entry)));
  // The history goes on naming work that the office has given back since, or given out as another element.
  const whose = await Promise.all(
    open.map(({ ServiceAssignmentID: assignmentId, ServiceAssignmentElementID: elementId }) =>
      whoseJob({ assignmentId, elementId }, listed),
    ),
  );
  const isAny = (...kinds: readonly Whose['is'][]) =>
    open.filter((_, place) => kinds.includes(whose[place]?.is ?? 'NOT_KNOWN'));
  await confirmDeallocation({ entries: isAny('HIS', 'CALLED_OFF') });
  const byOperation = new Map<string, Entry[]>();
  for (const entry of isAny('LOST')) {
    const id = entry.ServiceAssignmentID.toUpperCase();
    byOperation.set(id, [...(byOperation.get(id) ?? []), entry]);
  }
  takenAway.add(...byOperation.keys());
  return Promise.all([...byOperation.values()].map(operationOf));
}

const knownJobs = (): readonly ListedJob[] =>
  ListedJobsLocalStorage.ofUser(UserLocalStorage.getCrmUserId()).get();

/** The agenda's list, as the server has it from now on. */
const listedNow = (): ListedElements =>
  listedElements(CalendarFilterStore.getFilterLayoutForTimeLogSummary()?.FilterGroupID ?? '');

/**
 * Gives the operations that the agenda or a queue has found to be lost, and still are, if something that was entered for them
 * waits here. The history need not name them: not every office keeps one, and none names what was withdrawn or deleted.
 */
export async function foundOperations(listed = listedNow()): Promise<DeallocatedOperation[]> {
  const found: DeallocatedOperation[] = [];
  for (const job of knownJobs().filter(({ assignmentId }) => takenAway.has(assignmentId))) {
    const changes = await dueChanges([job.assignmentId]);
    if (changes.every(liesAhead) || (await whoseJob(job, listed)).is !== 'LOST') continue;
    found.push({
      ServiceAssignmentID: job.assignmentId,
      OrderNumber: job.orderNumber,
      ServiceAssignmentNumber: job.operationNumber,
      description: await descriptionOf(job.assignmentId),
      TransactionDate: job.listedAt ?? environment.now(),
      entries: [],
      changes,
    });
  }
  return found;
}

/** Reads which operations were taken away: those in the history, where the office keeps one, and those found here. */
export async function readDeallocations(screen: AbortSignal): Promise<DeallocatedOperation[]> {
  const listed = listedNow();
  const hasHistory = IsFeatureEnabled('HandleCreateEventsWithExistingEntities');
  const named = hasHistory ? await readHistory(listed, screen) : [];
  const names = new Set(named.map(({ ServiceAssignmentID }) => ServiceAssignmentID.toUpperCase()));
  const found = await foundOperations(listed);
  return [...named, ...found.filter((one) => !names.has(one.ServiceAssignmentID.toUpperCase()))];
}

/** What a job is about, as the agenda has listed it, or as the server has just said when it was asked whose the job is. */
async function descriptionOf(assignmentId: string): Promise<string> {
  const listed = knownJobs().find((job) => StringUtils.equalsIgnoreCase(job.assignmentId, assignmentId));
  if (listed?.description) return listed.description;
  const job = await EntityService.get('ServiceAssignment', assignmentId, false, 'ONLY_FROM_CACHE').catch(
    () => undefined,
  );
  return String(job?.Description ?? '');
}

/** An operation is gone from the first of its entries on. */
async function operationOf(entries: readonly Entry[]): Promise<DeallocatedOperation> {
  const first = entries.reduce((one, other) => (other.TransactionDate < one.TransactionDate ? other : one));
  const id = first.ServiceAssignmentID;
  return { ...first, entries, description: await descriptionOf(id), changes: await dueChanges([id]) };
}

/** The office still takes what was reported on the work. */
export const isSendable = ({ dataForCache }: CachedTransaction): boolean => !steersWork(dataForCache);

const isDraft = (report: EntityRecord | undefined): boolean =>
  String(report?.Status) === String(TimeStatus.Draft);

/** Whether the change is a draft of time that is still to come, and waits for that. */
function liesAhead({ currentEntities }: CachedTransaction): boolean {
  const report = currentEntities?.ServiceAssignmentReportedTime;
  const end = Math.max(Number(report?.ActualStartDATE) || 0, Number(report?.ActualFinishDATE) || 0);
  return isDraft(report) && end > environment.now();
}

/** Makes the drafts among its time reports preliminary. One that still runs ends when the operation was taken away. */
async function finishDrafts({ changes, TransactionDate }: DeallocatedOperation): Promise<void> {
  for (const change of changes.filter((each) => !liesAhead(each))) {
    const { entityId, currentEntities, dataForCache } = change;
    const report = currentEntities?.ServiceAssignmentReportedTime;
    if (!report || dataForCache.isRemoved || !isDraft(report)) continue;
    const start = Number(report.ActualStartDATE);
    // Work that was begun offline after the deallocation ends where it began, and not before.
    const ActualFinishDATE = Math.max(TransactionDate, start || 0);
    const finished = { Status: TimeStatus.Preliminary, ...(isRunningReport(report) && { ActualFinishDATE }) };
    await LocalCache.upsertEntityAndMergeEntityMap({
      entityId,
      entityMap: { ServiceAssignmentReportedTime: finished },
    });
  }
}

/** Queues what is sendable, and deletes the status changes. False: something could not be queued, and all else stays. */
export async function sendChanges(operation: DeallocatedOperation): Promise<boolean> {
  await finishDrafts(operation);
  const left = await uploadPendingChanges([operation.ServiceAssignmentID], isSendable);
  if (left.length) return false;
  await deleteStatuses(operation);
  return true;
}

/** Deletes the status changes, which the office takes only from whoever has the work. */
export const deleteStatuses = ({ ServiceAssignmentID, changes }: DeallocatedOperation): Promise<void> =>
  discardChanges(
    changes.filter((change) => !isSendable(change)).map(({ entityId }) => entityId),
    ServiceAssignmentID.toUpperCase(),
  );

/** Deletes all that the office does not have yet, also what has been queued meanwhile. */
export const deleteChanges = ({ ServiceAssignmentID }: DeallocatedOperation): Promise<void> =>
  discardChangesOf(ServiceAssignmentID, false);

/** Tells the server that the technician knows, element by element. It goes into the operation's queue. */
export async function confirmDeallocation({ entries }: Pick<DeallocatedOperation, 'entries'>): Promise<void> {
  const elements = new Map(entries.map((entry) => [entry.ServiceAssignmentElementID.toUpperCase(), entry]));
  for (const { ServiceAssignmentID, ServiceAssignmentElementID } of elements.values())
    await ServiceAssignmentService.confirmInK8DeallocationHistory(
      ServiceAssignmentID,
      ServiceAssignmentElementID,
    );
  for (const entry of entries) confirmed.add(keyOf(entry));
}
