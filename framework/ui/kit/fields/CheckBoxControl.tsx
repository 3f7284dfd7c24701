/*
 * Reads a column's raw value as a tick with `isTicked`, and writes a tick back as a column value
 * with `tickedValue`. The tick is kept in state beside the value and revision it was read from, so
 * a tap shows at once, whatever the owner does with it.
 */
import { type CSSProperties, useContext, useState } from 'react';
import { Checkbox } from './Checkbox';
import { isTicked, tickedValue } from './tickedValue';
import { ValueRevision } from './ValueRevision';

export interface CheckBoxControlProps {
  controlName: string;
  description: string;
  value?: unknown;
  onValueChange?: (controlName: string, value: number | boolean) => void;
  isDisabled?: boolean;
  isReadOnly?: boolean;
  isRequired?: boolean;
  checkboxClassName?: string;
  labelStyle?: CSSProperties;
}

/** A check box over a column's value. It keeps its own state between two values from outside. */
export function CheckBoxControl(props: CheckBoxControlProps) {
  const { controlName, value, isDisabled, isReadOnly } = props;
  const revision = useContext(ValueRevision);
  const [state, setState] = useState({ value, revision, isOn: isTicked(value, controlName) });
  // Set while rendering, so React starts over before the old tick reaches the screen. A new
  // revision reads the value again even if it is the same, which drops a tick the owner did not
  // take over.
  if (!Object.is(state.value, value) || state.revision !== revision)
    setState({ value, revision, isOn: isTicked(value, controlName) });
  return (
    <Checkbox
      controlName={controlName}
      label={props.description}
      value={state.isOn}
      disabled={isDisabled || isReadOnly}
      isRequired={props.isRequired}
      className={props.checkboxClassName}
      labelStyle={props.labelStyle}
      shouldStopPropagation
      onValueChange={(isOn) => {
        props.onValueChange?.(controlName, tickedValue(isOn, value, controlName));
        // Stored with the value from before the tap: the comparison above then finds no change,
        // and the tick stays until something new comes from outside.
        setState({ value, revision, isOn });
      }}
    />
  );
}
