import { Constants } from '../../../common/constants';
import { isNumeric } from '../../../common/utils/ParseUtils';
import { correctedTime, isTimeText } from './timeText';

/** What may be typed into one number box. */
export interface NumberShape {
  readonly isInteger: boolean;
  /** Hours and minutes. */
  readonly isTime: boolean;
  readonly allowsMinus: boolean;
  readonly takesComma: boolean;
  readonly maxLength?: number;
  /** Most digits before and behind the point. */
  readonly mask?: { readonly whole: number; readonly decimals: number };
}

/** A number, or the beginning of one. */
const BEGUN = /^-?(\d*)\.?(\d*)$/;

/** Whether a key may lead to this text. A comma fits wherever a point does, also where it makes the text no number. */
function takesKey(typed: string, { isTime, mask }: NumberShape): boolean {
  const text = typed.replace(',', '.');
  const [isBegun, whole = '', decimals = ''] = BEGUN.exec(text) ?? [];
  if (!isBegun || (isTime && !isTimeText(text))) return false;
  return !mask || (whole.length <= mask.whole && decimals.length <= mask.decimals);
}

const isBeyondInteger = (number: number): boolean =>
  number >= Constants.FIELD_INTEGER_MAX_RANGE || number <= Constants.FIELD_INTEGER_MIN_RANGE;

/**
 * What the box keeps of its changed text. A key that does not fit is refused, and `before` stays. A comma that is no
 * decimal sign, and a pasted text that is no number, stay and are refused with a message: without its comma "1,5" would
 * be 15.
 */
export function keptNumberText(typed: string, before: string, isKey: boolean, shape: NumberShape): string {
  const pointed = shape.takesComma ? typed.trim().replaceAll(',', '.') : typed.trim();
  const signed = shape.allowsMinus ? pointed : pointed.replace('-', '');
  if (isKey && !takesKey(signed, shape)) return before;
  const needsRepair = shape.isTime && isNumeric(signed) && !isTimeText(signed);
  const text = (needsRepair ? correctedTime(signed) : signed).slice(0, shape.maxLength);
  return shape.isInteger && isBeyondInteger(Number(text))
    ? text.slice(0, Constants.FIELD_INT_MAX_DIGIT)
    : text;
}

/**
 * The value that a text stands for; undefined when it is no number of that shape. A text with a point stays a text,
 * so that "12." and "12.50" can be typed on, and "1.30" keeps its minutes.
 */
export function numberOfText(text: string, { isInteger, isTime }: NumberShape): number | string | undefined {
  if (!isNumeric(text)) return undefined;
  if (isInteger) return Number.isInteger(Number(text)) ? Number(text) || 0 : undefined;
  if (isTime && text.startsWith('.')) return `0${text}`;
  return text.indexOf('.') > 0 ? text : Number(text) || 0;
}

/** A value as a box shows it; '' for what is no number. */
export const textOfNumber = (value: unknown): string => (isNumeric(value) ? String(value) : '');

export const withOtherSign = (text: string): string => (text.startsWith('-') ? text.slice(1) : `-${text}`);
