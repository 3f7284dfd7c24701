import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { text } from 'tavrin-common/ui/kit/text';

export interface SafetyCheckMessageDialogProps {
  messageList: readonly string[];
  onClose: () => void;
}

/** Says why a safety check was not saved. */
export const SafetyCheckMessageDialog = ({ messageList, onClose }: SafetyCheckMessageDialogProps) => (
  <MessageDialog
    type="error"
    title={text('Label_Safety_Check')}
    buttons={[{ text: text('Button_Ok', 'OK'), isPrimary: true, click: onClose }]}
    onDismiss={onClose}
  >
    {messageList.map((message) => (
      <p key={message}>{message}</p>
    ))}
  </MessageDialog>
);
