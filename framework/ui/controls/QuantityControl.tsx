import { useState } from 'react';
import { Textbox } from '../kit/fields/Textbox';
import { faultOfNumber, type TextRules } from '../kit/fields/textbox/textRules';
import { writtenNumber } from '../kit/fields/textbox/typedNumber';
import { LockedValue } from './ControlFrame';
import { type ControlProps, isLocked } from './controlTypes';
import { useFieldError } from './useFieldError';

const numberOf = (text: string): number | null => (text === '' ? null : Number(text));

/** A number that is not negative, with buttons for one less and one more. An emptied box reports null. */
export function QuantityControl(props: ControlProps) {
  const given = String(props.value ?? '');
  // The owner hands back a number, which would turn "1.0" into "1" under the caret.
  const [typed, setTyped] = useState('');
  const rules: TextRules = { type: 'number', allowNegative: false, maxLength: props.maxLength };
  const isRead = isLocked(props);
  if (isRead && typed) setTyped(''); // what was refused goes with the edit
  const fault = isRead ? undefined : faultOfNumber(typed, rules);
  useFieldError(props, fault);
  if (isRead) return <LockedValue control={props} text={writtenNumber(given)} />;

  function report(text: string): void {
    setTyped(text);
    if (!faultOfNumber(text, rules)) props.onValueChange?.(props.controlName, numberOf(text));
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
