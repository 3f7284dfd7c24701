// Selecting and deselecting rows. Callers name a row by its actual index, in a grouped grid by its data index.
import { takeStep } from '../../core/answers';
import type { Target } from '../../core/elementOf';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { fromDataIndex, indexOfRow, toDataIndex } from '../rows/nodes';
import type { SelectedRow } from '../settings';
import { addToSelection, clearSelection, removeFromSelection } from './entries';
import { pageIndexesOf, showRow } from './markers';
import { descendantsOf, siblingsOf } from './relatives';

/** The data index of the record that an element shows. It may have been sorted away while a source is asked. */
export function recordIndexOf(grid: Datagrid, row: Target): number {
  const line = grid.lineOf(row);
  if (line?.kind !== 'data') return -1;
  return indexOfRow(grid, line.item, line.index);
}

const isSelectable = (grid: Datagrid, index: number): boolean =>
  Boolean(grid.settings.selectable && grid.rowData(index)) && !grid.isRowDisabled(index);
/** Whether a row may be selected without being named: along with others, with a range, or with all. */
const comesAlong = (grid: Datagrid, index: number): boolean =>
  isSelectable(grid, index) && !grid.rowData(index)?._isFilteredOut;

/** The rows of a tree that are selected and deselected with a row. */
export function relativesOf(grid: Datagrid, index: number): number[] {
  const { treeGrid, treeDepth = [], selectable, selectChildren } = grid.settings;
  if (!treeGrid || !selectChildren) return [];
  if (selectable === 'multiple') return descendantsOf(treeDepth, index);
  if (selectable !== 'siblings') return [];
  const page = new Set(pageIndexesOf(grid));
  return siblingsOf(treeDepth, index).filter((sibling) => page.has(sibling) || !page.has(index));
}

const hasRadios = (grid: Datagrid): boolean => grid.columnIdxById('selectionRadio') >= 0;

/** Selects rows by their data indexes, as the mode has it. Where a row replaces the selection, the last one stays. */
function choose(grid: Datagrid, indexes: readonly number[]): void {
  const { selectable, treeGrid, selectAllCurrentPage } = grid.settings;
  const last = indexes.at(-1);
  if (last === undefined) return;
  const wasSelected = grid.isRowSelected(grid.rowData(last));
  const takesSiblings = selectable === 'siblings' && treeGrid;
  if (selectable === 'single') clearSelection(grid);
  else if (takesSiblings && !wasSelected) {
    if (selectAllCurrentPage) removeFromSelection(grid, pageIndexesOf(grid));
    else clearSelection(grid);
  } else if (hasRadios(grid) && !wasSelected) grid.unSelectAllRows();

  const chosen = selectable === 'single' || takesSiblings || hasRadios(grid) ? [last] : indexes;
  const withRelatives = (index: number): number[] =>
    grid.isRowSelected(grid.rowData(index))
      ? [index]
      : [...relativesOf(grid, index).filter((each) => comesAlong(grid, each)), index];
  addToSelection(grid, chosen.flatMap(withRelatives));
  if (!wasSelected) grid.rangeStart = grid.rowData(last);
}

/** The actual index of the row from which Shift selects; undefined when the grid shows no such row. */
export function rangeStartIndex(grid: Datagrid): number | undefined {
  const index = grid.rangeStart ? grid.activeRows().indexOf(grid.rangeStart) : -1;
  if (index < 0) return undefined;
  // A range runs over the rows as they are shown, which among groups is not the order of their data indexes.
  const shown = grid.originalDataset
    ? grid.actualRowIndex(grid.dataRowNode(index))
    : grid.pagingRowIndex(index);
  return Number.isNaN(shown) ? undefined : shown;
}

function tell(grid: Datagrid, noSync: boolean, noEvent: boolean, ...what: unknown[]): void {
  if (!noSync) grid.syncSelectedUI();
  if (!noEvent) grid.ask('selected', grid._selectedRows, ...what);
}

export function selectRow(this: Datagrid, index: number, noSync = false, noEvent = false): void {
  const idx = toDataIndex(this, index);
  const record = this.rowData(idx);
  if (!record || !isSelectable(this, idx)) return;
  const select = (at: number): void => {
    choose(this, [at]);
    tell(this, noSync, noEvent, 'select');
  };
  const ask = (): unknown => this.settings.onBeforeSelect?.({ node: this.dataRowNode(idx), idx });
  if (noEvent) select(idx);
  else
    takeStep(this, { about: record, step: 'select', ask }, (isLate) => {
      const at = isLate ? this.activeRows().indexOf(record) : idx;
      if (at >= 0) select(at);
    });
}

