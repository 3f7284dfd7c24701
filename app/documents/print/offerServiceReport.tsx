import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { askIn } from '../../base/dialogs/ask';
import { PrintToEmailDialog, type PrintToEmailDialogProps } from './PrintToEmailDialog';

/** Offers to send the service report of ended work, unless the settings say not to ask. Ends with the dialog. */
export async function offerServiceReport(
  serviceAssignmentID: string,
  accountID: PrintToEmailDialogProps['accountID'],
): Promise<void> {
  if (SettingsStore.getDisablePrintPrompt()) return;
  await askIn<never>((answer) => (
    <PrintToEmailDialog
      accountID={accountID}
      usePrint={false}
      documentTypes={[{ serviceAssignmentID, documentType: 'ErrorReport' }]}
      onClose={() => answer()}
    />
  ));
}
