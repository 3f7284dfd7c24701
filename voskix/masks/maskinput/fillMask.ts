import type { ConformResult } from '../MaskAPI';
import { keepsNumber, settledNumber } from '../numberMask';
import { digitsOf, type Edit } from './Edit';
import type { MaskInput } from './MaskInput';

/** What stands in the slots of a mask, beside its own literals. */
const slotsOf = (text: string, { placeholder = '', placeholderChar }: ConformResult): string =>
  [...text].filter((_char, i) => placeholder[i] === placeholderChar).join('');

/** What a text says, however it is written: its letters and digits, and the minus in front of them. */
const contentOf = (text: string): string =>
  (/^\W*-\d/.test(text) ? '-' : '') + text.replace(/[^\d\p{L}]/gu, '').toLowerCase();

/** Tells whether a text begins as the pattern itself does, up to its first slot and with digits: "+49 ". */
function hasTypedLead({ state, settings }: MaskInput, text: string): boolean {
  const lead = state.previousPlaceholder?.split(settings.placeholderChar)[0] ?? '';
  return /\d/.test(lead) && text.startsWith(lead);
}

/** Fits a number, or the text of a pattern, into the field's mask, and tells whether the field has another text now. */
export function fillMask(field: MaskInput, edit: Edit, isInput: boolean): boolean {
  const { element, settings, state } = field;
  const { patternOptions, guide, process } = settings;
  const { held, typed } = edit;
  const isNumber = process === 'number';
  // The digits of the pattern itself may be typed too: "+49 1" is no "+49 491".
  const isTypedOn = typed && !edit.removed && !/[\d\p{L}]/u.test(edit.behind);
  const typedText = (field.typed.shown === held.text ? field.typed.text : held.text) + typed;
  const isAtEnd = isTypedOn && !guide && !process && hasTypedLead(field, typedText);
  // A whole number takes the digits behind a group sign together: "3.5" is none, and neither 35 nor 3.
  const isInGroup =
    isNumber && isTypedOn && patternOptions.allowDecimal === false && /\d[^\d-]$/.test(held.text);
  const [text, end] = isAtEnd || isInGroup ? [typedText, typedText.length] : [edit.text, edit.end];

  // What is typed over a selection takes the place of what is deleted first.
  const previous = isAtEnd ? '' : typed ? edit.before + edit.behind : state.previousMaskResult;
  const result = field.conform(text, end, previous);
  if (!result.maskResult) return false;

  let conformed = result.pipedValue || result.conformedValue || '';
  const { suffix = '' } = patternOptions;
  if (conformed && !conformed.includes(suffix)) conformed += suffix;
  const isSame = (): boolean =>
    isNumber
      ? keepsNumber(text, settledNumber(conformed, patternOptions), patternOptions, typed)
      : [conformed, slotsOf(conformed, result)].map(contentOf).includes(contentOf(text));
  const isKept = isAtEnd
    ? result.pipeResult !== false && (conformed || !held.text)
    : edit.keepsDigits(conformed, result.placeholder ?? '', isNumber) &&
      (!typed || edit.hasPassed(conformed));
  // Nobody has typed a text that the page has written, so all of it stays, or none is masked.
  const isOther = (!isInput || (isNumber && typed.length > 1)) && !isSame();
  // A pasted number that the pattern has no room for would pass for another one.
  const isCut = !isNumber && !process && typed.length > 1 && !digitsOf(conformed).includes(digitsOf(typed));
  if (!isKept || isOther || isCut) {
    if (isInGroup && /\d/.test(typed)) field.typed = { shown: held.text, text: typedText };
    if (typed) return field.refuse(edit);
    state.previousMaskResult = text;
    return false;
  }
  // The decimal symbol outlasts the digit behind it: 1.5 is corrected to 1.7, not to 17.
  const decimal = patternOptions.symbols?.decimal ?? field.locale?.numbers?.decimal ?? '.';
  const isOpened = isNumber && isInput && !typed && /\d/.test(edit.removed) && /\d$/.test(conformed);
  if (isOpened && edit.text === conformed + decimal) conformed += decimal;
  // What is left of an amount is nothing, not its sign; what is left of a pattern is not its own digits.
  if (isNumber && !typed && !/\d/.test(conformed)) conformed = text.startsWith('-') ? '-' : '';
  if (isInput && !typed && !guide && !slotsOf(conformed, result)) conformed = '';
  // A number field empties itself when it is given what is no number, and "12." is none.
  if (element.type === 'number') conformed = conformed.replace(/\.$/, '');
  let caret = field.mask.adjustCaretPosition({
    previousMaskResult: previous,
    previousPlaceholder: state.previousPlaceholder ?? '',
    conformedValue: conformed,
    placeholder: result.placeholder,
    rawValue: patternOptions.delimeter && conformed ? conformed : result.rawValue,
    caretPos: result.caretPos,
    placeholderChar: result.placeholderChar,
    indexesOfPipedChars: result.pipedCharIndexes,
    caretTrapIndexes: result.caretTrapIndexes,
  });

  // Deleting forwards goes behind a sign that the mask has written again. In a date it would go on to the next number.
  const isForwards = isInput && !typed && held.start === held.end && held.start === edit.end;
  if (isForwards && conformed === held.text && !/date|time/i.test(process ?? ''))
    caret = edit.end + edit.removed.length;

  state.previousPlaceholder = result.placeholder;
  if (isTypedOn && (conformed !== held.text || !/[\d\p{L}]/u.test(typed)))
    field.typed = { shown: conformed, text: typedText };
  // Nothing is typed behind the sign of an amount.
  const hasSign = isNumber && conformed.endsWith(suffix);
  return field.show(conformed, Math.min(caret, conformed.length - (hasSign ? suffix.length : 0)));
}
