/*
 * Decides what becomes of other started work when work or travel is to start. It is done in two
 * steps: `parallelOperations` asks early and only marks the choice with `stopsOthers`, and
 * `othersStopped`, the last gate, carries it out. A technician who cancels at a gate in between
 * thus leaves the running work untouched. Both steps find that work through `startedBeside`.
 */
import { ReportingSettingConstants as Parallel, StatusType } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import { text } from 'tavrin-common/ui/kit/text';
import type { AgendaRow } from '../../base/state/AgendaList';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { type StartedJob, startedBeside } from '../../base/state/jobStatus';
import { controlsSeveralOperations, parallelSetting } from '../../rules/time/severalOperations';
import { refuseWithWay } from '../answers/refuseWithWay';
import { askToGoOn, showRefusal } from '../answers/StatusMessage';
import { carryThrough } from '../carryThrough';
import { statusActionText, statusesAfter, statusNameOf } from '../statusNames';
import { statusRequest } from '../statusRecords';
import type { AssignmentForStatus, Gate } from './StatusChoice';

/**
 * Only these two are held against other started work; any other status passes.
 */
const STARTS: readonly string[] = ['WorkStarted', 'TravelStarted'];

/** What a started assignment is called by. */
const NAMES = [
  'ServiceOrderHead.OrderNumber',
  'ServiceAssignment.ServiceAssignmentNumber',
  'ServiceAssignment.Description',
] as const;

/**
 * Gives the names in the order of `NAMES`, which callers rely on when they take them apart. A
 * missing value reads "-".
 */
function namesOf(row: AgendaRow | undefined) {
  const layout = CalendarFilterStore.getFilterLayoutForTimeLogSummary();
  return NAMES.map((column) => String(getValueFromFilterRow(layout, row, column) ?? '-'));
}

/**
 * Work is stopped as such. Travel ends in TravelStopped where the status flow offers that after
 * TravelStarted, and otherwise in the arrival.
 */
function stopFor({ Status }: StartedJob): string {
  if (Number(Status) === StatusType.WorkStarted) return 'WorkStopped';
  return statusesAfter('TravelStarted').includes('TravelStopped') ? 'TravelStopped' : 'ArrivedOnSite';
}

/**
 * Stops the work and travel of the agenda's other assignments, unasked, at the time when the new one begins. False: one of
 * them still runs.
 */
export async function stopOtherOperations(
  { id, filterGroupId }: AssignmentForStatus,
  date = DateUtils.nowToEpochTimeZeroSec(),
): Promise<boolean> {
  // One after the other, each awaited before the next is begun.
  for (const started of startedBeside(id)) {
    const { row } = started;
    if (!row) continue;
    const [workOrderNumber = '', operationNumber = '', description] = namesOf(row);
    // No stop may lie before its own start: with work started at 10:20 and a new start dated
    // 10:00, the stop is set to 10:20. An unknown time counts as 0, and `date` then wins.
    const since = DateUtils.utcDateTimeToEpochTime(started.ChangeStatusDate) || 0;
    const request = statusRequest({
      assignment: {
        id: row.PrimaryKey,
        elementId: started.ServiceAssignmentElementId,
        filterGroupId,
        parentQueueId: row.ParentQueueId,
        workOrderNumber,
        operationNumber,
        description,
        status: statusNameOf(started.Status),
        lastChangeStatusDate: since,
        listedSignatures: {},
      },
      newStatus: stopFor(started),
      date: Math.max(date, since),
    });
    // The first one that fails ends the loop. Those stopped before it stay stopped.
    if ((await carryThrough(request)) !== 'done') return false;
  }
  // Also the answer when nothing else was running.
  return true;
}

/** On tablets a facility may allow only one started assignment: a second start is refused, or stops the first. */
export const parallelOperations: Gate = async (choice) => {
  if (!controlsSeveralOperations() || choice.isForTimeReport || !STARTS.includes(choice.newStatus))
    return choice;
  const setting = parallelSetting();
  // The first one found stands for all in the message. If the technician agrees,
  // `stopOtherOperations` goes through the others, too.
  const [other] = startedBeside(choice.assignment.id);
  if (!other || setting === Parallel.ALLOWED_PARALLEL_OPERATION) return choice;

  const { row } = other;
  const names = namesOf(row);
  // Any setting besides the two named here means a refusal.
  if (setting !== Parallel.CANCEL_ALL_STARTED_OPERATION_AND_START_CURRENT) {
    // The order number and assignment number fill {0} and {1}. The description and the action that
    // would stop the other work are handed over as {2} and {3}, which the fallback text does not
    // use.
    const message = text(
      'MessageBox_ParallelStartedOperationNotAllowedCancelled',
      'A dispatched assignment has been started: {0} | {1}. Starting another assignment is not allowed.',
      ...names,
      statusActionText(stopFor(other)),
    );
    // With a row the refusal concerns the other job and names its status tab. Without one there is
    // no job to point to, so it is shown for the chosen one.
    if (row)
      await refuseWithWay(
        { id: row.PrimaryKey, parentQueueId: row.ParentQueueId },
        { newStatus: choice.newStatus, message, tabs: ['status'] },
      );
    else await showRefusal(choice.assignment, message);
    return undefined;
  }
  const question = text(
    'MessageBox_ParallelStartedOperationNotAllowedConfirmation',
    'A dispatched assignment has been started: {0} | {1}. Do you want to start this selected assignment instead?',
    ...names,
  );
  // Nothing is stopped yet; the mark only tells `othersStopped` to do it.
  return (await askToGoOn(choice.assignment, question)) ? { ...choice, stopsOthers: true } : undefined;
};

/** Stops the others once nothing more can keep the new one from its start. */
export const othersStopped: Gate = async (choice) =>
  !choice.stopsOthers || (await stopOtherOperations(choice.assignment, choice.date)) ? choice : undefined;
