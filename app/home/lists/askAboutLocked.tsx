import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from '../../base/dialogs/ask';
import { buttonTextOf, type Fate, questionOf } from '../../detail/pending/fate';

/** Says that the change of a report can only be given up here, and offers to lead to its job, where it can be corrected. */
export const askAboutLocked = (
  job: string | undefined,
  fate: Fate,
): Promise<'give up' | 'show' | undefined> =>
  askIn((answer) => (
    <MessageDialog
      title={text('Label_Warning')}
      onDismiss={() => answer()}
      buttons={[
        { text: text('Button_Cancel'), click: () => answer() },
        { text: buttonTextOf(fate), isDelete: true, click: () => answer('give up') },
        ...(job
          ? [{ text: text('Button_ShowMe', 'Show me'), isPrimary: true, click: () => answer('show') }]
          : []),
      ]}
    >
      <p>
        {text(
          'MessageBox_TransactionCannotBeEdited',
          'Transaction can not be edited at this time. Would you like to delete this transaction instead?',
        )}
      </p>
      {job && <p>{job}</p>}
      <p>{questionOf(fate).message}</p>
    </MessageDialog>
  ));
