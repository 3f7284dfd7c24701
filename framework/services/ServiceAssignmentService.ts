import { LocalCache } from '../common/cache/LocalCache';
import { queueAndMark } from '../common/cache/queueAndMark';
import { NO_EVENT_ID, StatusType, TableIDs, WebApiModes } from '../common/constants';
import { DateUtils } from '../common/dates/DateUtils';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { EntityDefaultValues } from '../common/entities/EntityDefaultValues';
import type { EntityMap, EntityRecord, EntityUpload } from '../common/records/uploads';
import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { UuidGenerator } from '../common/utils/UuidGenerator';
import { environment } from '../core/environment';
import { RequestError } from '../core/errors';
import { type StatusBody, type StatusChange, statusChangeBody } from './assignments/statusChange';
import { EntityService } from './EntityService';
import { address, type Query, queueWrite } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

/** An assignment that the technician has got and whose new status is sent at once. */
export interface AllocatedAssignment extends StatusChange {
  readonly queueId: string;
  readonly parentQueueId?: string;
  readonly filterGroupId?: string;
}

const { UPDATE_WITHOUT_CACHE, SAVE } = WebApiModes;

const sendStatus = (body: unknown, queueId: string, dependedQueueId?: string): Promise<string> =>
  queueWrite(['ServiceAssignment', 'UpdateMultiple', 'Status'], body, {
    queueId,
    dependedQueueId,
    mode: UPDATE_WITHOUT_CACHE,
  });

/** Orders without a body, in the assignment's queue. */
const order = (operation: string, assignmentId: string, isRetry: boolean): Promise<string> =>
  queueWrite(['ServiceAssignment', 'Update', operation], undefined, {
    queueId: assignmentId,
    mode: UPDATE_WITHOUT_CACHE,
    isRetry,
    query: { ServiceAssignmentID: assignmentId },
  });

/** What the server holds now; no kept answer will do. */
const readNow = <T = EntityRecord>(urlResource: string, data: Query): Promise<T> =>
  WebAPIExecutor.getRequest({
    urlResource,
    data,
    zelk: { mode: 'ONLY_FROM_NETWORK', persistInCache: false },
  });

async function keepStatusTime(change: StatusChange, timeId: string): Promise<void> {
  const { assignmentId, elementId, status, date, isRevert } = change;
  const user = UserLocalStorage.getCrmUserId() ?? '';
  const time = DateUtils.epochTimeToUTCDateTime(date);
  try {
    await LocalCache.saveServiceAssignmentTime(timeId, assignmentId, elementId, user, status, time, isRevert);
  } catch (error) {
    LoggerUtils.logZelkError('[serviceAssignmentService - keepStatusTime]', error); // the change itself is kept
  }
}

let lastStamp = 0;
/** A status change is a record beside that of its assignment; two of one moment must not become one. */
function ownRecord(entityId: string, assignmentId: string, body: StatusBody) {
  lastStamp = Math.max(environment.now(), lastStamp + 1);
  return { entityId: `${entityId}_${lastStamp}`, childFilterParams: { P0: assignmentId, P1: body } };
}

