import { firstText } from 'tavrin-common/common/storage/StringTableForPrefetchLocalStorage';
import { AlertMessageDialog } from 'tavrin-common/ui/kit/dialogs/AlertMessageDialog';
import { askIn } from '../base/dialogs/ask';

/** Tells the technician that the database could not be opened and is built anew, and that no work is lost by it. */
export const showRebuildNotice = (): Promise<void> =>
  askIn<never>((answer) => (
    <AlertMessageDialog
      errorTitle={firstText('Label_Error', 'Error')}
      errorMessage={firstText(
        'MessageBox_ErrorPreparingData',
        "Error encountered while preparing your data. You'll be signed out to rebuild your data.",
      )}
      subMessage={firstText('Label_ChangesAreKept', 'All your changes are kept.')}
      buttonText={firstText('Label_Confirm', 'Confirm')}
      onCloseCallback={() => answer()}
    />
  ));
