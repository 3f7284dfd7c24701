// Sorting a grid by one column.
import { asDate } from '../../dates/days';
import type { Row } from '../columns/column';
import { momentIn } from '../columns/moments';
import type { Datagrid } from '../Datagrid';
import { validateNew } from '../editing/validation';
import { momentKindOf } from '../formatters/dates';
import { rowComparison, type SortColumn, sortKeyOf, sortRows } from './sortOrder';

/** The column of an id. An id that no column has names a field. Dates and times sort as such, however rows hold them. */
function sortColumnOf(grid: Datagrid, id: string): SortColumn {
  const column = grid.columnSettings(grid.columnIdxById(id));
  const kind = momentKindOf(column);
  const momentKey = (value: unknown): unknown => {
    const moment = momentIn(value, column, kind);
    return moment ? asDate(moment).getTime() : sortKeyOf(value);
  };
  return { field: column.field || id, sortFunction: column.sortFunction ?? (kind && momentKey) };
}

/** Sorts by a column. Without a direction the sorted column turns round, and another one begins ascending. */
export function setSortColumn(this: Datagrid, id: string, ascending?: boolean): void {
  const { settings, activeCell, sortColumn: before } = this;
  const isAscending = ascending ?? (before.sortId !== id || !before.sortAsc);
  const isChanged = before.sortId !== id || before.sortAsc !== isAscending || this.isArranged;
  this.isArranged = this.keepsOrder = false;
  this.setSortIndicator(id, isAscending);
  this.hasNewOrder ||= isChanged;
  // A source sends its rows in order. Until then the present ones stay as they are drawn.
  if (isChanged && !settings.source) this.sortDataset();
  if (!settings.focusAfterSort && !activeCell.node?.[0]?.contains(document.activeElement))
    activeCell.isFocused = false;
  if (isChanged && settings.source) this.triggerSource({ type: 'sorted' });
  else if (isChanged) showSorted(this);

  this.tableBody.removeClass('is-loading');
  this.saveUserSettings();
  validateNew(this);
  this.raise('sorted', this.sortColumn);
}

function showSorted(grid: Datagrid): void {
  grid.renderRows();
  const { isFocused, node } = grid.activeCell;
  if (isFocused && node && !grid.edit && !node.has(':focus').length && !node.is(':focus'))
    grid.setActiveCell(node);
}

export function setSortIndicator(this: Datagrid, id: string, ascending: boolean): void {
  this.sortColumn = { sortId: id, sortAsc: ascending, sortField: sortColumnOf(this, id).field };
  this.headerNodes()
    .removeClass('is-sorted-asc is-sorted-desc')
    .removeAttr('aria-sort')
    .filter((_at, header) => header.dataset.columnId === id)
    .addClass(ascending ? 'is-sorted-asc' : 'is-sorted-desc')
    .attr('aria-sort', ascending ? 'ascending' : 'descending');
}

/** Gives new rows the places of those before them, since an entry must not move the record that is meant next. */
function keepPlaces({ keepsOrder, heirs, flatRows }: Datagrid): boolean {
  const places = keepsOrder ? heirs?.inherited() : undefined;
  if (!places || !flatRows.every((row) => places.has(row))) return false;
  flatRows.sort((one, other) => (places.get(one) ?? 0) - (places.get(other) ?? 0));
  return true;
}

/** Brings the flat rows, of a tree its roots, into the chosen order, and derives groups and depths anew. */
export function putRowsInOrder(grid: Datagrid): void {
  const { sortId, sortAsc } = grid.sortColumn;
  if (grid.settings.disableClientSort || sortId === undefined || grid.isArranged) return;
  if (!keepPlaces(grid)) sortRows(grid.flatRows, sortColumnOf(grid, sortId), sortAsc);
  grid.reshape();
}

/** Sorts the rows, with what is selected. Nothing is drawn. */
export function sortDataset(this: Datagrid): void {
  this.restoreSortOrder = this.settings.disableClientSort;
  putRowsInOrder(this);
  if (this.settings.selectable) this.syncDatasetWithSelectedRows();
}

export function sortFunction(this: Datagrid, id: string, ascending = true): (one: Row, other: Row) => number {
  return rowComparison(sortColumnOf(this, id), ascending);
}
