import type { ConformResult } from '../MaskAPI';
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

/** Fits the text of a pattern into the field's mask, and tells whether the field has another text now. */
export function fillMask(field: MaskInput, edit: Edit, isInput: boolean): boolean {
  const { settings, state } = field;
  const { patternOptions, guide, process } = settings;
  const { held, typed } = edit;
  // The digits of the pattern itself may be typed too: "+49 1" is no "+49 491".
  const isTypedOn = typed && !edit.removed && !/[\d\p{L}]/u.test(edit.behind);
  const typedText = (field.typed.shown === held.text ? field.typed.text : held.text) + typed;
  const isAtEnd = isTypedOn && !guide && !process && hasTypedLead(field, typedText);
  const [text, end] = isAtEnd ? [typedText, typedText.length] : [edit.text, edit.end];

  // What is typed over a selection takes the place of what is deleted first.
  const previous = isAtEnd ? '' : typed ? edit.before + edit.behind : state.previousMaskResult;
  const result = field.conform(text, end, previous);
  if (!result.maskResult) return false;

  let conformed = result.text;
  const isKept = isAtEnd
    ? result.pipeResult !== false && (conformed || !held.text)
    : edit.keepsDigits(conformed, result.placeholder ?? '') && (!typed || edit.hasPassed(conformed));
  // Nobody has typed a text that the page has written, so all of it stays, or none is masked.
  const isSame = [conformed, slotsOf(conformed, result)].map(contentOf).includes(contentOf(text));
  // A pasted number that the pattern has no room for would pass for another one.
  const isCut = !process && typed.length > 1 && !digitsOf(conformed).includes(digitsOf(typed));
  if (!isKept || (!isInput && !isSame) || isCut) {
    if (typed) return field.refuse(edit);
    state.previousMaskResult = text;
    return false;
  }
  // What is left of a pattern is not its own digits.
  if (isInput && !typed && !guide && !slotsOf(conformed, result)) conformed = '';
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
  return field.show(conformed, caret);
}
