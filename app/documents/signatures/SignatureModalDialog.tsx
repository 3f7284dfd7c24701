import type { ReactNode } from 'react';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { text } from 'tavrin-common/ui/kit/text';
import { EntryDialog, type EntryDialogProps } from '../EntryDialog';
import type { SignatureKind } from '../signatureRecords';
import { signatureTitle } from './signatureTitle';

export interface SignatureModalDialogProps<T> {
  kind: SignatureKind;
  /** The signature that is being given. Absent: a stored one is shown, and the only button closes. */
  entry?: Pick<EntryDialogProps<T>, 'hasEntries' | 'missing' | 'save' | 'onSaved'>;
  /** Closes the dialog without a save. */
  onClose: () => void;
  children: ReactNode;
}

/** The frame of a signature, to give it or to look at it. A tap beside it does nothing: a hand rests there. */
export function SignatureModalDialog<T>({ kind, entry, onClose, children }: SignatureModalDialogProps<T>) {
  const frame = { name: 'SignatureModal', title: signatureTitle(kind) };
  return entry ? (
    <EntryDialog
      {...frame}
      {...entry}
      width="560px"
      ignoresTapsBeside
      saveText={text('Button_Ok')}
      onCancel={onClose}
    >
      {children}
    </EntryDialog>
  ) : (
    <ModalDialog
      {...frame}
      disableCloseOverlayOnClick
      onClose={onClose}
      primaryButtonText={text('Button_Close')}
      onPrimaryButtonClick={onClose}
      content={children}
    />
  );
}
