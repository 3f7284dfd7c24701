/*
 * Turns an opened row into the parameters that filter its child lists. Columns that name a
 * ChildFilterParameter each contribute their cell's value under that name, and
 * storeChildFilterParameters hands the result to ParamLocalStorage. Without a layout or a row
 * nothing is built, and nothing is stored.
 */
import { DateUtils } from '../dates/DateUtils';
import { appDoes } from '../facts/application';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import type { ParamMap } from '../records/uploads';
import { ParamLocalStorage } from '../storage/ParamLocalStorage';

/** A row as the server sent it, as the cache keeps it, or a card. */
export type AnyRow = Partial<FilterRow> & Readonly<Record<string, unknown>>;

/** What the lists of the opened row are filtered by. */
export function getChildFilterParameters(
  layout: Pick<FilterLayoutResponse, 'ColumnList'> | null | undefined,
  row: FilterRow | AnyRow | null | undefined,
): ParamMap | undefined {
  if (!layout || !row) return undefined;
  const params = layout.ColumnList.flatMap((column) =>
    column.ChildFilterParameter ? [[column.ChildFilterParameter, valueOfAny(row as AnyRow, column)]] : [],
  );
  // P8 comes last, so it replaces a column's value of that name.
  return { ...Object.fromEntries(params), P8: new Date(DateUtils.todayToEpochTime()).toISOString() };
}

function valueOfAny(
  row: AnyRow,
  { ColumnName, ColumnOrder }: { ColumnName: string; ColumnOrder: number },
): unknown {
  if (appDoes('hasNamedCells'))
    return (row.RawContent as Record<string, unknown> | undefined)?.[ColumnName] ?? null;
  // A row with a Row list is searched by position; otherwise the value lies in a property such as
  // ColumnOrder3. A missing cell gives null, so its parameter is still present.
  const cell = row.Row?.find((one) => one.ColumnOrder === ColumnOrder);
  return (row.Row ? cell?.Value : row[`ColumnOrder${ColumnOrder}`]) ?? null;
}

export function storeChildFilterParameters(
  layout: Pick<FilterLayoutResponse, 'ColumnList'> | null | undefined,
  row: FilterRow | AnyRow | null | undefined,
  push: boolean,
): void {
  const params = getChildFilterParameters(layout, row);
  if (params) ParamLocalStorage.addParams(params, push);
}
