import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from '../../base/dialogs/ask';
import { buttonTextOf, type Fate } from '../../detail/pending/fate';

/**
 * Says where a report is corrected that takes no entries here, and offers to lead there. The second way is to give its change
 * up. Without its job in the agenda, only the office can correct it.
 */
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
        {job
          ? text(
              'MessageBox_TransactionCannotBeEdited',
              'Transaction can not be edited at this time. Would you like to delete this transaction instead?',
            )
          : text(
              'MessageBox_ReportOfLostJob',
              'The job of this time report is not in your agenda any more. Ask the office to correct it.',
            )}
      </p>
      {job && <p>{job}</p>}
    </MessageDialog>
  ));
