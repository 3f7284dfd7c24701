import { ParseUtils } from '../../common/utils/ParseUtils';
import { isServerUsable } from '../../core/net/usableServer';
import { confirmedVersions } from '../../services/assignments/confirmedVersions';
import { CancelTransactionService } from '../../services/CancelTransactionService';
import { EntityService } from '../../services/EntityService';

/**
 * Whether the technician has confirmed this new version already. Records say NewVersion until they were read anew, and what
 * was entered since belongs to the new version: its notice is told no more, and confirmed again it deletes nothing. That still
 * another version has come is known from what was read since, or the server says it.
 */
export async function isNoticeAnswered(
  table: 'ServiceAssignment' | 'ServiceAssignmentElement',
  workId: string,
): Promise<boolean> {
  if (await CancelTransactionService.isCancellingReplacedWork(workId)) return true;
  if (!confirmedVersions.has(workId)) return false;
  if (!isServerUsable()) return true;
  const work = await EntityService.getFromServer(table, workId).catch(() => undefined);
  return ParseUtils.parseInt(work?.NewVersion) !== 1;
}
