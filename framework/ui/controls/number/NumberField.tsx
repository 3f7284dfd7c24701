import '../../kit/fields/Textbox.css';
import { useState } from 'react';
import { RowLinks } from '../../../common/constants';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import { hintOfReturn, hintOfUse } from '../../../common/validation/usedQuantity';
import { DetailDataStore } from '../../../stores/DetailDataStore';
import { DetailStore } from '../../../stores/DetailStore';
import { IconButton } from '../../kit/buttons/IconButton';
import { selectAll } from '../../kit/fields/selectAll';
import { plainNumber } from '../../kit/fields/textbox/typedNumber';
import { WarningMessage } from '../../kit/notices/WarningMessage';
import { text } from '../../kit/text';
import { ControlFrame, LockedValue } from '../ControlFrame';
import { isLocked } from '../controlTypes';
import type { NumberBox, NumberFieldProps } from './numberTypes';
import { doubtAbout, hoursOf, isTimeColumn, timeInWords } from './timeText';
import { allowsNegative, shownNumber, useNumberField } from './useNumberField';

interface Props {
  control: NumberFieldProps;
  box: NumberBox;
}

/** Says of the open line of material what another quantity makes of the one that stands there. */
function hintOfOpenLine(hintOf: typeof hintOfUse): string | undefined {
  const { Layout, Content } = DetailDataStore.getData().mergedFilter;
  const [row] = Content?.FilterRow ?? [];
  const line = DetailStore.getMainTableEntity();
  const isOwn = StringUtils.equalsIgnoreCase(row?.PrimaryKey, String(line?.PrimaryKey));
  return isOwn && Layout?.RowLink === RowLinks.material ? hintOf(Layout, row, line) : undefined;
}

const USED = 'ServiceLine.UsedQty';
/** How much of a part is needed and used. Less than none goes back. */
const QUANTITIES: readonly string[] = ['ServiceLine.Qty', USED];

/** Says below a number what it means: hours in words, and what becomes of a used quantity. */
function noteOf(control: NumberFieldProps, shown: string) {
  const { controlName } = control;
  const hours = isTimeColumn(controlName) ? hoursOf(shown) : undefined;
  if (hours !== undefined) {
    const doubt = isLocked(control) ? undefined : doubtAbout(hours);
    return doubt ? (
      <WarningMessage type="Info" text={doubt} />
    ) : (
      <p className="time-display">{timeInWords(hours)}</p>
    );
  }
  if (!QUANTITIES.includes(controlName)) return undefined;
  const isReturn = allowsNegative(control) && ParseUtils.parseFloat(plainNumber(shown)) < 0;
  const hint =
    controlName === USED && !isLocked(control)
      ? hintOfOpenLine(isReturn ? hintOfReturn : hintOfUse)
      : undefined;
  const note =
    hint ?? (isReturn ? text('MessageBox_ItemReturned', 'Quantity specified will be returned.') : undefined);
  return note ? <p className="note">{note}</p> : undefined;
}

/** The body of both number boxes. Its input lives only while it can be edited, so each edit starts from the value. */
export function NumberField({ control, box }: Props) {
  // A value is checked when a rule of the form enables its field.
  const [wasDisabled, setWasDisabled] = useState(false);
  const isDisabledNow = !control.isReadOnly && (wasDisabled || Boolean(control.isDisabled));
  if (isDisabledNow !== wasDisabled) setWasDisabled(isDisabledNow);

  if (!isLocked(control)) return <NumberInput control={control} box={box} wasDisabled={wasDisabled} />;
  const shown = shownNumber(control.value, control);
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
