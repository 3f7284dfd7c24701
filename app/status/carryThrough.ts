import { StatusType } from 'tavrin-common/common/constants';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { Dispatcher } from '../base/dispatch/Dispatcher';
import { answerMissingTime } from './answers/answerMissingTime';
import { answerRefusal } from './answers/answerRefusal';
import { showWarning } from './answers/StatusMessage';
import { changeStatus, writeCheckedChange } from './changeStatus';
import type { StatusChangeRequest, StatusOutcome } from './StatusChange';
import { isHandBack, statusText, targetOf } from './statusNames';
import { dropWaitingChange } from './waitingChange';

/** 'admitted': a hand-back may be confirmed. 'stopped': the status is as it was, and the technician knows why. */
export type ChangeEnd = 'done' | 'admitted' | 'stopped';

/** Shows what an outcome has to say, and goes on as the technician answers. */
async function answer(request: StatusChangeRequest, outcome: StatusOutcome): Promise<ChangeEnd> {
  switch (outcome.end) {
    case 'admitted':
      return 'admitted';
    case 'done':
      if (outcome.warning) await showWarning(request.job, outcome.warning);
      if (outcome.question) await answerRefusal(outcome.question, request);
      return 'done';
    case 'time missing': {
      const isReported = await answerMissingTime(request, outcome.isUnread);
      return isReported ? answer(request, await writeCheckedChange(request)) : 'stopped';
    }
    case 'refused': {
      if (!(await answerRefusal(outcome.refusal, request))) return 'stopped';
      // That was the last check of a hand-back, whose reason is still to be asked for.
      if (isHandBack(request)) return 'admitted';
      return answer(request, await changeStatus(request, true, true));
    }
  }
}

/** Confirms a change with which the job may leave the agenda at once: its card no longer can. */
function sayGone(request: StatusChangeRequest): void {
  if (!isHandBack(request) && targetOf(request) !== StatusType.WorkApprovedByCustomer) return;
  const words = [statusText(request.statusText), request.job.description].filter(Boolean).join(': ');
  ToastActionCreator.displayToast(words, undefined, 'success');
}

async function answered(...asked: Parameters<typeof answer>): Promise<ChangeEnd> {
  const end = await answer(...asked);
  if (end === 'done') sayGone(asked[0]);
  Dispatcher.dispatch('CLEAR_ERROR_MESSAGE');
  return end;
}

/** Asks for a status change and sees it to its end: every refusal is shown, and an answered one tried again. */
export async function carryThrough(request: StatusChangeRequest, isHandedIn = false): Promise<ChangeEnd> {
  dropWaitingChange(); // whoever asks for a status has left the form that an earlier one waited for
  return answered(request, await changeStatus(request, isHandedIn));
}

/**
 * Makes the approval that has waited for a time report, once that is saved. `parentQueueId` is the report's, so that
 * the status arrives after it. It shows its own failure and never rejects.
 */
export async function completeWaitingChange(
  request: StatusChangeRequest,
  parentQueueId?: string,
): Promise<void> {
  dropWaitingChange();
  await answered(request, await writeCheckedChange(request, parentQueueId));
}
