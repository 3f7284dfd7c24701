import { upper } from '../../common/cache/cacheDatabase';
import { LocalCache } from '../../common/cache/LocalCache';
import { queueAndMark, type Send } from '../../common/cache/queueAndMark';
import type { TransactionType, WebApiModes } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { EntityUpload, EntityUploadRecord } from '../../common/records/uploads';
import { UuidGenerator } from '../../common/utils/UuidGenerator';
import type { FileInformation, RequestOptions } from '../../core/types';
import { WebAPIExecutor } from '../WebAPIExecutor';

/** What a request is, and the job that it is about, if there is one. */
export interface About {
  readonly kind: keyof typeof TransactionType;
  readonly assignmentId?: string | null;
}
interface Request {
  readonly options: RequestOptions;
  readonly isRetry?: boolean;
  readonly mode?: WebApiModes;
  /** Set for an upload to the document server, whose file is put in when it is sent. */
  readonly upload?: { readonly file: FileInformation | null };
}
interface Place {
  readonly queueId: string;
  readonly dependedQueueId?: string;
}

const requestIn = ({ linkEntityParams }: Pick<EntityUpload, 'linkEntityParams'>) =>
  linkEntityParams?.request as Request | undefined;

/** The body of the record's request, if it stands for one. */
export const bodyOf = (record: EntityUploadRecord): unknown => requestIn(record)?.options.data;

/** The file on this device that the record's request waits to send. */
export const fileToSend = (record: EntityUploadRecord): FileInformation | null | undefined =>
  requestIn(record)?.upload?.file;

/** Whether the pending record stands for a request alone, and has no content of its own. */
export const isRequest = (record: EntityUploadRecord): boolean => requestIn(record) !== undefined;

/** `isAgain`: where a full disk has kept the record from hearing of its event, the new one takes that one's place. */
function send(
  record: EntityUploadRecord,
  { queueId, dependedQueueId, carries }: Parameters<Send>[1],
  isAgain = false,
): Promise<string> {
  const request = requestIn(record);
  if (!request) throw new Error(`The record of ${record.entityId} holds no request`);
  const { mode, upload } = request;
  const isRetry = isAgain || request.isRetry;
  const { entityName, entityMap, childFilterParams } = record;
  const about = { entityName, entityMap, childFilterParams };
  const options = { ...request.options, zelk: { ...request.options.zelk, carries, about } };
  if (upload)
    return WebAPIExecutor.postRequestWithInterceptorParams(options, queueId, {
      ...upload,
      replacesLast: isRetry,
      dependedQueueId,
    });
  const post = isRetry ? WebAPIExecutor.postRequestAsRetry : WebAPIExecutor.postRequest;
  return post(options, queueId, dependedQueueId, mode);
}

/** A request, and where it is queued. */
export type QueuedRequest = readonly [about: About, place: Place, request: Request];

const recordOf = (
  ...[{ kind, assignmentId }, { queueId, dependedQueueId }, request]: QueuedRequest
): EntityUpload => ({
  // One without a body is the same request each time.
  entityId: request.options.data === undefined ? request.options.urlResource : UuidGenerator.generateUUID(),
  queueId,
  parentQueueId: dependedQueueId,
  entityName: kind,
  entityMap: assignmentId ? { ServiceAssignment: { PrimaryKey: assignmentId } } : {},
  status: 'CACHED',
  childFilterParams: assignmentId ? { P0: assignmentId } : {},
  linkEntityParams: { request },
});

/** Ids of the records whose requests are kept for work that is still under way. */
const held = new Set<string>();

/**
 * Keeps requests that belong together, all or none, and gives the ids of their records to `work`, which queues or discards
 * them. No upload sends them before it has ended; if the app is ended before, the next start does.
 */
export async function keepRequests(
  requests: readonly QueuedRequest[],
  work: (ids: readonly string[]) => Promise<void>,
): Promise<void> {
  const records = requests.map((asked) => recordOf(...asked));
  const ids = records.map(({ entityId }) => upper(entityId));
  for (const id of ids) held.add(id);
  try {
    await LocalCache.upsertEntities(records);
    await work(ids);
  } finally {
    for (const id of ids) held.delete(id);
  }
}

/**
 * Queues a request that changes no pending record, such as a print, and gives the id of its event; '' while it waits for
 * its new assignment. It gets a record of its own, by which it is seen, counted and given up. Once that is stored, the
 * request is safe: one that could not be queued, for want of space, waits for the next start.
 */
export async function queueRequest(...asked: QueuedRequest): Promise<string> {
  let eventId = '';
  let isStored = false;
  const record = recordOf(...asked);
  await queueAndMark(record, async (stored, write) => {
    isStored = true;
    eventId = await send(stored, write);
    return eventId;
  }).catch((error: unknown) => {
    if (!isStored) throw error;
    LoggerUtils.logZelkError('[queueRequest] The request waits for the next start:', error);
  });
  return eventId;
}

/** Queues the request of such a record once more. */
export async function queueAgain(record: EntityUploadRecord): Promise<void> {
  if (!held.has(record.entityId)) await queueAndMark(record, (stored, write) => send(stored, write, true));
}
