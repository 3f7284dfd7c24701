// The grid and its pager. The pager knows which page is shown; the grid tells it how many there are.
import { controlOf } from '../core/Control';
import { Pager, type PagingInfo } from '../navigation/pager/Pager';
import { shownPage } from '../navigation/pager/state';
import type { Datagrid } from './Datagrid';
import { leaveEdit } from './editing/opening';
import { pageCountOf, pageOf, passingUnits } from './rows/lines';
import { shapeOf } from './rows/shape';
import type { PagingRequest } from './settings';

/**
 * The size is part of the key, so page 2 at 10 rows ("2/10") and page 2 at 25 rows ("2/25") count
 * as different pages.
 */
export const pageKeyOf = (page?: number, pagesize?: number): string => `${page}/${pagesize}`;

/**
 * A saved "3" gives 3. With nothing saved, parseInt yields NaN, and that falls back to page 1, as
 * 0 does.
 */
const savedPageOf = (grid: Datagrid): number => Number.parseInt(String(grid.savedActivePage), 10) || 1;
export const shownPageOf = (grid: Datagrid): number =>
  grid.pagerAPI ? shownPage(grid.pagerAPI.state).page : savedPageOf(grid);

export function hasOtherPages({ pagerAPI }: Datagrid): boolean {
  if (!pagerAPI) return false;
  const { page, pages } = shownPage(pagerAPI.state);
  // The lastPage flag overrules the page count only for the pages ahead: on page 2 the answer is
  // true whatever the flag says.
  return page > 1 || (page < pages && !pagerAPI.lastPage);
}

/** Gives the page to draw of a grid that holds all its rows, and has the pager show the same. */
export function settlePage(grid: Datagrid, total: number, wanted = shownPageOf(grid)): number {
  const { pagesize, dataset } = grid.settings;
  // When filtering leaves 3 pages, a wanted page 7 becomes 3.
  const activePage = Math.min(Math.max(wanted, 1), pageCountOf(total, pagesize));
  const pager = grid.pagerAPI;
  if (!pager) return activePage;
  pager.settings.dataset = dataset;
  const { state } = pager;
  // The pager is updated only when total, size or page differ, and without events, so settling
  // does not set off another page turn.
  if (state.total !== total || state.pagesize !== pagesize || shownPage(state).page !== activePage)
    pager.updatePagingInfo({ activePage, pagesize, total }, true);
  pager.holdPage();
  return activePage;
}

export function handlePaging(this: Datagrid): void {
  const { settings, heldPage } = this;
  // Taken off the grid before the early return below, so a held page serves one pass at most.
  this.heldPage = undefined;
  this.setClass(this.element, 'paginated', settings.paging);
  if (!settings.paging || !settings.source) this.rowOffset = 0;
  if (!settings.paging) return;
  const { dataset, source, pagesize, indeterminate, pagesizes, showPageSizeSelector, attributes } = settings;
  const given = {
    dataset,
    source,
    pagesize,
    indeterminate,
    pagesizes,
    showPageSizeSelector,
    attributes,
    componentAPI: this,
    rowTemplate: settings.rowTemplate,
    hideOnOnePage: settings.hidePagerOnOnePage,
    pageSizeSelectorText: settings.groupable ? 'GroupsPerPage' : 'RecordsPerPage',
    activePage: savedPageOf(this),
  };
  // A pager that already sits on the table body is updated in place. Its own held page, if it has
  // one, wins over the grid's.
  this.pagerAPI = controlOf(this.tableBody, 'pager')?.updated(given) ?? new Pager(this.tableBody, given);
  this.pagerAPI.heldPage ??= heldPage;
  // The saved page has gone into the pager by now, and from here on shownPageOf asks the pager.
  this.savedActivePage = undefined;
  if (!source) settlePage(this, passingUnits(shapeOf(this)).length);
}

