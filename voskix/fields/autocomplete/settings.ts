import type { AutomationAttributes } from '../../core/attributes';
import { unescapeHTML } from '../../core/sanitize';
import type { FilterMode } from '../listfilter/ListFilter';
import { markMatches, termPattern } from '../listfilter/markMatches';

/** A candidate of the source, or what the template shows of it. */
export interface ResultRecord {
  label?: unknown;
  value?: unknown;
  hasValue?: boolean;
  /** The field in which the term is marked. */
  highlightTarget?: string;
  index?: number;
  listItemId?: string;
  [field: string]: unknown;
}
export type Candidate = string | ResultRecord;
/** Takes a source's answer to a term. False in the last place says that the request has failed. */
export type SourceResponse = (term: string, items: readonly Candidate[], isSuccess?: unknown) => void;
export type SourceFunction = (term: string, respond: SourceResponse, sourceArguments: never) => unknown;

interface HighlightOptions {
  filterMode: FilterMode;
  caseSensitive: boolean;
  term: string;
  /** The field of the record that is to be marked. */
  alias?: string;
}

export interface AutocompleteSettings {
  /** The candidates, a function that answers with them, or an address to which the term is appended. */
  source: SourceFunction | readonly Candidate[] | ResultRecord | string | null;
  sourceArguments: object;
  /** The markup of one result, or an element that holds it, or that element's selector. */
  template?: string | JQuery | HTMLElement | null;
  filterMode: FilterMode;
  caseSensitive: boolean;
  /** The milliseconds between the last input and the request. */
  delay: number;
  width: number | string | null;
  offset: { left?: number; top?: number } | null;
  autoSelectFirstItem: boolean;
  highlightMatchedText: boolean;
  /** Marks the term in a record. It gets the field escaped, and what it makes of it is markup. */
  highlightCallback: (record: ResultRecord, options: HighlightOptions) => Candidate;
  resultIteratorCallback: (item: ResultRecord, index: number) => ResultRecord;
  /** Runs in place of closing the list. */
  clearResultsCallback?: (() => unknown) | null;
  /** Shows the results in place of the list, and calls `done` when it has. */
  displayResultsCallback?: ((results: ResultRecord[], done: () => void, term: string) => unknown) | null;
  searchableTextCallback: (item: never) => unknown;
  attributes?: AutomationAttributes;
}

export const DEFAULT_AUTOCOMPLETE_TEMPLATE =
  '<li id="{{listItemId}}" data-index="{{index}}"{{#hasValue}} data-value="{{value}}"{{/hasValue}} role="none">' +
  '<a href="#" tabindex="-1"><span>{{{label}}}</span></a></li>';

export const DEFAULT_AUTOCOMPLETE_SEARCHABLE_TEXT_CALLBACK = (item: Candidate): string =>
  typeof item === 'string' ? item : String(item.label ?? '');

export function DEFAULT_AUTOCOMPLETE_RESULT_ITERATOR_CALLBACK(item: Candidate, index: number): ResultRecord {
  const fields = typeof item === 'string' ? { label: item } : item;
  const start = { highlightTarget: 'label', index, listItemId: `ac-list-option${index}` };
  return { ...start, ...fields, hasValue: 'value' in fields && fields.value !== undefined };
}

/** Puts the matches of an escaped text into `i` elements: all of them, or in the modes of word starts the first. */
export function DEFAULT_AUTOCOMPLETE_HIGHLIGHT_CALLBACK(
  item: Candidate,
  options: HighlightOptions,
): Candidate {
  const { filterMode, caseSensitive, term, alias = 'label' } = options;
  const marksAll = filterMode === 'contains' || filterMode === 'keyword';
  const pattern = termPattern(term, filterMode, marksAll ? 'gi' : caseSensitive ? '' : 'i');
  const mark = (markup: string): string =>
    markMatches(markup.includes('&') ? unescapeHTML(markup) : markup, pattern, '<i>', '</i>');
  if (typeof item === 'string') return mark(item);
  return item[alias] === undefined ? item : Object.assign(item, { [alias]: mark(String(item[alias])) });
}

export const AUTOCOMPLETE_DEFAULTS: AutocompleteSettings = {
  source: [],
  sourceArguments: {},
  template: undefined,
  filterMode: 'wordStartsWith',
  caseSensitive: false,
  delay: 300,
  width: null,
  offset: null,
  autoSelectFirstItem: false,
  highlightMatchedText: true,
  highlightCallback: DEFAULT_AUTOCOMPLETE_HIGHLIGHT_CALLBACK,
  resultIteratorCallback: DEFAULT_AUTOCOMPLETE_RESULT_ITERATOR_CALLBACK,
  clearResultsCallback: undefined,
  displayResultsCallback: undefined,
  searchableTextCallback: DEFAULT_AUTOCOMPLETE_SEARCHABLE_TEXT_CALLBACK,
};
