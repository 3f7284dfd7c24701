import '../../kit/fields/Textbox.css';
import { useState } from 'react';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import { DetailStore } from '../../../stores/DetailStore';
import { IconButton } from '../../kit/buttons/IconButton';
import { selectAll } from '../../kit/fields/selectAll';
import { plainNumber } from '../../kit/fields/textbox/typedNumber';
import { useTextOf } from '../../kit/follow';
import { WarningMessage } from '../../kit/notices/WarningMessage';
import { text } from '../../kit/text';
import { ControlFrame, LockedValue } from '../ControlFrame';
import { isLocked } from '../controlTypes';
import type { NumberBox, NumberFieldProps } from './numberTypes';
import { asEntered, isReturn, noteOfPart, textOfUse } from './partQuantity';
import { doubtAbout, hoursOf, isTimeColumn, timeInWords } from './timeText';
import { shownNumber, useNumberField } from './useNumberField';

interface Props {
  control: NumberFieldProps;
  box: NumberBox;
}

/** Says below a number what it means: hours in words, and what becomes of a used quantity. */
function noteOf(control: NumberFieldProps, shown: string) {
  const hours = isTimeColumn(control.controlName) ? hoursOf(shown) : undefined;
  if (hours !== undefined) {
    const doubt = isLocked(control) ? undefined : doubtAbout(hours);
    return doubt ? (
      <WarningMessage type="Info" text={doubt} />
    ) : (
      <p className="time-display">{timeInWords(hours)}</p>
    );
  }
  const note = noteOfPart(control, shown);
  return note ? <p className="note">{note}</p> : undefined;
}

/** The body of both number boxes. Its input lives only while it can be edited, so each edit starts from the value. */
export function NumberField({ control: given, box }: Props) {
  const goesBack = Boolean(useTextOf(DetailStore, () => (isReturn(given) ? 'goes back' : '')));
  const control = asEntered(given, goesBack);
  // A value is checked when a rule of the form enables its field.
  const [wasDisabled, setWasDisabled] = useState(false);
  const isDisabledNow = !control.isReadOnly && (wasDisabled || Boolean(control.isDisabled));
  if (isDisabledNow !== wasDisabled) setWasDisabled(isDisabledNow);

  if (!isLocked(control)) return <NumberInput control={control} box={box} wasDisabled={wasDisabled} />;
  const shown = textOfUse(control) ?? shownNumber(control.value, control);
  return <LockedValue control={control} text={shown} note={noteOf(control, shown)} />;
}

function NumberInput({ control, box, wasDisabled }: Props & { wasDisabled: boolean }) {
  const { shown, hasError, message, onInput, onBlur, toggleSign } = useNumberField(control, box, wasDisabled);
  const number = ParseUtils.parseFloat(plainNumber(shown));
  const classes = ['numeric-textbox', box.className, number < 0 && 'is-negative', hasError && 'has-error'];
  // The keypad of some phones has no minus.
  const signButton = number !== 0 && StringUtils.isTrue(control.userDefinedData?.AllowNegative) && (
    <IconButton
      source="#icon-plus-minus"
      label={text('Label_ChangeSign', 'Change the sign')}
      onClick={toggleSign}
    />
  );
  return (
    <ControlFrame
      control={control}
      className={classes.filter(Boolean).join(' ')}
      error={message}
      buttons={signButton}
      note={!hasError && noteOf(control, shown)}
    >
      {(attributes) => (
        <input
          {...attributes}
          type="text"
          inputMode="decimal"
          autoComplete="off"
          className={`is-number ${hasError || control.errorMessage ? 'error' : 'text'}`}
          aria-label={control.ariaLabel}
          aria-invalid={hasError || attributes['aria-invalid']}
          placeholder={
            isTimeColumn(control.controlName)
              ? text('Label_HoursAndMinutes', 'h:mm')
              : (box.placeholder ?? control.placeholder)
          }
          value={shown}
          // React tells of no change when the same number is typed over the old one, which reports as much once more.
          onInput={onInput}
          onFocus={selectAll}
          onBlur={onBlur}
        />
      )}
    </ControlFrame>
  );
}
