import { text } from 'tavrin-common/ui/kit/text';
import { StatusFlowLocalStorage as Flow } from '../../base/state/StatusFlowLocalStorage';
import { showRefusal } from '../answers/StatusMessage';
import type { AssignmentForStatus, Gate } from './StatusChoice';

function missingSignatureKey({
  hasTechnicianSigned,
  hasCustomerSigned,
}: AssignmentForStatus): string | undefined {
  if (!hasTechnicianSigned && Flow.retrieveTechnicianSignatureMandatoryStorage())
    return 'MessageBox_TechnicianSignatureRequired';
  if (!hasCustomerSigned && Flow.retrieveCustomerSignatureMandatoryStorage())
    return 'MessageBox_CustomerSignatureRequired';
  return undefined;
}

/** Work is approved only with the signatures that the settings make mandatory. */
export const requiredSignatures: Gate = async (choice) => {
  const missing = choice.newStatus === 'WorkApprovedByCustomer' && missingSignatureKey(choice.assignment);
  if (!missing) return choice;
  await showRefusal(text(missing));
  return undefined;
};
