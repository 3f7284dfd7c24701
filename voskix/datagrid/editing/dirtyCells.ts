// Which cells hold another value than before they were first edited. The entries are kept by record and by the column's
// id, so that they stay with both whatever list of rows or columns comes next.
import { type Column, fieldValue, type Row } from '../columns/column';
import { type ColumnKey, columnKeyOf } from '../columns/columns';
import type { Datagrid } from '../Datagrid';
import { indexOfRow } from '../rows/nodes';
import { isSameValue } from './values';

export interface DirtyCellEntry {
  /** What the editor was given when the cell was first opened, and what the row held then. */
  originalVal: unknown;
  originalField?: unknown;
  isDirty: boolean;
  /** The last value as it was entered, as it was stored, escaped, and as the cell shows it. */
  value?: unknown;
  coercedVal?: unknown;
  escapedCoercedVal?: unknown;
  cellNodeText?: string;
  cell?: number;
  column?: Column;
}
/** The entries by data index and column index. Both lists have gaps. */
export type DirtyArray = ((DirtyCellEntry | undefined)[] | undefined)[];

export interface ModifiedRow {
  row: number;
  data: Row;
  cells: { row: number; col: number; cellData: DirtyCellEntry }[];
  type: string | [string, string];
}

export type DirtyCells = WeakMap<Row, Map<ColumnKey, DirtyCellEntry>>;

const entriesOf = (grid: Datagrid, row: number): Map<ColumnKey, DirtyCellEntry> | undefined =>
  grid.dirtyCells.get(grid.rowData(row) ?? {});
export const dirtyEntry = (grid: Datagrid, row: number, cell: number): DirtyCellEntry | undefined =>
  entriesOf(grid, row)?.get(columnKeyOf(grid, cell));

/** The entries of the rows and columns that the grid has now; undefined when there are none. */
export function dirtyArrayOf(grid: Datagrid): DirtyArray | undefined {
  const rows: DirtyArray = [];
  for (const [row, item] of grid.activeRows().entries()) {
    const entries = grid.dirtyCells.get(item);
    if (!entries) continue;
    const cells: (DirtyCellEntry | undefined)[] = [];
    for (const cell of grid.settings.columns.keys()) {
      const entry = entries.get(columnKeyOf(grid, cell));
      if (entry) cells[cell] = Object.assign(entry, { cell });
    }
    if (cells.length) rows[row] = cells;
  }
  return rows.length ? rows : undefined;
}

function store(grid: Datagrid, row: number, cell: number, entry: DirtyCellEntry): void {
  const item = grid.rowData(row);
  if (!item) return;
  const entries = entriesOf(grid, row) ?? new Map<ColumnKey, DirtyCellEntry>();
  grid.dirtyCells.set(item, entries.set(columnKeyOf(grid, cell), entry));
}

/** Records an entry. A cell that is dirty keeps its own, and with it its first value. */
export function addToDirtyArray(this: Datagrid, row: number, cell: number, entry: DirtyCellEntry): void {
  if (!this.isCellDirty(row, cell)) store(this, row, cell, entry);
}

/** Records what a cell holds before it is changed without an editor, which would have done so. */
export function noteFirstValue(grid: Datagrid, row: number, cell: number): void {
  const before = fieldValue(grid.rowData(row), grid.columnSettings(cell).field);
  if (grid.settings.showDirty)
    grid.addToDirtyArray(row, cell, { originalVal: before, originalField: before, isDirty: false });
}

const lengthOf = (value: unknown): number | undefined =>
  typeof value === 'string' || Array.isArray(value) ? value.length : undefined;

function differs(entry: DirtyCellEntry): boolean {
  const { originalVal, originalField, value, coercedVal, escapedCoercedVal, cellNodeText } = entry;
  if (originalField !== undefined && isSameValue(originalField, coercedVal)) return false;
  const forms = [value, coercedVal, escapedCoercedVal, cellNodeText];
  return !forms.some((form) => isSameValue(form, originalVal)) || lengthOf(originalVal) !== lengthOf(value);
}

/** Decides whether a cell is dirty, and shows it. An entry that is given takes the place of the cell's own. */
export function setDirtyCell(this: Datagrid, row: number, cell: number, given?: DirtyCellEntry): void {
  if (given) store(this, row, cell, given);
  const entry = dirtyEntry(this, row, cell);
  if (!entry) return;
  entry.isDirty = differs(entry);
  this.setDirtyIndicator(row, cell, entry.isDirty);
}

