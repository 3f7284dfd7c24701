import { text } from '../kit/text';
import { NumberField } from './number/NumberField';
import { forbids } from './number/numberChecks';
import type { NumberBox, NumberFieldProps } from './number/numberTypes';
import { isTimeColumn } from './number/timeText';

/** The number box of the classic look, and of screens outside a form. An emptied box reports NaN, or 0 for "int". */
export function NumericTextBox(props: NumberFieldProps) {
  const box: NumberBox = {
    mostDigits: props.maxLength || undefined,
    emptyValue: props.fieldDbtype === 'int' ? 0 : Number.NaN,
    isMinusEmpty: true,
    // An empty box with a star would ask for what is there, unless another number than 0 is asked for.
    hidesFirstZero:
      !props.isRequired || forbids(props.userDefinedData?.AllowZero) || isTimeColumn(props.controlName),
    zeroMessage: text('MessageBox_ZeroIsNotAllowed', 'Zero is not allowed'),
    needsEditMode: true,
  };
  return <NumberField control={props} box={box} />;
}
