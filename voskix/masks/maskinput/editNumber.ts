import type { PatternOptions } from '../constants';
import { decimalOf, numberChars, wholeNumber } from '../numberMask';
import type { Edit } from './Edit';
import type { MaskInput } from './MaskInput';

/** The digits and the minus of a number, without zeros in front. */
const digitsOf = (number: string): string => number.replace(/^(-?)0+/, '$1').replace(/[^\d-]/g, '');

/** A number as the field writes it; nothing for what is no number, or where the field has no room for all of it. */
function written(field: MaskInput, number: string, given?: PatternOptions): string | undefined {
  const options = { ...field.settings.patternOptions, ...given };
  if (!/^-?\d*[.,]?\d*$/.test(number.replace(decimalOf(options), '.'))) return undefined;
  const { text, maskResult, pipeResult } = field.conform(number, number.length, '', given);
  if (!maskResult) return number;
  const kept = numberChars(text, options).join('');
  // Only a fraction begins with its sign. A pipe may add digits, as one that writes the cents.
  const isBegun = options.allowDecimal === false ? /[\d-]/.test(kept) : kept !== '';
  const isKept = isBegun && digitsOf(kept).startsWith(digitsOf(number));
  return isKept && pipeResult !== false ? text : undefined;
}

/** A text that the page has written. Without groups it has numbers as programs write them: "1.125" is a fraction. */
function fromPage({ settings: { patternOptions } }: MaskInput, text: string): string {
  if (patternOptions.allowThousandsSeparator) return text;
  return text.replace(/^(-?\d*)\.(?=\d+$)/, `$1${decimalOf(patternOptions)}`);
}

/** Tells whether the page has typed for its user, as a keypad on it does: one digit or sign in a text that is masked. */
export const isPageKey = ({ held, typed, removed }: Edit, options: PatternOptions): boolean =>
  /^[\d.,]$/.test(typed + removed) && numberChars(held.text, options).join('') !== held.text;

/** Writes a number that comes whole as the field does, and forgets what was typed. Any other text stays as it is. */
export function fillNumber(field: MaskInput, text: string): boolean {
  field.typed = { shown: '', text: '' };
  const number = wholeNumber(fromPage(field, text), field.settings.patternOptions);
  const shown = number && written(field, number);
  if (shown && shown !== field.element.value) return field.show(shown, shown.length);
  field.state.previousMaskResult = text;
  return false;
}

/** Whether the field still holds what its user has typed. A sign in it may then turn out to be a group's. */
const isOpenIn = ({ typed }: MaskInput, { held }: Edit): boolean => typed.shown === held.text;

/** The number up to the caret with what is entered behind it. Nothing where a text is pasted that is no number. */
function withEntered(field: MaskInput, edit: Edit, head: string, isAtEnd: boolean): string | undefined {
  const { patternOptions } = field.settings;
  const { before, typed } = edit;
  if (typed.length > 1) {
    // Three digits may be a group: "2.500" is no 2.50.
    const group = /[.,]\d{3}$/.test(typed) && { allowDecimal: true, decimalLimit: 3 };
    const read = (text: string) => wholeNumber(text, { ...patternOptions, ...group });
    // A phone that writes 1,234.5 in the place of 12.50 brings all but the first digit.
    const whole = isAtEnd && /^[.,]/.test(typed) && read(before + typed);
    const entered = read(typed);
    return whole || (entered ? head + entered : undefined);
  }
  const number = head + typed;
  // Another sign behind a full group shows that the first was a group's: "1.234,5" is read whole. In a decimal number only a
  // digit behind it tells, since a sign may just be brushed.
  const isTelling = isAtEnd && (patternOptions.allowDecimal === false || /\d/.test(typed));
  const hasBoth = isOpenIn(field, edit) && /([.,])\d{3}(?!\1)[.,]\d*$/.test(number);
  return (isTelling && hasBoth && wholeNumber(number, { ...patternOptions, allowDecimal: true })) || number;
}

/**
 * Applies an edit to the number, and not to its text: what the mask has written around the digits is taken out first, and
 * written anew around those that there are then. What the field has no room for is refused whole.
 *
 *     "$1,|234"  ──►  1|234  and 5  ──►  15|234  ──►  "$15|,234"
 */
