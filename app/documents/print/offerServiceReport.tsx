import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { type JobInQuestion, tellAbout } from '../../base/dialogs/askAbout';
import { PrintToEmailDialog, type PrintToEmailDialogProps } from './PrintToEmailDialog';

/** Offers to send the service report of ended work, unless the settings say not to ask. Ends with the dialog. */
export async function offerServiceReport(
  job: JobInQuestion,
  accountID: PrintToEmailDialogProps['accountID'],
): Promise<void> {
  if (SettingsStore.getDisablePrintPrompt()) return;
  await tellAbout<never>(job, (answer) => (
    <PrintToEmailDialog
      accountID={accountID}
      usePrint={false}
      documentTypes={[{ serviceAssignmentID: job.id, documentType: 'ErrorReport' }]}
      onClose={() => answer()}
    />
  ));
}
