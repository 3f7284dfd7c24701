// Opens the dialogs of the open assignment's signatures, pictures and documents. Each shows its own failures.

import { asEdit } from 'tavrin-common/actions/signin/editHasEnded';
import { isNumbered } from 'tavrin-common/common/entities/isNumbered';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import {
  checkPrintableDocuments,
  type PrintableDocuments,
} from 'tavrin-common/common/validation/printableDocuments';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from '../../base/dialogs/ask';
import type { AssignmentSummary } from '../../base/state/assignmentSummary';
import { StatusFlowLocalStorage } from '../../base/state/StatusFlowLocalStorage';
import { AttachedFileDialog } from '../../documents/capture/AttachedFileDialog';
import { CaptureImageDialog } from '../../documents/capture/CaptureImageDialog';
import { CaptureVideoDialog } from '../../documents/capture/CaptureVideoDialog';
import { recordVideo, takePhoto } from '../../documents/capture/camera';
import type { DocParams, SigInfo, WorkOrder } from '../../documents/Documents';
import type { JobSignature } from '../../documents/jobSignatures';
import { ViewDocumentDialog } from '../../documents/list/ViewDocumentDialog';
import { PrintDocumentDialog } from '../../documents/print/PrintDocumentDialog';
import type { SignatureKind, SignedAssignment } from '../../documents/signatureRecords';
import { takeSignature } from '../../documents/signatures/takeSignature';
import { ViewSignatureDialog } from '../../documents/signatures/ViewSignatureDialog';
import { LONG_TOAST_MS } from './uploadNotices';

/**
 * Fills the gaps of a summary in the form the signature code takes: null for a missing order or
 * operation number, an empty string for a missing assignment id. Only null and undefined are
 * replaced, so a 0 or an empty text passes through as it is and is left for isNumbered to judge.
 */
const orderOf = (summary: AssignmentSummary): SignedAssignment => ({
  workOrderNo: summary.workOrderNo ?? null,
  workOrderOperationNo: summary.workOrderOperationNo ?? null,
  serviceAssignmentID: summary.serviceAssignmentID ?? '',
});

/** Makes a launcher of a dialog whose file is kept under the order's number. While there is none, it says so. */
const underOrder =
  (open: (order: WorkOrder) => Promise<unknown>) =>
  async (summary: AssignmentSummary): Promise<void> => {
    const order = orderOf(summary);
    // Both numbers must pass: with an order number but a null operation number, the toast shows
    // and open is not called, so no camera starts for a file that could not be kept. When both
    // pass, open(order) has already begun by the time asEdit gets its promise.
    if ([order.workOrderNo, order.workOrderOperationNo].every(isNumbered)) await asEdit(open(order));
    else
      ToastActionCreator.displayToast(
        text('Label_NoOrderNumber_Online', 'Cannot upload file. Retrieve or sync for order number.'),
        LONG_TOAST_MS,
      );
  };

export const captureImage = underOrder(async (order) => {
  // The photo is taken before any dialog opens. Without a picture the launcher ends quietly, with
  // no toast. The order goes to takePhoto here, and the dialog gets only the picture.
  const picture = await takePhoto(order);
  if (picture) await askIn((close) => <CaptureImageDialog imageData={picture} onClose={close} />);
});

export const captureVideo = underOrder(async (order) => {
  const clip = await recordVideo();
  // Unlike the photo, the clip is recorded without the order, so the dialog needs both of them.
  if (clip) await askIn((close) => <CaptureVideoDialog mediaFile={clip} order={order} onClose={close} />);
});

/**
 * Nothing has to be captured first, so the dialog opens at once. The promise of askIn must be
 * returned, since underOrder hands it to asEdit.
 */
export const attachFile = underOrder((order) =>
  askIn((close) => <AttachedFileDialog order={order} onClose={close} />),
);

/**
 * Does not go through underOrder: a signature can be taken while the order has no number yet, and
 * takeSignature then gets null for it. The boolean is the answer of takeSignature, passed on
 * unchanged.
 */
export const captureSignature = (kind: SignatureKind, summary: AssignmentSummary): Promise<boolean> =>
  takeSignature(kind, orderOf(summary));

/**
 * Ends only when the promise of askIn does. Keep the await: requestedDialogs relies on it to bring
 * the list of documents back after the signature, not on top of it.
 */
export async function viewSignature(signature: SigInfo & Pick<JobSignature, 'kind'>): Promise<void> {
  const { kind, guvIdentifier } = signature;
  await askIn((close) => (
    <ViewSignatureDialog kind={kind} guvIdentifier={guvIdentifier} sigInfo={signature} onClose={close} />
  ));
}

/**
 * Sorts the flat fields of the summary into the groups by which documents are looked up, with null
 * for what is missing. The work order is filled from serviceAssignment and
 * serviceAssignmentNumber, not from the workOrderNo and workOrderOperationNo that orderOf reads.
 */
function docParamsOf(summary: AssignmentSummary): DocParams {
  const { serviceAssignment = null, serviceAssignmentNumber = null, service = null } = summary;
  const {
    itemNumber = null,
    serialNumber = null,
    refOrderNumber = null,
    refOrderLineNumber = null,
  } = summary;
  // One value shared by four of the groups; serviceAssignment carries no status.
  const status = '20';
  return {
    workOrder: { workOrderNumber: serviceAssignment, operationNumber: serviceAssignmentNumber, status },
    service: { service, status },
    equipment: { itemNumber, serialNumber, status },
    invoice: { referenceOrderNumber: refOrderNumber, referenceOrderLineNumber: refOrderLineNumber, status },
    serviceAssignment: { serviceAssignmentID: summary.ServiceAssignment_ServiceAssignmentID ?? null },
  };
}

export async function viewDocuments(summary: AssignmentSummary | undefined): Promise<void> {
  // Without a summary no dialog opens and the promise simply resolves, so a caller can pass on
  // what it has read without a check.
  if (summary)
    await askIn((close) => (
      <ViewDocumentDialog
        assignmentId={orderOf(summary).serviceAssignmentID}
        docParams={docParamsOf(summary)}
        onClose={close}
      />
    ));
}

/** Says which papers of the open assignment can be sent. */
export const printableOf = (
  { statusInNumeric }: AssignmentSummary,
  { ServiceAssignment: assignment, ServiceOrderHead: order }: EntityMap,
): PrintableDocuments =>
  checkPrintableDocuments(
    StatusFlowLocalStorage.getStatusNames()[String(statusInNumeric)],
    !StringUtils.isNullOrEmptyOrNULLString(order?.ReferenceOrderNumber),
    Number(assignment?.ServiceReportStatus),
  );

/**
 * The caller works out printableDocuments beforehand with printableOf. The dialog shows that
 * result, even if the status has changed since the menu was built.
 */
export async function printDocuments(
  summary: AssignmentSummary,
  printableDocuments: PrintableDocuments,
): Promise<void> {
  await askIn((close) => (
    <PrintDocumentDialog
      printableDocuments={printableDocuments}
      serviceAssignmentID={summary.serviceAssignmentID ?? ''}
      accountID={summary.accountID}
      onClose={close}
    />
  ));
}
