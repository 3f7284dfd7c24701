// What the agenda says in a dialog. Each promise ends when its dialog was closed.
import { noConnectionText } from 'tavrin-common/common/device/noConnectionText';
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from '../base/dialogs/ask';

const showMessage = (type: 'error' | 'warn', title: string, message: string): Promise<void> =>
  askIn<never>((answer) => (
    <MessageDialog
      type={type}
      title={title}
      buttons={[{ text: text('Button_Close', 'Close'), click: () => answer(), isPrimary: true }]}
      onDismiss={() => answer()}
    >
      {message}
    </MessageDialog>
  ));

/** Shows an error, with what it is about in a line each. */
export const sayError = (message: string, ...lines: readonly string[]): Promise<void> =>
  showMessage('error', text('Label_ErrorTitle', 'Error'), [message, ...lines].join('\n'));

export const say = (title: string, message: string): Promise<void> =>
  askIn<never>((answer) => (
    <ModalDialog
      title={title}
      content={<p>{message}</p>}
      primaryButtonText={text('Button_Ok')}
      onPrimaryButtonClick={() => answer()}
      onClose={() => answer()}
    />
  ));

export const sayNoConnection = (): Promise<void> => say(text('Label_Warning'), noConnectionText());

export const sayReportsArePending = (): Promise<void> =>
  showMessage(
    'warn',
    text('Label_Warning', 'Warning'),
    text(
      'MessageBox_WithPendingMiscCostOrTimeReports',
      'Time or misc cost transaction(s) either require approval or have already been rejected. Please check the transaction(s) that were denied and make the necessary changes.',
    ),
  );
