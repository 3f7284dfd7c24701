import type { ReactElement } from 'react';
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
}

/** Shows a dialog until it answers. Closed without an answer it gives undefined. */
export function askIn<T>(dialog: (answer: (value?: T) => void) => ReactElement): Promise<T | undefined> {
  return new Promise((resolve) => {
    const hide = showDialog(
      dialog((value) => {
        hide();
        resolve(value);
      }),
    );
  });
}

/** true: yes, false: no, undefined: closed without an answer. */
export const ask = ({ title, message, details, yes, no }: Question): Promise<boolean | undefined> =>
  askIn<boolean>((answer) => (
    <ConfirmDialog
      title={title || text('Label_ConfirmationTitle', 'Confirmation')}
      message={message}
      subMessage={details}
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
