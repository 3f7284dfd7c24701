import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from '../../base/dialogs/ask';

/** Says that a report can only be deleted here, and offers to lead to its job, where it can be corrected. */
export const askAboutLocked = (job: string | undefined): Promise<'delete' | 'show' | undefined> =>
  askIn((answer) => (
    <MessageDialog
      title={text('Label_Warning')}
      onDismiss={() => answer()}
      buttons={[
        { text: text('Button_Cancel'), click: () => answer() },
        { text: text('Button_Delete'), isDelete: true, click: () => answer('delete') },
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
    </MessageDialog>
  ));
