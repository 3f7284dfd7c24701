// Sends the new work that was saved and is in no queue.

import { statusIn } from '../../common/cache/cacheSchema';
import { LocalCache } from '../../common/cache/LocalCache';
import { isWaiting } from '../../common/cache/recordLife';
import { selectUploads } from '../../common/cache/uploadRows';
import { RowLinks, StatusType, type TableIDs } from '../../common/constants';
import { SyncStatuses } from '../../common/constants/syncStatuses';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { mergeOnlyExistingPropertiesOfReferenceMap, splitColumnName } from '../../common/entities/entityMaps';
import { progressOf } from '../../common/entities/news';
import type { EntityListItem, EntityUploadRecord } from '../../common/records/uploads';
import { RequestError } from '../../core/errors';
import { mayHaveArrived } from '../../core/queue/storedEvent';
import { zelk } from '../../core/zelk';
import { entityListOf, recordsOf } from '../entityLists';
import { ServiceErrorReportAPI } from '../ServiceErrorReportAPI';
import {
  type Creation,
  correctedWork,
  creationOf,
  isQueuedCreation,
  isRefusedCreation,
  isWaitingCreation,
  queueCreation,
  queueFirstStatuses,
} from './creation';
import { withJoinedRecords } from './joinedRecords';
import type { CreationMode } from './NewWork';
import { meterRecords } from './recordsToCache';
import { saveNewWork } from './saveNewWork';

/** What new work is, by the `InternalStatus` of its assignment. */
const MODES: Readonly<Partial<Record<string, CreationMode>>> = {
  0: RowLinks.createAssignment,
  3: RowLinks.createWorkRequest,
  20: RowLinks.createWorkOrder,
};
const TABLES: readonly (keyof typeof TableIDs)[] = [
  'ServiceAssignment',
  'ServiceAssignmentElement',
  'ServiceOrderHead',
  'ServiceOrderHeadAddress',
  'ServiceAssignmentElementValue',
];

/** Gives the list with what the technician has corrected in the records since it was made. */
function withCorrections(list: Creation['list'], records: readonly EntityUploadRecord[]): EntityListItem[] {
  const stored = records.flatMap(({ entityMap }) => Object.values(entityMap));
  return list.map(({ TableID, Value }) => {
    const own = stored.find((record) => record?.PrimaryKey && record.PrimaryKey === Value.PrimaryKey) ?? {};
    const { record = Value } = mergeOnlyExistingPropertiesOfReferenceMap({ record: Value }, { record: own });
    return { TableID, Value: record };
  });
}

/**
 * Saves new work anew from its assignment's record, which holds all that its form showed. The app has once kept work in
 * that way, without its creation.
 */
async function saveFromRecord(entityId: string): Promise<void> {
  const record = await LocalCache.getEntityUpload(entityId);
  if (!record || !isWaitingCreation(record)) return;
  const { entityName, entityMap, filterGroupId } = record;
  const mode = MODES[String(entityMap.ServiceAssignment?.InternalStatus)];
  if (!mode) throw new RequestError('The new assignment does not say what it is');
  const entities = entityListOf(entityMap, ...TABLES);
  await saveNewWork({ mode, entityName, entities, filterGroupId, currentEntities: entityMap });
}

/** Whether nothing but its creation may be sent of the record. */
export const isToBeCreated = (record: EntityUploadRecord): boolean =>
  isWaitingCreation(record) || (isRefusedCreation(record) && isWaiting(record));

const ORDER: readonly string[] = ['ServiceOrderHead', 'ServiceOrderHeadAddress'];
/**
 * Whether only its creation tells the office of this column of a new order, given as "Table.Column". The customer's number
 * for the order has a request of its own.
 */
export const goesWithCreation = (name: string): boolean =>
  ORDER.includes(splitColumnName(name)[0]) && name !== 'ServiceOrderHead.CustomerOrderNumber';

/** Whether the creation of new work takes along what is corrected in its order: it has not left, or was refused. */
export async function takesCorrections(record: EntityUploadRecord): Promise<boolean> {
  if (isWaitingCreation(record) || isRefusedCreation(record)) return true;
  const { requests = [] } = (isQueuedCreation(record) && creationOf(record)) || {};
  const queues = await Promise.all(requests.map(({ queueId }) => zelk.queue.getEvents(queueId)));
  // The first of two requests has arrived when its queue is empty.
  return queues.length > 0 && queues.every((events) => events.length > 0 && !events.some(mayHaveArrived));
}

