/*
 * Shows two message dialogs and waits for the user to close them. Both go through askIn, which
 * hands the dialog an answer function. Each way of closing calls it without a value, so callers
 * get only the moment at which they may go on.
 */
import { getSyncStatusTranslation, OfflineSyncStatus } from 'tavrin-common/common/utils/OfflineSyncStatus';
import { AlertMessageDialog } from 'tavrin-common/ui/kit/dialogs/AlertMessageDialog';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from '../base/dialogs/ask';

/** Says that a load behind the screen has failed, and that the user can go on. */
export async function sayLoadFailed(): Promise<void> {
  // With never as its type the question can yield no value. The close button only ends the wait,
  // and no choice comes back.
  await askIn<never>((answer) => (
    <AlertMessageDialog
      errorTitle={text('Label_ErrorTitle', 'Error')}
      errorMessage={text(
        'MessageBox_ErrorConfigRetrieval',
        'Error retrieving the configurations for your application',
      )}
      subMessage={text('Label_WorkWithKeptData', 'You can go on with the data that is on this device.')}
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
