import { announce } from 'tavrin-common/actions/announce';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { text } from 'tavrin-common/ui/kit/text';
import { StatusFlowLocalStorage as Flow } from '../../base/state/StatusFlowLocalStorage';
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

/** Work is approved only with the signatures that the settings make mandatory. */
export const requiredSignatures: Gate = async (choice) => {
  if (choice.newStatus !== 'WorkApprovedByCustomer' || !missingSignatureKey(choice.assignment)) return choice;
  const signed = await announce('requiredSignatures', () => withThoseOnDevice(choice.assignment));
  const missing = signed.ok && missingSignatureKey(signed.result);
  if (signed.ok && !missing) return choice;
  await showRefusal(
    missing
      ? text(missing)
      : text('MessageBox_SignaturesNotRead', 'The signatures could not be read. Try again.'),
  );
  return undefined;
};
