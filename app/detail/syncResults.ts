import { StatusType } from 'tavrin-common/common/constants';
import { gathered } from 'tavrin-common/common/utils/gathered';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { eventEmitter } from 'tavrin-common/core/eventEmitter';
import { listen } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { sayUploadEnd, uploadEndText } from '../base/kit/sayUploading';
import type { DetailRoute } from '../base/navigation/detailRoute';
import { readAssignmentSummary } from '../base/state/assignmentSummary';
import type { KabroItem } from '../documents/Documents';
import { refusedUploadText } from '../documents/failureText';
import { attributeOf } from '../documents/kabroItem';
import { signatureTitle } from '../documents/signatures/signatureTitle';
import { ChildDetailStore } from './assignment/ChildDetailStore';
import { isAssignment } from './composition';

const TOAST_MS = 2000;

interface SyncResult {
  readonly queueId: string;
  readonly queueEvent?: { readonly type?: string; readonly postData?: unknown } | null;
}

/** What has ended, and how it was named while it was under way. */
type Ended = readonly [name: string, item: string];

/** Names the signature whose upload has ended: with its document, which comes last, or with the first refusal. */
function signatureIn(queueId: string, hasFailed: boolean): Ended | undefined {
  const signature = ChildDetailStore.signatureWith(queueId);
  const isPicture = StringUtils.equalsIgnoreCase(signature?.guvIdentifier, queueId);
  if (!signature || (!hasFailed && isPicture)) return undefined;
  const title = signatureTitle(signature.kind);
  return [title, title];
}

/** Names the photo, video or file that the event has uploaded for the open job. A video has no words of its own. */
function documentIn(queueEvent: SyncResult['queueEvent']): Ended | undefined {
  const { item } = (queueEvent?.postData ?? {}) as Partial<KabroItem>;
  const summary = readAssignmentSummary();
  const isOfJob =
    attributeOf(item, 'WO_Number') === summary?.workOrderNo &&
    attributeOf(item, 'WO_OpNum') === summary.workOrderOperationNo;
  if (!item || !isOfJob) return undefined;
  const { filename, mimetype } = item.resrs.res[0];
  const type = attributeOf(item, 'VOKL_DocType');
  if (type === 'Work Order Document') return [filename ?? '', ''];
  if (type !== 'Captured Images') return undefined;
  const name = mimetype?.startsWith('image/') ? text('Label_CapturedImage') : '';
  return [name, name];
}

/**
 * Follows the queues of a record, its parent and its documents; for a job all, since most of its changes have queues of their
 * own, which do not name it. Gives the function that ends it.
 */
export function followSyncResults(route: DetailRoute, readRow: () => void): () => void {
  const atResults = gathered(readRow);
  function take({ queueId, queueEvent }: SyncResult, hasFailed: boolean): void {
    const ended = signatureIn(queueId, hasFailed) ?? documentIn(queueEvent);
    const isOwn =
      isAssignment(route) ||
      [route.primaryKey, route.parentQueueId].some((id) => StringUtils.equalsIgnoreCase(id, queueId));
    if (!ended && !isOwn) return;
    // Approved work leaves the agenda, so the server has no row of it to give.
    const summary = readAssignmentSummary();
    if (summary && ParseUtils.parseInt(summary.statusInNumeric) !== StatusType.WorkApprovedByCustomer)
      atResults.ask();
    if (!ended || (!hasFailed && queueEvent?.type === 'DELETE')) return;
    const [name, item] = ended;
    if (hasFailed) sayUploadEnd(refusedUploadText(name), { item, hasFailed });
    else sayUploadEnd(uploadEndText('MessageBox_SuccessfulUpload', name), { item, autoCloseMs: TOAST_MS });
  }
  const stop = listen(eventEmitter, {
    QM_SYNC_WITH_SUCCESS: (result: SyncResult) => take(result, false),
    QM_SYNC_STOPPED_SINCE_ERROR: (result: SyncResult) => take(result, true),
    QM_SYNC_STOPPED_SINCE_TIMEOUT: (result: SyncResult) => take(result, true),
  });
  return () => {
    stop();
    atResults.stop();
  };
}
