import { announce } from 'tavrin-common/actions/announce';
import { ServiceErrorReportAPI } from 'tavrin-common/api/ServiceErrorReportAPI';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ConfirmDialog } from 'tavrin-common/ui/kit/dialogs/ConfirmDialog';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from '../../base/dialogs/ask';
import { Dispatcher } from '../../base/dispatch/Dispatcher';
import { signaturesOf } from '../../documents/jobSignatures';
import { KabroActionCreators } from '../../documents/KabroActionCreators';
import { DOCUMENT_STATUS } from '../../documents/kabroItem';
import { offerServiceReport } from '../../documents/print/offerServiceReport';
import { itemsOf } from '../../documents/requests/searches';
import { getServiceAssignmentRecord } from '../checks/assignmentRecord';
import { requestFailure } from '../checks/refusalTexts';
import type { StatusChangeRequest, StatusRefusal } from '../StatusChange';
import { reportChange } from './definiteReport';

/**
 * Whether anybody has signed. The device is asked first, since the document server lacks what is still on its way. Where
 * that refuses to say, somebody may have.
 */
async function mayHaveSignatures(request: StatusChangeRequest): Promise<boolean> {
  const { assignmentID, workOrderNumber = '', operationNumber = '' } = request;
  if ((await signaturesOf(assignmentID)).length) return true;
  if (!ZelkUtils.isServerUsable()) return false;
  const found = await KabroActionCreators.getKabroDocs({
    workOrder: { workOrderNumber, operationNumber, status: DOCUMENT_STATUS },
    serviceAssignment: { serviceAssignmentID: assignmentID },
  });
  if (!found.ok) return ZelkUtils.isServerUsable();
  const { customerSignature, technicianSignature } = found.result.documentList;
  return itemsOf(customerSignature).length + itemsOf(technicianSignature).length > 0;
}

/** The question is never asked again, so only its buttons close it. */
const wantsSignOffs = (): Promise<boolean | undefined> =>
  askIn<boolean>((answer) => (
    <ConfirmDialog
      title={text('Label_ConfirmationTitle')}
      message={text(
        'MessageBox_AppendAllSignoffEvents',
        'Do you want to include ALL sign-off events as repair notes of the service error report?',
      )}
      primaryButtonText={text('Button_Yes')}
      secondaryButtonText={text('Button_No')}
      onPrimaryButtonClick={() => answer(true)}
      onSecondaryButtonClick={() => answer(false)}
      onConfirmDialogClose={() => undefined}
    />
  ));

/** Has the server add who has signed to the repair notes. They went ahead, and others may have added to them. */
async function appendSignOffs(request: StatusChangeRequest): Promise<void> {
  const { ServiceAssignment, ServiceRepairNotebook } = await getServiceAssignmentRecord(request, [
    'ServiceRepairNotebook',
  ]);
  if (!ServiceRepairNotebook?.TextData) return;
  const notes = { ServiceAssignment: { PrimaryKey: ServiceAssignment?.PrimaryKey }, ServiceRepairNotebook };
  await ServiceErrorReportAPI.saveRepairNotebook({ ...reportChange(request, notes), known: notes }, true);
}

/** Ends approved work: the question about sign-offs, the offer to print, the closing. Gives what could not be queued. */
export async function completeApproval(request: StatusChangeRequest): Promise<StatusRefusal | undefined> {
  const appended = await announce('completion - sign-offs', async () => {
    const mayAppend =
      IsFeatureEnabled('AllowAppendSignOffEventsInRepairNotes') && (await mayHaveSignatures(request));
    if (mayAppend && (await wantsSignOffs())) await appendSignOffs(request);
  });
  await offerServiceReport(request.assignmentID, request.accountID);
  Dispatcher.dispatch('CLOSE_ASSIGNMENT', { assignmentID: request.assignmentID });
  return appended.ok ? undefined : requestFailure(appended.error);
}
