import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { SyncPointActions } from 'tavrin-common/actions/SyncPointActions';
import { isToBeCreated, sendWaitingCreation } from 'tavrin-common/api/newwork/waitingCreations';
import { sendOtherSaveFirst } from 'tavrin-common/api/upload/sendOtherSaveFirst';
import { uploadPendingChanges } from 'tavrin-common/api/uploadPendingChanges';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { assignmentOf } from 'tavrin-common/common/cache/overtaking';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { stamped } from '../../rules/cacheRecord';
import { completeWaitingChange } from '../../status/carryThrough';
import { offersDraft } from '../composition';
import { changeOf } from './changeOf';
import { correctedRequest, correctTransaction } from './correction';
import { keepMeterRow } from './meterReading';
import { endWith, type Save, type SaveEnd } from './Save';
import { awaitedBy } from './timeReport';

/**
 * Keeps the record on the device, or sends it as the correction of its failed request. All that counts on it follows the
 * write, and only a successful one.
 */
export async function writeRecord(save: Save): Promise<SaveEnd> {
  const { record, entities, isSyncPoint } = save;
  const request = correctedRequest(record, entities);
  if (request?.id) return correctTransaction(save, request);
  const change = changeOf(record, entities);
  await sendOtherSaveFirst(change);
  const outcome = await EntityActionCreator.cacheEntity(stamped(change, record.table), record.route.rowLink);
  if (!outcome.ok) return endWith(record, outcome);

  DetailStore.forgetStoredEntries();
  await keepMeterRow(record);
  // Refused work holds up all that was entered on it, so its correction waits for no sync point.
  const stored = await LocalCache.getEntityUpload(change.entityId);
  if (stored && isToBeCreated(stored)) await sendWaitingCreation(stored);
  // No assignment's sync point sends what belongs to none. It is one of its own, unless the technician keeps a draft.
  if (stored && !assignmentOf(stored) && !offersDraft(record)) await uploadPendingChanges([stored.entityId]);
  if (isSyncPoint) SyncPointActions.syncPointReached();
  const waiting = awaitedBy(record);
  // The status change has dialogs of its own. They belong over the screen behind this form, so it is not waited for.
  if (waiting) void completeWaitingChange(waiting, change.entityId);
  return waiting || record.route.isFromTransaction ? 'leave' : 'saved';
}
