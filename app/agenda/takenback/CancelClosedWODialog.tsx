import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { text } from 'tavrin-common/ui/kit/text';

export interface CancelClosedWODialogProps {
  workOrderNumber: string;
  onDialogClose: () => void;
  onProceedToCancel: () => void;
}

/** Asks whether the pending transactions of a closed work order are to be cancelled. */
export const CancelClosedWODialog = (props: CancelClosedWODialogProps) => (
  <ModalDialog
    title={text('Label_CancelTransactions')}
    content={
      <>
        <p>{text('MessageBox_WOHasBeenCancelled', undefined, props.workOrderNumber)}</p>
        <p>{text('MessageBox_PendingTransCantProcessed')}</p>
        <p>{text('MessageBox_ConfirmCancellation')}</p>
      </>
    }
    primaryButtonText={text('Flag_Yes')}
    secondaryButtonText={text('Flag_No')}
    onPrimaryButtonClick={props.onProceedToCancel}
    onClose={props.onDialogClose}
  />
);
