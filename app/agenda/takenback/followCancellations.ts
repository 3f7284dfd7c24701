import { environment } from 'tavrin-common/core/environment';
import { messageOf } from 'tavrin-common/core/messageOf';
import { CancelEntityStore } from 'tavrin-common/stores/CancelEntityStore';
import { TransactionStore } from 'tavrin-common/stores/TransactionStore';
import { listen } from 'tavrin-common/ui/kit/follow';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';

const TOAST_MS = 2_000;
/** How long the server is given to hear of a cancellation before the list is loaded again. */
const RELOAD_AFTER_MS = 1_000;

/** Says how a cancellation has ended; by default, that it is done. */
export const toast = (
  message = text('WorkOrderOperation_Cancelled', 'Work Order Operation Cancelled'),
): void => ToastActionCreator.displayToast(message, TOAST_MS);

/** Reloads the list after every cancellation, whoever began it. Gives the function that ends that. */
export function followCancellations(reload: () => void): () => void {
  let endOfWait = (): void => undefined;
  function reloadSoon(): void {
    endOfWait();
    endOfWait = environment.schedule(reload, RELOAD_AFTER_MS);
  }
  const ends = [
    listen(CancelEntityStore, {
      CANCEL_ENTITY_SUCCESS(result) {
        reloadSoon();
        if (result && !result.IsInspection) toast();
      },
      CANCEL_ENTITY_FAILED: () => toast(text('MessageBox_ErrorEncountered')),
      REVERT_ENTITY_SUCCESS: reload,
    }),
    listen(TransactionStore, {
      SERVICE_ASSIGNMENT_TRANSACTION_CANCELLED: reloadSoon,
      SERVICE_ASSIGNMENT_TRANSACTION_CANCEL_FAILED: (error) => toast(messageOf(error)),
    }),
    () => endOfWait(),
  ];
  return () => {
    for (const end of ends) end();
  };
}
