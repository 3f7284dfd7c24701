// How a pending change is sent: at a sync point, or as soon as a form has saved it.

import { blankRecord, mergeUpload } from '../../common/cache/mergeUpload';
import { UNREADABLE } from '../../common/cache/uploadRows';
import type { EntityUpload, EntityUploadRecord } from '../../common/records/uploads';
import { RequestError } from '../../core/errors';
import { isRequest, queueAgain } from '../../services/executor/queueRequest';
import { queueCorrection, waitingCorrectionOf } from '../transactions/queueCorrection';
import { kindOf } from './kinds/kinds';

type Change = EntityUploadRecord;

/** Hands a change to its queue. It is given as it was read. */
export async function sendChange(change: Change): Promise<void> {
  if (change.isRemoved) return kindOf(change).remove(change);
  if (change.errorMsg === UNREADABLE) throw new RequestError(UNREADABLE);
  if (isRequest(change)) return queueAgain(change);
  const correction = waitingCorrectionOf(change);
  if (correction) return queueCorrection(change, correction);
  return kindOf(change).send(change);
}

/**
 * Gives what saves a form's change and sends it at once; nothing for a new record that waits for a sync point. `isNew`:
 * the server has nothing yet of what the change is about.
 */
export function sendingAtOnce(
  change: EntityUpload,
  isNew = change.status === 'CACHED_NEW',
): (() => Promise<void>) | undefined {
  const { update, create } = kindOf(mergeUpload(change, blankRecord(change.entityId)));
  const send = isNew ? create : update;
  return send && (() => send(change));
}
