import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import type { ColumnName } from '../records/tables';
import type { EntityRecord } from '../records/uploads';

export type Layout = Pick<FilterLayoutResponse, 'ColumnList'>;
type Maybe<T> = T | null | undefined;

/** The value of the cell whose column has a name that comes from data, such as the list's own; null when there is none. */
export function getValueOfNamedColumn(
  layout: Maybe<Layout>,
  row: Maybe<FilterRow>,
  columnName: string,
): unknown {
  const column = layout?.ColumnList.find(({ ColumnName }) => ColumnName === columnName);
  const cell = column && row?.Row?.find(({ ColumnOrder }) => ColumnOrder === column.ColumnOrder);
  return cell?.Value ?? null;
}

/** The value of the column's cell; null when there is none. */
export const getValueFromFilterRow = (
  layout: Maybe<Layout>,
  row: Maybe<FilterRow>,
  columnName: ColumnName,
): unknown => getValueOfNamedColumn(layout, row, columnName);

/** Gives the values of the named columns; null without a layout, a row, or names. */
export function getValueListFromFilterRow(
  layout: Maybe<Layout>,
  row: Maybe<FilterRow>,
  columnNames: Maybe<readonly ColumnName[]>,
): Record<string, unknown> | null {
  if (!layout || !row?.Row || !columnNames) return null;
  return Object.fromEntries(columnNames.map((name) => [name, getValueFromFilterRow(layout, row, name)]));
}

/** Gives a column's value in a prepared row, whose cells carry their column's name. */
export function getValueUsingColumnName(
  row: Maybe<{ readonly Row?: readonly { readonly ColumnName?: string; readonly Value?: unknown }[] }>,
  columnName: ColumnName,
): unknown {
  return row?.Row?.find(({ ColumnName }) => ColumnName === columnName)?.Value;
}

/** Every column of the layout with its value. */
export function mapFilterRowValues(layout: Maybe<Layout>, row: Maybe<FilterRow>): EntityRecord {
  const cells = new Map(row?.Row?.map(({ ColumnOrder, Value }) => [ColumnOrder, Value]));
  const columns = layout?.ColumnList ?? [];
  return Object.fromEntries(
    columns.map(({ ColumnName, ColumnOrder }) => [ColumnName, cells.get(ColumnOrder) ?? null]),
  );
}

/** The same with names like "ServiceOrderHead_OrderNumber". */
export function convertFilterToJsonData(layout: Maybe<Layout>, row: Maybe<FilterRow>): EntityRecord {
  if (!row) return {};
  const values = Object.entries(mapFilterRowValues(layout, row));
  return Object.fromEntries(values.map(([name, value]) => [name.replace('.', '_'), value]));
}

export function getCodeGroupIDs(layout: Maybe<Layout>): string[] {
  return (layout?.ColumnList ?? []).flatMap(({ CodeGroupID }) => CodeGroupID || []);
}
