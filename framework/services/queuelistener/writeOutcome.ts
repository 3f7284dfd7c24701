import { keepChange, ownerOf } from '../../common/cache/keepChange';
import { LocalCache } from '../../common/cache/LocalCache';
import type { CachedTransaction, EntityUpload, EntityUploadRecord } from '../../common/records/uploads';
import type { QmEvent } from '../../core/types';
import { type Effect, effectsOf, type Outcome, STATUS } from './outcomeTables';

/** Writes what became of an event on the pending changes that it has carried. */
export async function writeOutcome(event: QmEvent, outcome: Outcome, errorMsg: string): Promise<void> {
  for (const effect of effectsOf(event, outcome)) await carryOut(effect, event, outcome, errorMsg);
}

async function carryOut(effect: Effect, event: QmEvent, outcome: Outcome, errorMsg: string): Promise<void> {
  const status = STATUS[outcome];
  switch (effect.is) {
    case 'REMOVE':
      return LocalCache.removeEntityUpload(effect.entityId);
    case 'WRITE':
      return write({ ...effect.record, errorMsg });
    case 'WRITE_CLOSING': {
      const [closing] = await LocalCache.getCachedCompleteAssignment(effect.assignmentId, status, errorMsg);
      return closing && write({ entityId: closing.entityId, status, errorMsg });
    }
    case 'WRITE_STATUS_CHANGE': {
      const pending = await LocalCache.getChangeStatusTransactionsPerAssignment(
        effect.assignmentId,
        status,
        errorMsg,
      );
      const same = pending.filter(
        ({ currentEntities }) =>
          String(currentEntities?.ServiceAssignmentElement?.Status) === String(effect.elementStatus),
      );
      for (const { entityId } of carriedBy(event, same)) await write({ entityId, status, errorMsg });
    }
  }
}

/** An assignment can come to the same status twice. */
function carriedBy(event: QmEvent, changes: readonly CachedTransaction[]): readonly CachedTransaction[] {
  const own = changes.filter(({ dataForCache }) => dataForCache.eventId === event.eventId);
  return own.length ? own : changes;
}

/** A record that the technician has edited since goes on waiting, though its former state has arrived. */
const write = (record: EntityUpload): Promise<void> =>
  writeUnless(
    record,
    ({ status }) => record.status === STATUS.SENT && (status === 'CACHED' || status === 'CACHED_NEW'),
  );

const UNTOUCHED = new Error('The record stays as it is');

/** The stored record is looked at within the transaction that changes it. */
export async function writeUnless(
  record: EntityUpload,
  mustStay: (stored: EntityUploadRecord) => boolean,
): Promise<void> {
  if (!record.entityId) return;
  try {
    await keepChange(ownerOf(record), record.entityId, (stored) => {
      if (stored && mustStay(stored)) throw UNTOUCHED; // ends the transaction
      return record;
    });
  } catch (error) {
    if (error !== UNTOUCHED) throw error;
  }
}
