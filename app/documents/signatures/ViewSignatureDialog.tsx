/*
 * Shows a stored signature for reading only: the picture, and below it the signer, the date and
 * the comment. A view model fetches the picture and gives either an image or a reason for its
 * absence, which becomes the note on the picture's surface. The facts merge the server's answer
 * with what the device knows, so they can be read even while the picture is loading or out of
 * reach.
 */
import './ViewSignatureDialog.css';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { noConnectionText } from 'tavrin-common/common/device/noConnectionText';
import { useModel } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import type { SigInfo } from '../Documents';
import { refusedUploadText } from '../failureText';
import { PictureSurface } from '../PictureSurface';
import type { SignatureKind } from '../signatureRecords';
import { SignatureModalDialog } from './SignatureModalDialog';
import { type Absence, SignatureViewModel } from './SignatureViewModel';
import { signatureTitle } from './signatureTitle';

export interface ViewSignatureDialogProps {
  kind: SignatureKind;
  /** The identifier that the server has for it. */
  guvIdentifier?: string | null;
  /** The signature as this device knows it. */
  sigInfo?: SigInfo | null;
  onClose: () => void;
}

const failedDownload = (name: string): string => text('MessageBox_FailedDownload', undefined, name);
/**
 * The record type demands an entry for each `Absence`, so a new reason does not compile until it
 * has a text here.
 */
const ABSENCES: Readonly<Record<Absence, (name: string) => string>> = {
  offline: () => noConnectionText(),
  retrieving: () => text('MessageBox_Retrieving'),
  uploading: () => text('Label_Uploading'),
  'upload failed': refusedUploadText,
  'download failed': failedDownload,
};

function Signature({
  id,
  kind,
  sigInfo,
}: { id: string } & Pick<ViewSignatureDialogProps, 'kind' | 'sigInfo'>) {
  const { image, absence } = useModel(() => new SignatureViewModel(id, kind)).state;
  const title = signatureTitle(kind);
  // Without an identifier the device's record is ignored as a whole, including its name, date and
  // comment.
  const known = sigInfo?.guvIdentifier ? sigInfo : undefined;
  // For name and comment the server's value wins, for the date the device's. If the device noted
  // 09:40 and the server 10:05, the time shown comes from 09:40. An empty comment from the server
  // still wins, as `??` passes over only null and undefined.
  const facts = {
    Label_SignedBy: image?.signedByName ?? known?.signee,
    // The document server knows only when the picture was uploaded.
    Label_DateSigned: DateUtils.utcDateTimeToLocalDateTime(known?.date ?? image?.signedDate, 6),
    Label_Comment: image?.comments ?? known?.comment,
  };
  return (
    <>
      <PictureSurface
        className="is-on-paper stored-signature"
        url={image?.url}
        name={title}
        note={absence && ABSENCES[absence](title)}
        failure={failedDownload(title)}
      />
      <dl className="signature-facts">
        {Object.entries(facts).map(([label, value]) => (
          <div key={label}>
            <dt className="note">{text(label)}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    </>
  );
}

/** Shows a stored signature, with who gave it, when, and their comment. */
export function ViewSignatureDialog({ kind, guvIdentifier, sigInfo, onClose }: ViewSignatureDialogProps) {
  // With `||` an empty identifier also gives way to the one in `sigInfo`.
  const id = guvIdentifier || sigInfo?.guvIdentifier || '';
  // The key remounts `Signature` when the id changes, so the model of the previous signature is
  // not carried over.
  return (
    <SignatureModalDialog kind={kind} onClose={onClose}>
      <Signature key={id} id={id} kind={kind} sigInfo={sigInfo} />
    </SignatureModalDialog>
  );
}
