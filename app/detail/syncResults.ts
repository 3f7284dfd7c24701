import { StatusType } from 'tavrin-common/common/constants';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { eventEmitter } from 'tavrin-common/core/eventEmitter';
import { listen } from 'tavrin-common/ui/kit/follow';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import type { DetailRoute } from '../base/navigation/detailRoute';
import { readAssignmentSummary } from '../base/state/assignmentSummary';
import { ChildDetailStore } from './assignment/ChildDetailStore';

const TOAST_MS = 2000;

interface SyncResult {
  readonly queueId: string;
  readonly queueEvent?: { readonly type?: string } | null;
}

/** Gives the key of the text that names the signature which that queue sends. */
function signatureIn(queueId: string): string | undefined {
  const { equalsIgnoreCase } = StringUtils;
  if (equalsIgnoreCase(queueId, ChildDetailStore.getCustomerSigInfo().guvIdentifier))
    return 'Signature_Customer';
  if (equalsIgnoreCase(queueId, ChildDetailStore.getTechnicianSigInfo().guvIdentifier))
    return 'Signature_Technician';
  return undefined;
}

/** Follows the queues of a record, its parent and its signatures. Gives the function that ends it. */
export function followSyncResults(route: DetailRoute, readRow: () => void): () => void {
  function take({ queueId, queueEvent }: SyncResult, hasFailed: boolean): void {
    const signature = signatureIn(queueId);
    const isOwn = [route.primaryKey, route.parentQueueId].some((id) =>
      StringUtils.equalsIgnoreCase(id, queueId),
    );
    if (!signature && !isOwn) return;
    // Approved work leaves the agenda, so the server has no row of it to give.
    const summary = readAssignmentSummary();
    if (summary && ParseUtils.parseInt(summary.statusInNumeric) !== StatusType.WorkApprovedByCustomer)
      readRow();
    if (!signature || (!hasFailed && queueEvent?.type === 'DELETE')) return;
    const template = hasFailed ? 'MessageBox_FailedUpload' : 'MessageBox_SuccessfulUpload';
    ToastActionCreator.displayToast(text(template, undefined, text(signature)), TOAST_MS);
  }
  return listen(eventEmitter, {
    QM_SYNC_WITH_SUCCESS: (result: SyncResult) => take(result, false),
    QM_SYNC_STOPPED_SINCE_ERROR: (result: SyncResult) => take(result, true),
    QM_SYNC_STOPPED_SINCE_TIMEOUT: (result: SyncResult) => take(result, true),
  });
}
