import '../fields/Dropdown.css';
import { useId, useState } from 'react';
import { type DateFormat, DateUtils } from '../../../common/dates/DateUtils';
import { isNumeric } from '../../../common/utils/ParseUtils';
import type { FieldControlProps } from '../fields/fieldTypes';
import { LabeledControlWrapper } from '../fields/LabeledControlWrapper';
import { Icon } from '../icons/Icon';
import { WarningMessage } from '../notices/WarningMessage';
import { DateTimePickerPopup, type DateTimePickerPopupProps } from './DateTimePickerPopup';

const LONG_DATE_AND_TIME: DateFormat = 1;
const LONG_DATE: DateFormat = 2;

export interface DateTimePickerProps
  extends Omit<FieldControlProps, 'value' | 'onValueChange'>,
    Pick<
      DateTimePickerPopupProps,
      'isTimeEnabled' | 'minuteInterval' | 'isFutureAllowed' | 'minValueAllowed'
    > {
  /** The time in epoch ms, or as a date text of the server. Anything else, and 0, is no date. */
  value?: unknown;
  /** Shown while `value` is undefined. */
  initialValue?: unknown;
  /** Gets epoch ms, or null when the field was cleared. The owner hands the value back. */
  onValueChange?: (controlName: string, value: number | null) => void;
  isClearButtonShown?: boolean;
  dateFormat?: DateFormat;
  errorMessage?: string | null;
}

const instantOf = (value: unknown): number | null =>
  (isNumeric(value) ? Number(value) : DateUtils.utcDateTimeToEpochTime(String(value))) || null;

/** A field for a date, or a date and a time. It takes and gives true instants, and shows them in the display zone. */
export function DateTimePicker(props: DateTimePickerProps) {
  const { controlName, label, isTimeEnabled, errorMessage, className = '' } = props;
  const ownId = useId();
  const id = props.id ?? ownId;
  const [isOpen, setIsOpen] = useState(false);
  const instant = instantOf(props.value === undefined ? props.initialValue : props.value);
  const format = props.dateFormat ?? (isTimeEnabled ? LONG_DATE_AND_TIME : LONG_DATE);
  const shown = DateUtils.utcDateTimeToLocalDateTime(instant, format);

  if (props.isReadOnly)
    return (
      <LabeledControlWrapper label={label} controlId={id} className={className}>
        <output id={id}>
          {/* An empty line is as high as the others. */}
          <bdi>{shown || '\u00a0'}</bdi>
        </output>
      </LabeledControlWrapper>
    );

  function pick(value: number | null): void {
    setIsOpen(false);
    if (value !== instant) props.onValueChange?.(controlName, value);
  }
  return (
    <LabeledControlWrapper label={label} controlId={id} isRequired={props.isRequired} className={className}>
      <button
        type="button"
        id={id}
        name={controlName}
        className={errorMessage ? 'dropdown-field error' : 'dropdown-field'}
        role="combobox"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        aria-label={label ? undefined : props.placeholder}
        aria-required={props.isRequired || undefined}
        aria-invalid={errorMessage ? true : undefined}
        aria-describedby={errorMessage ? `${id}-error` : undefined}
        disabled={props.isDisabled}
        onClick={() => setIsOpen(true)}
      >
        <span className={shown ? undefined : 'placeholder'}>
          <bdi>{shown || props.placeholder}</bdi>
        </span>
        <Icon source="#icon-calendar" />
      </button>
      {errorMessage && <WarningMessage id={`${id}-error`} text={errorMessage} />}
      {isOpen && (
        <DateTimePickerPopup
          isInDisplayZone
          title={label}
          // A first date without a time is the start of its day.
          value={instant ?? (isTimeEnabled ? null : DateUtils.todayToEpochTime())}
          isTimeEnabled={isTimeEnabled}
          minuteInterval={props.minuteInterval}
          isFutureAllowed={props.isFutureAllowed}
          minValueAllowed={props.minValueAllowed}
          onOkClicked={pick}
          onCancelClicked={() => setIsOpen(false)}
          onClearClicked={props.isClearButtonShown ? () => pick(null) : undefined}
        />
      )}
    </LabeledControlWrapper>
  );
}
