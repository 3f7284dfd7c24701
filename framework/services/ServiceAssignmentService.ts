import { LocalCache } from '../common/cache/LocalCache';
import { queueAndMark } from '../common/cache/queueAndMark';
import type { StatusTimeToKeep } from '../common/cache/statusTimes';
import { NO_EVENT_ID, StatusType, TableIDs, WebApiModes } from '../common/constants';
import { DateUtils } from '../common/dates/DateUtils';
import { LoggerUtils } from '../common/device/LoggerUtils';
import type { EntityMap, EntityRecord, EntityUpload } from '../common/records/uploads';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { UuidGenerator } from '../common/utils/UuidGenerator';
import { environment } from '../core/environment';
import { RequestError } from '../core/errors';
import { isStoredRecord } from './answerForms';
import { type StatusBody, type StatusChange, statusChangeBody } from './assignments/statusChange';
import { EntityService } from './EntityService';
import { type About, type QueuedRequest, queueRequest } from './executor/queueRequest';
import { address, type Carrying, type EntityWrite, type Query, queueWrite } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

/** An assignment that the technician has got and whose new status is sent at once. */
export interface AllocatedAssignment extends StatusChange {
  readonly queueId: string;
  readonly parentQueueId?: string;
  readonly filterGroupId?: string;
}

/** An allocated assignment whose new status is queued. */
export interface DispatchedAssignment extends AllocatedAssignment {
  /** The key of the record that says who set the status when. */
  readonly assignmentTimeID: string;
  readonly eventId: string;
}
/** A record to keep. With `change` it becomes that status change, and holds what the lists show meanwhile. */
export interface KeptRecord {
  readonly record: EntityUpload;
  readonly change?: StatusChange;
}

const { UPDATE_WITHOUT_CACHE, SAVE } = WebApiModes;

const sendStatus = (body: unknown, write: EntityWrite): Promise<string> =>
  queueWrite(['ServiceAssignment', 'UpdateMultiple', 'Status'], body, {
    ...write,
    mode: UPDATE_WITHOUT_CACHE,
  });

/** Queues an operation without a body in the assignment's queue. */
const order = (
  kind: About['kind'],
  operation: string,
  assignmentId: string,
  isRetry: boolean,
  { carries }: Carrying,
): Promise<string> =>
  queueWrite(['ServiceAssignment', 'Update', operation], undefined, {
    about: { kind, assignmentId },
    queueId: assignmentId,
    mode: UPDATE_WITHOUT_CACHE,
    isRetry,
    carries,
    query: { ServiceAssignmentID: assignmentId },
  });

/** The record that the server holds now; null when it has none. The queue asks, and waits for the answer. */
const readNow = (urlResource: string, data: Query): Promise<EntityRecord | null> =>
  WebAPIExecutor.getRequest({
    urlResource,
    data,
    zelk: { mode: 'WAIT_FOR_NETWORK', persistInCache: false, isWellFormed: isStoredRecord },
  });

const statusTime = (
  { assignmentId, elementId, status, date, isRevert }: StatusChange,
  timeId: string,
): StatusTimeToKeep => {
  const time = DateUtils.epochTimeToUTCDateTime(date);
  return [timeId, assignmentId, elementId, UserLocalStorage.getCrmUserId() ?? '', status, time, isRevert];
};

let lastStamp = 0;
/** A status change or a new date is a record beside that of its assignment; two of one moment must not become one. */
function newIdBeside(entityId: string): string {
  lastStamp = Math.max(environment.now(), lastStamp + 1);
  return `${entityId}_${lastStamp}`;
}
function ownRecord(entityId: string, assignmentId: string, body: StatusBody) {
  return { entityId: newIdBeside(entityId), childFilterParams: { P0: assignmentId, P1: body } };
}

