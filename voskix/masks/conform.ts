import { stringUtils } from '../core/strings';
import { type Mask, type MaskResult, PLACEHOLDER_CHAR } from './constants';
import type { ConformResult } from './MaskAPI';

export interface ConformOptions {
  /** Caret or selection in the raw text, after the edit. */
  selection?: { start: number; end: number; contents?: string };
  previousMaskResult?: string;
  /** Whether open slots show the placeholder character. */
  guide?: boolean;
  /** New characters fill open slots instead of pushing the later ones on. */
  keepCharacterPositions?: boolean;
  placeholderChar?: string;
  caretTrapIndexes?: readonly number[];
}
export const DEFAULT_CONFORM_OPTIONS: ConformOptions = {
  previousMaskResult: '',
  placeholderChar: PLACEHOLDER_CHAR,
  caretTrapIndexes: [],
};

/** One character for each element of the mask: literals as they are, the placeholder character for slots. */
export function placeholderOf(mask: Mask | false | undefined, placeholderChar = PLACEHOLDER_CHAR): string {
  const elements = Array.isArray(mask) ? (mask as Mask) : [];
  if (elements.includes(placeholderChar)) {
    throw new Error(
      `Placeholder character must not be used as part of the mask. Please specify a character that is not present in your mask as your placeholder character.\n\nThe placeholder character that was received is: ${JSON.stringify(placeholderChar)}\n\nThe mask that was received is: ${JSON.stringify(elements)}`,
    );
  }
  return elements.map((element) => (typeof element === 'string' ? element : placeholderChar)).join('');
}

interface Entry {
  char: string;
  /** Whether the character was typed or pasted with this edit. */
  isNew: boolean;
}

/**
 * Fits a text into a mask. Literals stay in place, characters go into the next slot that takes them, and what fits nowhere is dropped.
 *
 *     raw "12a3"  ──►  1 2 a 3      mask  \d \d / \d \d
 *                      │ │ ✗ └────────────────┐
 *                      └─┴──────►   1  2  /   3
 */
export function conform(
  typed: string,
  { mask, literals = [], literalRegex }: MaskResult,
  options: ConformOptions,
): ConformResult {
  const { previousMaskResult: previous = '', placeholderChar = PLACEHOLDER_CHAR } = options;
  const { caretTrapIndexes = [], keepCharacterPositions = false } = options;
  const placeholder = placeholderOf(mask, placeholderChar);
  const isGuided = options.guide !== false;
  const isSlot = (position: number): boolean => placeholder[position] === placeholderChar;

  let caretPos = options.selection?.start ?? typed.length;
  const editLength = typed.length - previous.length;
  const isAddition = editLength > 0;
  const firstChange = caretPos - (isAddition ? editLength : 0);
  const lastChange = firstChange + Math.abs(editLength);

  let raw = typed;
  if (keepCharacterPositions && !isAddition) {
    let freed = '';
    for (let i = firstChange; i < lastChange; i++) if (isSlot(i)) freed += placeholderChar;
    raw = typed.slice(0, firstChange) + freed + typed.slice(firstChange);
  }

  // Literals that stand where they belong need no slot. Those behind the edit have moved with it, and of a new text
  // only those count that have the literals before them too.
  const isInPlace = (char: string, i: number): boolean => {
    if (i >= caretPos) return char === placeholder[i - editLength];
    if (char !== placeholder[i]) return false;
    return i <= firstChange || isSlot(i - 1) || isInPlace(raw[i - 1] ?? '', i - 1);
  };
  const entries: Entry[] = [...raw]
    .map((char, i) => ({ char, i, isNew: i >= firstChange && i < lastChange }))
    .filter(({ char, i }) => i >= typed.length || char === placeholderChar || !isInPlace(char, i));

  let charactersRejected = false;
  let text = '';

  /** Uses up the next open slot for a new character, which with kept positions must not push others on. */
  function takesOpenSlot(): boolean {
    const next = entries.findIndex(({ char, isNew }) => char === placeholderChar || !isNew);
    if (entries[next]?.char !== placeholderChar) return false;
    entries.splice(next, 1);
    return true;
  }

  /** Fills the slot at that position. Gives the position to go on from, or undefined when nothing is left. */
  function fillSlot(position: number): number | undefined {
    const slot = (mask as Mask)[position] as RegExp;
    for (let entry = entries.shift(); entry; entry = entries.shift()) {
      const { char, isNew } = entry;
      if (char === placeholderChar && isGuided) {
        text += char;
        return position + 1;
      }
      const standsHere = raw[position] === char || raw[position] === placeholderChar;
      if (literalRegex?.test(char) && standsHere) {
        if (isAddition && literals.includes(raw[position - 1] ?? '')) {
          caretPos++; // typed twice
          return position + 1;
        }
        // The text goes on behind the literal: a month of one digit. One that stands further back came too late.
        const inMask = stringUtils.count(placeholder, char);
        if (!inMask) throw new Error(`The mask has no "${char}"`);
        const literal = placeholder.indexOf(char, position);
        if (literal < 0) continue;
        if (stringUtils.count(raw, char) <= inMask) text += char;
        return literal + 1;
      }
      if (!slot.test(char)) charactersRejected = true;
      else if (
        !keepCharacterPositions ||
        !isNew ||
        !previous ||
        !isGuided ||
        !isAddition ||
        takesOpenSlot()
      ) {
        text += char;
        return position + 1;
      }
    }
    return undefined;
  }

  for (let position = 0; position < placeholder.length; ) {
    if (!isSlot(position)) {
      text += placeholder[position];
      position++;
      continue;
    }
    const next = fillSlot(position);
    if (next === undefined) {
      if (isGuided) text += placeholder.slice(position);
      break;
    }
    position = next;
  }

  // After a deletion no literal is left at the end, or it could never be deleted.
  if (!isGuided && !isAddition) {
    const lastSlot = [...text].findLastIndex((_, i) => isSlot(i));
    if (lastSlot >= 0) text = text.slice(0, lastSlot + 1);
    else if (raw && text.includes(raw)) caretPos += typed.length;
    else text = '';
  }
  return {
    caretPos,
    caretTrapIndexes,
    conformedValue: text,
    charactersRejected,
    placeholder,
    placeholderChar,
    maskResult: true,
  };
}
