import { ConfirmDialog } from 'tavrin-common/ui/kit/dialogs/ConfirmDialog';
import { text } from 'tavrin-common/ui/kit/text';
import { ask, type Question } from './ask';

/** The question whether unsaved entries may go. Its buttons say what each of them does. */
const question = (message = text('MessageBox_UnsavedChangesConfirmation')): Question => ({
  message,
  yes: text('Button_Discard', text('Button_Ok', 'OK')),
  no: text('Button_KeepEditing', text('Button_Cancel', 'Cancel')),
  isDeletion: true,
});

/** Asks whether unsaved entries may go. Closing the question keeps them. */
export const askToDiscard = async (message?: string, details?: string): Promise<boolean> =>
  (await ask({ ...question(message), details })) === true;

/** The same question, drawn by the dialog whose entries it is about. */
export function DiscardDialog({ onAnswer }: { onAnswer: (isDiscarded: boolean) => void }) {
  const { message, yes, no, isDeletion } = question();
  return (
    <ConfirmDialog
      title={text('Label_ConfirmationTitle', 'Confirmation')}
      message={message}
      isDeletion={isDeletion}
      primaryButtonText={yes}
      secondaryButtonText={no}
      onPrimaryButtonClick={() => onAnswer(true)}
      onConfirmDialogClose={() => onAnswer(false)}
    />
  );
}
