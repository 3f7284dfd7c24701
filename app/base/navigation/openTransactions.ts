// The ways from a job into the transaction manager.
import { NavigationActionCreator } from 'tavrin-common/actions/NavigationActionCreator';
import type { JobQuery } from 'tavrin-common/api/transactions/serverRows';
import { TransactionStatus } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { noConnectionText } from 'tavrin-common/common/device/noConnectionText';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { NavigationStore } from 'tavrin-common/stores/NavigationStore';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';

/**
 * Looked up at each call; the menu may have no such entry, which both callers check before they
 * touch the store.
 */
const transactionManager = () => NavigationStore.findEntry('transactionmanager');

/** Shows the assignment's unsent changes. */
export function openCachedTransactions({ PrimaryKey }: { readonly PrimaryKey: string }): void {
  const entry = transactionManager();
  if (!entry) {
    LoggerUtils.warn('[CalendarCard - openCachedTransactions] Warn: Transaction manager does not exist');
    return;
  }
  // Clearing comes before the setters, so it cannot undo them, and the menu changes last, once the
  // store holds its new values.
  ViewTransactionStore.clearViewTransactionStore();
  ViewTransactionStore.setIsTransactionHistory(false);
  ViewTransactionStore.setSelectedPrimaryKey(PrimaryKey);
  NavigationActionCreator.setSelectedMenu(entry);
}

/** Shows the assignment's failed requests, which only the server can list. `leave` first makes way for them. */
export function openTransactionViewer(
  { orderText, internalOrderNumber = '' }: JobQuery = {},
  leave = (goOn: () => void): void => goOn(),
): void {
  const entry = transactionManager();
  if (!entry) return;
  // Checked before `leave` is called, so that offline the technician stays on the present screen
  // and only reads why.
  if (!ZelkUtils.isOnline()) {
    const later = text(
      'MessageBox_RefusedSeenOnline',
      'The office has refused something of this job. You can see and correct it once you are online.',
    );
    ToastActionCreator.displayToast(noConnectionText(later), undefined, 'info', 'refused');
    return;
  }
  // `leave` decides when the rest runs, or whether it does: if it never calls the function given,
  // store and menu stay as they are. By default it calls it at once.
  leave(() => {
    ViewTransactionStore.clearViewTransactionStore();
    // With the feature off, the internal order number is dropped and the order text alone names
    // the job.
    if (IsFeatureEnabled('HandleFailedCreateWOOrWRTransactions'))
      ViewTransactionStore.setWorkOrderInternalOrderNumber(internalOrderNumber);
    // True here, where the unsent changes of `openCachedTransactions` set false; the status then
    // narrows the list to failed requests.
    ViewTransactionStore.setIsTransactionHistory(true);
    ViewTransactionStore.setWorkOrderTextBoxValue(orderText ?? '');
    ViewTransactionStore.setStatusDropdownValue(TransactionStatus.failed.id);
    NavigationActionCreator.setSelectedMenu(entry);
  });
}