export function unselectRow(this: Datagrid, index: number, noSync = false, noEvent = false): void {
  const idx = toDataIndex(this, index);
  const item = this.rowData(idx);
  if (!item) return;
  removeFromSelection(this, [idx, ...relativesOf(this, idx)]);
  tell(this, noSync, noEvent, 'deselect', item);
}

/** Marks a row as selected, without an entry in the list. */
export function selectNode(this: Datagrid, row: JQuery, _index: number, item?: Row, isForced = false): void {
  if (!isForced && (!item || this.isRowSelected(item))) return;
  if (hasRadios(this)) this.unSelectAllRows();
  showRow(this, row, true);
  if (item) item._selected = true;
}

/** Does what a click on a row does to the selection. A number is the row's actual index. */
export function toggleRowSelection(
  this: Datagrid,
  row: number | Target,
  isDoubleClick = false,
): SelectedRow[] | undefined {
  const { selectable, disableRowDeselection, dblClickApply } = this.settings;
  const isByElement = typeof row !== 'number' || this.originalDataset;
  const idx = isByElement
    ? recordIndexOf(this, typeof row === 'number' ? this.actualRowNode(row) : row)
    : this.actualPagingRowIndex(row);
  const [index, isSelected] = [fromDataIndex(this, idx), this.isRowSelected(this.rowData(idx))];
  if (!selectable || idx < 0 || (this.editor && isSelected)) return undefined;
  if (dblClickApply && isDoubleClick) this.selectRow(index);
  else if (!isSelected) this.selectRow(index, false, dblClickApply);
  else if (!disableRowDeselection) this.unselectRow(index);
  this.displayCounts();
  return this._selectedRows;
}

export function selectRows(
  this: Datagrid,
  rows?: number | readonly number[] | JQuery | HTMLElement,
  noSync = false,
  noEvent = false,
): SelectedRow[] {
  const given = typeof rows === 'number' ? [rows] : (rows ?? []);
  const indexes = Array.isArray(given)
    ? given.map((index) => toDataIndex(this, index))
    : [recordIndexOf(this, given as Target)];
  if (!indexes.length) return this._selectedRows;
  const wanted = this.settings.selectable === 'single' ? indexes.slice(0, 1) : indexes;
  choose(
    this,
    wanted.filter((index) => isSelectable(this, index)),
  );
  this.displayCounts();
  tell(this, noSync, noEvent, 'select');
  return this._selectedRows;
}

/** Selects the rows that are shown from one actual index to another. The next range starts from the same row. */
export function selectRowsBetweenIndexes(this: Datagrid, ends: readonly [number, number]): void {
  const [first, last] = [Math.min(...ends) - this.rowOffset, Math.max(...ends) - this.rowOffset];
  // Closed groups and branches hide rows that nobody means.
  const shown =
    this.originalDataset || this.settings.treeGrid
      ? this.lines.filter(({ kind, isHidden }) => kind === 'data' && !isHidden)
      : this.activeRows().map((_row, index) => ({ index, position: index }));
  const between = shown.filter(
    ({ index, position }) => position >= first && position <= last && comesAlong(this, index),
  );
  this.selectRows(between.map(({ index }) => fromDataIndex(this, index)));
  const start = shown.find(({ position }) => position === ends[0] - this.rowOffset);
  this.rangeStart = start && this.rowData(start.index);
}

/** Does what Shift adds to a click or to Space: selects from the row that was selected last. False where no range can be. */
export function selectRangeTo(grid: Datagrid, row: Target): boolean {
  const { selectable } = grid.settings;
  if (selectable !== 'multiple' && selectable !== 'mixed') return false;
  const index = grid.actualRowIndex(row);
  grid.selectRowsBetweenIndexes([grid.lastSelectedRow ?? index, index]);
  return true;
}

export function selectAllRows(this: Datagrid): void {
  const all = this.settings.selectAllCurrentPage ? pageIndexesOf(this) : [...this.activeRows().keys()];
  const missing = all.filter((index) => comesAlong(this, index) && !this.isRowSelected(this.rowData(index)));
  this.selectRows(
    missing.map((index) => fromDataIndex(this, index)),
    true,
    true,
  );
  tell(this, false, false, 'selectall');
}

/** Deselects all rows. In a lookup's dialog the rows of a source's other pages stay selected. */
export function unSelectAllRows(this: Datagrid, noSync = false, noEvent = false): void {
  const hadEntries = this._selectedRows.length > 0;
  clearSelection(this, this.element.closest('.lookup-modal').length > 0);
  if (!hadEntries) return;
  this.displayCounts();
  tell(this, noSync, noEvent, 'deselectall');
}

export function unSelectAllRowsCurrentPage(this: Datagrid, noSync = false): void {
  removeFromSelection(this, pageIndexesOf(this));
  tell(this, noSync, false, 'deselectall');
}
