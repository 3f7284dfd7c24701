/*
 * Puts the time of the change into the choice: the present one where the settings hide the picker,
 * otherwise the one that is picked. Cancelling the picker gives nothing, which ends the whole
 * change.
 */
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { DateTimePickerPopup } from 'tavrin-common/ui/kit/dates/DateTimePickerPopup';
import { text } from 'tavrin-common/ui/kit/text';
import { askAbout } from '../../base/dialogs/askAbout';
import { StatusFlowLocalStorage } from '../../base/state/StatusFlowLocalStorage';
import { earliestOf } from '../../rules/time/minimumDates';
import { statusActionText } from '../statusNames';
import { isAlwaysConfirmed } from './confirmationFields';
import type { AssignmentForStatus, Gate } from './StatusChoice';

/** The earliest time of a change: that of the last one, else the planned start or the acceptance, and never later than now. */
export function earliestChange(assignment: AssignmentForStatus, now: number): number | undefined {
  const { status, lastChangeStatusDate, plannedStartDate, acceptedStatusDate } = assignment;
  // Assigned work goes by its plan or acceptance even if a last change is known. With that change
  // at 9 and the plan at 7, the limit is 7; for started work it is 9.
  const earliest =
    lastChangeStatusDate && status !== 'Assigned'
      ? lastChangeStatusDate
      : earliestOf(plannedStartDate, acceptedStatusDate, now);
  // No date stays undefined, that is, no limit. A last change at 10:05 is cut to a present of
  // 10:00, or the picker, which allows no future, would have nothing to offer.
  return earliest && Math.min(now, earliest);
}

/** Asks when it happened, unless the settings always take the present time. */
export const changeTime: Gate = async (choice) => {
  // These get their date in the `confirmation` gate.
  if (isAlwaysConfirmed(choice.newStatus)) return choice;
  // Taken once for both the proposed value and the limit, so the proposal cannot fall before the
  // limit.
  const now = DateUtils.nowToEpochTimeZeroSec();
  if (StatusFlowLocalStorage.retrieveHideDatePickerOnStatusChange()) return { ...choice, date: now };
  return askAbout(choice.assignment, (answer) => (
    <DateTimePickerPopup
      isInDisplayZone
      isTimeEnabled
      isFutureAllowed={false}
      title={statusActionText(choice.newStatus)}
      note={text('Label_TimeOfStep', 'When did this happen?')}
      value={now}
      minValueAllowed={earliestChange(choice.assignment, now)}
      wayAroundEarliest={text(
        'Label_StepWasEarlier',
        'Was it earlier? Enter the hours before that in the job, under "Time".',
      )}
      onOkClicked={(date) => answer({ ...choice, date })}
      onCancelClicked={() => answer()}
    />
  ));
};
