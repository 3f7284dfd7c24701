import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { TransactionQueueStatus } from 'tavrin-common/common/constants';
import { waitsForNetworkText } from 'tavrin-common/common/device/noConnectionText';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { isDraft } from 'tavrin-common/common/entities/standing';
import { QmListenerService } from 'tavrin-common/services/QmListenerService';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { CalendarActionCreator } from '../base/state/CalendarActionCreator';
import { howToSendDraft, whenAllSent } from './whenSent';

const hasAny = async ({ id }: TransactionQueueStatus): Promise<boolean> =>
  (await LocalCache.retrieveCacheTransactionsCount(id, 0, 0)) > 0;

/** Says what becomes of the changes that the office doesn't have yet. */
async function whatWaits(): Promise<string> {
  if (!(await hasAny(TransactionQueueStatus.all)))
    return text('MessageBox_NothingWaits', 'No changes are waiting on this device.');
  const isOnItsWay = await hasAny(TransactionQueueStatus.inProgress);
  const hasFailed = await QmListenerService.isQueueHasSyncStatusError();
  // Without a network, drafts and what waits for a step say the same as with one.
  if (!ZelkUtils.isServerUsable() && (isOnItsWay || hasFailed)) return waitsForNetworkText();
  if (hasFailed) return text('MessageBox_SendingAgain', 'What has failed is sent again.');
  const kept = await LocalCache.retrieveCacheTransactions(-1, 0, TransactionQueueStatus.queued.id, 0, 0);
  const changes = kept.map(({ dataForCache }) => dataForCache);
  const awaited = whenAllSent(changes);
  if (awaited) return changes.some(isDraft) ? `${awaited} ${howToSendDraft()}` : awaited;
  if (isOnItsWay) return text('TransactionStatus_Processing', 'Processing');
  return text(
    'MessageBox_OnlyDraftsWait',
    'Only drafts wait on this device. To send one, open it, take the tick "Save as draft" away, and save it.',
  );
}

/** Sends again what has stopped, and says so, or why nothing is sent. */
export async function resendTransactions(): Promise<void> {
  const words = await whatWaits().catch(() => undefined);
  if (words) ToastActionCreator.displayToast(words, undefined, 'info', 'resendTransactions');
  await CalendarActionCreator.resendStoppedQueues();
}
