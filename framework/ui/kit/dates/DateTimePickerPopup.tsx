import './DateTimePickerPopup.css';
import { useState } from 'react';
import { DateUtils } from '../../../common/dates/DateUtils';
import { DEVICE_ZONE, displayZone, toWallTime } from '../../../common/dates/displayZone';
import { Dialog } from '../dialogs/Dialog';
import type { DialogButton } from '../dialogs/dialogTypes';
import { WarningMessage } from '../notices/WarningMessage';
import { text } from '../text';
import { CalendarMonthView } from './CalendarMonthView';
import { choiceOf, pickedInstant } from './pickedInstant';
import { TimePickerView } from './TimePickerView';

/** All instants in epoch ms. */
export interface DateTimePickerPopupProps {
  /** What it opens on; none or 0 is now. */
  value?: number | null;
  title?: string;
  /** Says what the time is for. It stands where a bound is shown once that is broken. */
  note?: string;
  isTimeEnabled?: boolean;
  minuteInterval?: number;
  /** True unless said otherwise. */
  isFutureAllowed?: boolean;
  minValueAllowed?: number | null;
  /** Says what to do about an earlier time. */
  wayAroundEarliest?: string;
  /**
   * True instants go in and out, and are shown in the display zone. Without it the picker shows the device's clocks,
   * and the caller shifts all instants by `DateUtils.getOffsetInEpochTime`.
   */
  isInDisplayZone?: boolean;
  onOkClicked: (instant: number) => void;
  onCancelClicked: () => void;
  /** The handler of the Clear button, which shows only with one. */
  onClearClicked?: () => void;
}

function boundText(brokenBound: 'earliest' | 'latest', wallTime: number, isTimeEnabled: boolean): string {
  const withoutZone = DateUtils.epochTimeToUTCDateTime(wallTime);
  const shown = DateUtils.customFormat(withoutZone, isTimeEnabled ? 'LLL' : 'LL');
  return brokenBound === 'earliest'
    ? text('MessageBox_EarliestDateAllowed', 'The earliest that can be chosen is {0}', shown)
    : text('MessageBox_LatestDateAllowed', 'The latest that can be chosen is {0}', shown);
}

/** Asks for a day and a time. Beyond a bound OK is disabled and the bound is shown. Its owner closes it. */
export function DateTimePickerPopup(props: DateTimePickerPopupProps) {
  const {
    isTimeEnabled = false,
    isFutureAllowed = true,
    isInDisplayZone,
    onCancelClicked,
    onClearClicked,
  } = props;
  const zone = isInDisplayZone ? displayZone() : DEVICE_ZONE;
  const now = DateUtils.nowToEpochTime() + (isInDisplayZone ? 0 : DateUtils.getOffsetInEpochTime(false));
  const [openedOn] = useState(props.value || now);
  const [choice, setChoice] = useState(() => choiceOf(openedOn, zone));
  const picked = pickedInstant(choice, {
    zone,
    openedOn,
    isTimeEnabled,
    earliest: props.minValueAllowed || undefined,
    latest: isFutureAllowed ? undefined : now,
  });

  const buttons: DialogButton[] = [
    ...(onClearClicked ? [{ text: text('Button_Clear', 'Clear'), click: () => onClearClicked() }] : []),
    { text: text('Button_Cancel', 'Cancel'), click: () => onCancelClicked() },
    {
      text: text('Button_Ok', 'OK'),
      isPrimary: true,
      disabled: picked.brokenBound !== undefined,
      click: () => picked.brokenBound ?? props.onOkClicked(picked.instant),
    },
  ];
  return (
    <Dialog
      title={props.title || text('Label_Date', 'Date')}
      className="datetime-picker-popup"
      buttons={buttons}
      onDismiss={onCancelClicked}
    >
      <CalendarMonthView
        currentSelectedDate={choice.day}
        onDateChanged={(day) => setChoice({ ...choice, day })}
      />
      {isTimeEnabled && (
        <TimePickerView
          currentSelectedTime={choice}
          minuteInterval={props.minuteInterval}
          onTimeChanged={(time) => setChoice({ ...choice, ...time })}
        />
      )}
      {(!isFutureAllowed || Boolean(props.minValueAllowed)) && (
        <div className="picker-bound" role="status">
          {picked.brokenBound ? (
            <WarningMessage
              text={[
                boundText(picked.brokenBound, toWallTime(picked.bound, zone), isTimeEnabled),
                picked.brokenBound === 'earliest' && props.wayAroundEarliest,
              ]
                .filter(Boolean)
                .join(' ')}
            />
          ) : (
            props.note && <p className="note">{props.note}</p>
          )}
        </div>
      )}
    </Dialog>
  );
}
