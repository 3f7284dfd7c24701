import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { text } from 'tavrin-common/ui/kit/text';
import type { Notice } from './assignmentNotices';

export interface AssignmentNoticeProps {
  notice: Pick<Notice, 'text'>;
  onConfirm: () => void;
}

/** Says that the back office has cancelled or replaced an assignment. It can only be confirmed. */
export const AssignmentNotice = ({ notice, onConfirm }: AssignmentNoticeProps) => (
  <MessageDialog
    type="warn"
    title={text('Label_Warning')}
    buttons={[{ text: text('Button_Confirm', 'Confirm'), click: onConfirm, isPrimary: true }]}
  >
    {notice.text}
  </MessageDialog>
);
