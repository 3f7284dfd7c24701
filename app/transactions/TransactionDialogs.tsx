/*
 * Shows the one dialog that the transaction manager needs at a time: the error, if there is one,
 * otherwise the open question, otherwise nothing. The buttons come from the row and the kind of
 * question, and each hands the decision back to the repairs object, which holds the state.
 * Choosing an action leads to a second question, and only the answer to that one confirms.
 */
import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import type { DialogButton } from 'tavrin-common/ui/kit/dialogs/dialogTypes';
import { text } from 'tavrin-common/ui/kit/text';
import { type ConfirmDialogType, dialogFor } from './rowActions';
import { FOR_RESENDING } from './rowState';
import type { Question, TransactionRepairs } from './TransactionRepairs';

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

/** What was refused before it reached the office has no request to resend: the menu starts its queue again. */
function wayToResend({ ChangeID, CanEdit, IsUnreadable, RequestStatus }: TransactionRow): string {
  // Empty unless the row is a change from this device, has no form, can be read and stands at the
  // status for resending. The empty text is filtered out of the message.
  if (!ChangeID || CanEdit || IsUnreadable || RequestStatus !== FOR_RESENDING) return '';
  const entry = text('Label_ResendTransaction', 'Resend transactions');
  return text('MessageBox_ResendInMenu', 'To send it again, choose "{0}" in the menu.', entry);
}

/** What can be done about a change that has no form. Each is asked about once more. */
function choicesOf(row: TransactionRow, choose: (next: ConfirmDialogType) => void): DialogButton[] {
  // The more careful wording falls back to the ordinary "Delete" where it has no translation.
  const giveUp = {
    // Below a refused "Delete material", "Delete" would read as deleting the part.
    text: text('Button_GiveUp', text('Button_Delete')),
    isDelete: true,
    click: () => choose('DELETE_CONFIRM_DIALOG'),
  };
  const resend = {
    text: text('Button_Resend', 'Resend'),
    isPrimary: true,
    click: () => choose('RESEND_CONFIRM_DIALOG'),
  };
  if (dialogFor(row) !== 'ACTION_CONFIRM_DIALOG') return [resend];
  // A row with a ChangeID can only be given up here; for resending, the message points to the menu
  // instead.
  return row.ChangeID ? [giveUp] : [giveUp, resend];
}

function answersTo({ type, row }: Question, repairs: TransactionRepairs): DialogButton[] {
  if (type === 'ACTION_CONFIRM_DIALOG') return choicesOf(row, (next) => repairs.ask(next));
  const isDelete = type === 'DELETE_CONFIRM_DIALOG';
  const click = (): void => void repairs.confirm();
  return [{ text: text('Button_Confirm'), isPrimary: !isDelete, isDelete, click }];
}

/** The ways on from a row's error: into its form, or what its question would offer. */
function waysOn(row: TransactionRow, repairs: TransactionRepairs): DialogButton[] {
  // The error has to go first, because it hides any question as long as it is set.
  const open = (): void => {
    repairs.closeError();
    repairs.open(row);
  };
  if (row.CanEdit) return [{ text: text('Button_Open', 'Open'), isPrimary: true, click: open }];
  // The row is opened before the next question is asked, since ask takes only the kind of question
  // and relies on the row already being there.
  return choicesOf(row, (next) => {
    open();
    repairs.ask(next);
  });
}

/** The question about a row, or its error. */
export function TransactionDialogs({ repairs }: { repairs: TransactionRepairs }) {
  const { question, error } = repairs;
  // An error without a row offers nothing but "Close".
  if (error) {
    const { message, row } = error;
    const close = (): void => repairs.closeError();
    const buttons = [
      { text: text('Button_Close', 'Close'), click: close },
      ...(row ? waysOn(row, repairs) : []),
    ];
    return (
      <MessageDialog type="error" title={text('Label_ErrorTitle')} buttons={buttons} onDismiss={close}>
        {[message || text('Label_ServerError', 'Server Error'), row && wayToResend(row)]
          .filter(Boolean)
          .join('\n')}
      </MessageDialog>
    );
  }
  if (!question) return null;
  const cancel = (): void => repairs.closeQuestion();
  // The key changes with the kind of question, so React mounts a fresh dialog when choosing an
  // action leads on to confirming it. A refusal stands above the question, which stays open for
  // another try.
  return (
    <MessageDialog
      key={question.type}
      title={text('Label_ConfirmationTitle')}
      buttons={[{ text: text('Button_Cancel'), click: cancel }, ...answersTo(question, repairs)]}
      onDismiss={cancel}
    >
      {[
        repairs.refusal,
        question.type === 'ACTION_CONFIRM_DIALOG' && wayToResend(question.row),
        text(...QUESTIONS[question.type]),
      ]
        .filter(Boolean)
        .join('\n')}
    </MessageDialog>
  );
}