export function setDirtyIndicator(this: Datagrid, row: number, cell: number, isOn: boolean): void {
  this.cellNode(this.dataRowNode(row), cell).toggleClass('is-dirty-cell', isOn);
}

export function isCellDirty(this: Datagrid, row: number, cell: number): boolean {
  return dirtyEntry(this, row, cell)?.isDirty === true;
}
export function isRowDirty(this: Datagrid, row: number): boolean {
  return this.settings.columns.some((_column, cell) => this.isCellDirty(row, cell));
}

export function clearDirtyCell(this: Datagrid, row: number, cell: number): void {
  entriesOf(this, row)?.delete(columnKeyOf(this, cell));
  this.setDirtyIndicator(row, cell, false);
}
export function clearDirty(this: Datagrid): void {
  this.dirtyCells = new WeakMap();
  // What is being typed is yet to become a change.
  if (this.edit) noteFirstValue(this, indexOfRow(this, this.edit.item, this.edit.row), this.edit.cell);
  for (const { nodes } of this.drawn)
    for (const node of nodes) for (const cell of node.children) cell.classList.remove('is-dirty-cell');
}

const isBeingSaved = ({ rowStatus }: Row): boolean => rowStatus?.icon === 'in-progress';

/** Tells the page of an edit by an event. */
export function tellOfEdit(grid: Datagrid, tell: () => unknown): void {
  const wasTelling = grid.isTellingOfEdit;
  grid.isTellingOfEdit = true;
  try {
    tell();
  } finally {
    grid.isTellingOfEdit = wasTelling;
  }
}

/** Notes that the page saves the modified cells of a row as they are now. */
export function noteReported(grid: Datagrid, row: number): void {
  for (const [cell, { field }] of grid.settings.columns.entries()) {
    const entry = dirtyEntry(grid, row, cell);
    if (entry?.isDirty) grid.reported.set(entry, fieldValue(grid.rowData(row), field));
  }
}

/** Ends the modification of the cells that were saved. One that was edited meanwhile is modified since then. */
export function settleReported(grid: Datagrid): void {
  const { reported } = grid;
  grid.reported = new Map();
  grid.isSaving = false;
  if (!reported.size) {
    grid.clearDirty();
    return;
  }
  for (const [row, cells] of (dirtyArrayOf(grid) ?? []).entries())
    for (const [cell, entry] of (cells ?? []).entries()) {
      if (!entry || !reported.has(entry)) continue;
      const saved = reported.get(entry);
      grid.setDirtyCell(row, cell, { ...entry, originalVal: saved, originalField: saved });
    }
}

function modifiedRows(grid: Datagrid): ModifiedRow[] {
  const entries = dirtyArrayOf(grid);
  return grid.activeRows().flatMap((data, row): ModifiedRow[] => {
    const cells = (entries?.[row] ?? []).flatMap((cellData, col) =>
      cellData?.isDirty ? { row, col, cellData } : [],
    );
    const status = ['error', 'in-progress'].find((icon) => icon === data.rowStatus?.icon);
    if (!cells.length && !status) return [];
    const type = status && cells.length ? (['dirty', status] as [string, string]) : (status ?? 'dirty');
    return [{ row, data, cells, type }];
  });
}

/** The rows that are dirty, have failed or are being saved. */
export function getModifiedRows(this: Datagrid, itemsOnly?: false): ModifiedRow[];
export function getModifiedRows(this: Datagrid, itemsOnly: true): Row[];
export function getModifiedRows(this: Datagrid, itemsOnly = false): (ModifiedRow | Row)[] {
  const rows = modifiedRows(this);
  // While some are being saved, a page that asks only wants to know whether there is more to save, most of all as it hears of
  // an edit. One that saves by itself at each edit has asked nowhere else.
  const onlyLooks = this.isTellingOfEdit && this.isSaving;
  if (!onlyLooks && !this.activeRows().some(isBeingSaved)) {
    this.isSaving = !this.isTellingOfEdit && rows.length > 0;
    this.reported = new Map();
    for (const { row } of rows) noteReported(this, row);
  }
  return itemsOnly ? rows.map(({ data }) => data) : rows;
}
