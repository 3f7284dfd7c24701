import { signinActionCreator } from 'tavrin-common/actions/signinActionCreator';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { getSyncStatusTranslation, OfflineSyncStatus } from 'tavrin-common/common/utils/OfflineSyncStatus';
import { areAuthenticatedRequestsLocked } from 'tavrin-common/core/auth/authenticatedRequests';
import { AlertMessageDialog } from 'tavrin-common/ui/kit/dialogs/AlertMessageDialog';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from '../base/dialogs/ask';

/** Whether the sign-in has ended. Only a server that refuses the user ends a sign-in, not one that is silent. */
export const isSignInOver = (): boolean => UserLocalStorage.authToken.get() === null;

/** The server has refused the user while data was loaded. Said once, however often it is noticed. */
export async function saySignInOver(details?: string): Promise<void> {
  if (areAuthenticatedRequestsLocked()) return; // the sign-out is under way: somebody has said why, or will
  void signinActionCreator.signOut();
  await sayLoadFailed(text('Label_SignInToGoOn', 'Sign in again to go on where it stopped.'), details);
}

/** Says that a load behind the screen has failed, and what follows from that. */
export async function sayLoadFailed(advice: string, details?: string): Promise<void> {
  await askIn<never>((answer) => (
    <AlertMessageDialog
      errorTitle={text('Label_ErrorTitle', 'Error')}
      errorMessage={text(
        'MessageBox_ErrorConfigRetrieval',
        'Error retrieving the configurations for your application',
      )}
      subMessage={advice}
      detailedMessage={details}
      buttonText={text('Button_Close', 'Close')}
      onCloseCallback={() => answer()}
    />
  ));
}

/** Why the data cannot be refreshed just now. */
export const saySyncing = (): Promise<void> =>
  askIn<never>((answer) => (
    <ModalDialog
      title={getSyncStatusTranslation(OfflineSyncStatus.ongoing)}
      content={<p>{getSyncStatusTranslation(OfflineSyncStatus.notification)}</p>}
      primaryButtonText={text('Button_Ok', 'OK')}
      onPrimaryButtonClick={() => answer()}
      onClose={() => answer()}
    />
  ));
