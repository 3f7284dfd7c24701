/*
 * Marks the choice as a step back or not, finds the question that is due, and merges the answer
 * into the choice. Without a due question the choice goes on with only that mark; a cancelled one
 * ends the change.
 */
import { getIncompleteTimeReportFromCache } from 'tavrin-common/api/time/readReports';
import { ServiceAssignmentReportedTimeLineTypes as LineTypes } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { askAbout } from '../../base/dialogs/askAbout';
import { StatusFlowLocalStorage } from '../../base/state/StatusFlowLocalStorage';
import { type Confirmation, confirmationOf, confirmationOfRunning } from './confirmationFields';
import type { Gate, StatusChoice } from './StatusChoice';
import { type Confirmed, StatusUpdateConfirmDialog } from './StatusUpdateConfirmDialog';

const isStepBack = ({ assignment, newStatus }: StatusChoice): boolean =>
  newStatus === 'Reset' ||
  StatusFlowLocalStorage.getRevertActionStatusBasedOnStatus(assignment.status).includes(newStatus);

/**
 * Most statuses go by the table of confirmations. Only a step back to the arrival, with automatic
 * time reporting, depends on whether a labour report is still running.
 */
async function dueConfirmation({
  assignment,
  newStatus,
  isRevert,
}: StatusChoice): Promise<Confirmation | undefined> {
  if (newStatus !== 'ArrivedOnSite' || !isRevert || !SettingsStore.getAutoreportTime())
    return confirmationOf(newStatus);
  const running = await getIncompleteTimeReportFromCache(assignment.id, LineTypes.LaborByStartStop);
  return running && confirmationOfRunning(running);
}

/** Finds out whether the change is a step back, and asks for what deferring, handing back and going back need. */
export const confirmation: Gate = async (given) => {
  // Has to come before `dueConfirmation`, which reads the mark. A value that was handed in is
  // replaced.
  const choice = { ...given, isRevert: isStepBack(given) };
  const due = await dueConfirmation(choice);
  if (!due) return choice;
  const confirmed = await askAbout<Confirmed>(choice.assignment, (answer) => (
    <StatusUpdateConfirmDialog confirmation={due} assignment={choice.assignment} onClose={answer} />
  ));
  if (!confirmed) return undefined;
  // The order counts: the answer No brings `isRevert: false`, which must win over the mark set
  // above. A time picked earlier stays; the statuses that skipped the picker get the present one.
  return {
    ...choice,
    ...confirmed,
    isConfirmed: true,
    date: choice.date ?? DateUtils.nowToEpochTimeZeroSec(),
  };
};
