// Counting pages, and choosing one.

import { clamp } from '../../core/numbers';
import type { Pager } from './Pager';
import { STEPS } from './settings';

export interface PagerState {
  activePage: number;
  indeterminate: boolean;
  grandTotal?: number;
  pagesize: number;
  pages: number;
  trigger?: string;
  total: number;
  /** The last operation: "first", "prev", "next", "last", "page", "pageinfo", "initial", or the owner's own. */
  type?: string;
  filteredActivePage?: number;
  filteredTotal?: number;
  filteredPages?: number;
}
/** What an owner reports of its rows. */
export interface PagingInfo extends Partial<PagerState> {
  isFilteredClientside?: boolean;
  firstPage?: boolean;
  lastPage?: boolean;
  searchActivePage?: number;
  hideDisabledPagers?: boolean;
}

/** The number of pages when the total is unknown. */
const ENDLESS = 999999999;

const isNumber = (value: unknown): value is number => typeof value === 'number' && !Number.isNaN(value);
const isShownRow = (row: unknown): boolean => !(row as { _isFilteredOut?: boolean } | null)?._isFilteredOut;

export function stateOf(pager: Pager): PagerState {
  const { indeterminate, pagesize, dataset = [] } = pager.settings;
  const { serverDatasetTotal, filteredTotal, filteredActivePage } = pager;
  const countRows = (): number => (pager.isFilteredClientside ? dataset.filter(isShownRow) : dataset).length;
  const total = isNumber(serverDatasetTotal) ? serverDatasetTotal : countRows();
  const pagesOf = (rows: number): number => Math.max(1, Math.ceil(rows / pagesize));
  return {
    activePage: pager.activePage,
    indeterminate,
    grandTotal: pager.grandTotal || undefined,
    pagesize,
    pages: indeterminate ? ENDLESS : pagesOf(total),
    trigger: pager.previousTrigger,
    total,
    type: pager.previousOperation,
    ...(isNumber(filteredTotal) && {
      filteredActivePage,
      filteredTotal,
      filteredPages: indeterminate ? undefined : pagesOf(filteredTotal),
    }),
  };
}

/** The page that is shown and the number of pages: those of the filter while there is one. */
export const shownPage = (state: PagerState): { page: number; pages: number } => ({
  page: (state.filteredActivePage ?? state.activePage) || 1,
  pages: state.filteredPages ?? state.pages,
});

export function pageCount(this: Pager, count?: number): number | undefined {
  const { indeterminate, pagesize, source } = this.settings;
  const wasAsked = this.recountsOnce;
  this.recountsOnce = false;
  if (count === undefined && indeterminate) this.knownPageCount = pagesize;
  if (count === undefined && !source && !wasAsked) return this.knownPageCount;
  this.knownPageCount = (count ?? this.knownPageCount) || 1;
  return indeterminate ? ENDLESS : this.knownPageCount;
}

/** The page itself if there is such a one, else the active page. */
export function adjustPageCount(this: Pager, page: number): number {
  return page < 1 || page > shownPage(this.state).pages ? (this.filteredActivePage ?? this.activePage) : page;
}

export function setActivePage(
  this: Pager,
  page?: number | PagingInfo,
  force = false,
  operation?: string,
): number {
  const info = typeof page === 'object' ? page : undefined;
  const isFiltered = [info?.searchActivePage, info?.filteredActivePage, this.filteredActivePage].some(
    isNumber,
  );
  let next = isNumber(page) ? page : (this.filteredActivePage ?? this.activePage);
  if (info) next = (isFiltered ? info.filteredActivePage || info.searchActivePage : info.activePage) || 1;

  this[isFiltered ? 'filteredActivePage' : 'activePage'] = next;
  this.previousOperation = operation;
  this.render();
  if (!next || (next === this.activePage && !force)) return this.activePage;
  this.settings.componentAPI?.saveUserSettings?.();
  return next;
}

export function triggerPagingEvents(this: Pager, _previousPage?: number): void {
  const { state } = this;
  const step = STEPS.find(({ operation }) => operation === state.type);
  if (step) {
    this.settings[step.callback]?.(this, state);
    this.raise(step.event, state);
  }
  if (state.type !== 'pageinfo') this.raise('page', state);
}

/** Takes over what the owner reports. */
export function updatePagingInfo(this: Pager, info?: PagingInfo, noTrigger = false): void {
  if (!info) return;
  const { settings } = this;
  if (info.pagesize) {
    settings.pagesize = info.pagesize;
    if (this.isTable && settings.componentAPI) settings.componentAPI.settings.pagesize = info.pagesize;
  }
  this.isFilteredClientside = !!info.isFilteredClientside;
  this.serverDatasetTotal = info.isFilteredClientside ? undefined : info.total;
  for (const { goesBack, enable } of STEPS) {
    const [was, is] = goesBack ? [this.firstPage, info.firstPage] : [this.lastPage, info.lastPage];
    // An owner may name only the ends: on the page after one, nothing is said.
    if (is !== undefined || was) settings[enable] = !is;
  }
  this.firstPage = info.firstPage;
  this.lastPage = info.lastPage;
  if (isNumber(info.grandTotal)) this.grandTotal = info.grandTotal;
  const isFiltered = isNumber(info.filteredTotal);
  this.filteredTotal = isFiltered ? info.filteredTotal : undefined;
  this.filteredActivePage = isFiltered ? info.searchActivePage || info.filteredActivePage || 1 : undefined;

  if (!settings.source && !settings.dataset) {
    this.render();
    return;
  }
  const type = info.type || 'pageinfo';
  this.setActivePage(info, false, type);
  if (type !== 'initial' && !noTrigger) this.triggerPagingEvents();
}

/** A page, and how many rows there are in all. */
export interface HeldPage extends Pick<PagerState, 'activePage' | 'filteredActivePage' | 'pagesize'> {
  readonly total: number | undefined;
}
/** Takes the present page, its size and the total for those of the rows that are shown. */
export function holdPage(this: Pager): void {
  const { activePage, filteredActivePage, settings, serverDatasetTotal: total } = this;
  this.heldPage = { activePage, filteredActivePage, pagesize: settings.pagesize, total };
}
/** Names the page and the size again whose rows are shown, while others are awaited, and a total that was lost. */
export function returnToHeldPage(this: Pager): void {
  if (!this.heldPage) return;
  const { pagesize, total, ...page } = this.heldPage;
  const isSameSize = pagesize === this.settings.pagesize;
  const isSameTotal = total === undefined || this.serverDatasetTotal !== undefined;
  if (!isSameTotal) this.serverDatasetTotal = total;
  if (
    isSameSize &&
    isSameTotal &&
    page.activePage === this.activePage &&
    page.filteredActivePage === this.filteredActivePage
  )
    return;
  Object.assign(this, page);
  if (!isSameSize) setPageSize(this, pagesize);
  this.render();
}

/** The pager and its owner count by one page size. */
export function setPageSize({ settings }: Pager, pagesize: number): void {
  settings.pagesize = pagesize;
  if (settings.componentAPI) settings.componentAPI.settings.pagesize = pagesize;
}

/** The numbers of the pages that get a button: as many as fit, around the active one. */
export function pageWindow(page: number, pages: number, slots: number): number[] {
  const count = Math.min(pages, Math.max(0, 2 * Math.floor(slots / 2) + 1));
  const start = clamp(page - Math.floor(slots / 2), 1, pages - count + 1);
  return Array.from({ length: count }, (_each, index) => start + index);
}
