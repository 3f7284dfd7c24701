/*
 * Gives the photo and video dialogs the same retake button and comment box. It keeps neither
 * comment nor picture: both belong to the dialog around it.
 */
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { useOneAtATime } from '../useOneAtATime';

const LONGEST_COMMENT = 140;

export interface CaptureFieldsProps {
  comment: string;
  /**
   * The box shows `comment` as passed in, so typed text appears only once the parent has stored it
   * and rendered again.
   */
  onCommentChange: (comment: string) => void;
  retake: () => Promise<void>;
}

/** What stands under the preview of a photo or a video. */
export function CaptureFields({ comment, onCommentChange, retake }: CaptureFieldsProps) {
  const [, run] = useOneAtATime();
  return (
    <>
      <button type="button" className="btn-tertiary under-picture" onClick={() => run(retake)}>
        <Icon source="#icon-refresh" />
        {text('Button_Retake')}
      </button>
      <Textbox
        multiline
        label={text('Label_Comment')}
        placeholder={text('Label_HintText')}
        maxLength={LONGEST_COMMENT}
        value={comment}
        onValueChange={(typed) => onCommentChange(typed)}
      />
    </>
  );
}
