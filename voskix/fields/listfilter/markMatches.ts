import { escapeHTML } from '../../core/escape';
import { stringUtils } from '../../core/strings';
import type { FilterMode } from './ListFilter';

/** The expression that finds a term, or in the mode "keyword" each of its words. The match is its first group. */
export function termPattern(term: string, mode?: FilterMode | null, flags = 'gi'): RegExp {
  const words = mode === 'keyword' ? term.split(' ').sort((a, b) => b.length - a.length) : [term];
  return new RegExp(`(${words.filter(Boolean).map(stringUtils.escapeRegExp).join('|') || '(?!)'})`, flags);
}

/** A text as markup, with what a pattern finds between two tags. It is cut first, so no match can break an entity. */
export function markMatches(text: string, pattern: RegExp, openTag: string, closeTag: string): string {
  return text
    .split(pattern)
    .map((part, index) =>
      index % 2 && (pattern.global || index === 1) ? openTag + escapeHTML(part) + closeTag : escapeHTML(part),
    )
    .join('');
}
