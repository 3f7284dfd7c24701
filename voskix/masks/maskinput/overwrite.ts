import type { MaskInput } from './MaskInput';

const LITERALS = '!@#$%^&*()_+-=\\[]{};\':"|,.<>/?';

function isTooLong({ settings, state }: MaskInput, text: string, decimal: string): boolean {
  const { process, pattern, patternOptions } = settings;
  if (process !== 'number') {
    const length = typeof pattern === 'string' ? pattern.length : state.previousPlaceholder?.length;
    return text.length > (length ?? Number.POSITIVE_INFINITY);
  }
  const { integerLimit = 0, decimalLimit = 0, allowNegative } = patternOptions;
  if (!integerLimit) return false;
  let limit = integerLimit;
  if (patternOptions.allowThousandsSeparator && integerLimit > 3) limit += Math.floor((integerLimit - 3) / 3);
  if (patternOptions.allowDecimal && text.includes(decimal)) limit += decimalLimit + 1;
  return text.length > limit + (allowNegative ? 1 : 0);
}

/** Lets the key that was typed last take the place of the character behind it, where the text has become too long. */
export function overwrite(field: MaskInput, text: string, caret: number, decimal: string) {
  if (caret >= text.length || !isTooLong(field, text, decimal)) return { text, caret };
  const next = text[caret] ?? '';
  if (caret === 0 || !LITERALS.includes(next))
    return { text: text.slice(0, caret) + text.slice(caret + 1), caret };
  return {
    text: text.slice(0, caret - 1) + next + text[caret - 1] + text.slice(caret + 2),
    caret: caret + 1,
  };
}
