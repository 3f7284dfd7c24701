import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { steersWork } from 'tavrin-common/services/assignments/takenAway';
import { text } from 'tavrin-common/ui/kit/text';

/** Says that status changes are lost: the office takes them only from whoever has the work. */
export const statusesNotSent = (): string =>
  text(
    'Label_StatusesNotSent',
    'Status changes that are not sent yet cannot be sent any more, and are deleted.',
  );

/** Says what has to be entered anew in a job's new version, since these changes end with the old one. */
export const toEnterAgain = (lost: readonly EntityUploadRecord[]): string[] => [
  ...(lost.some(steersWork)
    ? [text('MessageBox_ChooseStatusAgain', 'Your last status on this job was not sent. Choose it again.')]
    : []),
  ...(lost.every(steersWork)
    ? []
    : [
        text(
          'MessageBox_EnterResultsAgain',
          'Your inspection results on this job were not sent. Enter them again.',
        ),
      ]),
];
