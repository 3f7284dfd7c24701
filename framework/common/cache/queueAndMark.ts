import { currentOwner } from '../../core/auth/owner';
import type { Carried } from '../../core/types';
import { repeatedIn } from '../entities/news';
import type { EntityUpload, EntityUploadRecord } from '../records/uploads';
import { catchingUp } from './catchUpRecords';
import { changeRecords, ownerOf } from './changeRecords';
import { inTurn } from './inTurn';
import { newParents, queueBefore } from './overtaking';
import { isInNoQueue, queued, toSend } from './recordLife';
import { requestOf } from './sharedRecords';

/** Where a record's event stands among the queued ones, and what it carries. A service is handed all of it. */
interface RecordWrite {
  readonly queueId: string;
  readonly dependedQueueId: string;
  readonly carries: readonly Carried[];
}
/** Queues one request for the record as it is stored, and gives the id of the event. */
export type Send = (record: EntityUploadRecord, write: RecordWrite) => Promise<string>;
/** Queues one request for several records, and gives the id of the event. */
export type SendAll = (
  records: readonly EntityUploadRecord[],
  carries: readonly Carried[],
) => Promise<string>;

/**
 * Saves a change, queues its record, and marks that as being on its way. A save that takes several requests gives one
 * `send` for each, and is sent once the last has arrived.
 *
 *     saved, waiting ──► in the queue ──► marked
 *          │ killed          │ killed
 *          ▼                 ▼
 *     sent after the     marked by catching up, or by its outcome
 *     next start
 *
 * A change with a `revision` is a copy of the record as it was read. When the record has moved on since, the copy is
 * not written, and the stored state is sent only if it still waits.
 */
export function queueAndMark(change: EntityUpload, ...sends: [Send, ...Send[]]): Promise<void> {
  return saveAndQueue([change], sends.map(forOneRecord));
}

/** Does the same for records that travel in the same requests, such as the assignments of a new order. */
export function queueAndMarkAll(
  changes: readonly EntityUpload[],
  ...sends: [SendAll, ...SendAll[]]
): Promise<void> {
  return saveAndQueue(changes, sends);
}

async function saveAndQueue(changes: readonly EntityUpload[], sends: readonly SendAll[]): Promise<void> {
  const owner = ownerOf(changes);
  await inTurn(
    changes.map(({ entityId }) => entityId),
    async () => {
      const records = await changeRecords(owner, changes, toSend);
      const parents = await newParents(owner, records);
      // Queued before their new parent is, they would arrive before it.
      if (records.length && !parents.some(isInNoQueue)) await queueRecords(owner, records, parents, sends);
    },
  );
}

export const forOneRecord =
  (send: Send): SendAll =>
  ([record], carries) => {
    if (!record) throw new Error('There is no record to send');
    return send(record, {
      queueId: record.queueId || record.entityId,
      dependedQueueId: record.parentQueueId,
      carries,
    });
  };

/** Queues saved records behind their new parents, and marks them. The caller has their turn. */
export async function queueRecords(
  owner: string,
  records: readonly EntityUploadRecord[],
  parents: readonly EntityUploadRecord[],
  sends: readonly SendAll[],
): Promise<void> {
  const placed = records.map((record) => ({ ...record, parentQueueId: queueBefore(record, parents) }));
  let eventId = '';
  try {
    for (const [index, send] of sends.entries()) {
      if (currentOwner() !== owner)
        throw new Error(`The change of ${records[0]?.entityId} waits for its user to be back`);
      const isLast = index === sends.length - 1;
      eventId = await send(
        placed,
        records.map((record) => ({
          id: record.entityId,
          revision: record.revision,
          isLast,
          repeats: repeatedIn(record),
          request: requestOf(record),
        })),
      );
    }
    await changeRecords(
      owner,
      records,
      ({ revision }, stored) => stored && queued(stored, revision, eventId),
    );
  } catch (error) {
    catchingUp.isDue = true; // the request may be in its queue all the same
    throw error;
  }
}
