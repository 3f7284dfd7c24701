import type { ControlProps } from '../controlTypes';
import type { NumberShape } from './numberText';

export interface NumberFieldProps extends ControlProps {
  /** The column's database type in lower case. Only "int" is a whole number. */
  fieldDbtype?: string;
  /** The hours of a new time report are not converted for showing. */
  isNewEntity?: boolean;
  /** Names a box that has no `label`. */
  ariaLabel?: string;
}

/** All that tells the two number boxes apart. */
export interface NumberBox extends Pick<NumberShape, 'maxLength' | 'mask'> {
  readonly className?: string;
  readonly placeholder?: string;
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
