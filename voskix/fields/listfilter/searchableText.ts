import { isCollection } from '../../core/objects';
import { sanitizeHTML } from '../../core/sanitize';

/** The keys that the list view adds to its records. */
const INTERNAL_KEYS = ['node', '_isFilteredOut'];
/** Markup that holds code. Only such a text is cleaned: cleaning would also rewrite "a<b" and "R&D". */
const CODE = /<(?:script|iframe)\b|<[a-z][^>]*\son\w+\s*=/i;

const withoutCode = (text: string): string => (CODE.test(text) ? sanitizeHTML(text) : text);

/** The text in which a candidate is searched: what an element shows, or the values of a record. */
export function searchableText(candidate: unknown, skipsInternalKeys: boolean): string {
  if (typeof candidate !== 'object' || candidate === null) return withoutCode(String(candidate ?? ''));
  if (isCollection(candidate)) return withoutCode(candidate.text());
  if (globalThis.Element && candidate instanceof Element)
    // biome-ignore lint/performance/useDomNodeTextContent: what an element hides must not be found
    return (candidate as HTMLElement).innerText ?? candidate.textContent;
  const entries = Object.entries(candidate).filter(
    ([key]) => !skipsInternalKeys || !INTERNAL_KEYS.includes(key),
  );
  return withoutCode(entries.map(([, value]) => value).join(' '));
}
