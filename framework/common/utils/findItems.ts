import { StringUtils } from './StringUtils';

/** What a search looks for until something has it: its text as it stands, then all its words, in any place. */
export function searchesFor(text: string): readonly (readonly string[])[] {
  const wanted = text.trim();
  const words = wanted.split(/\s+/);
  return words.length > 1 ? [[wanted], words] : [[wanted]];
}

/** Searches items in memory, by the texts of each. They keep their order; without a text all are found. */
export function findItems<T>(
  items: readonly T[],
  text: string | null | undefined,
  textsOf: (item: T) => readonly string[],
): T[] {
  if (!text) return [...items];
  for (const wanted of searchesFor(text)) {
    const found = items.filter((item) => {
      const texts = textsOf(item);
      return wanted.every((part) => texts.some((one) => StringUtils.contains(one, part)));
    });
    if (found.length) return found;
  }
  return [];
}
