/*
 * Tidies up after an event that has succeeded, and passes on which refused request it mended or
 * which replaced work it settled.
 */
import { deleteUploadFile } from '../../common/device/uploadContent';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import type { QmEvent } from '../../core/types';
import { confirmedNotices } from '../assignments/confirmedNotices';
import { isOfReplacedWork, replacedWorkOf } from '../CancelTransactionService';
import { mendedBy } from '../ViewTransactionService';

export async function cleanupAfterSuccess(event: QmEvent): Promise<void> {
  // Awaited first: if this rejects, nothing below is announced or noted.
  if (event.fileInformation) await deleteUploadFile(event.fileInformation);
  const mended = mendedBy(event);
  if (mended) dispatch('REFUSED_REQUEST_MENDED', mended);
  if (isOfReplacedWork(event)) confirmedNotices.note(replacedWorkOf(event));
}
