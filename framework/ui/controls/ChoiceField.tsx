import type { ReactNode } from 'react';
import { Dropdown, type DropdownProps } from '../kit/fields/Dropdown';
import type { DropdownEntry } from '../kit/fields/fieldTypes';
import { LockedValue } from './ControlFrame';
import { type ControlProps, isLocked } from './controlTypes';

export interface ChoiceFieldProps<E extends DropdownEntry> extends DropdownProps<E> {
  control: ControlProps;
  /** What the field shows while it is only read. */
  lockedText: string;
  /** Stands under the value. */
  note?: ReactNode;
}

/** A dropdown as a control of a form. */
export function ChoiceField<E extends DropdownEntry>(props: ChoiceFieldProps<E>) {
  const { control, lockedText, note, ...dropdown } = props;
  if (isLocked(control)) return <LockedValue control={control} text={lockedText} note={note} />;
  const { controlName, label, id, placeholder, isRequired, errorMessage, className } = control;
  return (
    <Dropdown {...{ controlName, label, id, placeholder, isRequired, errorMessage, className }} {...dropdown}>
      {note}
    </Dropdown>
  );
}
