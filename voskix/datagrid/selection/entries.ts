// The list of selected rows, and the marks on the rows. All indexes here are data indexes.
//
// The marks say what is selected among the rows that the grid holds, and rows are drawn from them. The list adds the
// order of selecting, and the rows of a source's other pages.
import $ from 'jquery';
import { toCamelCase } from '../../core/sanitize';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { heirOf } from '../rows/heirs';
import { pageOf } from '../rows/lines';
import { fromDataIndex } from '../rows/nodes';
import type { SelectedRow } from '../settings';
import { showSelection } from './markers';

const spansPages = ({ settings }: Datagrid): boolean =>
  Boolean(settings.source && settings.allowSelectAcrossPages);
/** Whether an entry stays in the list while the grid does not hold its row. */
const canBeAbsent = (grid: Datagrid, { value }: SelectedRow): boolean =>
  spansPages(grid) || value !== undefined;
const activePageOf = (grid: Datagrid): number => grid.pagerAPI?.activePage ?? 1;

/** A name for a row, made of its key fields. Two rows may share it, so rows are told apart by the fields' values. */
export function getUniqueRowID(this: Datagrid, item: Row): string | null {
  const { columnIds } = this.settings;
  if (!columnIds.length) return null;
  const words = ['rowId', ...columnIds.map((field) => String(item[field]))].join(' ');
  return toCamelCase(
    words
      .replace(/[A-Z\d]+/g, ' $&')
      .replace(/[a-z\d]+/g, '$& ')
      .trim(),
  );
}

/** Gives the function that finds an entry's row among those that the grid holds; -1 when it is not there. */
function rowFinder(grid: Datagrid): (entry: SelectedRow) => number {
  let places: Map<Row, number> | undefined;
  return ({ idx, data }) => {
    if (data && grid.rowData(idx) === data) return idx;
    places ??= new Map(grid.activeRows().map((row, index) => [row, index]));
    return places.get(data) ?? -1;
  };
}

/** Gives the function that tells where a row stands: its elements, and its group. */
function placeFinder(grid: Datagrid): (item: Row) => Pick<SelectedRow, 'elem' | 'group'> {
  const nodes = new Map(grid.drawn.map(({ line, nodes }) => [line.item, nodes]));
  const groups = new Map<Row, Row>();
  if (grid.originalDataset)
    for (const group of grid.settings.dataset) for (const row of group.values ?? []) groups.set(row, group);
  return (item) => ({ elem: $(nodes.get(item) ?? []), ...(groups.has(item) && { group: groups.get(item) }) });
}

function entriesOf(grid: Datagrid, indexes: readonly number[]): SelectedRow[] {
  const placeOf = placeFinder(grid);
  return indexes.flatMap((idx) => {
    const data = grid.rowData(idx);
    if (!data) return [];
    const uniqueRowID = spansPages(grid) && grid.getUniqueRowID(data);
    return {
      idx,
      data,
      ...placeOf(data),
      page: activePageOf(grid),
      pagingIdx: fromDataIndex(grid, idx),
      pagesize: grid.settings.pagesize,
      ...(uniqueRowID && { uniqueRowID }),
    };
  });
}

export function addToSelection(grid: Datagrid, indexes: readonly number[]): void {
  const listed = new Set(grid._selectedRows.map(rowFinder(grid)));
  const fresh = [...new Set(indexes)].filter((index) => !listed.has(index));
  for (const entry of entriesOf(grid, fresh)) grid._selectedRows.push(entry);
  for (const index of indexes) Object.assign(grid.rowData(index) ?? {}, { _selected: true });
  showSelection(grid);
}

export function removeFromSelection(grid: Datagrid, indexes: Iterable<number>): void {
  const [leaving, find] = [new Set(indexes), rowFinder(grid)];
  grid._selectedRows = grid._selectedRows.filter((entry) => !leaving.has(find(entry)));
  for (const index of leaving) delete grid.rowData(index)?._selected;
  showSelection(grid);
}

/** Deselects every row. The entries of rows that the grid does not hold may be kept. */
export function clearSelection(grid: Datagrid, keepsAbsent = false): void {
  const find = rowFinder(grid);
  grid._selectedRows = keepsAbsent ? grid._selectedRows.filter((entry) => find(entry) < 0) : [];
  for (const row of grid.activeRows()) if (row._selected) delete row._selected;
  showSelection(grid);
}

/** Hands the selection on to the records of rows that have just come. */
export function carrySelection(grid: Datagrid): void {
  const find = rowFinder(grid);
  grid._selectedRows = grid._selectedRows.filter((entry) => {
    const { data } = entry;
    const item = heirOf(grid, data);
    // The old record may come again once it is deselected.
    if (item !== data) delete data?._selected;
    if (item) {
      if (grid.rangeStart === data) grid.rangeStart = item;
      Object.assign(entry, { idx: find({ ...entry, data: item }), data: item });
      item._selected = true;
    } else if (canBeAbsent(grid, entry)) {
      // In another order nobody knows on which page it stands.
      if (grid.hasNewOrder) delete entry.pagingIdx;
    }
    return item || canBeAbsent(grid, entry);
  });
}

/** Marks the rows that the list names, and gives their entries the elements that are drawn now. */
export function syncSelectedRows(this: Datagrid): void {
  const { source, pagesize } = this.settings;
  if (this._selectedRows.length) {
    const [find, placeOf] = [rowFinder(this), placeFinder(this)];
    // Without a source, a row that the grid does not hold is gone.
    if (!source)
      this._selectedRows = this._selectedRows.filter(
        (entry) => entry.value !== undefined || find(entry) >= 0,
      );
    for (const entry of this._selectedRows) {
      if (source && entry.pagingIdx !== undefined && entry.pagesize !== pagesize && !this.originalDataset)
        Object.assign(entry, { idx: entry.pagingIdx % pagesize, page: pageOf(entry.pagingIdx, pagesize) });
      if (entry.pagesize !== undefined) entry.pagesize = pagesize;
      const idx = find(entry);
      const item = this.rowData(idx);
      if (!item) continue;
      item._selected = true;
      Object.assign(entry, placeOf(item), { idx, pagingIdx: fromDataIndex(this, idx) });
      if (source) entry.page = activePageOf(this);
    }
  }
  showSelection(this);
}

/** Makes the list anew from the marks, in the order of the rows. Entries of a source's other pages stay. */
function rebuild(grid: Datagrid): SelectedRow[] {
  const find = rowFinder(grid);
  const absent = grid._selectedRows.filter((entry) => canBeAbsent(grid, entry) && find(entry) < 0);
  const marked: number[] = [];
  grid.activeRows().forEach((row, index) => {
    if (row._selected) marked.push(index);
  });
  const entries = entriesOf(grid, marked);
  grid._selectedRows = [...absent, ...entries];
  return entries;
}

export function syncDatasetWithSelectedRows(this: Datagrid): void {
  const { columnIds, paging } = this.settings;
  if (!(spansPages(this) && columnIds.length && paging)) rebuild(this);
}

/** Brings the list in line after rows have moved. Each entry gets the page on which its row stands. */
export function syncSelectedRowsIdx(this: Datagrid): void {
  if (!this._selectedRows.length) return;
  const { source, dataset } = this.settings;
  for (const entry of rebuild(this))
    if (!source)
      entry.page = this.calculatePagerInfo(entry.group ? dataset.indexOf(entry.group) : entry.idx).page;
}
