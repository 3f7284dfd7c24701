import type { ReactElement } from 'react';
import { CommonDispatcher } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { areAuthenticatedRequestsLocked } from 'tavrin-common/core/auth/authenticatedRequests';
import { AlertMessageDialog } from 'tavrin-common/ui/kit/dialogs/AlertMessageDialog';
import { ConfirmDialog } from 'tavrin-common/ui/kit/dialogs/ConfirmDialog';
import { showDialog } from 'tavrin-common/ui/kit/dialogs/DialogHost';
import { DialogSubject } from 'tavrin-common/ui/kit/dialogs/DialogTitle';
import { text } from 'tavrin-common/ui/kit/text';

/** Texts, not keys of texts. */
export interface Question {
  title?: string;
  /** What it is about, if the screen behind it doesn't say so. */
  subject?: string;
  message: string;
  details?: string;
  yes?: string;
  no?: string;
  /** Its Yes takes something away for good. */
  isDeletion?: boolean;
}

export type DialogOf<T> = (answer: (value?: T) => void) => ReactElement;

const openDialogs = new Set<() => void>();
CommonDispatcher.register(({ type }) => {
  if (type === 'SIGNOUT_DONE') for (const close of [...openDialogs]) close();
});

/**
 * Shows a dialog until it answers. Closed without an answer it gives undefined. So does a sign-out, unless the dialog
 * was opened while that was under way: then it says why. The subject stands under its title.
 */
export function askIn<T>(dialog: DialogOf<T>, subject?: string): Promise<T | undefined> {
  return new Promise((resolve) => {
    const answer = (value?: T): void => {
      openDialogs.delete(answer);
      hide();
      resolve(value);
    };
    const hide = showDialog(<DialogSubject value={subject}>{dialog(answer)}</DialogSubject>);
    if (!areAuthenticatedRequestsLocked()) openDialogs.add(answer);
  });
}

/** true: yes, false: no, undefined: closed without an answer. */
export const ask = ({
  title,
  subject,
  message,
  details,
  yes,
  no,
  isDeletion,
}: Question): Promise<boolean | undefined> =>
  askIn<boolean>(
    (answer) => (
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
    ),
    subject,
  );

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
