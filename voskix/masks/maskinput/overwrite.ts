import type { MaskInput } from './MaskInput';

const LITERALS = '!@#$%^&*()_+-=\\[]{};\':"|,.<>/?';

function isTooLong({ settings: { pattern }, state }: MaskInput, text: string): boolean {
  const length = typeof pattern === 'string' ? pattern.length : state.previousPlaceholder?.length;
  return text.length > (length ?? Number.POSITIVE_INFINITY);
}

/** Lets the key that was typed last take the place of the character behind it, where the text has become too long. */
export function overwrite(field: MaskInput, text: string, caret: number) {
  if (caret >= text.length || !isTooLong(field, text)) return { text, caret };
  const next = text[caret] ?? '';
  if (caret === 0 || !LITERALS.includes(next))
    return { text: text.slice(0, caret) + text.slice(caret + 1), caret };
  return {
    text: text.slice(0, caret - 1) + next + text[caret - 1] + text.slice(caret + 2),
    caret: caret + 1,
  };
}
