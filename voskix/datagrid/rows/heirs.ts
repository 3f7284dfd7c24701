// Which of the rows that have come stands for a record from before. Pages and sources send their records as new objects.
import { fieldReader, type Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { isSameValue } from '../editing/values';
import { childrenFieldOf } from './shape';

/** Gives the function that makes one text of a row's key fields. */
export function keyReader({ settings: { columnIds } }: Datagrid): (row?: Row) => string {
  return (row) => JSON.stringify(columnIds.map((field) => String(row?.[field])));
}

/** Gives the function that tells whether a row holds what a record shows and nothing that contradicts it. */
function likenessTo(grid: Datagrid, item: Row): (row: Row) => boolean {
  const nested = childrenFieldOf(grid);
  const shown = grid.settings.columns.map(({ field }) => fieldReader(field));
  return (row) =>
    shown.every((read) => isSameValue(read(row), read(item))) &&
    Object.entries(row).every(([field, value]) => field === nested || isSameValue(value, item[field]));
}

/** Finds a row, also among the children of a tree's rows and the members of groups. */
function findRow(grid: Datagrid, rows: readonly Row[], test: (row: Row) => boolean): Row | undefined {
  const nested = childrenFieldOf(grid);
  for (const row of rows) {
    const inner = row[nested] ?? (grid.settings.groupable && row.values);
    const found = test(row) ? row : Array.isArray(inner) && findRow(grid, inner as Row[], test);
    if (found) return found;
  }
  return undefined;
}

export const isRowIn = (grid: Datagrid, item: Row, rows: readonly Row[]): boolean =>
  findRow(grid, rows, (row) => row === item) !== undefined;

/**
 * The row that stands for a record: the same, one with its keys, or for a record without keys one with its content. `held` is
 * what the record held when the rows were made, where it has been edited since.
 */
export function heirIn(grid: Datagrid, item: Row, rows: readonly Row[], held = item): Row | undefined {
  if (isRowIn(grid, item, rows)) return item;
  // A record that the server has not seen yet has no keys.
  if (grid.settings.columnIds.some((field) => held[field] !== undefined)) {
    const keyOf = keyReader(grid);
    const key = keyOf(held);
    return findRow(grid, rows, (row) => keyOf(row) === key);
  }
  const isLike = likenessTo(grid, held);
  // Of several rows with the same content, the one in its place is meant.
  const inPlace = rows[grid.flatRows.indexOf(item)];
  return inPlace && isLike(inPlace) ? inPlace : findRow(grid, rows, isLike);
}
