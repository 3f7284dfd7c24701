import { text } from 'tavrin-common/ui/kit/text';
import type { SignatureKind } from '../signatureRecords';

/** What a signature of that kind is called, in titles and in messages about it. */
export const signatureTitle = (kind: SignatureKind): string =>
  text(kind === 'customer' ? 'Signature_Customer' : 'Signature_Technician');
