import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { isQueuedCreation } from 'tavrin-common/api/newwork/creation';
import {
  hasCreationToSend,
  sendWaitingCreation,
  showCorrected,
} from 'tavrin-common/api/newwork/waitingCreations';
import { sendingAtOnce } from 'tavrin-common/api/upload/senders';
import { sendOtherSaveFirst } from 'tavrin-common/api/upload/sendOtherSaveFirst';
import { uploadPendingChanges } from 'tavrin-common/api/uploadPendingChanges';
import { assignmentOf } from 'tavrin-common/common/cache/jobOf';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { AsBuiltRemoveInstallStore } from 'tavrin-common/stores/AsBuiltRemoveInstallStore';
import { stamped } from '../../rules/cacheRecord';
import { completeWaitingChange } from '../../status/carryThrough';
import { offersDraft } from '../composition';
import { type OpenRecord, waitsHere } from '../OpenRecord';
import { changeOf } from './changeOf';
import { correctedRequest, correctTransaction } from './correction';
import { endWith, type Save, type SaveEnd } from './Save';
import { uploadIfDue } from './syncPoints';
import { awaitedBy } from './timeReport';

/** Without a network nobody can choose: the box is ticked and locked, and only what was a draft before stays one. */
const isKeptAsDraft = (record: OpenRecord): boolean =>
  offersDraft(record) && (record.isOnline || waitsHere(record));

/** Does what counts on a record that was written. */
function afterWrite(record: OpenRecord): void {
  if (record.table === 'AsBuiltRemoveInstall') AsBuiltRemoveInstallStore.clearAsBuiltStructure();
}

/** Sends the record at once, as the correction of its failed request if it has one. */
export async function sendRecord(save: Save): Promise<SaveEnd> {
  const { record, entities } = save;
  const request = correctedRequest(save);
  if (request) return correctTransaction(save, request);
  const change = stamped(changeOf(record, entities), record.table);
  const send = sendingAtOnce(change);
  if (!send) return writeRecord(save);
  await sendOtherSaveFirst(change);
  const outcome = await EntityActionCreator.sendEntity(send);
  if (outcome.ok) afterWrite(record);
  return endWith(record, outcome);
}

/**
 * Keeps the record on the device, or sends it as the correction of its failed request. All that counts on it follows the
 * write, and only a successful one.
 */
export async function writeRecord(save: Save): Promise<SaveEnd> {
  const { record, entities, isSyncPoint } = save;
  const request = correctedRequest(save);
  if (request?.id) return correctTransaction(save, request);
  const change = changeOf(record, entities);
  const filed = change.childFilterParams ? change : await LocalCache.getEntityUpload(change.entityId);
  const job = assignmentOf(filed ?? {});
  // No assignment's sync point sends what belongs to none. It is one of its own, unless the technician keeps a draft.
  const isSentAlone = !job && !isKeptAsDraft(record);
  if (!save.isWritten) {
    await sendOtherSaveFirst(change);
    // Ended before the upload, the app sends what is a sync point after its next start.
    const outcome = await EntityActionCreator.cacheEntity(
      { ...stamped(change, record.table), isBeingQueued: isSyncPoint || isSentAlone },
      record.route.rowLink,
    );
    if (!outcome.ok) return endWith(record, outcome);
  }

  afterWrite(record);
  // Refused work holds up all that was entered on it, so its correction waits for no sync point.
  const stored = await LocalCache.getEntityUpload(change.entityId);
  if (stored && (await hasCreationToSend(stored))) await sendWaitingCreation(stored);
  else if (stored && isQueuedCreation(stored)) await showCorrected(stored);
  if (stored && isSentAlone) await uploadPendingChanges([stored.entityId]);
  if (stored) uploadIfDue(isSyncPoint, job, stored.entityId);
  const waiting = awaitedBy(record);
  // The status change has dialogs of its own. They belong over the screen behind this form, so it is not waited for.
  if (waiting) void completeWaitingChange(waiting, change.entityId);
  return waiting || record.route.isFromTransaction ? 'leave' : 'saved';
}
