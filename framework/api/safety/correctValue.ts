import type { EntityUpload } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { SafetyCheckService } from '../../services/SafetyCheckService';
import { correctedBy, editTransaction } from '../transactions/corrections';
import type { LoggedRefusal } from '../transactions/failedTransactions';

/** Sends a task's new value as the correction of its refused request. False: none of these is the task's own. */
export async function correctValue(
  change: EntityUpload,
  refused: readonly LoggedRefusal[],
): Promise<boolean> {
  const own = refused.filter(({ key }) => StringUtils.equalsIgnoreCase(key, change.entityId));
  const request = correctedBy(change, own);
  if (!request) return false;
  await SafetyCheckService.withdrawClearing(change.entityId);
  await editTransaction(request.id, request.type, change, undefined, request.overtaken);
  return true;
}