/** Changes and orders of a service assignment. What is queued gives the id of its event. */
export const ServiceAssignmentService = {
  /** Keeps a status change until the next sync point; `record`: what the lists show meanwhile. Gives its merged map. */
  async updateAssignmentStatus(change: StatusChange, record: EntityUpload): Promise<EntityMap> {
    const timeId = UuidGenerator.generateUUID();
    const map = await LocalCache.upsertEntityAndMergeEntityMap({
      ...record,
      ...ownRecord(record.entityId, change.assignmentId, statusChangeBody(change, timeId)),
      eventId: NO_EVENT_ID,
      status: 'CACHED',
    });
    await keepStatusTime(change, timeId);
    return map;
  },

  /** Queues a kept status change. */
  async uploadAssignmentStatus(record: EntityUpload): Promise<void> {
    const { queueId, parentQueueId, childFilterParams } = record;
    const body = childFilterParams?.P1;
    if (!queueId || !body) throw new RequestError('The status change has no queue or no content');
    await queueAndMark(record, () => sendStatus(body, queueId, parentQueueId));
  },

  /** Queues all and gives those that could be. Assignments that go to somebody else leave nothing behind here. */
  async updateAllTechAllocatedToDispatchStatus(
    assignments: readonly AllocatedAssignment[],
  ): Promise<readonly AllocatedAssignment[]> {
    const settled = await Promise.allSettled(assignments.map(dispatchAssignment));
    return settled.flatMap((result, index) => {
      const assignment = assignments[index];
      if (result.status === 'rejected') {
        LoggerUtils.logZelkError('update tech allocated to dispatch error:', result.reason);
        return [];
      }
      return assignment && !isReassigned(assignment) ? [assignment] : [];
    });
  },

  rescheduleAssignment: (record: EntityUpload): Promise<void> =>
    queueAndMark(record, () =>
      queueWrite(['ServiceAssignment', 'Update', 'Reschedule'], record.entityMap?.ServiceAssignment, {
        queueId: record.queueId ?? '',
        dependedQueueId: record.parentQueueId,
        mode: UPDATE_WITHOUT_CACHE,
      }),
    ),
  completeAssignment: (assignmentId: string, isRetry = false) => order('Complete', assignmentId, isRetry),
  rescindAssignment: (assignmentId: string, isRetry = false) => order('Rescinded', assignmentId, isRetry),

  /** Lets the server forget the failed request of a line. */
  emptyTransactionServiceLine: (assignmentId: string, lineId: string): Promise<string> =>
    queueWrite(['ServiceAssignment', 'EmptyTransaction'], undefined, {
      queueId: `${lineId}_IGNORE`,
      mode: UPDATE_WITHOUT_CACHE,
      isRetry: true,
      query: { ServiceAssignmentID: assignmentId, TableID: TableIDs.ServiceLine, PrimaryKey: lineId },
    }),

  async createServiceAssignmentDocument(): Promise<EntityRecord> {
    return EntityDefaultValues.updateSingleEntityDefaultValues(
      await EntityService.create('ServiceAssignmentDocument'),
    );
  },
  async saveServiceAssignmentDocument(record: EntityUpload): Promise<void> {
    const { queueId, parentQueueId, entityMap } = record;
    const document = entityMap?.ServiceAssignmentDocument;
    if (!queueId || !document) throw new RequestError('saveServiceAssignmentDocument - Incorrect arguments');
    await queueAndMark(record, () =>
      EntityService.updateToQM('ServiceAssignmentDocument', document, {
        queueId,
        dependedQueueId: parentQueueId,
        mode: SAVE,
      }),
    );
  },
  removeServiceAssignmentDocument: (guvId: string): Promise<string> =>
    WebAPIExecutor.deleteRequest({ urlResource: address(['GUV', 'Remove'], { GUVID: guvId }) }, guvId),

  getWorkOrder: (orderHeadId: string) =>
    readNow('/ServiceOrderHead/Get', { ServiceOrderHeadID: orderHeadId }),
  getServiceAssignment: (assignmentId: string) =>
    readNow('/ServiceAssignment/Get', { ServiceAssignmentID: assignmentId }),

  /** Work that was taken from the user; pages count from 0. */
  getK8DeallocationHistory: (crmUserId: string, page: number, itemsPerPage: number) =>
    readNow<readonly EntityRecord[]>('/K8DeallocationHistory', {
      CRMUserID: crmUserId,
      Page: page,
      ItemsPerPage: itemsPerPage,
    }),
  confirmInK8DeallocationHistory: (queueId: string, elementId: string): Promise<string> =>
    queueWrite(['K8DeallocationHistory', 'Confirm'], undefined, {
      queueId,
      mode: UPDATE_WITHOUT_CACHE,
      query: { ServiceAssignmentElementID: elementId },
    }),

  saveToEntityCache: LocalCache.upsertEntityAndMergeEntityMap,
};

const isReassigned = ({ status }: StatusChange): boolean => status === StatusType.ToBeReasigned;

async function dispatchAssignment(assignment: AllocatedAssignment): Promise<void> {
  const { assignmentId, queueId, parentQueueId, filterGroupId } = assignment;
  const isLeaving = isReassigned(assignment);
  const timeId = UuidGenerator.generateUUID();
  const body = statusChangeBody(isLeaving ? assignment : { ...assignment, elementUserId: null }, timeId);
  const send = (): Promise<string> => sendStatus(body, queueId, parentQueueId);
  if (isLeaving) {
    await send();
    return;
  }
  const [, element] = body;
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
    send,
  );
  await keepStatusTime({ ...assignment, status: StatusType.Assigned }, timeId);
}
