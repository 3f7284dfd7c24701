import { withdrawRecord } from '../../core/queue/giveUp';
import type { EntityUpload } from '../records/uploads';
import { upper } from './cacheDatabase';
import { changeRecords, ownerOf } from './changeRecords';
import { inTurn } from './inTurn';
import { newParents } from './overtaking';
import { forOneRecord, queueRecords, type Send } from './queueAndMark';
import { inDoubt, removed } from './recordLife';
import { byRefusedRequest, givenUpOf, withoutRequest } from './sharedRecords';
import { typedEntries } from './typedEntries';

/**
 * Removes a record. When the server cannot have it, it is simply deleted with its events. Otherwise it stays as `change`
 * leaves it. Once the removal that `send` queues has arrived, it hides what older answers still have of it.
 *
 * The removal is saved first: killed at any step after that, the record waits with `isRemoved` until the next start.
 */
export async function removeRecord(change: EntityUpload, send: Send): Promise<void> {
  void typedEntries.forgetRecord(change.entityId);
  const owner = ownerOf([change]);
  await inTurn([change.entityId], async () => {
    let eventId = '';
    const [record] = await changeRecords(owner, [change], (_, stored, next) => {
      eventId = stored?.eventId ?? '';
      return removed(change, stored, next);
    });
    if (!record) return;
    const withdrawn = { owner, id: record.entityId, eventId };
    const { isInDoubt: mayHaveArrived } = await withdrawRecord(withdrawn, 'REMOVAL');
    if (record.serverHasIt === 'NO') {
      await changeRecords(owner, [record], (_, stored) => {
        if (mayHaveArrived) return stored && inDoubt(stored);
        return stored?.revision === record.revision ? null : undefined; // or it was saved again meanwhile
      });
      if (!mayHaveArrived) return;
    }
    await queueRecords(owner, [record], await newParents(owner, [record]), [forOneRecord(send)]);
  });
}

/**
 * Deletes an unsent change at the technician's wish, with those of its events that are not under way. That is the request
 * which the record shows; with `jobId` it is all that was entered for that job. Others that share the record stay. A photo or
 * file is given up even while it is under way: it would be sent again when its answer was lost.
 */
export async function discardChange(entityId: string, jobId?: string): Promise<void> {
  const owner = ownerOf([{ entityId }]);
  await inTurn([entityId], async () => {
    const [record] = await changeRecords(owner, [{ entityId }], (_, stored) => stored);
    const [shown] = record ? await byRefusedRequest([record]) : [];
    const isMeant = shown && givenUpOf(shown, jobId && upper(jobId));
    // The events go first: killed in between, the record waits again and can be deleted once more.
    const isUpload = Object(record?.linkEntityParams.request).upload !== undefined;
    const withdrawn = { owner, id: upper(entityId), eventId: record?.eventId ?? '', isMeant };
    const { given, left } = await withdrawRecord(withdrawn, isUpload ? 'UPLOAD' : 'DISCARD');
    if (!isMeant) return;
    await changeRecords(owner, [{ entityId }], (_, stored) =>
      stored ? withoutRequest(stored, [...left, ...given], left, isMeant) : undefined,
    );
  });
}
