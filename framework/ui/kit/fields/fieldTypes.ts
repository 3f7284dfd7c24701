export type UserDefinedData = Readonly<Record<string, unknown>>;
export interface ChangeOrigin {
  isInitialValue?: boolean;
  isTriggerColumnValueIsSetToNone?: boolean;
}

/** What every field control takes, in a form and elsewhere. */
export interface FieldControlProps<T = unknown> {
  controlName: string; // in a form "Table.Column"
  value: T;
  onValueChange?: (controlName: string, value: T, origin?: ChangeOrigin) => void;
  label?: string;
  placeholder?: string;
  maxLength?: number;
  id?: string;
  className?: string;
  isReadOnly?: boolean;
  isDisabled?: boolean;
  isRequired?: boolean;
  userDefinedData?: UserDefinedData | null;
}
/** Callers add fields of their own and get the very record back. */
export interface DropdownEntry {
  value: string | number | null;
  description: string;
}
/** A picked row of a table, keyed by "Table.Column"; null for the empty entry. */
export interface BrowseEntry extends DropdownEntry {
  item: Readonly<Record<string, unknown>> | null;
}
/** One column that a pick fills; controls report lists of them. */
export interface ColumnUpdate {
  ColumnName: string;
  Value: unknown;
}
