// Building a grid, giving it other settings, and its name in the page.
import $ from 'jquery';
import type { Given } from '../core/settings';
import type { Datagrid } from './Datagrid';
import { drawAround } from './editing/carryEdit';
import { applyLook, removePanes } from './panes';
import { putRowsInOrder } from './rows/sorting';
import { carrySelection } from './selection/entries';
import type { DatagridSettings, PagingRequest } from './settings';
import { removeToolbar } from './toolbar';

export function build(grid: Datagrid): void {
  grid.appendTooltip();
  grid.setInlineActionableMode();
  grid.setOriginalColumns();
  grid.restoreColumns();
  grid.restoreUserSettings();
  grid.appendToolbar();
  grid.reshape();
  if (grid.filterExpr.length) grid.markFilteredRows();
  grid.firstRender();
}

/** Draws the grid for settings that have just been merged. */
export function applySettings(grid: Datagrid, given: Given<DatagridSettings>, info?: PagingRequest): void {
  const { settings } = grid;
  if (!given.paging || given.frozenColumns) {
    const hasOtherRows = given.source || given.dataset || given.pagesize;
    grid.heldPage = hasOtherRows ? undefined : grid.pagerAPI?.heldPage;
    grid.pagerAPI?.destroy();
    grid.pagerAPI = undefined;
  }
  if (given.dataset) grid.originalDataset = undefined;
  if (given.columns) grid.setOriginalColumns();
  if (given.toolbar !== undefined) {
    if (grid.removeToolbarOnDestroy) removeToolbar(grid);
    grid.appendToolbar();
  }
  grid.setInlineActionableMode();
  grid.reshape();
  if (given.dataset && !settings.source) putRowsInOrder(grid);
  if (given.dataset) carrySelection(grid);
  if (given.dataset && !settings.source) grid.syncSelectedRowsIdx();
  if (given.dataset && grid.filterExpr.length) grid.markFilteredRows();
  grid.forgetWidths();
  if (given.frozenColumns) {
    const drawPanes = (): void => {
      removePanes(grid);
      grid.firstRender();
    };
    grid.entries.around(() => drawAround(grid, drawPanes));
    grid.setRowHeightClass();
    if (info) grid.render(undefined, info);
    return;
  }
  applyLook(grid);
  grid.setRowHeightClass();
  if (given.emptyMessage) grid.setEmptyMessage(given.emptyMessage);
  grid.handlePaging();
  grid.attachPagingEvents();
  // The rows at hand fit the new columns at once, however long a source takes.
  if (settings.source) grid.renderRows();
  // The pager is back on its first page, which a source has to send.
  if (!settings.source || settings.paging || info) grid.render(undefined, info, settings.paging);
  grid.renderHeader();
}

/** Takes the grid's marks off the page's records, which the next grid would show without knowing them. */
export function unmarkRecords(grid: Datagrid): void {
  const { source, disableClientFilter } = grid.settings;
  for (const { data } of grid._selectedRows) delete data?._selected;
  // Otherwise the marks of a filter are the page's own.
  if (!grid.filterExpr.length || source || disableClientFilter) return;
  for (const row of grid.activeRows()) {
    delete row._isFilteredOut;
    delete row.isAllChildrenFiltered;
  }
}

/** A name for what belongs to this grid, in the page or in local storage. It is the same at the next visit. */
export function uniqueId(this: Datagrid, suffix = ''): string {
  this.gridCount ??= $('.datagrid').length + 1;
  const page = (location.pathname.split('/').at(-1) ?? '')
    .replace(/xhtml|shtml|html|htm|aspx|asp|jspx|jsp|php/g, '')
    .replace(/[^\w-]/g, '');
  const { uniqueId: own } = this.settings;
  const id = own
    ? `${own}-${suffix}`
    : `${page}-${this.element.attr('id') || 'datagrid'}-${this.gridCount}${suffix}`;
  return id.replaceAll('--', '-');
}
