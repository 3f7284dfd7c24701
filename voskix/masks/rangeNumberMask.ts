/*
 * Turns a text with two numbers, such as (12)-(30), into a mask, and completes the parentheses and
 * delimiter while the user types. rangeNumberMask yields an empty mask for a text that does not
 * begin with a parenthesis, and adjustRangeNumber is what puts one there. Both take the delimiter
 * from the pattern options, with a hyphen as the default.
 */
import { stringUtils } from '../core/strings';
import { cultureOf } from '../locale/calendar';
import type { Mask, MaskResult, PatternOptions } from './constants';
import type { MaskOptions } from './MaskAPI';
import { numberMask } from './numberMask';

const DELIMITER = '-';
const { count, escapeRegExp } = stringUtils;
const accepting = (text: string): RegExp => new RegExp(escapeRegExp(text));
const asList = (mask: Mask | MaskResult): Mask => ('mask' in mask ? mask.mask || [] : mask);

/** Two numbers, each in parentheses: (12)-(30). */
export function rangeNumberMask(text: string, given: PatternOptions = {}): MaskResult {
  const delimiter = given.delimeter ?? DELIMITER;
  const options = { ...given, delimeter: delimiter };
  if (typeof options.integerLimit === 'number') {
    options.integerLimit = options.integerLimit * 2 + delimiter.length + 4;
  }

  function partMask(part: string): Mask {
    if (count(part, '(') !== 1) return [];
    const minus = cultureOf().numbers?.minusSign || '-';
    // numberMask knows a minus only as the first character, so the parenthesis before it is cut
    // off: (-5) goes on as -5).
    const number = options.allowNegative && part[1] === minus ? part.slice(1) : part;
    const mask = [/\(/, ...asList(numberMask(number, options))];
    if (part.endsWith(')')) return [...mask, /\)/];
    // A delimiter typed straight behind the digits closes the number: (12- gets slots for both the
    // parenthesis and the delimiter.
    return part.endsWith(delimiter) ? [...mask, /\)/, accepting(delimiter)] : mask;
  }

  if (!text.startsWith('(')) return { mask: [] };
  const between = `)${delimiter}(`;
  const [low = '', high] = text.split(between);
  // The split takes away the parenthesis that closes the first number, so it is put back:
  // (12)-(30) parts into (12 and 30).
  const first = partMask(high === undefined ? low : `${low})`);
  if (high === undefined || !first.length || !/^\(.+\)$/.test(`${low})`)) return { mask: first };
  const end = high.indexOf(')');
  const second = partMask(`(${end < 0 ? high : high.slice(0, end + 1)}`);
  return { mask: [...first, accepting(delimiter), ...second] };
}

/** A text with the mask's own signs between its numbers, however they were parted, and also where they were typed twice. */
function inOwnForm(text: string, delimiter: string): string {
  const between = `\\s*${escapeRegExp(delimiter.trim())}\\s*`;
  // The texts 12-, (12) and (12)-(-( all become (12)-(, while a number with nothing behind it does
  // not match and stays as it is.
  const parted = new RegExp(`^\\(?(-?[\\d.,]+)(?:\\)?${between}\\(?|\\)\\(?)(?:(?:${between})?\\()?`);
  return text.replace(parted, (_typed, low) => `(${low})${delimiter}(`);
}

/** Opens the first number with the first key, and the second one when the first is closed. */
export function adjustRangeNumber(
  given: string,
  opts: MaskOptions,
  field: { readonly settings: { process?: unknown; patternOptions?: PatternOptions } },
): { rawValue: string; opts: MaskOptions } {
  const { selection, previousMaskResult = '' } = opts;
  if (field.settings.process !== 'rangeNumber' || !selection) return { rawValue: given, opts };
  const delimiter = field.settings.patternOptions?.delimeter ?? DELIMITER;
  const isTypedOn = selection.start === given.length && given.length > previousMaskResult.length;
  const rawValue = isTypedOn ? inOwnForm(given, delimiter) : given;
  if (rawValue !== given) {
    const { length } = rawValue;
    return { rawValue, opts: { ...opts, selection: { ...selection, start: length, end: length } } };
  }
  const moved = (by: number): MaskOptions => ({
    ...opts,
    selection: { ...selection, start: selection.start + by, end: selection.end + by },
  });
  // A first key 5 becomes (5 and the caret goes from 1 to 2.
  if (selection.start === 1 && selection.end === 1) {
    return rawValue === '(' ? { rawValue, opts } : { rawValue: `(${rawValue}`, opts: moved(1) };
  }
  const isFirstClosed = rawValue.endsWith(')') && count(rawValue, '(') === 1;
  // Backspace on (12)- leaves (12), which looks like a number just closed; without this test the
  // delimiter would come straight back.
  const isDeleting = opts.previousMaskResult?.endsWith(delimiter);
  if (selection.start === 1 || selection.end === 1 || !isFirstClosed || isDeleting) return { rawValue, opts };
  return { rawValue: `${rawValue}${delimiter}(`, opts: moved(delimiter.length + 1) };
}
