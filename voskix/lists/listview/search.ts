import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { ListFilter } from '../../fields/listfilter/ListFilter';
import '../../fields/searchfield/SearchField';
import type { ListView } from './ListView';

/** The flag's name is older than its meaning: it is true on the records that match. */
function flag(records: readonly object[], _isFilteredOut: boolean | undefined): void {
  for (const record of records) {
    if (typeof record !== 'object' || record === null) continue;
    if (_isFilteredOut === undefined) Reflect.deleteProperty(record, '_isFilteredOut');
    else Reflect.set(record, '_isFilteredOut', _isFilteredOut);
  }
}

function findMatches(list: ListView, term: string): object[] {
  flag(list.records, false);
  const matches = list.listfilter?.filter(list.records, term, true) || [];
  flag(matches, true);
  return matches;
}

export function forgetSearch(list: ListView): void {
  if (list.searchTerm) flag(list.records, undefined);
  list.searchTerm = list.filteredDataset = undefined;
}

/** Searches the records that the list has now for the present term. */
export function searchAgain(list: ListView): void {
  if (list.searchTerm) list.filteredDataset = findMatches(list, list.searchTerm);
}

/** Finds the search field, and repeats a search that is on with the present settings and records. */
export function updateSearch(this: ListView): void {
  const { element, settings } = this;
  this.off('.search');
  if (!settings.searchable) {
    this.searchfield = $();
    forgetSearch(this);
    return;
  }
  const field = element.parent().find('.searchfield, .autocomplete').first();
  // The page may have made the field, with settings of its own.
  if (field.is('.searchfield') && (controlOf(field, 'searchfield')?.awaitsSettings ?? true))
    this.childControl(field, 'searchfield', { clearable: true });
  this.searchfield = field;
  this.listfilter = new ListFilter({ filterMode: 'contains', ...settings.listFilterSettings });
  searchAgain(this);

  this.listen(field, 'contents-checked.search input.search', (event) => this.handleSearch(event, field));
  this.listen(field, 'cleared.search', () => {
    this.resetSearch();
    this.raise('filtered', { elem: element, filteredResults: [], term: '' });
  });
}

export function filter(this: ListView, field: JQuery | HTMLElement): void {
  const term = String($(field).val() ?? '').trim();
  if (!term || term.length < this.settings.searchTermMinSize) {
    this.resetSearch();
    return;
  }
  if (term === this.searchTerm) return;
  this.searchTerm = term;
  searchAgain(this);
  this.loadData(undefined, { filteredTotal: this.filteredDataset?.length, searchActivePage: 1 });
  if (!this.isAwaitingRecords || this.records.length) tellFiltered(this);
}
/** Tells what a search has found, once that is drawn. */
export function tellFiltered(list: ListView): void {
  const { element: elem, filteredDataset: filteredResults, searchTerm: term } = list;
  if (term) list.raise('filtered', { elem, filteredResults, term });
}

export function resetSearch(this: ListView): void {
  if (!this.searchTerm) return;
  forgetSearch(this);
  const pagesize = this.pagerAPI?.settings.pagesize ?? this.settings.pagesize;
  if (this.sourcePage) {
    // The source may not answer, and the list still holds the page on which the search began.
    const held = { ...this.sourcePage, pagesize };
    this.renderPager(held);
    this.render(this.records, held);
  }
  this.loadData(undefined, { activePage: 1, pagesize });
}

/** Makes room for the filters beside the search field, and for its results below it. */
export function fitSearchBlock(list: ListView): void {
  const { element } = list;
  const block = element.prev('.listview-search');
  list.setStyle(block.closest('.card-content, .widget-content'), { overflow: 'visible' });
  const filters = element.parent().find('.listview-filter-wrapper');
  const wrapper = filters.siblings('.searchfield-wrapper');
  list.setClass(wrapper, 'no-animate has-listview-filters');
  list.setStyle(wrapper, { width: `calc(100% - ${filters.outerWidth()}px)` });
}
