import { asEdit } from 'tavrin-common/actions/signin/editHasEnded';
import { askIn } from '../../base/dialogs/ask';
import type { SigInfo } from '../Documents';
import { KabroActionCreators } from '../KabroActionCreators';
import type { SignatureKind, SignedAssignment } from '../signatureRecords';
import { SignatureDialog } from './SignatureDialog';

/** Has the customer or the technician sign an assignment, which the subject names. True: the signature is on its way. */
export async function takeSignature(
  kind: SignatureKind,
  assignment: SignedAssignment,
  subject?: string,
): Promise<boolean> {
  const given = await asEdit(
    askIn<SigInfo>(
      (close) => (
        <SignatureDialog
          kind={kind}
          upload={(signature) => KabroActionCreators.uploadSignatureToKabro(assignment, signature)}
          onClose={close}
        />
      ),
      subject,
    ),
  );
  return given !== undefined;
}
