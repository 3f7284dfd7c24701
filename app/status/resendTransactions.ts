import { refusedLately } from 'tavrin-common/api/transactions/failedTransactions';
import { requestWord } from 'tavrin-common/api/transactions/requestWord';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { TransactionQueueStatus } from 'tavrin-common/common/constants';
import { waitsForNetworkText } from 'tavrin-common/common/device/noConnectionText';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { askedIn } from 'tavrin-common/common/dispatch/visits';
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

const MOST_NAMES = 3;

/** Names what the office has refused, which nobody can send but by opening it; nothing where the log cannot be read. */
async function whatIsRefused(): Promise<string> {
  const refused = ZelkUtils.isServerUsable() ? await refusedLately().catch(() => []) : [];
  if (!refused.length) return '';
  const names = refused.map(({ Request, Assignment }) =>
    `"${requestWord(Request)}" ${Assignment && `(${Assignment})`}`.trim(),
  );
  const shown = [...new Set(names)];
  const rest = shown.length > MOST_NAMES ? ', …' : '.';
  return [
    `${text('Label_FailedTransactions', 'Failed transactions')}: ${shown.slice(0, MOST_NAMES).join(', ')}${rest}`,
    text('MessageBox_OpenRefused', 'To correct it, open it in "Sent to the office" in the main menu.'),
  ].join(' ');
}

const say = (words: string): void =>
  ToastActionCreator.displayToast(words, undefined, 'info', 'resendTransactions');

/** Adds to the answer what only the server knows, unless nobody waits for it any more. */
async function addRefused(words: string): Promise<void> {
  const isAwaited = askedIn('screen');
  const refused = await whatIsRefused();
  if (refused && isAwaited()) say(`${words} ${refused}`.trim());
}

/** Sends again what has stopped, and says so, or why nothing is sent. */
export async function resendTransactions(): Promise<void> {
  const words = await whatWaits().catch(() => '');
  if (words) say(words);
  void addRefused(words);
  await CalendarActionCreator.resendStoppedQueues();
}
