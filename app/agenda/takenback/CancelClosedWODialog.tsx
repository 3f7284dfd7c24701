/*
 * Only asks: No and dismissing both end in onDialogClose, Yes in onProceedToCancel. It cancels
 * nothing and doesn't close itself, so the caller has to do both.
 */
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { text } from 'tavrin-common/ui/kit/text';

export interface CancelClosedWODialogProps {
  workOrderNumber: string;
  onDialogClose: () => void;
  /**
   * Called for Yes alone; giveUpClosedOrder cancels the transactions only after this answer.
   */
  onProceedToCancel: () => void;
}

/** Asks whether the pending transactions of a closed work order are to be cancelled. */
export const CancelClosedWODialog = (props: CancelClosedWODialogProps) => (
  <MessageDialog
    title={text('Label_CancelTransactions')}
    onDismiss={props.onDialogClose}
    buttons={[
      { text: text('Flag_No'), click: props.onDialogClose },
      { text: text('Flag_Yes'), click: props.onProceedToCancel, isDelete: true },
    ]}
  >
    <p>{text('MessageBox_WOHasBeenCancelled', undefined, props.workOrderNumber)}</p>
    <p>{text('MessageBox_PendingTransCantProcessed')}</p>
    <p>{text('MessageBox_ConfirmCancellation')}</p>
  </MessageDialog>
);
