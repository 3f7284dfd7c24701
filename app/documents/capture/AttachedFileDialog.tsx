/*
 * Collects a file and a comment, and hands both to `uploadPickedFile` on saving. The dialog's
 * conditions are worked out anew from these two values on each render, so they cannot drift apart
 * from what was entered.
 */
import { useState } from 'react';
import { DeviceUtils } from 'tavrin-common/common/device/DeviceUtils';
import { FileInput } from 'tavrin-common/ui/kit/fields/FileInput';
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { text } from 'tavrin-common/ui/kit/text';
import type { WorkOrder } from '../Documents';
import { EntryDialog } from '../EntryDialog';
import { uploadPickedFile } from './fileUploads';

/** Queues a file of the device, with a comment, as a document of the work order. */
export function AttachedFileDialog({ order, onClose }: { order: WorkOrder; onClose: () => void }) {
  const [file, setFile] = useState<File | null>(null);
  const [comment, setComment] = useState('');
  // Names one gap at a time, the file first: with both absent, only the file is asked for. An
  // empty string means that nothing is missing. A comment of spaces alone counts as entered.
  function missing(): string {
    if (!file) return text('MessageBox_FileMissing', 'Choose a file.');
    return comment ? '' : text('MessageBox_CommentMissing', 'Enter a comment.');
  }
  // Size is kept apart from `missing`: a file that is too large is present, so `canSave` has to
  // hold it back.
  return (
    <EntryDialog
      name="AttachFile"
      title={text('Label_AttachFile')}
      hasEntries={Boolean(file || comment)}
      saveText={text('Button_Upload')}
      canSave={!DeviceUtils.isFileSizeExceedsLimit(file)}
      missing={missing()}
      busyText={text('Label_ProcessingFile')}
      save={() => uploadPickedFile(file, order, comment)}
      onSaved={() => onClose()}
      onCancel={onClose}
    >
      <FileInput
        label={text('Label_Attachments')}
        isRequired
        placeholder={text('Label_TapToSelectFile')}
        checkIfLimitExceeded
        noMimeTypeErrMsg={text('MessageBox_FileNoMimeType')}
        fileSizeExceedLimitErrMsg={text('MessageBox_ErrorFileSizeExceedLimit')}
        onValueChange={setFile}
      />
      <Textbox multiline required label={text('Label_Comments')} value={comment} onValueChange={setComment} />
    </EntryDialog>
  );
}
