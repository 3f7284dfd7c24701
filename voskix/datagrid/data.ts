// Loading rows: from the caller, or as the answer of a source.
import type { Row } from './columns/column';
import type { Datagrid } from './Datagrid';
import { followRows } from './editing/carryEdit';
import { carryMarks } from './editing/carryMarks';
import { broughtUpToDate, SinceAsked } from './editing/sinceAsked';
import { showKeyword } from './filtering/keywordSearch';
import { pageKeyOf, shownPageOf } from './paging';
import { recordsIn } from './rows/heirs';
import { drawAtWork } from './rows/render';
import { putRowsInOrder } from './rows/sorting';
import { carrySelection } from './selection/entries';
import type { PagingRequest } from './settings';

/** The occasions on which a page follows the one that is shown. */
const TURNS = /^(?:next|prev|page|last)$/;
/** The occasions on which a source is asked anew, as after a deletion. A request may also name none. */
const ANEW = /^(?:initial|pageinfo|)$/;

/** The paging info with what it leaves out. */
function completed({ settings, pagerAPI }: Datagrid, given: PagingRequest, page: number): PagingRequest {
  const { pagesize, treeGrid } = settings;
  if (given.type === 'filterrow')
    return { ...given, activePage: pagerAPI?.activePage ?? 1, pagesize, total: given.total || -1 };
  if (given.activePage) return { ...given };
  return {
    ...given,
    activePage: page,
    pagesize,
    total: given.total ?? -1,
    ...(treeGrid && { preserveSelected: true }),
  };
}

function dropSelection(
  grid: Datagrid,
  rows: readonly Row[],
  { preserveSelected, type }: PagingRequest,
): void {
  const { source, allowSelectAcrossPages, selectAllCurrentPage } = grid.settings;
  const isNewData = !type || type === 'initial';
  if (preserveSelected || !(isNewData || (source && !allowSelectAcrossPages))) return;
  if (selectAllCurrentPage) grid.unSelectAllRowsCurrentPage();
  else grid.unSelectAllRows();
  // Copies of selected rows have brought their marks along.
  for (const row of recordsIn(grid, rows)) delete row._selected;
}

export function loadData(this: Datagrid, rows: Row[], given?: PagingRequest | null, askedPage = 1): void {
  const { settings } = this;
  if (!Array.isArray(rows)) return;
  this.isAnswered = true;
  const info = completed(this, given ?? {}, askedPage);
  followRows(this, rows);
  if (info.preserveSelected && settings.editable && !settings.source) carryMarks(this);
  // While the rows that are selected are still the grid's.
  dropSelection(this, rows, info);
  settings.dataset = rows;
  this.grandTotal = (settings.source && info.grandTotal) || null;
  const isOwnGroups = rows[0] !== undefined && this.groups.includes(rows[0]);
  if (settings.source || !settings.groupable || !isOwnGroups) this.originalDataset = undefined;
  this.reshape();
  if (!settings.source) putRowsInOrder(this);
  if (this.filterExpr.length) this.markFilteredRows();
  if (settings.disableClientFilter) {
    this.restoreSortOrder = true;
    this.savedFilter = this.filterConditions();
  }

  if (info.type === 'initial') this.restoreUserSettings();
  // The pager comes first: the rows are numbered by its page.
  this.renderPager(info, true);
  holdQuery(this);
  this.rowOffset = settings.source && this.pagerAPI ? (shownPageOf(this) - 1) * settings.pagesize : 0;
  carrySelection(this);
  this.hasNewOrder = false;
  this.forgetWidths();
  if (this.edit) drawAtWork(this);
  else this.renderRows();
  this.heirs = undefined;
  if (info.type === 'initial') this.renderHeader();
  this.activateFirstCell();
  this.displayCounts();
}

/** Notes by which page, size, order and filter the rows were asked for that are about to be drawn. */
function holdQuery(grid: Datagrid): void {
  grid.pagerAPI?.holdPage();
  grid.isAsking = false;
  grid.heldQuery = { sortColumn: grid.sortColumn, filterExpr: grid.filterExpr };
}
/**
 * Goes back to the page, size, order and filter of the rows that are shown, when others were asked for and have not come.
 * The next page would begin elsewhere otherwise, and records would be skipped.
 */
