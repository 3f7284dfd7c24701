import { useState } from 'react';
import { Textbox } from '../kit/fields/Textbox';
import { LockedValue } from './ControlFrame';
import { type ControlProps, isLocked } from './controlTypes';

const numberOf = (text: string): number | null => (text === '' ? null : Number(text));

/** A number that is not negative, with buttons for one less and one more. An emptied box reports null. */
export function QuantityControl(props: ControlProps) {
  const given = String(props.value ?? '');
  // The owner hands back a number, which would turn "1.0" into "1" under the caret.
  const [typed, setTyped] = useState('');
  if (isLocked(props)) return <LockedValue control={props} text={given} />;

  function report(text: string): void {
    setTyped(text);
    props.onValueChange?.(props.controlName, numberOf(text));
  }
  return (
    <Textbox
      type="number"
      allowDecimal
      allowNegative={false}
      hasInnerSpinButtons
      name={props.controlName}
      label={props.label}
      maxLength={props.maxLength}
      required={props.isRequired}
      errorMessage={props.errorMessage}
      value={numberOf(typed) === numberOf(given) ? typed : given}
      onValueChange={report}
    />
  );
}
