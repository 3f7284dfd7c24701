// Dates and times in a masked field: they are masked by what was typed, not by what the mask has made of the first keys.
import { inOwnForm } from '../dateMask';
import type { Edit } from './Edit';
import type { MaskInput } from './MaskInput';

/** A text as the field shows it, and as it was typed. */
export interface TypedText {
  readonly shown: string;
  readonly text: string;
}

const HELD = /[\d\p{L}\p{M}]/u;
const SEPARATORS_AT_END = /[^\d\p{L}\p{M}]+$/u;
const COMMON_SEPARATOR = /[\s./:,-]/;
const withoutEnd = (text: string): string => text.replace(SEPARATORS_AT_END, '');

/** Tells whether a mask has left a text whole: no letter or digit is lost or moved, and none has joined the next. */
function isWhole(text: string, masked: string): boolean {
  let rest = masked.toLowerCase();
  let isParted = false;
  for (const char of text.toLowerCase()) {
    if (HELD.test(char)) {
      const at = rest.indexOf(char);
      const isJoined = isParted && at === 0 && rest.length < masked.length;
      if (at < 0 || isJoined || /\d/.test(rest.slice(0, at))) return false;
      rest = rest.slice(at + 1);
    }
    isParted = !HELD.test(char);
  }
  return true;
}

const numbersOf = (text: string): readonly string[] => text.match(/\d+/g) ?? [];

/** Tells whether the numbers of a text stand in a masked one: "3/2024" is no 3/20/24. Longer ones are joined dates. */
function keepsNumbers(text: string, masked: string): boolean {
  const kept = numbersOf(masked);
  return numbersOf(text).every((number) => number.length > 4 || kept.includes(number));
}

/**
 * A date as the field's mask writes it; nothing where the mask has no room for it. Who types key by key may leave the
 * separators to the mask.
 */
export function maskedDate(field: MaskInput, text: string, isByKey = false): string | undefined {
  const own = inOwnForm(text, field.settings.patternOptions);
  const { conformedValue = '', pipedValue, pipeResult, maskResult } = field.conform(own, own.length, '');
  const fits = maskResult && pipeResult !== false && isWhole(own, conformedValue);
  if (!isByKey && !keepsNumbers(own, conformedValue)) return undefined;
  return fits ? pipedValue || conformedValue : undefined;
}

/** What was typed, without its last key: "210" is 2:10, and then "21" again. A separator that was typed stays. */
function typedBefore({ removed, text }: Edit, typed: string): string {
  if (removed.length > 1 || !text) return text;
  if (HELD.test(removed)) return withoutEnd(typed).slice(0, -1);
  return withoutEnd(typed.endsWith(removed) ? typed : text);
}

/**
 * The text after an edit; nothing where the edit is refused.
 *
 *     at the end    masked anew by all that was typed: "130" is 1:30, and with a further 5 it is 13:05
 *     elsewhere     as it stands, since no number may take a digit from the next
 *     no room       a single key is refused; a longer text stays as it is, for the field's rule to report
 */
function editedDate(edit: Edit, typed: string, masked: (text: string) => string | undefined) {
  const { before, behind, removed, text, held } = edit;
  const asItStands: TypedText = { shown: text, text };
  const isAtEnd = !HELD.test(behind);
  if (!edit.typed) {
    if (!isAtEnd) return HELD.test(removed) ? asItStands : undefined;
    const rest = typedBefore(edit, typed);
    const left = masked(rest) ?? held.text;
    const shown = HELD.test(rest.at(-1) ?? '') ? withoutEnd(left) : left;
    return shown.length < held.text.length
      ? { shown, text: rest }
      : { shown: withoutEnd(text), text: withoutEnd(text) };
  }

  const isKey = edit.typed.length === 1;
  const whole = isAtEnd ? (removed ? before : typed) + edit.typed : text;
  const shown = masked(whole);
  if (isKey && shown === held.text && !HELD.test(edit.typed) && !COMMON_SEPARATOR.test(edit.typed))
    return undefined;
  if (shown !== undefined) return isAtEnd ? { shown, text: whole } : asItStands;
  // A text that had no room before is corrected in any order.
  if (isKey && masked(held.text) !== undefined) return undefined;
  return { shown: whole, text: whole };
}

/** Masks an edited date, and tells whether the field has another text now. */
export function editDate(field: MaskInput, edit: Edit): boolean {
  const { held, typed, behind } = edit;
  // What a pipe has corrected is what the next key goes on from.
  const known = field.typed.shown === held.text && !field.settings.pipe ? field.typed.text : held.text;
  const result = editedDate(edit, known, (text) => maskedDate(field, text, typed.length < 2));
  if (!result) return field.refuse(edit);
  field.typed = result;
  const { shown, text } = result;
  if (HELD.test(behind)) return field.show(shown, edit.end);
  // The caret stays in front of a separator that the mask has added.
  return field.show(shown, SEPARATORS_AT_END.test(text) ? shown.length : withoutEnd(shown).length);
}
