// What the agenda says in a dialog. Each promise ends when its dialog was closed.
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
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

export const sayReportsArePending = (): Promise<void> =>
  showMessage(
    'warn',
    text('Label_Warning', 'Warning'),
    text(
      'MessageBox_WithPendingMiscCostOrTimeReports',
      'Time or misc cost transaction(s) either require approval or have already been rejected. Please check the transaction(s) that were denied and make the necessary changes.',
    ),
  );
