/*
 * Shows a time as dropdowns for its parts and reports the whole new time whenever one part
 * changes. It keeps no state: the owner must pass the reported time back in before the choice
 * shows. Hours travel as 0 to 23 on either clock, and only their descriptions differ.
 */
import './TimePickerView.css';
import { FeatureConstants } from '../../../common/constants';
import { DateUtils } from '../../../common/dates/DateUtils';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { Dropdown } from '../fields/Dropdown';
import { text } from '../text';
import type { ClockTime } from './pickedInstant';
import { displayClock, hourEntry, hourIn, hourList, meridiemOf, minuteEntry, minuteList } from './timeLists';

export interface TimePickerViewProps {
  currentSelectedTime: ClockTime;
  /**
   * Sets the steps of the list only. A current minute that is no multiple of it, such as 20 with
   * steps of 15, is still passed as the selected one, unrounded.
   */
  minuteInterval?: number;
  /** The hour is 0 to 23, also on a clock of twelve hours. */
  onTimeChanged: (time: ClockTime) => void;
}

/**
 * Zero-padded hours are needed twice: for a valid ISO time in `writtenTime`, and for comparing
 * with the locale's own text.
 */
const DAY_CLOCK = { isTwelveHour: false, hourPadding: '0' } as const;

const colon = (
  <span className="separator" aria-hidden="true">
    :
  </span>
);

/** The time as the app writes it elsewhere; undefined where the choices read the same. */
function writtenTime({ hour, minute }: ClockTime): string | undefined {
  const [hours, minutes] = [hourEntry(hour, DAY_CLOCK), minuteEntry(minute)];
  const chosen = `${hours.description}:${minutes.description}`;
  const written = DateUtils.customFormat(`2000-01-01T${chosen}:00`, 'LT');
  // For 4:00, `chosen` is "04:00". A locale that writes "4:00 AM" gets that as an extra line, and
  // one that writes "04:00" gets none.
  return written === chosen ? undefined : written;
}

/** Hour, minute and, on a clock of twelve hours, the half of the day. */
export function TimePickerView({ currentSelectedTime, minuteInterval, onTimeChanged }: TimePickerViewProps) {
  // On a twelve-hour clock at 15:20, the hour list holds the values 13 to 23 and then 12, so
  // choosing 4 reports 16 directly. Switching to AM turns 15 into 3 and keeps the minute.
  const { hour, minute } = currentSelectedTime;
  const clock = displayClock();
  const { AM, PM } = DateUtils.getMeridiem();
  const written = clock.isTwelveHour ? undefined : writtenTime(currentSelectedTime);
  return (
    <div className="timepicker-popup">
      <div className="time-parts">
        <Dropdown
          label={text('Label_Hour', 'Hour')}
          searchable={false}
          menuItems={hourList(clock, meridiemOf(hour))}
          selectedDropDownMenu={hourEntry(hour, clock)}
          onDropDownMenuItemSelected={({ value }) => onTimeChanged({ hour: value, minute })}
        />
        {colon}
        <Dropdown
          label={text('Label_Minute', 'Minute')}
          searchable={false}
          editable={IsFeatureEnabled(FeatureConstants.MinuteIntervalOptions)}
          isNumeric
          maxInputValue={59}
          menuItems={minuteList(minuteInterval)}
          selectedDropDownMenu={minuteEntry(minute)}
          // A minute that was typed comes as text.
          onDropDownMenuItemSelected={({ value }) => onTimeChanged({ hour, minute: Number(value) })}
        />
        {clock.isTwelveHour && (
          <>
            {colon}
            <Dropdown
              label={`${AM.description}/${PM.description}`}
              menuItems={[AM, PM]}
              selectedDropDownMenu={meridiemOf(hour)}
              onDropDownMenuItemSelected={(half) =>
                onTimeChanged({ hour: hourIn(half === PM ? 'PM' : 'AM', hour), minute })
              }
            />
          </>
        )}
      </div>
      {written && (
        <p className="written-time" aria-live="polite">
          {written}
        </p>
      )}
    </div>
  );
}
