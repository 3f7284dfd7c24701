// Questions and messages about a job that come after a wait: another one may be open by then.
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { text } from 'tavrin-common/ui/kit/text';
import { isOpen, showInJob } from '../navigation/showInJob';
import { askIn, type DialogOf } from './ask';

export interface JobInQuestion {
  readonly id: string;
  /** What is to be done. */
  readonly description?: string;
  readonly parentQueueId?: string;
  /** Whether the technician who has asked for something is still the one who works here. */
  readonly isAskerThere?: () => boolean;
}

/** Shows a message by the name of its job, unless that job is open. The next technician is told nothing. */
export const tellAbout = async <T,>(job: JobInQuestion, dialog: DialogOf<T>): Promise<T | undefined> =>
  job.isAskerThere?.() === false ? undefined : askIn(dialog, isOpen(job) ? undefined : job.description);

/** Whether the job may be asked about. While something else is open it is not: the technician is told, and led there. */
export function mayAskAbout(job: JobInQuestion): boolean {
  if (isOpen(job) !== false) return true;
  void tellAbout<boolean>(job, (answer) => (
    <MessageDialog
      type="info"
      title={text('Label_ErrorTitle')}
      onDismiss={() => answer()}
      buttons={[
        { text: text('Button_Close'), click: () => answer() },
        { text: text('Button_ShowMe', 'Show me'), isPrimary: true, click: () => answer(true) },
      ]}
    >
      {text('MessageBox_JobNeedsAnswer', 'This job needs an answer from you before it goes on.')}
    </MessageDialog>
  )).then((isWanted) => isWanted && showInJob(job, 'status'));
  return false;
}

/** Asks in the same way. A question that may not be asked has no answer. */
export const askAbout = async <T,>(job: JobInQuestion, dialog: DialogOf<T>): Promise<T | undefined> =>
  mayAskAbout(job) ? tellAbout(job, dialog) : undefined;
