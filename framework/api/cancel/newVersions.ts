import { storedIdList } from '../../common/storage/LocalStore';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { isServerUsable } from '../../core/net/usableServer';
import { CancelTransactionService } from '../../services/CancelTransactionService';
import { EntityService } from '../../services/EntityService';

/** Keys of the assignments and elements of which the technician has confirmed on this device that they are gone or new. */
export const confirmedWork = storedIdList('KEY_CONFIRMED_NEW_VERSIONS');

/**
 * Whether a notice is left out. It was confirmed on this device, and the kept records cannot have heard of that. A
 * further version is told once the server can be reached: before, its confirmation would do nothing.
 */
export const isNoticeAnswered = (workId: string): boolean => confirmedWork.has(workId) && !isServerUsable();

/** The same for rows that the server may have sent before it heard of the confirmation. */
export const isNoticeOfRowsAnswered = async (workId: string): Promise<boolean> =>
  isNoticeAnswered(workId) || CancelTransactionService.isCancellingReplacedWork(workId);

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
