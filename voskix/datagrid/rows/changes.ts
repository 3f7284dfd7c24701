// Adding, removing and updating rows.

import { isSomebodyAtWork } from '../../core/focus';
import { extend, isPlainObject } from '../../core/objects';
import { translate } from '../../locale/translate';
import { fieldValue, type Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { drawTotals } from '../editing/cellUpdate';
import { noteAddition, noteRemoval } from '../editing/sinceAsked';
import { reach } from '../keys';
import { relativesOf } from '../selection/selecting';
import { recordsIn } from './heirs';
import { fromDataIndex } from './nodes';
import { drawAtWork } from './render';
import { childrenFieldOf } from './shape';

/** "top", an index, or any other text for the bottom. */
export type Location = string | number;
export interface Removal {
  row: number;
  cell: null;
  target: JQuery | null;
  item: unknown;
  oldValue?: Row;
}
const ANNOUNCE_AFTER_MS = 100;

function placeOf(grid: Datagrid, row: Row, location: Location, nth: number): number {
  const rows = grid.flatRows;
  const [field] = grid.settings.groupable?.fields ?? [];
  if (typeof location === 'number') return Math.min(Math.max(location, 0) + nth, rows.length);
  if (field === undefined) return location === 'top' ? nth : rows.length;
  const isFellow = (other: Row): boolean => other[field]?.valueOf() === row[field]?.valueOf();
  return location === 'top' ? Math.max(rows.findIndex(isFellow), 0) : rows.findLastIndex(isFellow) + 1;
}

export function addToDataset(this: Datagrid, rows?: readonly Row[], location?: Location): number[] | -1 {
  if (!rows?.length) return -1;
  return rows.map((row, nth) => {
    row.rowStatus ??= { icon: 'new', text: translate('NewRow'), tooltip: translate('NewRow') };
    const index = placeOf(this, row, location ?? 'top', nth);
    this.flatRows.splice(index, 0, row);
    noteAddition(this, row);
    return index;
  });
}

/** Changes the list of rows, while the entries of selected rows follow their rows. */
function rearrange(grid: Datagrid, change: () => void): void {
  const before = grid._selectedRows.length ? [...grid.activeRows()] : [];
  change();
  grid.setTreeDepth();
  if (!before.length) return;
  const indexes = new Map(grid.activeRows().map((row, index) => [row, index]));
  for (const entry of grid._selectedRows) {
    const index = indexes.get(entry.data);
    // The entries of a source's other pages have no row here.
    if (index === undefined || entry.pagingIdx === undefined) continue;
    entry.pagingIdx += index - entry.idx;
    entry.idx = index;
  }
}

function insert(grid: Datagrid, rows: readonly Row[], location: Location): void {
  rearrange(grid, () => grid.addToDataset(rows, location));
  grid.reshape();
  grid.forgetWidths();
  grid.clearCache();
}

/**
 * Makes the first of the new rows active, a moment later, and tells where they all are by then. Who is at work at that time
 * goes on.
 */
function announce(
  grid: Datagrid,
  rows: readonly Row[],
  tell: (indexes: number[], nodes: JQuery[]) => object,
): void {
  grid.syncSelectedUI();
  grid.after(ANNOUNCE_AFTER_MS, () => {
    const isFree = !grid.edit && !isSomebodyAtWork();
    const line = grid.lines.findIndex(({ item }) => item === rows[0]);
    if (isFree && line >= 0 && !grid.element.has(':focus').length)
      reach(grid, line - (grid.virtualRange?.first ?? 0));
    const all = grid.activeRows();
    const indexes = rows.map((row) => all.indexOf(row));
    const nodes = indexes.map((index) => grid.dataRowNode(index));
    if (nodes[0] && isFree) grid.setActiveCell(nodes[0], 0);
    const told = grid.originalDataset ? nodes.map((node) => grid.visualRowIndex(node)) : indexes;
    grid.ask('addrow', { cell: 0, oldValue: {}, ...tell(told, nodes) });
  });
}

export function addRow(this: Datagrid, row: Row, location: Location = 'top'): void {
  insert(this, [row], location);
  this.renderRow(row, location);
  announce(this, [row], ([index], [target]) => ({ row: index, target, value: row }));
}

export function addRows(this: Datagrid, rows?: readonly Row[], location: Location = 'top'): void {
  if (!rows?.length) return;
  insert(this, rows, location);
  if (!this.settings.groupable && !this.settings.source) this.pagerRefresh(location);
  drawAtWork(this);
  announce(this, rows, (indexes, target) => ({ rows: indexes, target, value: rows }));
}

/** The list that holds the row of a data index: in a tree, that of its parent. */
export function listHolding(grid: Datagrid, index: number): Row[] {
  const parent = grid.settings.treeGrid ? grid.settings.treeDepth?.[index]?.parents.at(-1) : undefined;
  return parent === undefined ? grid.flatRows : (grid.rowData(parent)?.[childrenFieldOf(grid)] as Row[]);
}

export function removeRow(
  this: Datagrid,
  index: number,
  noRefresh = false,
  returnOnly = false,
): Removal | true {
  const item = this.rowData(index);
  const records = new Set(item && recordsIn(this, [item]));
  // While the row that is being edited can still be named.
  if (this.edit && records.has(this.edit.item)) this.settleCellEdit();
  this.entries.carry((record) => (records.has(record) ? undefined : record));
  const removal = { row: index, cell: null, target: this.dataRowNode(index), item, oldValue: item };
  if (item) {
    this.unselectRow(fromDataIndex(this, index), noRefresh);
    const siblings = listHolding(this, index);
    noteRemoval(this, item);
    rearrange(this, () => siblings.splice(this.settings.treeGrid ? siblings.indexOf(item) : index, 1));
  }
  if (!noRefresh) {
    this.reshape();
    drawAtWork(this);
  }
  this.showNonVisibleCellErrors();
  this.syncSelectedUI();
  if (returnOnly) return removal;
  this.raise('rowremove', removal);
  return true;
}

export function removeSelected(this: Datagrid, asOneEvent = false): void {
  // A branch stays selected when rows of it are deselected, and would take them along.
  const isWhole = (index: number): boolean =>
    relativesOf(this, index).every((each) => this.isRowSelected(this.rowData(each)));
  // An entry of a source's other page has an index too, under which this page holds another row.
  const entries = this._selectedRows.filter(
    ({ idx, data }) =>
      this.rowData(idx) === data && (this.settings.selectable !== 'multiple' || isWhole(idx)),
  );
  const removals = entries
    .sort((one, other) => other.idx - one.idx)
    .map((entry): Removal => ({ row: entry.idx, item: entry, cell: null, target: null }));
  for (const removal of removals) this.removeRow(removal.row, removal !== removals.at(-1), asOneEvent);
  if (asOneEvent) this.raise('rowremove', removals);
}

export function updateRow(this: Datagrid, index: number, values?: Row): void {
  const item = this.rowData(index);
  if (item && values && values !== item) Object.assign(item, mergedFields(item, values));
  const shown = item ?? values ?? {};
  const row = fromDataIndex(this, index);
  for (const [cell, column] of this.settings.columns.entries())
    if (!column.hidden) this.updateCellNode(row, cell, fieldValue(shown, column.field), true);
  if (item) drawTotals(this, item);
  this.createDraggableRows();
}

/** The given fields, with nested records merged over the row's own. A list replaces the old one whole. */
function mergedFields(item: Row, values: Row): Row {
  const merge = ([field, value]: [string, unknown]) => [
    field,
    isPlainObject(value) ? extend(true, item[field], value) : value,
  ];
  return Object.fromEntries(
    Object.entries(values)
      .filter(([field, value]) => value !== undefined && field !== '__proto__')
      .map(merge),
  );
}
