import { DateUtils } from '../../common/dates/DateUtils';
import { splitColumnName } from '../../common/entities/entityMaps';
import { text } from '../kit/text';
import { ChoiceField } from './ChoiceField';
import { chooseFirst } from './chooseFirst';
import { type ControlProps, isLocked } from './controlTypes';

const MINUTE_MS = 60_000;
const SHORT_DATE_AND_TIME = 6;

/** How long before the start a reminder can fall, in minutes. */
const OFFSETS = [
  ...[0, 5, 10, 15, 30].map((value) => ({ value, description: `${value} Minutes` })),
  { value: 60, description: '1 hour' },
  ...[2, 3, 4, 5, 6, 7, 8, 9, 10, 11].map((hours) => ({ value: hours * 60, description: `${hours} hours` })),
  { value: 720, description: '0.5 days' },
  { value: 1080, description: '18 hours' },
  { value: 1440, description: '1 day' },
  ...[2, 3, 4].map((days) => ({ value: days * 1440, description: `${days} days` })),
  { value: 10080, description: '1 week' },
  { value: 20160, description: '2 weeks' },
];

export interface ReminderControlProps extends ControlProps {
  /** The reminder as it was loaded, in epoch ms like the value. */
  initialValue?: unknown;
  /** The start of the record, in epoch ms. */
  startDateValue?: unknown;
}

/** The moment of a reminder, chosen by how long it lies before the record's start. */
export function ReminderControl(props: ReminderControlProps) {
  const start = Number(props.startDateValue);
  const instant = Number(props.value);
  const minutes = Math.round((start - (instant || Number(props.initialValue))) / MINUTE_MS);
  const selected = OFFSETS.find(({ value }) => value === minutes) ?? OFFSETS[0];
  const moment = instant
    ? DateUtils.utcDateTimeToLocalDateTime(instant, SHORT_DATE_AND_TIME)
    : (!start && !isLocked(props) && chooseFirst(`${splitColumnName(props.controlName)[0]}.StartDATE`)) ||
      text('Label_NoDateAndTimeHint', 'No Date and Time Specified');
  return (
    <ChoiceField
      control={props}
      lockedText={selected?.description ?? ''}
      note={<p className="note">{moment}</p>}
      menuItems={OFFSETS}
      selectedDropDownMenu={selected}
      searchable={false}
      // Without a start there is nothing to count back from.
      isDisabled={!start}
      onDropDownMenuItemSelected={({ value }) =>
        props.onValueChange?.(props.controlName, start - value * MINUTE_MS)
      }
    />
  );
}