/** Keeps status changes and the records that belong to them until the next sync point, all or none and in this order. */
async function keepTogether(items: readonly KeptRecord[]): Promise<EntityMap[]> {
  const timed = items.map((item) => ({ ...item, timeId: UuidGenerator.generateUUID() }));
  return LocalCache.upsertEntities(
    timed.map(({ record, change, timeId }) =>
      change
        ? {
            ...record,
            ...ownRecord(record.entityId, change.assignmentId, statusChangeBody(change, timeId)),
            eventId: NO_EVENT_ID,
            status: 'CACHED',
          }
        : record,
    ),
    timed.flatMap(({ change, timeId }) => (change ? [statusTime(change, timeId)] : [])),
  );
}

/** Changes and orders of a service assignment. What is queued gives the id of its event. */
/** The kind of the record by which this device knows that a signature was deleted here, under the signature's identifier. */
export const DELETED_SIGNATURE = 'DeletedSignature';

export const ServiceAssignmentService = {
  keepTogether,
  newIdBeside,

  /** Queues a kept status change. */
  async uploadAssignmentStatus(record: EntityUpload): Promise<void> {
    if (!record.queueId || !record.childFilterParams?.P1)
      throw new RequestError('The status change has no queue or no content');
    await queueAndMark(record, ({ childFilterParams }, write) => sendStatus(childFilterParams.P1, write));
  },

  /** Queues all and gives those that could be. Assignments that go to somebody else leave nothing behind here. */
  async updateAllTechAllocatedToDispatchStatus(
    assignments: readonly AllocatedAssignment[],
  ): Promise<readonly DispatchedAssignment[]> {
    const settled = await Promise.allSettled(assignments.map(dispatchAssignment));
    return settled.flatMap((result) => {
      if (result.status === 'rejected') {
        LoggerUtils.logZelkError('update tech allocated to dispatch error:', result.reason);
        return [];
      }
      return result.value ?? [];
    });
  },

  rescheduleAssignment: (record: EntityUpload): Promise<void> =>
    queueAndMark(record, ({ entityMap }, write) =>
      queueWrite(['ServiceAssignment', 'Update', 'Reschedule'], entityMap.ServiceAssignment, {
        ...write,
        mode: UPDATE_WITHOUT_CACHE,
      }),
    ),
  completeAssignment: (assignmentId: string, isRetry = false, write: Carrying = {}) =>
    order('CompleteOperation', 'Complete', assignmentId, isRetry, write),
  rescindAssignment: (assignmentId: string, isRetry = false, write: Carrying = {}) =>
    order('ConfirmRescinded', 'Rescinded', assignmentId, isRetry, write),

  /** Lets the server forget the failed request of a line. */
  emptyTransactionServiceLine: (
    assignmentId: string,
    lineId: string,
    { carries }: Carrying = {},
  ): Promise<string> =>
    queueWrite(['ServiceAssignment', 'EmptyTransaction'], undefined, {
      queueId: `${lineId}_IGNORE`,
      mode: UPDATE_WITHOUT_CACHE,
      isRetry: true,
      carries,
      query: { ServiceAssignmentID: assignmentId, TableID: TableIDs.ServiceLine, PrimaryKey: lineId },
    }),

  createServiceAssignmentDocument: (): Promise<EntityRecord> =>
    EntityService.newRecord('ServiceAssignmentDocument'),
  async saveServiceAssignmentDocument(record: EntityUpload): Promise<void> {
    if (!record.queueId || !record.entityMap?.ServiceAssignmentDocument) {
      throw new RequestError('saveServiceAssignmentDocument - Incorrect arguments');
    }
    await queueAndMark(record, ({ entityMap }, write) =>
      EntityService.updateToQM('ServiceAssignmentDocument', entityMap.ServiceAssignmentDocument ?? {}, {
        ...write,
        mode: SAVE,
      }),
    );
  },
  /** The request that removes such a document from the server. */
  removalOfDocument: (guvId: string, assignmentId?: string | null): QueuedRequest => [
    { kind: 'DeleteDocument', assignmentId },
    { queueId: guvId },
    { options: { urlResource: address(['GUV', 'Remove'], { GUVID: guvId }) }, mode: WebApiModes.DELETE },
  ],
  /** Removes the document that ties a signature to its assignment. `write` places it behind the document's own save. */
  removeServiceAssignmentDocument(
    guvId: string,
    write?: Carrying & { queueId: string; dependedQueueId: string },
    assignmentId?: string | null,
  ): Promise<string> {
    const asked = ServiceAssignmentService.removalOfDocument(guvId, assignmentId);
    if (!write) return queueRequest(...asked);
    const [, , { options }] = asked;
    const { carries, queueId, dependedQueueId } = write;
    return WebAPIExecutor.deleteRequest({ ...options, zelk: { carries } }, queueId, dependedQueueId);
  },

  // By these the queue finds out whether a creation has arrived.
  getWorkOrder: (orderHeadId: string) =>
    readNow('/ServiceOrderHead/Get', { ServiceOrderHeadID: orderHeadId }),
  getServiceAssignment: (assignmentId: string) =>
    readNow('/ServiceAssignment/Get', { ServiceAssignmentID: assignmentId }),

  getServiceOrderHeadAddressList: (orderHeadId: string): Promise<readonly EntityRecord[]> =>
    WebAPIExecutor.getList({
      urlResource: '/ServiceOrderHead/GetServiceOrderHeadAddressList',
      data: { ServiceOrderHeadID: orderHeadId },
    }),

  /** Lists the work that was taken from the user; pages count from 0. */
  getK8DeallocationHistory: (crmUserId: string, page: number, itemsPerPage: number) =>
    WebAPIExecutor.getList<EntityRecord>({
      urlResource: '/K8DeallocationHistory',
      data: { CRMUserID: crmUserId, Page: page, ItemsPerPage: itemsPerPage },
      zelk: { mode: 'ONLY_FROM_NETWORK', persistInCache: false },
    }),
  confirmInK8DeallocationHistory: (assignmentId: string, elementId: string): Promise<string> =>
    queueWrite(['K8DeallocationHistory', 'Confirm'], undefined, {
      about: { kind: 'ConfirmDeallocation', assignmentId },
      queueId: assignmentId,
      mode: UPDATE_WITHOUT_CACHE,
      query: { ServiceAssignmentElementID: elementId },
    }),

  // This app uses nothing of what follows.

  /** Keeps a status change until the next sync point; `record`: what the lists show meanwhile. Gives its merged map. */
  async updateAssignmentStatus(change: StatusChange, record: EntityUpload): Promise<EntityMap> {
    const [map = {}] = await keepTogether([{ record, change }]);
    return map;
  },

  saveToEntityCache: LocalCache.upsertEntityAndMergeEntityMap,
};

