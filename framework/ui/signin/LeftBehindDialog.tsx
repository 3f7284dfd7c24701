/*
 * Builds the confirmation from what a sign-in would leave behind and reports the decision through
 * answer. Sign In answers true; Cancel and dismissing the dialog both answer false, so closing it
 * never counts as consent. The two parts are independent and can appear together.
 */
import { MessageDialog } from '../kit/dialogs/Dialog';
import { text } from '../kit/text';
import { changesWaitText } from './leftBehind';
import type { LeftBehindQuestion } from './SigninModel';

/** Asks before a sign-in that leaves work behind: another user's, or changes that wait for another address. */
export function LeftBehindDialog({ lastUser, hasOthersChanges, otherAddresses, answer }: LeftBehindQuestion) {
  // An undefined lastUser means no change of user, and hasOthersChanges then has no effect.
  // Several addresses are joined into one sentence: two of them, A and B, read "A, B".
  return (
    <MessageDialog
      name="signin"
      title={text('Label_ConfirmationTitle', 'Confirmation')}
      onDismiss={() => answer(false)}
      buttons={[
        { text: text('Button_Cancel', 'Cancel'), click: () => answer(false) },
        { text: text('Label_SignIn', 'Sign In'), click: () => answer(true), isPrimary: true },
      ]}
    >
      {lastUser !== undefined && (
        <>
          <p>
            {text(
              'MessageBox_NewUserDetected',
              "New user detected. Data loading initialization will remove the previous user's data and their corresponding base data. Do you want to proceed?",
            )}
          </p>
          {hasOthersChanges && <p>{changesWaitText(lastUser)}</p>}
        </>
      )}
      {otherAddresses.length > 0 && (
        <>
          <p>
            {text(
              'MessageBox_ChangesWaitForOtherAddress',
              'Changes that are not sent yet wait for another address: {0}',
              otherAddresses.join(', '),
            )}
          </p>
          <p>
            {text(
              'Label_OtherAddressChangesWait',
              'They stay on this device, but are only shown and sent after a sign-in at that address.',
            )}
          </p>
        </>
      )}
    </MessageDialog>
  );
}
