import type { ColumnUpdate, FieldControlProps } from '../kit/fields/fieldTypes';

/** What every control of a form takes. It shows the value that it is given: the owner hands a reported one back. */
export interface ControlProps extends Omit<FieldControlProps, 'value'> {
  value?: unknown;
  /** An error that somebody else has found, such as a mandatory field that is empty. */
  errorMessage?: string | null;
}

/** What a control takes whose pick fills further columns of the record. */
export interface LinkedProps {
  isNewEntity?: boolean;
  /** `isInitialValue`: nobody has picked the row, and it fills only empty columns. */
  onSetValueOfCustomizedComboBox?: (updates: readonly ColumnUpdate[], isInitialValue?: boolean) => void;
  /** Hears what the row of the value says of other columns, whether they take it or not. */
  onGivenValues?: (given: readonly ColumnUpdate[]) => void;
}

/** A control that is read-only or disabled shows its value as plain text. */
export const isLocked = ({ isReadOnly, isDisabled }: Pick<ControlProps, 'isReadOnly' | 'isDisabled'>) =>
  Boolean(isReadOnly || isDisabled);