const isReassigned = ({ status }: StatusChange): boolean => status === StatusType.ToBeReasigned;

/** Queues the new status. Gives undefined for an assignment that goes to somebody else. */
async function dispatchAssignment(
  assignment: AllocatedAssignment,
): Promise<DispatchedAssignment | undefined> {
  const { assignmentId, queueId, parentQueueId, filterGroupId } = assignment;
  const isLeaving = isReassigned(assignment);
  const timeId = UuidGenerator.generateUUID();
  const body = statusChangeBody(isLeaving ? assignment : { ...assignment, elementUserId: null }, timeId);
  if (isLeaving) {
    const about = { kind: 'ReassignOperation', assignmentId } as const;
    await sendStatus(body, { about, queueId, dependedQueueId: parentQueueId });
    return undefined;
  }
  const [, element] = body;
  let eventId: string = NO_EVENT_ID; // stays so while the change waits for a new parent
  await queueAndMark(
    {
      ...ownRecord(assignmentId, assignmentId, body),
      queueId,
      parentQueueId,
      filterGroupId,
      entityName: 'ServiceAssignment',
      entityMap: {
        ServiceAssignment: { PrimaryKey: assignmentId },
        ServiceAssignmentElement: element?.Value ?? {},
      },
    },
    async (_, write) => {
      eventId = await sendStatus(body, write);
      return eventId;
    },
  );
  const time = statusTime({ ...assignment, status: StatusType.Assigned }, timeId);
  await LocalCache.saveServiceAssignmentTime(...time).catch(
    (error: unknown) => LoggerUtils.logZelkError('[serviceAssignmentService - dispatchAssignment]', error), // the change itself is queued
  );
  return { ...assignment, assignmentTimeID: timeId, eventId };
}
