/*
 * Collects a name, a comment and strokes, and hands them to the caller's `upload` as one record.
 * The strokes stay lists of points in React state and become a PNG only on saving, so a failed
 * upload leaves everything in place for another attempt. The surrounding frame is told whether
 * anything was entered, what is still missing and how to save. A successful save passes its result
 * to `onClose`, while leaving without one calls it with no argument.
 */
import '../PictureSurface.css';
import { useState } from 'react';
import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { Constants } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { personName } from 'tavrin-common/common/facts/names';
import { SigninStore } from 'tavrin-common/stores/SigninStore';
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import type { GivenSignature, SignatureKind } from '../signatureRecords';
import { SignatureModalDialog } from './SignatureModalDialog';
import { SignaturePad } from './SignaturePad';
import { signatureTitle } from './signatureTitle';
import { isSigned, pictureOf, type Stroke } from './strokes';

export interface SignatureDialogProps<T> {
  kind: SignatureKind;
  /** Stores the signature, for one assignment or for several. When that fails the dialog says why, and stays. */
  upload: (given: GivenSignature) => Promise<Outcome<T>>;
  /** Gets the result of `upload`, or nothing when nobody has signed. */
  onClose: (result?: T) => void;
}

/**
 * Text keys for the note above the fields, which is left out when several signatures can be
 * handled.
 */
const NOTES = {
  customer: 'MessageBox_CustomerSignOffNote',
  technician: 'MessageBox_TechnicianSignOffNote',
} as const;

const ownName = (): string => personName(SigninStore.getCurrentUser()?.user);

/** Takes the signature of the customer or the technician, with a name and a comment. */
export function SignatureDialog<T>({ kind, upload, onClose }: SignatureDialogProps<T>) {
  // The baseline for `hasEntries`. `ownName` is passed uncalled, so React runs it for the first
  // render and keeps the result. An untouched proposal "Mara Lind" is therefore no entry, but
  // changing it to "Mara" is. For a customer the baseline is empty, so any typed name counts.
  const [proposedSigner] = useState(kind === 'technician' ? ownName : '');
  const [signer, setSigner] = useState(proposedSigner);
  const [comment, setComment] = useState('');
  // Holds one stroke for each lifted pointer, taps included. A single dot therefore enables Clear
  // and counts as an entry, though `isSigned` does not accept it.
  const [strokes, setStrokes] = useState<readonly Stroke[]>([]);
  const isOneOfSeveral = IsFeatureEnabled('HandlingMultipleSignatures');
  const maxLength = isOneOfSeveral ? Constants.MAX_RANGE_COMMENTS_AND_SIGNED_BY : undefined;

  async function save(): Promise<Outcome<T>> {
    // `pictureOf` throws when it gets no drawing context. The async wrapper turns that into a
    // rejected promise, which `announce` can make into an outcome.
    const picture = await announce('SignatureDialog - pictureOf', async () => pictureOf(strokes));
    // A failed picture is itself the outcome of the save, so `upload` is not called without an
    // image.
    return picture.ok ? upload({ kind, signer, comment, image: picture.result }) : picture;
  }

  /** Says what comes next; nothing once all is there. */
  function missing(): string {
    // The name is asked for first, so with both missing only this prompt shows. A name made of
    // spaces counts as missing.
    if (!signer.trim()) return text('MessageBox_SignerMissing', 'Enter the name of who signs.');
    if (!isSigned(strokes)) return text('MessageBox_SignatureMissing', 'Sign in the frame, then press OK.');
    return '';
  }

  return (
    <SignatureModalDialog
      kind={kind}
      entry={{
        hasEntries: Boolean(signer !== proposedSigner || comment || strokes.length),
        missing: missing(),
        save,
        onSaved: onClose,
      }}
      onClose={() => onClose()}
    >
      {!isOneOfSeveral && <p>{text(NOTES[kind])}</p>}
      <Textbox
        required
        label={text('Label_SignedBy')}
        maxLength={maxLength}
        value={signer}
        onValueChange={setSigner}
        onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()} // the keyboard makes room for the pad
      />
      <Textbox
        multiline
        className="signature-comment"
        label={text('Label_Comment')}
        maxLength={maxLength}
        value={comment}
        onValueChange={setComment}
      />
      <SignaturePad
        name={signatureTitle(kind)}
        strokes={strokes}
        onStroke={(stroke) => setStrokes((before) => [...before, stroke])}
      />
      <button
        type="button"
        className="btn-tertiary under-picture"
        disabled={!strokes.length}
        onClick={() => setStrokes([])}
      >
        <Icon source="#icon-close" />
        {text('Button_Clear')}
      </button>
    </SignatureModalDialog>
  );
}
