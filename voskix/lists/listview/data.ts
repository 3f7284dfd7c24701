// Where the records come from, and which page of them is shown.
import $ from 'jquery';
import { clamp } from '../../core/numbers';
import { Pager, type PagingInfo } from '../../navigation/pager/Pager';
import { shownPage } from '../../navigation/pager/state';
import type { ListView } from './ListView';
import { carryMarks, type SourcePage } from './marks';
import { drawRows } from './rows';
import { searchAgain, tellFiltered } from './search';
import type { ListRecord, ListResponse } from './settings';
import { sortRecords } from './sorting';

const isAddress = (source: string): boolean => /^(?:http|\/)/.test(source);

/** The list that the page holds under a global name, if it has records. */
export function namedList(name: string): ListRecord[] | undefined {
  const found: unknown = Reflect.get(window, name);
  return Array.isArray(found) && found.length ? found : undefined;
}

/** Attaches or removes the pager, as the settings ask. */
export function syncPager(list: ListView): void {
  const { element, settings } = list;
  list.pagerAPI?.destroy();
  list.pagerAPI = undefined;
  if (!settings.paging && !element.hasClass('paginated')) return;
  const { pagesize, showPageSizeSelector, source, pagerSettings } = settings;
  const own = { componentAPI: list, dataset: list.records, pagesize, showPageSizeSelector, source };
  list.pagerAPI = new Pager(element, { ...own, ...pagerSettings });
}

/** Takes new records over. They are sorted and searched as the old ones were, and keep the marks of those. */
function takeRecords(list: ListView, records: ListRecord[], page?: SourcePage): void {
  carryMarks(list, records, page);
  list.sourcePage = page;
  list.settings.dataset = sortRecords(list, records);
  searchAgain(list);
}

export function loadData(
  this: ListView,
  dataset?: ListRecord[] | null,
  given?: PagingInfo,
  force = false,
): void {
  if (dataset && dataset !== this.filteredDataset) takeRecords(this, dataset);
  const { settings, pagerAPI, filteredDataset } = this;
  const records = filteredDataset ?? settings.dataset;
  if (!Array.isArray(records)) return;
  const info: PagingInfo = given ?? {
    ...(pagerAPI?.state ?? { activePage: 1 }),
    [filteredDataset ? 'filteredTotal' : 'total']: records.length,
  };
  const { source } = settings;
  this.askedPage = info.searchActivePage ?? info.filteredActivePage ?? info.activePage;
  if (!source || filteredDataset || force) {
    // Rows that the page insists on are not replaced by an answer that was asked for before them.
    if (!source || force) {
      this.ticket('source');
      this.isAwaitingRecords = false;
    }
    this.render(records, info);
    return;
  }

  const isCurrent = this.ticket('source');
  const respond: ListResponse = (answer, reported) => {
    if (!isCurrent() || !Array.isArray(answer)) return;
    const wasAwaited = this.isAwaitingRecords;
    this.isAwaitingRecords = false;
    const told: PagingInfo = typeof reported === 'object' ? reported : { type: reported };
    // The list has gone back to the page size of the rows that it shows.
    const { activePage = 1, pagesize = settings.pagesize } = info;
    const lastPage = Math.max(1, Math.ceil((told.total ?? Number.NaN) / pagesize));
    if (!answer.length && activePage > lastPage) {
      this.loadData(undefined, { ...info, activePage: lastPage });
      return;
    }
    const own = { activePage, pagesize, total: answer.length };
    const paging = { ...own, ...told };
    const page = { activePage: paging.activePage, total: told.total };
    takeRecords(this, answer, typeof source === 'function' && pagerAPI ? page : undefined);
    this.renderPager(paging, true);
    this.render(this.filteredDataset ?? answer, paging);
    if (wasAwaited) tellFiltered(this);
  };
  this.isAwaitingRecords = typeof source !== 'string' || isAddress(source);
  if (typeof source === 'function') {
    source(info, respond);
    this.pagerAPI?.returnToHeldPage();
  } else if (typeof source !== 'string') respond(source);
  else if (isAddress(source)) $.ajax({ url: source, dataType: 'json', jsonp: false }).done(respond);
}

export function renderPager(this: ListView, info: PagingInfo, noTrigger = true): void {
  if (!this.pagerAPI) return;
  this.pagerAPI.settings.dataset = this.records;
  this.pagerAPI.updatePagingInfo(info, noTrigger);
}

/** Draws the page of the records that the info names. */
export function render(this: ListView, records: ListRecord[], info: PagingInfo = {}): void {
  const { pagerAPI, settings, filteredDataset } = this;
  const isPagedBySource = typeof settings.source === 'function' && !filteredDataset;
  if (pagerAPI && !isPagedBySource) {
    const pagesize = info.pagesize || pagerAPI.settings.pagesize;
    // The last page may have lost its last record.
    const within = (page = 1): number => clamp(page, 1, Math.ceil(records.length / pagesize));
    const paging = filteredDataset
      ? {
          total: this.records.length,
          filteredTotal: records.length,
          searchActivePage: within(info.searchActivePage ?? info.filteredActivePage),
        }
      : { total: records.length, activePage: within(info.activePage ?? pagerAPI.activePage) };
    this.renderPager({ ...paging, pagesize, type: info.type });
  }

  const state = pagerAPI?.state;
  const page = state ? shownPage(state).page : 1;
  const first = state ? (page - 1) * state.pagesize : 0;
  const holdsAllPages = !isPagedBySource || records.length > (state?.pagesize ?? 0);
  const rows = state && holdsAllPages ? records.slice(first, first + state.pagesize) : records;
  this.askedPage = page;
  pagerAPI?.holdPage();
  this.list.data = records;
  drawRows(this, rows, first, Math.max(records.length, isPagedBySource ? (state?.total ?? 0) : 0));
  this.raise('rendered', rows);
}

export function handlePageChange(this: ListView, info: PagingInfo): void {
  // A new pager announces its first page, which has been asked for already.
  const isEcho = !info.trigger && !info.type;
  if (isEcho && (info.filteredActivePage ?? info.activePage) === this.askedPage) return;
  this.loadData(undefined, info);
}
export function handlePageSizeChange(this: ListView, { pagesize }: PagingInfo): void {
  this.loadData(undefined, { ...this.pagerAPI?.state, pagesize });
}

/** The values for a template's section "totals": the number of records, and the sum of each numeric field. */
export function getTotals(records: readonly ListRecord[]): Record<string, number> {
  const sums = new Map<string, number>();
  for (const [field, value] of records.flatMap(Object.entries))
    if (typeof value === 'number') sums.set(field, (sums.get(field) ?? 0) + value);
  return { ...Object.fromEntries(sums), count: records.length };
}
