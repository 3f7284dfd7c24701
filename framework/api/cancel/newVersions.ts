import { ParseUtils } from '../../common/utils/ParseUtils';
import { isServerUsable } from '../../core/net/usableServer';
import { confirmedNotices } from '../../services/assignments/confirmedNotices';
import { CancelTransactionService } from '../../services/CancelTransactionService';
import { EntityService } from '../../services/EntityService';

/**
 * Whether the technician has confirmed this new version already. Records say NewVersion until they were read anew, and what
 * was entered since belongs to the new version: its notice is told no more, and confirmed again it deletes nothing. Whether
 * still another version has come is for the work's record to say; what lists have told since counts only without it.
 */
export async function isNoticeAnswered(
  table: 'ServiceAssignment' | 'ServiceAssignmentElement',
  workId: string,
): Promise<boolean> {
  if (await CancelTransactionService.isCancellingReplacedWork(workId)) return true;
  if (!confirmedNotices.has(workId)) return false;
  const work = isServerUsable()
    ? await EntityService.getFromServer(table, workId).catch(() => undefined)
    : undefined;
  return work ? ParseUtils.parseInt(work.NewVersion) !== 1 : !confirmedNotices.isToldAgain(workId);
}
