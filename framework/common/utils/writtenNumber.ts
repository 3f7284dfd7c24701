import { isCommaDecimalSign } from '../dates/decimalSign';
import { isNumeric } from './ParseUtils';

/** A stored number as it is read and typed here: with the decimal sign of this place. What is no number stays as it is. */
export function writtenNumber(value: unknown): string {
  const text = String(value ?? '');
  if (!isNumeric(text)) return text;
  const plain = /e/i.test(text)
    ? Number(text).toLocaleString('en-US', { useGrouping: false, maximumFractionDigits: 20 })
    : text;
  return isCommaDecimalSign() ? plain.replace('.', ',') : plain;
}

/** The columns of money, in whichever table. */
const MONEY = /(Price|Amount)$/;

/** A column's number in plain digits. Money never has a single decimal: 4.50, not 4.5. */
export function digitsIn(columnName: string, value: unknown): string {
  const text = String(value ?? '');
  return MONEY.test(columnName) && isNumeric(text) ? text.replace(/\.\d$/, '$&0') : text;
}
export const writtenIn = (columnName: string, value: unknown): string =>
  writtenNumber(digitsIn(columnName, value));
