/*
 * Finds where the caret belongs after masking, from the raw text, the conformed text and the
 * placeholders before and after the edit. It first looks for a start behind the last character
 * left of the caret that survived, by counting how often that character must occur. From there it
 * walks on to an open slot after an addition, or back to the end of a slot after a deletion; caret
 * traps can stop either walk.
 */
import { PLACEHOLDER_CHAR } from './constants';

export interface CaretContext {
  previousMaskResult?: string;
  previousPlaceholder?: string;
  conformedValue?: string;
  placeholder?: string;
  rawValue: string;
  caretPos: number;
  placeholderChar?: string;
  indexesOfPipedChars?: readonly number[];
  caretTrapIndexes?: readonly number[];
}

const countOf = (chars: ArrayLike<string>, char: string | undefined): number =>
  Array.from(chars).filter((each) => each === char).length;

/** The caret's position in the conformed text: behind the character that was typed last. */
export function caretPosition(context: CaretContext): number {
  const {
    previousMaskResult = '',
    previousPlaceholder = '',
    conformedValue = '',
    rawValue,
    caretPos,
  } = context;
  const { placeholder = '', placeholderChar = PLACEHOLDER_CHAR, caretTrapIndexes = [] } = context;
  if (caretPos === 0) return 0;

  const editLength = rawValue.length - previousMaskResult.length;
  const isAddition = editLength > 0;
  const isBareMask = conformedValue === placeholder;
  // An addition that changed nothing: back to where the caret was.
  let start = caretPos - editLength;
  let target: string | undefined;
  let isBeforeTarget = false;

  if (!isAddition || (previousMaskResult !== conformedValue && !isBareMask)) {
    const conformed = conformedValue.toLowerCase();
    const left = [...rawValue.toLowerCase().slice(0, caretPos)].filter((char) => conformed.includes(char));
    target = left.at(-1);

    const literalsAmong = (mask: string): number =>
      [...mask.slice(0, left.length)].filter((char) => char !== placeholderChar).length;
    const hasLiteralBefore = literalsAmong(previousPlaceholder) > 0;
    const hasMaskChanged = literalsAmong(previousPlaceholder) !== literalsAmong(placeholder);
    const before = previousPlaceholder[left.length - 1];
    const hasShifted =
      before !== undefined &&
      placeholder[left.length - 2] !== undefined &&
      before !== placeholderChar &&
      before !== placeholder[left.length - 1] &&
      before === placeholder[left.length - 2];
    // After a deletion that moved the mask's literals, a literal is no fixed point to search for.
    // The character right of the caret is sought instead, and the caret goes in front of it.
    if (
      !isAddition &&
      (hasMaskChanged || hasShifted) &&
      hasLiteralBefore &&
      target !== undefined &&
      placeholder.includes(target) &&
      rawValue[caretPos] !== undefined
    ) {
      isBeforeTarget = true;
      target = rawValue[caretPos];
    }

    const firstSlot = placeholder.indexOf(placeholderChar);
    const leading = firstSlot < 0 ? placeholder : placeholder.slice(0, firstSlot);
    // Leading literals equal to the target are met first by the scan, so those not typed are
    // counted too: "1" typed into "+1 ___" gives "+1 1__", needs two matches and starts at 4.
    const literalTargets = [...leading].filter((char, i) => char === target && rawValue[i] !== char).length;
    const piped = (context.indexesOfPipedChars ?? []).map((index) => conformed[index] ?? '');
    const required =
      literalTargets + countOf(left, target) + countOf(piped, target) + (isBeforeTarget ? 1 : 0);
    start = 0;
    for (let seen = 0; start < conformed.length && seen < required; start++)
      if (conformed[start] === target) seen++;
  }

  if (isAddition) {
    // Typing "2" behind "1" in "__/__" starts at 2 and passes the slash to 3. A trap at 2, or no
    // further slot, would keep the caret at 2.
    for (let i = start; i <= placeholder.length; i++) {
      if (placeholder[i] === placeholderChar) return i;
      if (caretTrapIndexes.includes(i) || i === placeholder.length) return start;
    }
    return start;
  }
  // Deleting the "3" of "12/3_" starts at 3, behind the slash, and goes back to 2, where a slot
  // ends.
  for (let i = isBeforeTarget ? start - 1 : start; i > 0; i--) {
    const isThere = isBeforeTarget ? conformedValue[i] === target : placeholder[i - 1] === placeholderChar;
    if (isThere || caretTrapIndexes.includes(i)) return i;
  }
  return 0;
}
