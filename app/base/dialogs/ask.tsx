import type { ReactElement } from 'react';
import { CommonDispatcher } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { areAuthenticatedRequestsLocked } from 'tavrin-common/core/auth/authenticatedRequests';
import { AlertMessageDialog } from 'tavrin-common/ui/kit/dialogs/AlertMessageDialog';
import { ConfirmDialog } from 'tavrin-common/ui/kit/dialogs/ConfirmDialog';
import { showDialog } from 'tavrin-common/ui/kit/dialogs/DialogHost';
import { text } from 'tavrin-common/ui/kit/text';

/** Texts, not keys of texts. */
export interface Question {
  title?: string;
  message: string;
  details?: string;
  yes?: string;
  no?: string;
  /** Its Yes takes something away for good. */
  isDeletion?: boolean;
}

const openDialogs = new Set<() => void>();
CommonDispatcher.register(({ type }) => {
  if (type === 'SIGNOUT_DONE') for (const close of [...openDialogs]) close();
});

/**
 * Shows a dialog until it answers. Closed without an answer it gives undefined. So does a sign-out, unless the dialog
 * was opened while that was under way: then it says why.
 */
export function askIn<T>(dialog: (answer: (value?: T) => void) => ReactElement): Promise<T | undefined> {
  return new Promise((resolve) => {
    const answer = (value?: T): void => {
      openDialogs.delete(answer);
      hide();
      resolve(value);
    };
    const hide = showDialog(dialog(answer));
    if (!areAuthenticatedRequestsLocked()) openDialogs.add(answer);
  });
}

/** true: yes, false: no, undefined: closed without an answer. */
export const ask = ({
  title,
  message,
  details,
  yes,
  no,
  isDeletion,
}: Question): Promise<boolean | undefined> =>
  askIn<boolean>((answer) => (
    <ConfirmDialog
      title={title || text('Label_ConfirmationTitle', 'Confirmation')}
      message={message}
      subMessage={details}
      isDeletion={isDeletion}
      primaryButtonText={yes}
      secondaryButtonText={no}
      onPrimaryButtonClick={() => answer(true)}
      onSecondaryButtonClick={() => answer(false)}
      onConfirmDialogClose={() => answer()}
    />
  ));

/** Says what went wrong, with the details for whoever helps; ends when it was read. */
export const tell = (
  message: string,
  details?: string,
  buttonText = text('Button_Ok', 'OK'),
): Promise<void> =>
  askIn<never>((answer) => (
    <AlertMessageDialog
      errorTitle={text('Label_ErrorTitle', 'Error')}
      errorMessage={message}
      detailedMessage={details}
      buttonText={buttonText}
      onCloseCallback={() => answer()}
    />
  ));
