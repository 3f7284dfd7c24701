// What a point or comma in a number stands for, a group or the decimals:
//
// - In a number that comes whole, from the page or by a paste, it is read at once.
// - In one that is typed it is open as long as the field holds what its user has typed: only the next keys tell. So `field.typed`
//   keeps the number as it was typed, also what has no room yet. A field for whole numbers shows "1," for "1,5", and 1500 for
//   "1,500".

import { controlOf } from '../../core/Control';
import { cultureOf } from '../../locale/calendar';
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

/**
 * Whether "12.500" may be 12500 in a text that the page has written: where its culture has points between groups, and the field
 * has no groups. A spin box, and a field that is given its point, have numbers as programs write them.
 */
function mayHaveGroup({ element, settings: { patternOptions } }: MaskInput, text: string): boolean {
  const { allowThousandsSeparator, symbols } = patternOptions;
  const isClear = allowThousandsSeparator || symbols?.decimal === '.' || controlOf(element, 'spinbox');
  return !isClear && /\.\d{3}/.test(text) && cultureOf().numbers?.group === '.';
}

/** Tells whether the page has typed for its user, as a keypad on it does: one digit or sign in a text that is masked. */
export const isPageKey = ({ held, typed, removed }: Edit, options: PatternOptions): boolean =>
  /^[\d.,]$/.test(typed + removed) && numberChars(held.text, options).join('') !== held.text;

/** Writes a number that comes whole as the field does, and forgets what was typed. Any other text stays as it is. */
export function fillNumber(field: MaskInput, text: string): boolean {
  field.typed = { shown: '', text: '' };
  const number = wholeNumber(fromPage(field, text), field.settings.patternOptions, mayHaveGroup(field, text));
  const shown = number && written(field, number);
  if (shown && shown !== field.element.value) return field.show(shown, shown.length);
  field.state.previousMaskResult = text;
  return false;
}

/**
 * The number as it was typed, up to the last key. Another sign behind a full group shows that the first was a group's, and
 * "1.234,5" is read whole. In a decimal number only a digit behind it tells, since a sign may just be brushed.
 */
function readTyped(number: string, options: PatternOptions): string {
  const hasBoth = /([.,])\d{3}(?!\1)[.,]/.test(number);
  const isTold = hasBoth && (options.allowDecimal === false || /\d$/.test(number));
  return (isTold && wholeNumber(number, { ...options, allowDecimal: true })) || number;
}

/** The number up to the caret with a pasted one behind it. Nothing where the pasted text is no number. */
function withPasted(head: string, { before, typed }: Edit, isAtEnd: boolean, options: PatternOptions) {
  // A phone that writes 1,234.5 in the place of 12.50 brings all but the first digit.
  const whole = isAtEnd && /^[.,]/.test(typed) && wholeNumber(before + typed, options, true);
  const pasted = wholeNumber(typed, options, true);
  return whole || (pasted && head + pasted);
}

/**
 * Applies an edit to the number, and not to its text: what the mask has written around the digits is taken out first, and
 * written anew around those that there are then. What the field has no room for is refused whole.
 *
 *     "$1,|234"  ──►  1|234  and 5  ──►  15|234  ──►  "$15|,234"
 */
export function editNumber(field: MaskInput, edit: Edit): boolean {
  const { patternOptions, useInsert } = field.settings;
  const { allowDecimal, allowLeadingZeros, allowNegative, integerLimit } = patternOptions;
  const { held, typed, before, behind } = edit;
  const decimal = decimalOf(patternOptions);
  // A sign that the page has written is the decimal sign.
  const isOpen = field.typed.shown === held.text;
  const text = isOpen ? held.text : fromPage(field, held.text);
  // A deletion may leave what nobody could type.
  const left = { allowDecimal: true, allowNegative: true, decimalLimit: Infinity };
  const options = { ...patternOptions, ...(!typed && left) };
  const chars = numberChars(text, options, isOpen ? undefined : decimal, mayHaveGroup(field, held.text));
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
  const isTypedOn = isOpen && typed.length === 1 && !removed && !rest;
  let entered: string | undefined = head + typed;
  if (isTypedOn) entered = readTyped(entered, patternOptions);
  else if (typed.length > 1) entered = withPasted(head, edit, !rest, patternOptions);
  if (entered === undefined) return field.refuse(edit);
  head = entered;
  // "05" is 5, but what is left of 1,000 stays until there is a digit in front of it again.
  if (typed && !allowLeadingZeros)
    head = head.replace(/^\d/.test(rest) ? /^(-?)0+(?=\d|$)/ : /^(-?)0+(?=\d)/, '$1');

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
    if (isTypedOn && /[.,](\d+|\d{3}[.,])$/.test(head)) field.typed = { shown: held.text, text: head };
    return field.refuse(edit);
  }

  const now = numberChars(shown, patternOptions);
  const number = now.join('');
  const meant = numberChars(head + rest, patternOptions).join('');
  // The mask may have written another sign than the one that was typed. That of a stored 7.5 begins no group, whatever is
  // typed behind it.
  if (isOpen || !typed || !/[.,]/.test(chars.join('')))
    field.typed = { shown, text: number.replace(/[.,]/, (sign) => /[.,]/.exec(meant)?.[0] ?? sign) };
  // What is left of a fraction in a field for whole numbers is still the page's.
  if (allowDecimal === false && text !== held.text) shown = shown.replace(/^(-?\d*),(?=\d+$)/, '$1.');
  const added = number.startsWith(meant) ? number.length - meant.length : 0;
  // A deletion goes on to the next digit, which may stand behind a sign.
  const caret = now.findIndex(
    (char, i) => (typed || !rest || char) && now.slice(i).join('').length <= rest.length + added,
  );
  return field.show(shown, caret < 0 ? shown.length : caret);
}
