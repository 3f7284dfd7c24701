import { announce } from 'tavrin-common/actions/announce';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { StatusFlowLocalStorage as Flow } from '../../base/state/StatusFlowLocalStorage';
import { type JobSignature, signaturesOf } from '../../documents/jobSignatures';
import type { SignatureKind } from '../../documents/signatureRecords';
import { showRefusal } from '../answers/StatusMessage';
import type { Gate } from './StatusChoice';

/** A refused signature was given all the same: whether it will do is asked next. */
function missingSignatureKey(signatures: readonly JobSignature[]): string | undefined {
  const isGiven = (kind: SignatureKind): boolean => signatures.some((signature) => signature.kind === kind);
  if (Flow.retrieveTechnicianSignatureMandatoryStorage() && !isGiven('technician'))
    return 'MessageBox_TechnicianSignatureRequired';
  if (Flow.retrieveCustomerSignatureMandatoryStorage() && !isGiven('customer'))
    return 'MessageBox_CustomerSignatureRequired';
  return undefined;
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
  const missing = read.ok && missingSignatureKey(read.result);
  if (read.ok && !missing) return (await goesOnWithRefused(read.result)) ? choice : undefined;
  await showRefusal(
    missing
      ? text(missing)
      : text('MessageBox_SignaturesNotRead', 'The signatures could not be read. Try again.'),
  );
  return undefined;
};
