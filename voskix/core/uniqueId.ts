import { elementOf, type Target } from './elementOf';

/** The number in the id that was made last. */
export let uniqueIdCount = 0;

/** An id that nothing in the page has, from the given words; without any, from the kind of element. */
export function uniqueId(element?: Target, ...words: (string | undefined)[]): string {
  const [prefix = elementOf(element)?.localName ?? 'id', ...rest] = words.filter(Boolean);
  let id: string;
  do id = [prefix, ++uniqueIdCount, ...rest].join('-').replace(/-{2,}/g, '-');
  while (document.getElementById(id));
  return id;
}

/** The id by which pages know a part; where the page has it already, one that begins with it. */
export const freeId = (id: string): string => (document.getElementById(id) ? uniqueId(undefined, id) : id);
