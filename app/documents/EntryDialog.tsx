import { type ReactNode, useState } from 'react';
import type { Outcome } from 'tavrin-common/actions/announce';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { text } from 'tavrin-common/ui/kit/text';
import { DiscardDialog } from '../base/dialogs/discard';
import { failureText } from './failureText';
import { Message } from './Message';
import { useOneAtATime } from './useOneAtATime';

export interface EntryDialogProps<T> {
  name: string;
  title: string;
  /** What the message of a failed save calls the entry; by default the title. */
  entryName?: string;
  width?: string;
  /** Whether cancelling would lose something. */
  hasEntries: boolean;
  ignoresTapsBeside?: boolean;
  saveText: string;
  /** Whether "Save" can be pressed; without a word it can. */
  canSave?: boolean;
  /** Says what is still to be entered before the save; empty once nothing is. */
  missing?: string;
  /** Covers the dialog during a save that may take a while. */
  busyText?: string;
  save: () => Promise<Outcome<T>>;
  onSaved: (result: T) => void;
  onCancel: () => void;
  children: ReactNode;
}

/**
 * The frame of a signature, photo, video or file that is not stored yet. It ends in one of two ways only: the save has
 * succeeded, or the technician has agreed to lose the entries. After a failed save all of them are still there.
 */
export function EntryDialog<T>(props: EntryDialogProps<T>) {
  const { title, entryName = title, hasEntries, canSave = true, missing, busyText, onCancel } = props;
  const [isSaving, run] = useOneAtATime();
  const [isAsking, setIsAsking] = useState(false);
  const [failure, setFailure] = useState<string>();

  async function save(): Promise<void> {
    const outcome = await props.save();
    if (outcome.ok) props.onSaved(outcome.result);
    else setFailure(failureText(outcome.error) || text('MessageBox_FailedUpload', undefined, entryName));
  }
  function cancel(): void {
    if (isSaving) return;
    if (hasEntries) setIsAsking(true);
    else onCancel();
  }

  return (
    <>
      <ModalDialog
        name={props.name}
        title={title}
        width={props.width}
        disableCloseOverlayOnClick={props.ignoresTapsBeside}
        onClose={cancel}
        secondaryButtonText={text('Button_Cancel')}
        primaryButtonText={props.saveText}
        disablePrimaryButton={!canSave || Boolean(missing)}
        missing={missing}
        onPrimaryButtonClick={() => run(save)}
        content={
          <>
            {busyText && isSaving && <BusyIndicator text={busyText} overlay />}
            {props.children}
          </>
        }
      />
      {isAsking && (
        <DiscardDialog onAnswer={(isDiscarded) => (isDiscarded ? onCancel() : setIsAsking(false))} />
      )}
      {failure && (
        <Message message={failure} button={text('Button_Ok')} onClose={() => setFailure(undefined)} />
      )}
    </>
  );
}
