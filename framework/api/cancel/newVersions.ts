import { storedIdList } from '../../common/storage/LocalStore';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { isServerUsable } from '../../core/net/usableServer';
import { CancelTransactionService } from '../../services/CancelTransactionService';
import { EntityService } from '../../services/EntityService';

/** Keys of the assignments and elements of which the technician has confirmed on this device that they are gone or new. */
export const confirmedWork = storedIdList('KEY_CONFIRMED_NEW_VERSIONS');

/**
 * Whether a new version is told no more. It was confirmed on this device, and the server has not heard of that yet, or the
 * kept records cannot have. A further version is told once the server can be reached: before, its confirmation would do
 * nothing.
 */
export const isNoticeAnswered = async (workId: string): Promise<boolean> =>
  (confirmedWork.has(workId) && !isServerUsable()) ||
  CancelTransactionService.isCancellingReplacedWork(workId);

/**
 * Whether a confirmation only repeats an earlier one. A notice comes again until its list has been read anew, but what
 * was entered in between belongs to the new version and must stay. Only the server can say that still another version
 * has come; without its word nothing is deleted, and the notice is answered once it can be reached.
 */
export async function isConfirmedAgain(
  table: 'ServiceAssignment' | 'ServiceAssignmentElement',
  workId: string,
): Promise<boolean> {
  if (await CancelTransactionService.isCancellingReplacedWork(workId)) return true;
  if (!confirmedWork.has(workId)) return false;
  const work = await EntityService.getFromServer(table, workId).catch(() => undefined);
  return ParseUtils.parseInt(work?.NewVersion) !== 1;
}
