// The question whether the repair notes of approved work are to say who has signed. It is kept with the approval until it has
// been answered: an app that was ended asks it after its next start.
import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { ServiceErrorReportAPI } from 'tavrin-common/api/ServiceErrorReportAPI';
import { inTurn } from 'tavrin-common/common/cache/inTurn';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { jobNumber } from 'tavrin-common/common/entities/jobNumber';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import { ConfirmDialog } from 'tavrin-common/ui/kit/dialogs/ConfirmDialog';
import { text } from 'tavrin-common/ui/kit/text';
import { tellAbout } from '../../base/dialogs/askAbout';
import { isOpen } from '../../base/navigation/showInJob';
import { signaturesOf } from '../../documents/jobSignatures';
import { KabroActionCreators } from '../../documents/KabroActionCreators';
import { DOCUMENT_STATUS } from '../../documents/kabroItem';
import { itemsOf } from '../../documents/requests/searches';
import { getServiceAssignmentRecord } from '../checks/assignmentRecord';
import type { StatusChangeRequest } from '../StatusChange';
import { reportChange } from './definiteReport';

/** What the question has to know of an approval. */
type Approval = Pick<
  StatusChangeRequest,
  'assignmentID' | 'assignmentElementID' | 'workOrderNumber' | 'operationNumber' | 'filterGroupId'
>;

const QUESTION = 'SignOffQuestion';
const idOf = (assignmentId: string): string => `${assignmentId}_SIGNOFFS`;

/** Makes the record that keeps the question; undefined where nobody asks it. */
export function signOffQuestion(request: StatusChangeRequest): EntityUpload | undefined {
  if (!IsFeatureEnabled('AllowAppendSignOffEventsInRepairNotes')) return undefined;
  const { assignmentID, assignmentElementID, workOrderNumber, operationNumber, filterGroupId } = request;
  const approval: Approval = {
    assignmentID,
    assignmentElementID,
    workOrderNumber,
    operationNumber,
    filterGroupId,
  };
  return {
    entityId: idOf(assignmentID),
    entityName: QUESTION,
    status: 'NO_ENTITY_STATUS',
    linkEntityParams: { approval },
  };
}

/**
 * Whether anybody has signed. The device is asked first, since the document server lacks what is still on its way. Where
 * that refuses to say, somebody may have.
 */
async function mayHaveSignatures(approval: Approval): Promise<boolean> {
  const { assignmentID, workOrderNumber = '', operationNumber = '' } = approval;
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

/** The question is closed by its buttons alone. A sign-out leaves it open, and so does another job that is open. */
async function wantsSignOffs(approval: Approval): Promise<boolean | undefined> {
  const { assignmentID: id, workOrderNumber, operationNumber } = approval;
  const job = { id, description: jobNumber([workOrderNumber, operationNumber]) };
  if (isOpen(job) === false) return undefined;
  return tellAbout<boolean>(job, (answer) => (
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
}

/** Has the server add who has signed to the repair notes. They went ahead, and others may have added to them. */
async function appendSignOffs(approval: Approval): Promise<void> {
  const { ServiceAssignment, ServiceRepairNotebook } = await getServiceAssignmentRecord(approval, [
    'ServiceRepairNotebook',
  ]);
  if (!ServiceRepairNotebook?.TextData) return;
  const notes = { ServiceAssignment: { PrimaryKey: ServiceAssignment?.PrimaryKey }, ServiceRepairNotebook };
  await ServiceErrorReportAPI.saveRepairNotebook({ ...reportChange(approval, notes), known: notes }, true);
}

/** Asks the question of an approval, unless it has been answered, and does as the technician says. */
export const settleSignOffs = (assignmentId: string): Promise<Outcome> =>
  announce('completion - sign-offs', () =>
    inTurn([idOf(assignmentId)], async () => {
      const question = await LocalCache.getEntityUpload(idOf(assignmentId));
      const approval = question?.linkEntityParams.approval as Approval | undefined;
      if (!approval) return;
      if (await mayHaveSignatures(approval)) {
        const isWanted = await wantsSignOffs(approval);
        if (isWanted === undefined) return;
        if (isWanted) await appendSignOffs(approval);
      }
      await LocalCache.removeEntityUpload(idOf(assignmentId));
    }),
  );

/** Asks the questions that were left open. */
export async function settleOpenSignOffs(screen: AbortSignal): Promise<void> {
  const open = await LocalCache.getAllCachedEntitiesWithSubfilter(QUESTION, [], 0).catch(() => []);
  for (const { linkEntityParams } of open) {
    if (screen.aborted) return;
    await settleSignOffs((linkEntityParams.approval as Approval).assignmentID);
  }
}
