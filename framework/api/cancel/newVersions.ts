import { storedIdList } from '../../common/storage/LocalStore';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { isServerUsable } from '../../core/net/usableServer';
import { CancelTransactionService } from '../../services/CancelTransactionService';
import { EntityService } from '../../services/EntityService';

/** Keys of the assignments and elements of which the technician has confirmed on this device that they are gone or new. */
export const confirmedWork = storedIdList('KEY_CONFIRMED_NEW_VERSIONS');

/**
 * Whether the technician has confirmed this new version already. Records say NewVersion until they were read anew, and what
 * was entered since belongs to the new version: its notice is told no more, and confirmed again it deletes nothing. Only the
 * server can say that still another version has come; that is told once it can be reached.
 */
export async function isNoticeAnswered(
  table: 'ServiceAssignment' | 'ServiceAssignmentElement',
  workId: string,
): Promise<boolean> {
  if (await CancelTransactionService.isCancellingReplacedWork(workId)) return true;
  if (!confirmedWork.has(workId)) return false;
  if (!isServerUsable()) return true;
  const work = await EntityService.getFromServer(table, workId).catch(() => undefined);
  return ParseUtils.parseInt(work?.NewVersion) !== 1;
}
