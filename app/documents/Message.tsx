import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { text } from 'tavrin-common/ui/kit/text';

export interface MessageText {
  message: string;
  details?: string;
  /** The title of good news; a message without one is an error. */
  title?: string;
}

/** A message over an open dialog. `tell` would wait until that dialog has closed. */
export function Message(props: MessageText & { button?: string; onClose: () => void }) {
  const { message, details, title, button = text('Button_Close'), onClose } = props;
  return (
    <MessageDialog
      type={title ? undefined : 'error'}
      title={title ?? text('Label_ErrorTitle')}
      buttons={[{ text: button, click: onClose, isPrimary: true }]}
      onDismiss={onClose}
    >
      <p>{message}</p>
      {details && <p>{details}</p>}
    </MessageDialog>
  );
}
