import { announce } from 'tavrin-common/actions/announce';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { StatusFlowLocalStorage as Flow } from '../../base/state/StatusFlowLocalStorage';
import { refusedUploads } from '../../documents/refusedUploads';
import { signatureKindOf } from '../../documents/signatureRecords';
import { showRefusal } from '../answers/StatusMessage';
import type { AssignmentForStatus, Gate } from './StatusChoice';

type Signed = Pick<AssignmentForStatus, 'hasTechnicianSigned' | 'hasCustomerSigned'>;

function missingSignatureKey({ hasTechnicianSigned, hasCustomerSigned }: Signed): string | undefined {
  if (!hasTechnicianSigned && Flow.retrieveTechnicianSignatureMandatoryStorage())
    return 'MessageBox_TechnicianSignatureRequired';
  if (!hasCustomerSigned && Flow.retrieveCustomerSignatureMandatoryStorage())
    return 'MessageBox_CustomerSignatureRequired';
  return undefined;
}

/** Adds the signatures that lie on the device. A card for which they could not be read knows of none. */
async function withThoseOnDevice(assignment: AssignmentForStatus): Promise<Signed> {
  const { technicianGUV, customerGUV } = await LocalCache.getGuvIdentifiers(assignment.id);
  return {
    hasTechnicianSigned: assignment.hasTechnicianSigned || Boolean(technicianGUV),
    hasCustomerSigned: assignment.hasCustomerSigned || Boolean(customerGUV),
  };
}

/** Tells of signatures that the server has refused: once the work is approved, nobody can sign again. */
async function goesOnWithRefused(assignmentId: string): Promise<boolean | undefined> {
  const refused = (await refusedUploads(assignmentId)).filter(({ docType }) => signatureKindOf(docType));
  if (!refused.length) return true;
  return ask({
    message: text(
      'MessageBox_SignatureRefused',
      'The server has refused a signature. It can be signed again only before the work is completed. Complete it all the same?',
    ),
    details: refused.map(({ label, reason }) => `${label}: ${reason}`).join('\n'),
    yes: text('Flag_Yes'),
    no: text('Flag_No'),
  });
}

async function hasRequired(assignment: AssignmentForStatus): Promise<boolean> {
  if (!missingSignatureKey(assignment)) return true;
  const signed = await announce('requiredSignatures', () => withThoseOnDevice(assignment));
  const missing = signed.ok && missingSignatureKey(signed.result);
  if (signed.ok && !missing) return true;
  await showRefusal(
    missing
      ? text(missing)
      : text('MessageBox_SignaturesNotRead', 'The signatures could not be read. Try again.'),
  );
  return false;
}

/** Work is approved only with the signatures that the settings make mandatory. */
export const requiredSignatures: Gate = async (choice) => {
  const { newStatus, assignment } = choice;
  if (newStatus !== 'WorkApprovedByCustomer') return choice;
  return (await hasRequired(assignment)) && (await goesOnWithRefused(assignment.id)) ? choice : undefined;
};
