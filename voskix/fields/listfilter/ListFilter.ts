import { warnAboutDeprecation } from '../../core/deprecation';
import { isCollection } from '../../core/objects';
import { toLowerCase } from '../../locale/state';
import { searchableText } from './searchableText';

export const filterModes = [
  'startsWith',
  'contains',
  'keyword',
  'wordStartsWith',
  'phraseStartsWith',
] as const;
export type FilterMode = (typeof filterModes)[number];

export interface ListFilterSettings {
  caseSensitive: boolean;
  /** How a text matches the term. Null lets all pass; anything else but a mode becomes "wordStartsWith". */
  filterMode: FilterMode | null;
  /** Gives the text in which a candidate is searched, in place of the built-in rules. */
  searchableTextCallback?: ((candidate: never) => unknown) | null;
}
export const LISTFILTER_DEFAULTS: ListFilterSettings = {
  caseSensitive: false,
  filterMode: 'wordStartsWith',
  searchableTextCallback: undefined,
};

/** Tells whether a word of the text begins with the term. A term of several words may begin inside a word. */
export const wordStartsWithFilter = (text: string, term: string): boolean =>
  text.startsWith(term) ||
  (term.indexOf(' ') > 0 ? text.includes(term) : text.split(' ').some((word) => word.startsWith(term)));

const MATCHERS: Readonly<Record<FilterMode, (text: string, term: string) => boolean>> = {
  startsWith: wordStartsWithFilter,
  contains: (text, term) => text.includes(term),
  keyword: (text, term) => term.split(' ').some((word) => word && text.includes(word)),
  wordStartsWith: wordStartsWithFilter,
  phraseStartsWith: (text, term) => text.startsWith(term),
};

/** What a term asks for: the blank behind a word that is still being typed is none of the text. */
export const soughtIn = (term: string): string => term.trimEnd() || term;

/** Finds the texts, elements or records of a list that match a search term. It has no element and no plugin. */
export class ListFilter {
  settings: ListFilterSettings = LISTFILTER_DEFAULTS;

  constructor(given?: Partial<ListFilterSettings>) {
    this.updated(given);
  }

  init(): this {
    const { filterMode } = this.settings;
    if (filterMode !== null && !filterModes.includes(filterMode)) this.settings.filterMode = 'wordStartsWith';
    if (filterMode === 'startsWith') warnAboutDeprecation('wordStartsWith (filter)', 'startsWith (filter)');
    return this;
  }

  /**
   * The candidates that match, in their order. False without a list or a term, and when nothing of an array matches;
   * a collection gives a collection, also an empty one. The flag keeps the list view's own keys out of a record's text.
   */
  filter<T>(list: readonly T[] | null | undefined, term: unknown, skipsInternalKeys?: boolean): T[] | false;
  filter<E>(list: JQuery<E>, term: unknown, skipsInternalKeys?: boolean): JQuery<E> | false;
  filter(list: unknown, term: unknown, skipsInternalKeys = false): unknown {
    if (typeof term !== 'string' || !term) return false;
    const { caseSensitive, filterMode, searchableTextCallback } = this.settings;
    const sought = caseSensitive ? soughtIn(term) : toLowerCase(soughtIn(term));
    const isMatch = (candidate: unknown): boolean => {
      if (!filterMode) return true;
      const found =
        typeof searchableTextCallback === 'function'
          ? searchableTextCallback(candidate as never)
          : searchableText(candidate, skipsInternalKeys);
      const text = typeof found === 'string' ? found : '';
      return MATCHERS[filterMode]?.(caseSensitive ? text : toLowerCase(text).trim(), sought);
    };
    if (isCollection(list)) return list.filter((_index, element) => isMatch(element));
    const matches = Array.isArray(list) ? list.filter(isMatch) : [];
    return matches.length > 0 && matches;
  }

  updated(given?: Partial<ListFilterSettings>): this {
    const named = Object.entries(given ?? {}).filter(([, value]) => value !== undefined);
    this.settings = { ...this.settings, ...Object.fromEntries(named) };
    return this.teardown().init();
  }
  teardown(): this {
    return this;
  }
  destroy(): this {
    return this.teardown();
  }
}
