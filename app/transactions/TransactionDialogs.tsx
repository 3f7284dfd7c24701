import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import type { DialogButton } from 'tavrin-common/ui/kit/dialogs/dialogTypes';
import { text } from 'tavrin-common/ui/kit/text';
import type { ConfirmDialogType } from './rowActions';
import type { Table } from './rowState';
import type { TransactionRepairs } from './TransactionRepairs';

const QUESTIONS: Readonly<Record<ConfirmDialogType, readonly [key: string, fallback: string]>> = {
  ACTION_CONFIRM_DIALOG: ['MessageBox_ConfirmActionTransaction', 'Choose an action for this transaction.'],
  RESEND_CONFIRM_DIALOG: [
    'MessageBox_ConfirmResendTransaction',
    'Do you want to resend the old transaction?',
  ],
  DELETE_CONFIRM_DIALOG: [
    'MessageBox_ConfirmDeleteTransaction',
    'Are you sure you want to delete this transaction?',
  ],
};

function answersTo(type: ConfirmDialogType, repairs: TransactionRepairs, table: Table): DialogButton[] {
  if (type !== 'ACTION_CONFIRM_DIALOG')
    return [
      {
        text: text('Button_Confirm'),
        isPrimary: type !== 'DELETE_CONFIRM_DIALOG',
        isDelete: type === 'DELETE_CONFIRM_DIALOG',
        click: () => void repairs.confirm(),
      },
    ];
  const giveUp = {
    // Below a refused "Delete material", "Delete" would read as deleting the part.
    text: text('Button_GiveUp', text('Button_Delete')),
    isDelete: true,
    click: () => repairs.ask('DELETE_CONFIRM_DIALOG'),
  };
  const resend = {
    text: text('Button_Resend', 'Resend'),
    isPrimary: true,
    click: () => repairs.ask('RESEND_CONFIRM_DIALOG'),
  };
  return table === 'processed' ? [giveUp, resend] : [giveUp];
}

/** The question about a row, or its error. */
export function TransactionDialogs({ repairs, table }: { repairs: TransactionRepairs; table: Table }) {
  const { confirmDialogType: type, error } = repairs;
  if (error) {
    const { message, row } = error;
    const close = (): void => repairs.closeError();
    const open = (failed: TransactionRow): void => {
      close();
      repairs.open(failed);
    };
    const buttons: DialogButton[] = [{ text: text('Button_Close', 'Close'), click: close }];
    if (row) buttons.push({ text: text('Button_Open', 'Open'), isPrimary: true, click: () => open(row) });
    return (
      <MessageDialog type="error" title={text('Label_ErrorTitle')} buttons={buttons} onDismiss={close}>
        {message || text('Label_ServerError', 'Server Error')}
      </MessageDialog>
    );
  }
  if (!type) return null;
  const cancel = (): void => repairs.closeQuestion();
  return (
    <MessageDialog
      key={type}
      title={text('Label_ConfirmationTitle')}
      buttons={[{ text: text('Button_Cancel'), click: cancel }, ...answersTo(type, repairs, table)]}
      onDismiss={cancel}
    >
      {[repairs.refusal, text(...QUESTIONS[type])].filter(Boolean).join('\n')}
    </MessageDialog>
  );
}