export function editNumber(field: MaskInput, edit: Edit): boolean {
  const { patternOptions, useInsert } = field.settings;
  const { allowDecimal, allowLeadingZeros, allowNegative, integerLimit, requireDecimal } = patternOptions;
  const { held, typed, before, behind } = edit;
  const decimal = decimalOf(patternOptions);
  // A sign that the page has written is the decimal sign.
  const isOpen = isOpenIn(field, edit);
  const text = isOpen ? held.text : fromPage(field, held.text);
  // A deletion may leave what nobody could type.
  const left = { allowDecimal: true, allowNegative: true, decimalLimit: Infinity };
  const options = { ...patternOptions, ...(!typed && left) };
  const chars = numberChars(text, options, isOpen ? undefined : decimal);
  const end = text.length - behind.length;
  let head = chars.slice(0, before.length).join('');
  const removed = chars.slice(before.length, end).join('');
  let rest = chars.slice(end).join('');

  if (held.start === held.end && !removed) {
    const isForwards = !typed && held.start === before.length;
    // Delete goes behind a group sign, and a decimal sign behind the one that is there.
    if (isForwards ? head : /^[.,]{2}$/.test(typed + rest.slice(0, 1))) {
      // Where the mask has written the sign, as in "1.", the typed one may still be a group's.
      if (typed && rest.length === 1) field.typed = { shown: held.text, text: head + typed };
      return field.show(held.text, end + typed.length);
    }
    // Else the digit beside what the mask has written goes with it.
    if (isForwards) rest = rest.slice(1);
    else if (!typed) head = head.slice(0, -1);
    else if (isOpen && !rest) head = field.typed.text;
  }
  const entered = withEntered(field, edit, head, !rest);
  if (entered === undefined) return field.refuse(edit);
  head = entered;
  // "05" is 5, but what is left of 1,000 stays until there is a digit in front of it again.
  if (typed && !allowLeadingZeros)
    head = head.replace(/^\d/.test(rest) ? /^(-?)0+(?=\d|$)/ : /^(-?)0+(?=\d)/, '$1');
  if (requireDecimal) {
    // The sign of a full group is none that the field would wait for.
    if (/^-?\d+[.,]\d{3}$/.test(head)) head = numberChars(head, patternOptions).join('');
    if (!/[.,]/.test(head + rest)) rest += decimal;
  }

  // What is left of a number may be too long, unless it loses its decimal sign.
  const limit = typed || /[.,]/.test(removed) ? integerLimit : 0;
  const given = { ...options, allowLeadingZeros: true, integerLimit: limit };
  const isEmptied = !typed && !/\d/.test(head + rest);
  const minus = allowNegative && head[0] === '-' ? '-' : '';
  let shown = isEmptied ? minus : written(field, head + rest, given);
  if (shown === undefined && typed && (field.insertOn || useInsert)) {
    rest = rest.replace(/\d/, '');
    shown = written(field, head + rest, given);
  }
  if (shown === undefined) {
    // What has no room behind a sign may still show what that was: "1,5" may become 1,500, and "1.234" 1.234,5.
    const isKey = isOpen && typed.length === 1 && !rest;
    if (isKey && /[.,](\d+|\d{3}[.,])$/.test(head)) field.typed = { shown: held.text, text: head };
    return field.refuse(edit);
  }

  const now = numberChars(shown, patternOptions);
  const number = now.join('');
  // The mask may have written another sign than the one that was typed. That of a stored 7.5 begins no group, whatever is
  // typed behind it.
  if (isOpen || !typed || !/[.,]/.test(chars.join('')))
    field.typed = { shown, text: number.replace(/[.,]/, (sign) => /[.,]/.exec(head + rest)?.[0] ?? sign) };
  // What is left of a fraction in a field for whole numbers is still the page's.
  if (allowDecimal === false && text !== held.text) shown = shown.replace(/^(-?\d*),(?=\d+$)/, '$1.');
  const added = number.startsWith(head + rest) ? number.length - (head + rest).length : 0;
  // A deletion goes on to the next digit, which may stand behind a sign.
  const caret = now.findIndex(
    (char, i) => (typed || !rest || char) && now.slice(i).join('').length <= rest.length + added,
  );
  return field.show(shown, caret < 0 ? shown.length : caret);
}