function returnToHeldQuery(grid: Datagrid): void {
  grid.isAsking = false;
  grid.pagerAPI?.returnToHeldPage();
  const { sortColumn, filterExpr } = grid.heldQuery ?? grid;
  if (filterExpr !== grid.filterExpr) {
    grid.filterExpr = filterExpr;
    grid.setFilterConditions(filterExpr);
    showKeyword(grid);
  }
  if (sortColumn === grid.sortColumn) return;
  grid.setSortIndicator(sortColumn.sortId ?? '', sortColumn.sortAsc ?? true);
  grid.sortColumn = sortColumn;
}

/** Asks for the last page where the one that was asked for lies behind it, since records have gone. */
function asksLastPage(grid: Datagrid, request: PagingRequest, rows: readonly Row[], total = -1): boolean {
  const { activePage = 1, filteredActivePage, pagesize = grid.settings.pagesize } = request;
  const last = Math.max(1, Math.ceil(total / pagesize));
  if (rows.length || total < 0 || (filteredActivePage ?? activePage) <= last) return false;
  grid.triggerSource({
    ...request,
    activePage: last,
    ...(filteredActivePage && { filteredActivePage: last }),
  });
  return true;
}

/** Asks the source for rows. The answer to a request that a newer one has overtaken is dropped. */
export function triggerSource(
  this: Datagrid,
  occasion?: PagingRequest | string,
  then?: ((isLoaded: true) => unknown) | { type?: string } | null,
  trigger?: string,
): void {
  const { source } = this.settings;
  if (!source) return;
  const isTurn = typeof occasion === 'object' && TURNS.test(occasion.type ?? '');
  if (this.isAsking && isTurn) returnToHeldQuery(this);
  const request: PagingRequest = {
    ...this.pagerAPI?.state,
    ...(typeof occasion === 'string' ? { type: occasion, trigger } : occasion),
  };
  if (typeof then === 'object' && typeof then?.type === 'string') request.type = then.type;
  if (this.ask('beforepaging', request) === false) {
    returnToHeldQuery(this);
    return;
  }
  if (this.sortColumn.sortId) Object.assign(request, this.sortColumn);
  if (this.filterExpr.length) request.filterExpr = this.filterExpr;
  this.raise('paging', request);

  const isCurrent = this.ticket('source');
  const pageKey = pageKeyOf(request.filteredActivePage ?? request.activePage, request.pagesize);
  const isSamePage = !this.isAnswered || this.shownPageKey === pageKey;
  this.shownPageKey = pageKey;
  let hasRows = false;
  const take = (rows: Row[], answer?: PagingRequest): void => {
    if (!isCurrent()) return;
    this.off('.answer');
    // What is being typed keeps its row until the edit has ended. Another cell may open at once.
    if (this.edit) {
      this.on('exiteditmode.answer', () => void this.after(0, () => take(rows, answer)));
      return;
    }
    const { pagesize, type = '' } = request;
    // An answer need not say that it is another page of the same rows.
    const isSameRows = Boolean(this.settings.allowSelectAcrossPages) && !ANEW.test(type);
    const preserveSelected = request.preserveSelected || isSameRows;
    const info = { ...(preserveSelected && { preserveSelected }), ...answer };
    hasRows = Array.isArray(rows);
    if (hasRows && asksLastPage(this, request, rows, answer?.total)) return;
    if (!hasRows) returnToHeldQuery(this);
    else {
      if (pagesize) this.settings.pagesize = pagesize;
      if ((info.activePage ?? -1) > -1) this.activePage = info.activePage;
      const now = broughtUpToDate(this, rows, isSamePage);
      this.loadData(now, info, request.filteredActivePage ?? request.activePage);
      if (typeof then === 'function') then(true);
    }
    this.after(0, () => {
      // The request's total is that of the rows before.
      if (hasRows) this.afterPaging({ ...request, total: undefined, ...answer });
      this.raise('afterpaging', request);
    });
  };
  this.isAsking = true;
  this.sinceAsked = new SinceAsked();
  try {
    source(request, take);
  } finally {
    if (!hasRows) this.pagerAPI?.returnToHeldPage();
  }
}

export function afterPaging(this: Datagrid, request: PagingRequest): void {
  const { paging, source } = this.settings;
  if (!paging || !source) return;
  this.setClass(this.element, 'paginated', !this.pagerAPI?.hidePagerBar(request));
  if (!request.total || request.total < 0) return;
  this.recordCount = request.total;
  this.displayCounts(request.total);
}
