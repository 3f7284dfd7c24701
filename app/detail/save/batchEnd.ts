// What a save for several jobs says of those that have got nothing.
import type { Outcome } from 'tavrin-common/actions/announce';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../../base/dialogs/ask';
import { type BatchEnd, failedUpdatesOf } from '../../selection/batchForm';
import { refuse, type SaveEnd } from './Save';

/** Ends the save, and names the jobs that were left out. The form stays open when none was saved, or some have failed. */
export async function endBatch(outcome: Outcome<BatchEnd>, failure: string): Promise<SaveEnd> {
  if (!outcome.ok) return refuse(failure, ...failedUpdatesOf(outcome.error));
  const { isSaved, reported, unlike = [] } = outcome.result;
  const leftOut = [
    reported.length &&
      text(
        'MessageBox_ReportedMeanwhile',
        'These operations have been reported by somebody else meanwhile. Your entries were not saved for them: {0}',
        reported.join(', '),
      ),
    unlike.length &&
      text(
        'MessageBox_OtherInspectionTasks',
        'These operations have other inspection tasks. Report them by themselves: {0}',
        unlike.join(', '),
      ),
  ].filter((line) => typeof line === 'string');
  if (!isSaved) return refuse(...leftOut);
  if (leftOut.length) await tell(leftOut.join('\n'));
  return 'leave';
}
