import { announce } from 'tavrin-common/actions/announce';
import { withTimeout } from 'tavrin-common/api/withTimeout';
import { text } from 'tavrin-common/ui/kit/text';
import { type JobInQuestion, mayAskAbout } from '../../base/dialogs/askAbout';
import { StatusFlowLocalStorage as Flow } from '../../base/state/StatusFlowLocalStorage';
import { type JobSignature, signaturesOf } from '../../documents/jobSignatures';
import type { SignatureKind } from '../../documents/signatureRecords';
import { takeSignature } from '../../documents/signatures/takeSignature';
import { answerRefusal } from '../answers/answerRefusal';
import { askToGoOn, showRefusal } from '../answers/StatusMessage';
import { type Checked, checkStatusChange } from '../checks/StatusCheckChain';
import { statusActionText } from '../statusNames';
import { statusRequest } from '../statusRecords';
import type { Gate, StatusChoice } from './StatusChoice';

/** A refused signature was given all the same: whether it will do is asked next. */
function missingSignatures(signatures: readonly JobSignature[]): readonly SignatureKind[] {
  const isMandatory: Readonly<Record<SignatureKind, boolean>> = {
    technician: Flow.retrieveTechnicianSignatureMandatoryStorage(),
    customer: Flow.retrieveCustomerSignatureMandatoryStorage(),
  };
  return (['technician', 'customer'] as const).filter(
    (kind) => isMandatory[kind] && !signatures.some((signature) => signature.kind === kind),
  );
}
function signFirst([kind, other]: readonly SignatureKind[]): string {
  if (other)
    return text(
      'MessageBox_BothSignaturesRequired',
      "Your signature is still needed, and so is the customer's.",
    );
  return kind === 'technician'
    ? text('MessageBox_TechnicianSignatureRequired')
    : text('MessageBox_CustomerSignatureRequired');
}

/** Whoever signs reads before that that the work has no time. Whether it took none is asked afterwards. */
const missingTime = ({ isTimeMissing, isTimeUnread }: Checked): string | undefined =>
  isTimeMissing && !isTimeUnread
    ? text('MessageBox_NoTimeReportedYet', 'No time is reported on this job yet.')
    : undefined;

/** Longer than the checks take in a good network, and too short to be felt. */
const HEAD_START_MS = 300;

/**
 * Says who has to sign first, and lets them, one after the other. When something else is missing too, a list of everything is
 * shown instead. A slow server is not waited for: the list takes the question's place as soon as it is known. Who signs before
 * that hears of the rest afterwards, and the signature counts.
 */
async function areSignedNow(missing: readonly SignatureKind[], choice: StatusChoice): Promise<boolean> {
  const { assignment, newStatus } = choice;
  const request = statusRequest(choice);
  const checked = checkStatusChange(request);
  // Costs and hours that are only to be handed in are asked about afterwards.
  const obstacles = checked.then(({ refusal }) =>
    refusal?.type === 'HAS_PENDING_LINES' ? refusal : undefined,
  );
  const isOvertaken = obstacles.then(Boolean);
  const wayOn = {
    towards: statusActionText(newStatus),
    button: text('Button_SignNow', 'Sign now'),
    isOvertaken,
    news: checked.then(missingTime),
  };
  const isKnown = await withTimeout(isOvertaken, HEAD_START_MS).catch(() => false);
  if (!isKnown && !mayAskAbout(assignment)) return false;
  if (!isKnown && !(await showRefusal(assignment, signFirst(missing), undefined, wayOn))) return false;
  const refusal = await Promise.race([obstacles, undefined]);
  if (refusal) {
    await answerRefusal({ ...refusal, text: `${refusal.text}\n${signFirst(missing)}` }, request);
    return false;
  }
  const job = {
    serviceAssignmentID: assignment.id,
    workOrderNo: assignment.workOrderNumber || null,
    workOrderOperationNo: assignment.operationNumber || null,
  };
  for (const kind of missing) if (!(await takeSignature(kind, job, assignment.description))) return false;
  return true;
}

/** Tells of signatures that were refused: once the work is approved, nobody can sign again. */
async function goesOnWithRefused(job: JobInQuestion, signatures: readonly JobSignature[]): Promise<boolean> {
  const refused = signatures.filter(({ standing }) => standing === 'refused');
  if (!refused.length) return true;
  return askToGoOn(
    job,
    text(
      'MessageBox_SignatureRefused',
      'The server has refused a signature. It can be signed again only before the work is completed. Complete it all the same?',
    ),
    refused.map(({ signee, reason }) => `${signee}: ${reason}`).join('\n'),
  );
}

/** Work is approved only with the signatures that the settings make mandatory. */
export const requiredSignatures: Gate = async (choice) => {
  const { newStatus, assignment } = choice;
  if (newStatus !== 'WorkApprovedByCustomer') return choice;
  const read = await announce('requiredSignatures', () =>
    signaturesOf(assignment.id, assignment.listedSignatures),
  );
  if (!read.ok) {
    await showRefusal(
      assignment,
      text('MessageBox_SignaturesNotRead', 'The signatures could not be read. Try again.'),
    );
    return undefined;
  }
  const missing = missingSignatures(read.result);
  if (!missing.length) return (await goesOnWithRefused(assignment, read.result)) ? choice : undefined;
  // One may be refused meanwhile.
  return (await areSignedNow(missing, choice)) ? requiredSignatures(choice) : undefined;
};
