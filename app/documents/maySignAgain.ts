import { StatusFlowLocalStorage } from '../base/state/StatusFlowLocalStorage';
import type { SignatureKind } from './signatureRecords';

/** Whether the server's settings let this kind of signer sign one assignment more than once. */
export const maySignAgain = (kind: SignatureKind): boolean =>
  kind === 'customer'
    ? StatusFlowLocalStorage.retrieveCustomerSignatureMultipleEnabledStorage()
    : StatusFlowLocalStorage.retrieveTechnicianSignatureMultipleEnabledStorage();
