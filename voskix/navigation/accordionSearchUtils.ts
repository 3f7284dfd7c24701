// Makes a search field filter an accordion. The application menu and the module navigation run these as their own.
import $ from 'jquery';
import type { Control } from '../core/Control';
import type { ResultRecord } from '../fields/autocomplete/settings';
import '../fields/searchfield/SearchField';
import type { SearchField } from '../fields/searchfield/SearchField';
import type { SearchFieldSettings } from '../fields/searchfield/settings';
import type { Accordion, AccordionRecord } from './accordion/Accordion';

export interface FilterSettings {
  /** Typing into the search field filters the accordion. */
  filterable: boolean;
  filterMode?: SearchFieldSettings['filterMode'];
}
/**
 * What a menu must offer for the functions below, which run with it as `this`. The search element
 * and both APIs may be undefined, so calls on the APIs are optional ones.
 */
interface FilterHost extends Pick<Control, 'element' | 'listen' | 'off' | 'setClass'> {
  readonly settings: FilterSettings;
  /** The search input, or its wrapper. */
  readonly searchEl: HTMLElement | undefined;
  readonly searchAPI: SearchField | undefined;
  readonly accordionAPI: Accordion | undefined;
  /**
   * Set by `attachFilter`, and for the application menu alone.
   */
  searchfield?: JQuery;
  handleSearchfieldInputEvent(): void;
}
type HostName = 'applicationmenu' | 'modulenav';

/**
 * Finds the input whether the host names the input itself or its wrapper. Without a search element
 * the set is empty, and jQuery calls on it do nothing.
 */
function inputOf({ searchEl }: FilterHost): JQuery {
  const found = $(searchEl ?? []);
  return found.is('.searchfield-wrapper') ? found.find('input.searchfield') : found;
}

/**
 * Copies each record, since `resultIteratorCallback` writes `highlightTarget` into it and would
 * otherwise change the object that `toData` returned. No accordion gives an empty list.
 */
const recordsOf = ({ accordionAPI }: FilterHost): ResultRecord[] =>
  (accordionAPI?.toData(true, true) ?? []).map((record): Record<string, unknown> => ({ ...record }));

function attachFilter(this: FilterHost, name: HostName, container?: HTMLElement | JQuery): void {
  if (!this.element.length) return;
  const input = inputOf(this);
  if (name === 'applicationmenu') this.searchfield = input;
  this.setClass(container, 'has-searchfield');
  input.searchfield({
    clearable: true,
    filterMode: this.settings.filterMode,
    // Reads the accordion anew for each request, so entries added or removed since the last search
    // count.
    source: (term, respond) => respond(term, recordsOf(this), true),
    searchableTextCallback: ({ text, contentText }: AccordionRecord) => text || contentText || '',
    resultIteratorCallback: (record) => Object.assign(record, { highlightTarget: 'text' }),
    clearResultsCallback: () => {
      // The application menu is unfiltered here only while its search field has the focus; the
      // module navigation needs no focus for it.
      if (name !== 'applicationmenu' || this.searchAPI?.isFocused) this.accordionAPI?.unfilter();
    },
    displayResultsCallback: (results, done) => filterResultsCallback(input, this.accordionAPI, results, done),
  });
}

/**
 * Binds under ".filter", the name by which `teardownFilter` unbinds. Anything but a strict true
 * binds nothing.
 */
function attachFilterEvents(this: FilterHost, _name: HostName): void {
  if (this.settings.filterable !== true) return;
  const input = inputOf(this);
  this.listen(input, 'complete.filter', () => this.handleSearchfieldInputEvent());
  this.listen(input, 'cleared.filter', () => this.accordionAPI?.unfilter(undefined, true));
}

/** Shows only the elements of the results: none for an empty list, and all when there is no list. */
function filterResultsCallback(
  input: JQuery | HTMLElement,
  accordion: Accordion | undefined,
  results: readonly ResultRecord[] | null | undefined,
  done: () => void,
): void {
  // An empty array is truthy, so it filters down to an empty set; null or undefined goes to
  // `unfilter`. Results without an HTMLElement are dropped before the filter.
  if (results) {
    accordion?.filter($(results.flatMap(({ element }) => (element instanceof HTMLElement ? element : []))));
    $(input).triggerHandler('filtered', [results]);
  } else accordion?.unfilter();
  done();
}

/**
 * Acts only once the input is empty: "stock" changes nothing here, "" brings the links back.
 */
function handleSearchfieldInputEvent(this: FilterHost): void {
  if (this.searchEl && !inputOf(this).val()) this.accordionAPI?.unfilter(undefined, true);
}

/**
 * Unbinds first, so that destroying the search field can't reach these handlers.
 */
function teardownFilter(this: FilterHost, _name: HostName): void {
  this.off('.filter');
  this.searchAPI?.destroy();
}

export const accordionSearchUtils = {
  attachFilter,
  attachFilterEvents,
  filterResultsCallback,
  handleSearchfieldInputEvent,
  teardownFilter,
};
