import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { TransactionQueueStatus } from 'tavrin-common/common/constants';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { QmListenerService } from 'tavrin-common/services/QmListenerService';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { CalendarActionCreator } from '../base/state/CalendarActionCreator';
import { statusActionText, statusNameOf } from './statusNames';
import { SET_ASIDE, syncPoints, waitsForStatus } from './syncPoints';

const hasAny = async ({ id }: TransactionQueueStatus): Promise<boolean> =>
  (await LocalCache.retrieveCacheTransactionsCount(id, 0, 0)) > 0;

async function isStatusAwaited(): Promise<boolean> {
  const kept = await LocalCache.retrieveCacheTransactions(-1, 0, TransactionQueueStatus.queued.id, 0, 0);
  return kept.some(({ dataForCache }) => waitsForStatus(dataForCache));
}

/** Says what becomes of the changes that the office doesn't have yet. */
async function whatWaits(): Promise<string> {
  if (!(await hasAny(TransactionQueueStatus.all)))
    return text('MessageBox_NothingWaits', 'No changes are waiting on this device.');
  if (!ZelkUtils.isOnline())
    return text('MessageBox_OfflineBanner', 'Offline. Your changes are kept and sent later.');
  if (await QmListenerService.isQueueHasSyncStatusError())
    return text('MessageBox_SendingAgain', 'What has failed is sent again.');
  if (!(await isStatusAwaited()))
    return (await hasAny(TransactionQueueStatus.inProgress))
      ? text('TransactionStatus_Processing', 'Processing')
      : text('Label_NoItemToUpload', 'No item to upload.');
  const steps = new Set(syncPoints().filter((status) => !SET_ASIDE.includes(status)));
  return text(
    'MessageBox_WaitsForStatus',
    'What waits on this device is sent with the next of these steps: {0}.',
    [...steps]
      .sort((a, b) => a - b)
      .map((status) => statusActionText(statusNameOf(status)))
      .join(', '),
  );
}

/** Sends again what has stopped, and says so, or why nothing is sent. */
export async function resendTransactions(): Promise<void> {
  const words = await whatWaits().catch(() => undefined);
  if (words) ToastActionCreator.displayToast(words, undefined, 'info', 'resendTransactions');
  await CalendarActionCreator.resendStoppedQueues();
}
