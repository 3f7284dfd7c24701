import { editHasEnded } from 'tavrin-common/actions/signin/editHasEnded';
import { CommonDispatcher } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { KabroService } from 'tavrin-common/services/KabroService';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { afterFirstCards } from '../base/state/afterFirstCards';

const TOAST_MS = 5000;

const sayWhatWaits = (): void =>
  ToastActionCreator.displayToast(
    text(
      'MessageBox_DocumentsWait',
      "Photos and signatures wait on this device. Open a job's documents to sign in for them.",
    ),
    TOAST_MS,
    'warn',
  );

/**
 * Asks for the sign-in that photos and signatures wait for: after the start's first cards, and over no form that is edited.
 * Each queue that holds one says at each of its tries that it lacks the sign-in.
 */
export function followDocumentSignIn(): void {
  const firstCards = afterFirstCards();
  let isAsking = false;
  async function ask(): Promise<void> {
    isAsking = true;
    await Promise.all([firstCards, editHasEnded()]);
    await KabroService.askForSignIn().catch(sayWhatWaits);
    isAsking = false;
  }
  CommonDispatcher.register(({ type }) => {
    if (type === 'DOCUMENT_SIGN_IN_REQUIRED' && !isAsking) void ask();
  });
}
