import { text } from 'tavrin-common/ui/kit/text';
import { ask } from './ask';

/** Asks whether unsaved entries may go. Closing the question keeps them. */
export const askToDiscard = async (): Promise<boolean> =>
  (await ask({
    message: text('MessageBox_UnsavedChangesConfirmation'),
    yes: text('Button_Ok'),
    no: text('Button_Cancel'),
  })) === true;