const isOrderCorrected = (record: EntityUploadRecord): boolean =>
  ORDER.some((table) =>
    Object.keys(record.entityMap[table] ?? {}).some(
      (name) => goesWithCreation(`${table}.${name}`) && progressOf(record, table, name) === 'DRAFT',
    ),
  );
/** Whether the creation of new work is to be sent, or once more with what was corrected since. */
export const hasCreationToSend = async (record: EntityUploadRecord): Promise<boolean> =>
  isToBeCreated(record) || (isOrderCorrected(record) && takesCorrections(record));

/** The first statuses that may be queued already. A hand-over leaves no trace by which that shows, and would be repeated. */
const repeatableStatuses = ({ firstStatuses }: Creation): Creation['firstStatuses'] =>
  firstStatuses.filter(({ status }) => status !== StatusType.ToBeReasigned);

/**
 * Queues the creation of a record's work, with the other assignments of its order, unless that was done meanwhile. A
 * refused one goes anew, as the records are now, in the place of each of its requests.
 */
export async function sendWaitingCreation(record: EntityUploadRecord): Promise<void> {
  const creation = creationOf(record);
  if (!creation) return saveFromRecord(record.entityId);
  const ids = recordsOf(creation.list, 'ServiceAssignment').map(({ PrimaryKey }) => String(PrimaryKey));
  const stored = await Promise.all(ids.map(LocalCache.getEntityUpload));
  const isMeant = (one: EntityUploadRecord): boolean =>
    isToBeCreated(one) || (isWaiting(one) && one.entityId === record.entityId);
  const waiting = stored.flatMap((one) => (one && isMeant(one) ? correctedWork(one) : []));
  // A record that is saved again meanwhile is queued as it is then, and the body must be of that save.
  const listOf = (queued: readonly EntityUploadRecord[]) =>
    withCorrections(creation.list, [...queued, ...waiting]);
  if (!waiting.length) return;
  const firstStatuses = isRefusedCreation(record) ? repeatableStatuses(creation) : creation.firstStatuses;
  await queueCreation({ ...creation, firstStatuses }, waiting, true, listOf);
  for (const { entityId } of waiting) await finish(entityId);
}

/** Lets new work show what it is about now: it may have been given another machine, with meters of its own, or service. */
export async function showCorrected(record: EntityUploadRecord): Promise<void> {
  const { entityId, revision, queuedRevision } = record;
  const entityMap = await withJoinedRecords(record.entityMap);
  await LocalCache.amendEntityUpload({ entityId, revision, queuedRevision, entityMap });
  const { Equipment: machine, ServiceAssignment: assignment, ServiceAssignmentElement: element } = entityMap;
  const isRequest = MODES[String(assignment?.InternalStatus)] === RowLinks.createWorkRequest;
  if (!assignment || !element || isRequest || machine?.PrimaryKey === record.entityMap.Equipment?.PrimaryKey)
    return;
  await LocalCache.storeEntitiesUpload(await meterRecords({ assignment, element }));
}

/** Queues the repair notes of a job whose creation is queued, which has no place for them. */
async function finish(entityId: string): Promise<void> {
  const record = await LocalCache.getEntityUpload(entityId);
  if (!record) return;
  await showCorrected(record);
  const { linkEntityParams: _, ...read } = record; // they say by now if the office has refused the creation again
  if (record.entityMap.ServiceRepairNotebook?.TextData)
    await ServiceErrorReportAPI.submitServiceErrorReportWithNotes(read);
}

/** Whether a job's creation is queued, or has arrived, without its repair notes. They get their key as they are queued. */
const lacksNotes = (record: EntityUploadRecord): boolean => {
  const { ServiceRepairNotebook: notes } = record.entityMap;
  const isCreated = creationOf(record) && !isWaiting(record) && !isRefusedCreation(record);
  return Boolean(isCreated && notes?.TextData && !notes.PrimaryKey);
};

/** Queues what is missing of the user's creations because the app was killed. One that fails goes on waiting. */
export async function sendWaitingCreations(): Promise<void> {
  const jobs = await selectUploads(
    `entity_name = 'ServiceAssignment' AND ${statusIn(SyncStatuses.leftBehind)} ORDER BY revision`,
    [],
  );
  for (const record of jobs) {
    try {
      const creation = creationOf(record);
      if (await hasCreationToSend(record)) await sendWaitingCreation(record);
      else if (isQueuedCreation(record) && creation) await queueFirstStatuses(repeatableStatuses(creation));
      if (lacksNotes(record)) await finish(record.entityId);
    } catch (error) {
      LoggerUtils.logZelkError(`[waitingCreations] ${record.entityId} is not queued:`, error);
    }
  }
}
