/*
 * Previews a photo, lets it be retaken, and queues it with its comment. The picture lives only in
 * component state, while its order, file name and time come from the stored capture record. That
 * record must therefore exist before the dialog opens, and it is cleared when the dialog closes.
 */
import { useState } from 'react';
import { text } from 'tavrin-common/ui/kit/text';
import { EntryDialog } from '../EntryDialog';
import { KabroActionCreators } from '../KabroActionCreators';
import { PictureSurface } from '../PictureSurface';
import { CaptureFields } from './CaptureFields';
import { retakePhoto } from './camera';
import { ImgCaptureLocalStorage } from './ImgCaptureLocalStorage';

export interface CaptureImageDialogProps {
  /** What `takePhoto` gave. */
  imageData: string;
  onClose: () => void;
}

/** Shows the photo that was just taken, and queues it with a comment. */
export function CaptureImageDialog({ imageData, onClose }: CaptureImageDialogProps) {
  // The prop only sets the first picture. A retake replaces it here, and one that gives nothing
  // leaves the earlier picture in place.
  const [picture, setPicture] = useState(imageData);
  const [comment, setComment] = useState('');
  // Read at once: the photo belongs to this order, whatever becomes of the stored record while the dialog is open.
  const [{ workOrderNo, workOrderOperationNo, serviceAssignmentID, filename, mimetype }] = useState(
    ImgCaptureLocalStorage.retrieveStorage,
  );

  // The time is read at upload, unlike the other fields, because a retake stores a new one. An
  // empty comment is sent as null.
  const upload = () =>
    KabroActionCreators.uploadImageToKabro({
      workOrderNo,
      workOrderOperationNo,
      serviceAssignmentID,
      filename: filename ?? '',
      mimetype: mimetype ?? '',
      timestamp: ImgCaptureLocalStorage.retrieveStorage().timestamp,
      description: comment || null,
      base64Image: picture,
    });
  // Serves saving and cancelling alike, so no record of this photo outlives the dialog.
  function close(): void {
    ImgCaptureLocalStorage.clearStorage();
    onClose();
  }

  return (
    <EntryDialog
      name="CaptureImage"
      title={text('Label_CaptureImage')}
      entryName={text('Label_CapturedImages')}
      hasEntries
      saveText={text('Button_Upload')}
      save={upload}
      onSaved={close}
      onCancel={close}
    >
      <PictureSurface url={`data:image/jpeg;base64,${picture}`} name={text('Label_CapturedImage')} />
      <CaptureFields
        comment={comment}
        onCommentChange={(description) => {
          ImgCaptureLocalStorage.store({ description });
          setComment(description);
        }}
        retake={async () => setPicture((await retakePhoto()) ?? picture)}
      />
    </EntryDialog>
  );
}
