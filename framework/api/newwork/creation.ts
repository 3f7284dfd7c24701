import { LocalCache } from '../../common/cache/LocalCache';
import { queueAndMarkAll, type SendAll } from '../../common/cache/queueAndMark';
import { hasRefusal, isInNoQueue, isOnItsWay } from '../../common/cache/recordLife';
import { WebApiModes } from '../../common/constants';
import type {
  EntityListItem,
  EntityUpload,
  EntityUploadRecord,
  NewWorkKind,
} from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { MultipleEntityService } from '../../services/MultipleEntityService';
import { type AllocatedAssignment, ServiceAssignmentService } from '../../services/ServiceAssignmentService';

/*
 * How a new work order, work request or operation gets to the server. Its assignments' records carry all of it:
 *
 *     records saved ──► requests queued ──► records marked ──► first statuses, notes queued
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

export const creationOf = ({ linkEntityParams }: EntityUploadRecord) =>
  linkEntityParams.creation as Creation | undefined;

/** Gives an assignment's change with the creation in it, from which `sendWaitingCreation` can send it. */
export const carrying = (change: EntityUpload, creation: Creation): EntityUpload => ({
  ...change,
  linkEntityParams: { ...change.linkEntityParams, creation },
});

/** Whether the record is an assignment that the server may not have. */
const isNewAssignment = ({ entityName, entityId, serverHasIt, isRemoved }: EntityUploadRecord): boolean =>
  entityName === 'ServiceAssignment' && StringUtils.isGUID(entityId) && serverHasIt !== 'YES' && !isRemoved;

/** What new work the record is; undefined once the server has the assignment. Those of a new order wait for its queue. */
export const newWorkIn = (record: EntityUploadRecord): NewWorkKind | undefined =>
  isNewAssignment(record) ? (record.parentQueueId ? 'order' : 'operation') : undefined;

/** Whether the record is a new assignment that is in no queue. Nothing but its creation may be sent of it. */
export const isWaitingCreation = (record: EntityUploadRecord): boolean =>
  isNewAssignment(record) && isInNoQueue(record);

/** Whether the creation of the record's assignment was refused. It holds up all else until a correction has arrived. */
export const isRefusedCreation = (record: EntityUploadRecord): boolean =>
  isNewAssignment(record) && hasRefusal(record);

/** Marks refused work whose correction is about to be queued. */
export const correctedWork = (record: EntityUploadRecord): EntityUploadRecord =>
  isRefusedCreation(record)
    ? { ...record, linkEntityParams: { ...record.linkEntityParams, isRefused: false, wasRefused: true } }
    : record;
/** Whether the creation of the record's assignment was refused, and no correction has arrived yet. */
export const isRefusedWork = (record: EntityUploadRecord): boolean =>
  isRefusedCreation(record) || (isNewAssignment(record) && record.linkEntityParams.wasRefused === true);

/** Whether the record is a new assignment whose creation is in a queue. */
export const isQueuedCreation = (record: EntityUploadRecord): boolean =>
  isNewAssignment(record) && isOnItsWay(record);

/** Queues the first status of the assignments that have none on this device. A later one must not be set back. */
export async function queueFirstStatuses(firstStatuses: Creation['firstStatuses']): Promise<void> {
  const user = UserLocalStorage.getCrmUserId() ?? null;
  const due: AllocatedAssignment[] = [];
  for (const first of firstStatuses) {
    const times = await LocalCache.getServiceAssignmentTime(first.assignmentId, first.elementId, user);
    if (!times.length) due.push(first);
  }
  await ServiceAssignmentService.updateAllTechAllocatedToDispatchStatus(due);
}

/**
 * Queues a creation and marks its saved assignments. `listOf` makes the body from the records as they are queued.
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
  await queueAndMarkAll(assignments, sendOf(first), ...others.map(sendOf));
  if (isQueued) await queueFirstStatuses(creation.firstStatuses);
}

/** Saves all records of new work in one transaction, and then queues its creation. */
export async function keepAndQueue(
  creation: Creation,
  assignments: readonly EntityUpload[],
  shown: readonly EntityUpload[] = [],
): Promise<void> {
  await LocalCache.storeEntitiesUpload([...assignments.map((one) => carrying(one, creation)), ...shown]);
  const saved = assignments.map(({ entityId }) => ({ entityId }));
  await queueCreation(creation, saved);
}
