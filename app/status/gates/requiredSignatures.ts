import { announce } from 'tavrin-common/actions/announce';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { StatusFlowLocalStorage as Flow } from '../../base/state/StatusFlowLocalStorage';
import { type JobSignature, signaturesOf } from '../../documents/jobSignatures';
import type { SignatureKind } from '../../documents/signatureRecords';
import { takeSignature } from '../../documents/signatures/takeSignature';
import { answerRefusal } from '../answers/answerRefusal';
import { showRefusal } from '../answers/StatusMessage';
import { checkStatusChange } from '../checks/StatusCheckChain';
import { statusActionText } from '../statusNames';
import { statusRequest } from '../statusRecords';
import type { Gate, StatusChoice } from './StatusChoice';

/** A refused signature was given all the same: whether it will do is asked next. */
function missingSignature(signatures: readonly JobSignature[]): SignatureKind | undefined {
  const isGiven = (kind: SignatureKind): boolean => signatures.some((signature) => signature.kind === kind);
  if (Flow.retrieveTechnicianSignatureMandatoryStorage() && !isGiven('technician')) return 'technician';
  if (Flow.retrieveCustomerSignatureMandatoryStorage() && !isGiven('customer')) return 'customer';
  return undefined;
}
const SIGN_FIRST: Readonly<Record<SignatureKind, string>> = {
  technician: 'MessageBox_TechnicianSignatureRequired',
  customer: 'MessageBox_CustomerSignatureRequired',
};

/** Nobody signs in vain: what keeps the work from being approved is shown before. Hours and costs are handed in later. */
async function canBeApproved(choice: StatusChoice): Promise<boolean> {
  const request = statusRequest(choice);
  const { refusal } = await checkStatusChange(request, { miscCost: true, timeReport: true });
  if (refusal) await answerRefusal(refusal, request);
  return !refusal;
}

/** Says who has to sign first, and lets him. */
async function isSignedNow(kind: SignatureKind, choice: StatusChoice): Promise<boolean> {
  const { assignment, newStatus } = choice;
  const wayOn = { towards: statusActionText(newStatus), button: text('Button_SignNow', 'Sign now') };
  if (!(await showRefusal(text(SIGN_FIRST[kind]), undefined, wayOn))) return false;
  if (!(await canBeApproved(choice))) return false;
  return takeSignature(kind, {
    serviceAssignmentID: assignment.id,
    workOrderNo: assignment.workOrderNumber || null,
    workOrderOperationNo: assignment.operationNumber || null,
  });
}

/** Tells of signatures that were refused: once the work is approved, nobody can sign again. */
async function goesOnWithRefused(signatures: readonly JobSignature[]): Promise<boolean | undefined> {
  const refused = signatures.filter(({ standing }) => standing === 'refused');
  if (!refused.length) return true;
  return ask({
    message: text(
      'MessageBox_SignatureRefused',
      'The server has refused a signature. It can be signed again only before the work is completed. Complete it all the same?',
    ),
    details: refused.map(({ signee, reason }) => `${signee}: ${reason}`).join('\n'),
    yes: text('Flag_Yes'),
    no: text('Flag_No'),
  });
}

/** Work is approved only with the signatures that the settings make mandatory. */
export const requiredSignatures: Gate = async (choice) => {
  const { newStatus, assignment } = choice;
  if (newStatus !== 'WorkApprovedByCustomer') return choice;
  const read = await announce('requiredSignatures', () =>
    signaturesOf(assignment.id, assignment.listedSignatures),
  );
  if (!read.ok) {
    await showRefusal(text('MessageBox_SignaturesNotRead', 'The signatures could not be read. Try again.'));
    return undefined;
  }
  const missing = missingSignature(read.result);
  if (!missing) return (await goesOnWithRefused(read.result)) ? choice : undefined;
  // The other signature may be missing too.
  return (await isSignedNow(missing, choice)) ? requiredSignatures(choice) : undefined;
};
