import { useState } from 'react';
import { writtenNumber } from '../../common/utils/writtenNumber';
import { Textbox } from '../kit/fields/Textbox';
import { faultOfNumber, type TextRules } from '../kit/fields/textbox/textRules';
import { text } from '../kit/text';
import { LockedValue } from './ControlFrame';
import { type ControlProps, isLocked } from './controlTypes';
import { useFieldError } from './useFieldError';

const numberOf = (text: string): number | null => (text === '' ? null : Number(text));

/** Who enters less than none of received goods wants to take some back. That is for the office. */
const faultOf = (typed: string, rules: TextRules, column: string): string | undefined =>
  Number(typed) < 0 && column.endsWith('.ReportQuantity')
    ? text('MessageBox_ReceiptBelowZero', 'Negative numbers are not allowed')
    : faultOfNumber(typed, rules);

/** A number that is not negative, with buttons for one less and one more. An emptied box reports null. */
export function QuantityControl(props: ControlProps) {
  const given = String(props.value ?? '');
  // The owner hands back a number, which would turn "1.0" into "1" under the caret.
  const [typed, setTyped] = useState('');
  const rules: TextRules = { type: 'number', allowNegative: false, maxLength: props.maxLength };
  const isRead = isLocked(props);
  if (isRead && typed) setTyped(''); // what was refused goes with the edit
  const fault = isRead ? undefined : faultOf(typed, rules, props.controlName);
  useFieldError(props, fault);
  if (isRead) return <LockedValue control={props} text={writtenNumber(given)} />;

  function report(reported: string): void {
    setTyped(reported);
    if (!faultOfNumber(reported, rules)) props.onValueChange?.(props.controlName, numberOf(reported));
  }
  return (
    <Textbox
      {...rules}
      hasInnerSpinButtons
      name={props.controlName}
      label={props.label}
      required={props.isRequired}
      errorMessage={fault ?? props.errorMessage}
      value={fault || numberOf(typed) === numberOf(given) ? typed : given}
      onValueChange={report}
    />
  );
}
