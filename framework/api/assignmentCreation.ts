import { LocalCache } from '../common/cache/LocalCache';
import { queueAndMarkAll, type SendAll } from '../common/cache/queueAndMark';
import { isOnItsWay } from '../common/cache/recordLife';
import { StatusType, WebApiModes } from '../common/constants';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { mergeOnlyExistingPropertiesOfReferenceMap } from '../common/entities/entityMaps';
import type { EntityListItem, EntityUpload, EntityUploadRecord } from '../common/records/uploads';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { MultipleEntityService } from '../services/MultipleEntityService';
import { type AllocatedAssignment, ServiceAssignmentService } from '../services/ServiceAssignmentService';
import { recordsOf } from './entityLists';

/*
 * How a new work order, work request or operation gets to the server. Its assignments' records carry all of it:
 *
 *     records saved ──► requests queued ──► records marked ──► first statuses queued
 *           │ killed          │ killed              │ killed
 *           ▼                 ▼                     ▼
 *     queued by the next start or sync point;     queued by the next start
 *     the server takes a repeated creation
 *     as the same one
 */

interface CreationRequest {
  readonly queueId: string;
  readonly dependedQueueId?: string;
  /** "WorkOrder", "WorkRequest", or none for the assignments of an order that exists. */
  readonly path?: readonly string[];
}
export interface Creation {
  readonly entityName: string;
  /** The body of each request. Its first record is an assignment. */
  readonly list: readonly EntityListItem[];
  readonly requests: readonly [CreationRequest, ...CreationRequest[]];
  readonly firstStatuses: readonly AllocatedAssignment[];
}

const creationOf = ({ linkEntityParams }: EntityUploadRecord) =>
  linkEntityParams.creation as Creation | undefined;

/** Gives an assignment's change with the creation in it, from which `sendWaitingCreation` can send it. */
export const carrying = (change: EntityUpload, creation: Creation): EntityUpload => ({
  ...change,
  linkEntityParams: { creation },
});

/** Whether the record is a new assignment that is in no queue. Nothing but its creation may be sent of it. */
export const isWaitingCreation = (record: EntityUploadRecord): boolean =>
  Boolean(creationOf(record)) && record.serverHasIt !== 'YES' && !record.queuedRevision && !record.isRemoved;

/** Whether the record is a new assignment whose creation is in a queue. */
const isQueuedCreation = (record: EntityUploadRecord): boolean =>
  record.serverHasIt !== 'YES' && isOnItsWay(record) && !record.isRemoved;

/** Queues the first status of the assignments that have none on this device. A later one must not be set back. */
async function queueFirstStatuses(firstStatuses: Creation['firstStatuses']): Promise<void> {
  const user = UserLocalStorage.getCrmUserId() ?? null;
  const due: AllocatedAssignment[] = [];
  for (const first of firstStatuses) {
    const times = await LocalCache.getServiceAssignmentTime(first.assignmentId, first.elementId, user);
    if (!times.length) due.push(first);
  }
  await ServiceAssignmentService.updateAllTechAllocatedToDispatchStatus(due);
}

/**
 * Queues a creation and marks its saved assignments. One for another technician has none on this device. `listOf` makes
 * the body from the records as they are queued.
 */
export async function queueCreation(
  creation: Creation,
  assignments: readonly EntityUpload[],
  isRetry = false,
  listOf = (_: readonly EntityUploadRecord[]): Creation['list'] => creation.list,
): Promise<void> {
  const { entityName, requests } = creation;
  let isQueued = false;
  const sendOf =
    (request: CreationRequest): SendAll =>
    (records, carries) => {
      isQueued = true;
      const write = { ...request, carries, isRetry, mode: WebApiModes.SAVE, query: { Overwrite: true } };
      return MultipleEntityService.updateToQM(entityName, listOf(records), write);
    };
  const [first, ...others] = requests;
  if (assignments.length) await queueAndMarkAll(assignments, sendOf(first), ...others.map(sendOf));
  else for (const request of requests) await sendOf(request)([], []);
  if (isQueued) await queueFirstStatuses(creation.firstStatuses);
}

/** Gives the list with what the technician has corrected in the records since it was made. */
function withCorrections(list: Creation['list'], records: readonly EntityUploadRecord[]): EntityListItem[] {
  const stored = records.flatMap(({ entityMap }) => Object.values(entityMap));
  return list.map(({ TableID, Value }) => {
    const own = stored.find((record) => record?.PrimaryKey === Value.PrimaryKey) ?? {};
    const { record = Value } = mergeOnlyExistingPropertiesOfReferenceMap({ record: Value }, { record: own });
    return { TableID, Value: record };
  });
}

/** Queues the creation that a record carries, with the other assignments of its order, unless that was done meanwhile. */
export async function sendWaitingCreation(record: EntityUploadRecord): Promise<void> {
  const creation = creationOf(record);
  if (!creation) return;
  const ids = recordsOf(creation.list, 'ServiceAssignment').map(({ PrimaryKey }) => String(PrimaryKey));
  const stored = await Promise.all(ids.map(LocalCache.getEntityUpload));
  const waiting = stored.flatMap((one) => (one && isWaitingCreation(one) ? one : []));
  // A record that is saved again meanwhile is queued as it is then, and the body must be of that save.
  const listOf = (queued: readonly EntityUploadRecord[]) =>
    withCorrections(creation.list, [...queued, ...waiting]);
  if (waiting.length) await queueCreation(creation, waiting, true, listOf);
}

/** Queues the first status of a queued creation, unless it has one. A hand-over leaves no trace, and would be repeated. */
async function sendMissingFirstStatus(record: EntityUploadRecord): Promise<void> {
  const firstStatuses = creationOf(record)?.firstStatuses ?? [];
  await queueFirstStatuses(firstStatuses.filter(({ status }) => status !== StatusType.ToBeReasigned));
}

/** Queues what is missing of the user's creations because the app was killed. One that fails goes on waiting. */
export async function sendWaitingCreations(): Promise<void> {
  const unsent = await LocalCache.getAllCachedEntitiesWithSubfilter('ServiceAssignment', []);
  for (const record of unsent.sort((one, other) => one.revision - other.revision)) {
    try {
      if (isWaitingCreation(record)) await sendWaitingCreation(record);
      else if (isQueuedCreation(record)) await sendMissingFirstStatus(record);
    } catch (error) {
      LoggerUtils.logZelkError(`[assignmentCreation] ${record.entityId} is not queued:`, error);
    }
  }
}
