/*
 * Shows the question that a status change raises and hands what was entered to `onClose`. The
 * given `Confirmation` decides which fields appear. Their values live in state, and the flags that
 * block the confirming button are worked out from them at each render. Two choices touch a second
 * field: a reason code rewrites the start of the reason text, and a new start date sets the finish
 * as well.
 */
import { useState } from 'react';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { finishFrom, type Plan } from 'tavrin-common/common/dates/finishFrom';
import { DateTimePicker } from 'tavrin-common/ui/kit/dates/DateTimePicker';
import { Dialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import type { DialogButton } from 'tavrin-common/ui/kit/dialogs/dialogTypes';
import { Dropdown } from 'tavrin-common/ui/kit/fields/Dropdown';
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { text } from 'tavrin-common/ui/kit/text';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import { useCodes } from '../../base/codes';
import { fieldsRequired } from '../../rules/missingFields';
import { type Confirmation, reasonEntries, technicianEntries } from './confirmationFields';
import type { AssignmentForStatus, StatusChoice } from './StatusChoice';

const REASON_LENGTH = 60;
/** Parts the words of a chosen reason from what the technician adds to them. */
const SEPARATOR = ': ';
/**
 * Finds the separator at the end of a text even when its space is gone: "Broken: " and "Broken:"
 * both become "Broken".
 */
const LEFT_OVER = /: *$/;

/**
 * Puts the words of another reason in the place of the earlier one's. What the technician has typed himself stays, alone if
 * there is no room for both: the office gets the reason itself, too.
 */
function withReason(proposed?: string, earlier?: string, typed = ''): string | undefined {
  // Nothing here is the technician's own: the box is empty, holds a bare separator or still has
  // the earlier proposal unchanged.
  if (!typed.replace(LEFT_OVER, '') || typed === earlier) return proposed;
  // Without the earlier proposal at its start, the whole text counts as his own and stays as it
  // is.
  if (!earlier || !typed.startsWith(earlier)) return typed;
  // With the earlier "Broken: " and the text "Broken: pump leaks", his own part is "pump leaks". A
  // new "No parts: " then gives "No parts: pump leaks", 20 characters. Beyond 60, "pump leaks"
  // would stand alone.
  const own = typed.slice(earlier.length);
  const both = `${proposed ?? ''}${own}`;
  return both.length > REASON_LENGTH ? own : both;
}

/**
 * Any of these may be missing. The caller lays them over its choice, so a key that is left out
 * keeps the value the choice had.
 */
export type Confirmed = Pick<
  StatusChoice,
  'user' | 'reasonCode' | 'reasonText' | 'plannedStart' | 'plannedFinish' | 'isReschedule' | 'isRevert'
>;
export interface StatusUpdateConfirmDialogProps {
  confirmation: Confirmation;
  assignment: Pick<AssignmentForStatus, 'plannedStartDate' | 'plannedFinishDate'>;
  /** Gets what was entered, and nothing when the dialog is cancelled. */
  onClose: (confirmed?: Confirmed) => void;
}

/**
 * A time of 0 counts as no date, like a missing text.
 */
const timeOf = (utcText?: string): number | undefined =>
  DateUtils.utcDateTimeToEpochTime(utcText) || undefined;

/**
 * The unchanged plan comes first: a job planned without length gets that note, and the one about
 * its length only after a date was moved.
 */
function noteOn({ start, finish }: Plan, isReschedule: boolean): string | undefined {
  if (!isReschedule)
    return text('Label_PlannedTimesStay', 'The job keeps these times unless you choose new ones.');
  if (start === finish)
    return text('Label_PlannedWithoutLength', 'Start and finish are the same. Choose when the job ends.');
  return undefined;
}

/** Confirms a status change, with the technician, reason and new dates that it needs. */
export function StatusUpdateConfirmDialog({
  confirmation,
  assignment,
  onClose,
}: StatusUpdateConfirmDialogProps) {
  const { message, asksTechnician, asksReason, asksDates, offersPlainChange } = confirmation;
  // Worked out at each render as the measure for changes; the `plan` state takes it over only at
  // the first.
  const planned: Plan = {
    start: timeOf(assignment.plannedStartDate),
    finish: timeOf(assignment.plannedFinishDate),
  };
  const codes = useCodes(AppCodeGroupIDs.kTransactionReasonCODE);
  const [user, setUser] = useState<string>();
  const [reasonCode, setReasonCode] = useState<string>();
  const [reasonText, setReasonText] = useState<string>();
  const [proposedText, setProposedText] = useState<string>();
  const [plan, setPlan] = useState(planned);
  const [chosenFinish, setChosenFinish] = useState<number>();

  // Compares the times themselves, so going back to the old ones is no reschedule any more.
  const isReschedule = plan.start !== planned.start || plan.finish !== planned.finish;
  // The planned start itself is still allowed. A job without one has no lower limit.
  const isTooEarly = Boolean(plan.start && planned.start && plan.start < planned.start);
  // Looks at changed plans only. A job that came with its finish before its start can still be
  // confirmed as it is.
  const isReversed = isReschedule && Boolean(plan.start && plan.finish && plan.finish < plan.start);
  // Undefined as long as nothing was entered, but '' once the text is emptied or only a separator
  // is left. The error under the box waits for the ''.
  const reason = reasonText?.replace(LEFT_OVER, '');
  const isIncomplete = (asksTechnician && !user) || (asksReason && !(reasonCode && reason));
  // False when no dates are asked for; spread into the answer below, that adds no keys.
  const dates = asksDates && { plannedStart: plan.start, plannedFinish: plan.finish, isReschedule };
  const note = dates && noteOn(plan, isReschedule);
  // Where a plain change is on offer there are three ways out: Cancel gives nothing, No gives only
  // `isRevert: false`, and Yes is marked as the destructive one.
  const buttons: DialogButton[] = [
    { text: text('Button_Cancel'), click: () => onClose() },
    ...(offersPlainChange ? [{ text: text('Flag_No'), click: () => onClose({ isRevert: false }) }] : []),
    {
      text: text(offersPlainChange ? 'Flag_Yes' : 'Button_Ok'),
      isPrimary: !offersPlainChange,
      isDelete: offersPlainChange,
      disabled: isIncomplete || isTooEarly || isReversed,
      // `isRevert` is left out on purpose of the result: the caller's own finding then stands.
      click: () => onClose({ user, reasonCode, reasonText: reason, ...dates }),
    },
  ];
  function choose(end: keyof Plan, time: number): void {
    // Goes by the original plan and the finish chosen by hand, not by the current `plan`, so
    // earlier moves of the start have no part in the new finish.
    if (end === 'start') setPlan({ start: time, finish: finishFrom(time, planned, chosenFinish) });
    else {
      // Kept apart from `plan`, because a later choice of the start replaces the finish there and
      // needs to know this one.
      setChosenFinish(time);
      setPlan({ ...plan, finish: time });
    }
  }
  // A picker that reports no time changes nothing, so the plan keeps its last value.
  const datePicker = (end: keyof Plan, controlName: string, labelKey: string, error?: string) => (
    <DateTimePicker
      isTimeEnabled
      controlName={controlName}
      label={text(labelKey)}
      value={plan[end]}
      errorMessage={error}
      onValueChange={(_, time) => time && choose(end, time)}
    />
  );

  return (
    <Dialog isMessage title={text('Label_ConfirmationTitle')} buttons={buttons} onDismiss={() => onClose()}>
      <p>{message}</p>
      {asksTechnician && (
        <Dropdown
          isRequired
          label={text('Label_User')}
          menuItems={technicianEntries()}
          selectedDropDownMenu={user}
          onDropDownMenuItemSelected={({ value }) => setUser(value ?? undefined)}
        />
      )}
      {asksReason && (
        <>
          <Dropdown
            isRequired
            label={text('Label_ReasonCode')}
            menuItems={reasonEntries(codes)}
            selectedDropDownMenu={reasonCode}
            onDropDownMenuItemSelected={(entry) => {
              setReasonCode(entry.value ?? undefined);
              // The blank entry has no text and proposes nothing, which also takes the earlier
              // reason's words out of the box.
              const proposed = entry.text ? entry.text + SEPARATOR : undefined;
              // `proposedText` is still that of the previous choice here, and only with it can the
              // reason's words be told from the technician's.
              setReasonText(withReason(proposed, proposedText, reasonText));
              setProposedText(proposed);
            }}
          />
          <Textbox
            required
            multiline
            label={text('Label_ReasonText')}
            placeholder={text('Label_HintText')}
            maxLength={REASON_LENGTH}
            errorMessage={
              reason === '' ? text('MessageBox_ReasonTextMissing', 'Tell the office why.') : undefined
            }
            value={reasonText}
            onValueChange={(typed) => setReasonText(typed)}
          />
        </>
      )}
      {asksDates &&
        datePicker(
          'start',
          'ServiceAssignment.AssignmentPlannedStartDATE',
          'Label_RescheduleStartDate',
          isTooEarly
            ? text(
                'MessageBox_StartDateTimevsDefault',
                undefined,
                DateUtils.utcDateTimeToLocalDateTime(planned.start, 1),
              )
            : undefined,
        )}
      {asksDates &&
        datePicker(
          'finish',
          'ServiceAssignment.AssignmentPlannedFinishDATE',
          'Label_RescheduleFinishDate',
          isReversed ? text('MessageBox_FinishDateTimevsStartDateTime') : undefined,
        )}
      {note && <p className="note">{note}</p>}
      {isIncomplete && <p className="note">{fieldsRequired()}</p>}
    </Dialog>
  );
}
