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
