/*
 * Shows the dialog that `SaveSubmitButtonBar` opens before it saves. It keeps no state:
 * `confirmation` picks both the wording and the buttons, and closing is left to the two callbacks,
 * since the parent takes the dialog away by clearing its own `confirmation`.
 */
import { Dialog } from '../kit/dialogs/Dialog';
import { text } from '../kit/text';
import type { Confirmation } from './saveAction';

interface SaveConfirmationProps {
  confirmation: Confirmation;
  onConfirm: () => void;
  onClose: () => void;
}

/** Tells that a change of the transaction manager still has to be uploaded, or asks whether to upload it. */
export function SaveConfirmation({ confirmation, onConfirm, onClose }: SaveConfirmationProps) {
  const asksForUpload = confirmation === 'ACTION_CONFIRM_UPLOAD_DIALOG';
  // The single OK also runs `onConfirm`, so the save goes ahead after the notice. Only dismissing
  // that dialog, which runs `onClose`, leaves the record unsaved.
  const buttons = asksForUpload
    ? [
        { text: text('Button_Cancel', 'Cancel'), click: onClose },
        { text: text('Button_Submit', 'Save and Submit'), click: onConfirm, isPrimary: true },
      ]
    : [{ text: text('Button_Ok', 'OK'), click: onConfirm, isPrimary: true }];
  return (
    <Dialog
      type="warn"
      title={text('Label_ConfirmationTitle', 'Confirmation')}
      buttons={buttons}
      onDismiss={onClose}
    >
      <p className="message" id="message-text">
        {asksForUpload
          ? text('MessageBox_SubmitUnsubmittedTransaction', 'Submit unsubmitted transaction?')
          : text(
              'MessageBox_ConfirmUnsubmittedTransaction',
              'Unsubmitted transactions available, click upload after saving.',
            )}
      </p>
    </Dialog>
  );
}
