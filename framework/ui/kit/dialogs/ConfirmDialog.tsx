/*
 * Builds a question on `MessageDialog`, which makes it an alert without a sign. The cancelling
 * button is listed first, so `ModalShell` focuses that one and a hasty Enter does not confirm.
 */
import { text } from '../text';
import { MessageDialog } from './Dialog';
import type { ConfirmDialogProps } from './dialogTypes';

/** One question with two answers. Its owner closes it in whichever handler is called. */
export function ConfirmDialog(props: ConfirmDialogProps) {
  const { name, title, message, subMessage, onPrimaryButtonClick, onConfirmDialogClose } = props;
  // Without a secondary handler the first button does the same as Escape; with one, only that
  // handler runs.
  return (
    <MessageDialog
      name={name}
      title={title}
      onDismiss={onConfirmDialogClose}
      buttons={[
        {
          text: props.secondaryButtonText || text('Button_Cancel', 'Cancel'),
          click: props.onSecondaryButtonClick ?? onConfirmDialogClose,
        },
        {
          text: props.primaryButtonText || text('Button_Ok', 'OK'),
          click: onPrimaryButtonClick,
          isPrimary: !props.isDeletion,
          isDelete: props.isDeletion,
        },
      ]}
    >
      <p>{message}</p>
      {subMessage && <p>{subMessage}</p>}
    </MessageDialog>
  );
}
