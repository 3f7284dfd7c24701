import { deleteUploadFile } from '../../common/device/uploadContent';
import { syncAllNow } from '../../core/queue/syncLoop';
import type { QmEvent } from '../../core/types';
import { confirmedNotices } from '../assignments/confirmedNotices';
import { isOfReplacedWork, replacedWorkOf } from '../CancelTransactionService';

export async function cleanupAfterSuccess(event: QmEvent): Promise<void> {
  if (event.fileInformation) await deleteUploadFile(event.fileInformation);
  if (!isOfReplacedWork(event)) return;
  confirmedNotices.note(replacedWorkOf(event));
  void syncAllNow(); // what was entered for the job meanwhile has waited for this
}
