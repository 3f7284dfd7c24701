import '../PictureSurface.css';
import { useEffect, useRef, useState } from 'react';
import { fileSizeError } from 'tavrin-common/ui/kit/fields/fileSizeError';
import { WarningMessage } from 'tavrin-common/ui/kit/notices/WarningMessage';
import { text } from 'tavrin-common/ui/kit/text';
import type { WorkOrder } from '../Documents';
import { EntryDialog } from '../EntryDialog';
import { CaptureFields } from './CaptureFields';
import { recordVideo } from './camera';
import { uploadVideo } from './fileUploads';

export interface CaptureVideoDialogProps {
  /** What `recordVideo` gave. */
  mediaFile: Blob;
  order: WorkOrder;
  onClose: () => void;
}

/** Gives an address from which the page can play the clip, valid while it is shown. */
function usePlayable(clip: Blob): string | undefined {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    const made = URL.createObjectURL(clip);
    setAddress(made);
    return () => URL.revokeObjectURL(made);
  }, [clip]);
  return address;
}

/** Plays the clip that was just recorded, and queues it with a comment. Only then is it stored on the device. */
export function CaptureVideoDialog({ mediaFile, order, onClose }: CaptureVideoDialogProps) {
  const [recording, setRecording] = useState(mediaFile);
  const [comment, setComment] = useState('');
  const player = useRef<HTMLVideoElement>(null);
  const address = usePlayable(recording);
  const sizeError = fileSizeError(recording, text('MessageBox_ErrorFileSizeExceedLimit'));

  async function retake(): Promise<void> {
    player.current?.pause(); // the new clip would record its sound
    setRecording((await recordVideo()) ?? recording);
  }

  return (
    <EntryDialog
      name="CaptureVideo"
      title={text('Label_CaptureVideo')}
      hasEntries
      saveText={text('Button_Upload')}
      canSave={sizeError === null}
      busyText={text('Label_ProcessingFile')}
      save={() => uploadVideo(recording, order, comment)}
      onSaved={() => onClose()}
      onCancel={onClose}
    >
      <div className="picture-surface">
        {/* biome-ignore lint/a11y/useMediaCaption: the technician has just recorded it */}
        <video
          ref={player}
          src={address}
          aria-label={text('Label_CaptureVideo')}
          controls
          autoPlay
          playsInline
        />
      </div>
      {sizeError && <WarningMessage text={sizeError} />}
      <CaptureFields comment={comment} onCommentChange={setComment} retake={retake} />
    </EntryDialog>
  );
}