export function attachPagingEvents(this: Datagrid): void {
  // Dropping the old handlers first keeps repeated calls from turning a page twice, and leaves
  // none once paging is off.
  this.off('.paging');
  if (!this.settings.paging) return;
  this.pagerId = this.pagerAPI?.pageSizeSelectorButton?.getAttribute('aria-controls') ?? undefined;
  // Drawing waits in a callback, because an open edit has to be left first. A page that is already
  // shown skips both, but still closes the menu and saves the settings.
  const turn = (info: PagingRequest, isShown = false): void => {
    const show = (): void => {
      this.closePopupmenuOnPaging();
      this.saveUserSettings();
      if (!isShown) this.render(undefined, info);
      // With a source this follows its answer.
      if (!this.settings.source) this.afterPaging(info);
    };
    if (isShown) show();
    // What a column refuses keeps its page.
    else if (!leaveEdit(this, show)) this.pagerAPI?.returnToHeldPage();
  };
  this.listen(this.tableBody, 'page.paging', (event, info: PagingRequest) => {
    // Events that bubble up from elements inside the body are not this grid's own.
    if (event.target !== event.currentTarget || (info.type === 'filtered' && this.settings.source)) return;
    // A new pager announces the page that the grid has just drawn or asked for.
    const isEcho = !info.type || info.type === 'initial' || info.type === 'filtered';
    turn(info, isEcho && this.shownPageKey === pageKeyOf(shownPageOf(this), info.pagesize));
  });
  this.listen(this.tableBody, 'pagesizechange.paging', (event) => {
    if (event.target === event.currentTarget) turn({ ...this.pagerAPI?.state, preserveSelected: true });
  });
}

/** Shows the page that the info names, which a grid with a source has to ask for. */
export function render(this: Datagrid, _unused?: unknown, info?: PagingRequest, isPagingNew = false): void {
  // Only a request goes to the source. Without info or isPagingNew, the rows at hand are drawn
  // again.
  if (this.settings.source && (info || isPagingNew)) {
    this.triggerSource(info ?? 'initial');
    return;
  }
  const { pagesize } = this.settings;
  const shown = pageKeyOf(this.pagerAPI?.activePage, pagesize);
  if (info?.activePage && pageKeyOf(info.activePage, info.pagesize ?? pagesize) !== shown)
    this.renderPager(info, true);
  this.renderRows();
}

/** Brings the pager in line with the info. Where that names no page, the pager keeps its own. */
export function renderPager(this: Datagrid, info: PagingInfo = {}, noEvents = false): void {
  const pager = this.pagerAPI;
  if (!pager) return;
  pager.settings.dataset = this.settings.dataset;
  // A total of -1 stays unknown, while a missing one falls back to the total the pager last had
  // from the server.
  const told = info.total === -1 ? undefined : (info.total ?? pager.serverDatasetTotal);
  const total = this.settings.source ? told : passingUnits(shapeOf(this)).length;
  // The page and total stand after the spread, so they win over those in the info.
  pager.updatePagingInfo({ ...info, activePage: info.activePage ?? pager.activePage, total }, noEvents);
}

export function pagerRefresh(this: Datagrid, location: string | number = 'top', keepsPage = false): void {
  if (!this.pagerAPI) return;
  const { pagesize, source } = this.settings;
  const pages = source
    ? this.pagerAPI.state.pages
    : pageCountOf(passingUnits(shapeOf(this)).length, pagesize);
  const ends = location === 'top' ? 1 : pages;
  // A number is a row index and leads to the page of that row; any text but "top" leads to the
  // last page.
  const named = typeof location === 'number' ? pageOf(location, pagesize) : ends;
  const { firstPage, lastPage, activePage } = this.pagerAPI;
  // Capped at the page count: keeping page 5 when 4 remain gives 4. This draws no rows, so callers
  // such as addRows do that next.
  this.renderPager(
    { activePage: Math.min(keepsPage ? activePage : named, pages), pagesize, firstPage, lastPage },
    true,
  );
}
