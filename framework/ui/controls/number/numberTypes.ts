import type { ControlProps } from '../controlTypes';

export interface NumberFieldProps extends ControlProps {
  /** The column's database type in lower case. Only "int" is a whole number. */
  fieldDbtype?: string;
  /** Names a box that has no `label`. */
  ariaLabel?: string;
  /** What is reported for a text that is no number. Without it the owner keeps the value before, and the form an error. */
  refusedValue?: unknown;
}

/** All that tells the two number boxes apart. */
export interface NumberBox {
  readonly className?: string;
  readonly placeholder?: string;
  /** Most digits before the decimal sign. */
  readonly mostDigits?: number;
  /** What is reported for an emptied box. */
  readonly emptyValue: number | string;
  /** A lone "-" counts as empty; otherwise it is no number. */
  readonly isMinusEmpty: boolean;
  /** A box that starts with 0 starts empty. */
  readonly hidesFirstZero: boolean;
  readonly zeroMessage: string;
  /** Errors show only while the open form is edited. */
  readonly needsEditMode: boolean;
  /** The value is checked from the start, not only after a change. */
  isCheckedAtFirst?(): boolean;
  /** Is called after each report, once the form knows the error of that value. */
  onReported?(): void;
}
