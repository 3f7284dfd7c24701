import type { FilterColumn, FilterLayoutResponse, FilterRow } from '../../../common/records/lists';

type Column = string | (Partial<FilterColumn> & Pick<FilterColumn, 'ColumnName'>);

/** A layout of these columns. One that is only named is a text that is not on the card. */
export const layoutOf = (
  columns: readonly Column[],
  more: Partial<FilterLayoutResponse> = {},
): FilterLayoutResponse => ({
  FilterGroupID: 'LIST',
  MainTableID: 'TABLE',
  RowLink: null,
  RowAction: 0,
  ColumnList: columns.map((column, index) => ({
    ColumnOrder: index + 1,
    Caption: '',
    CardViewIndex: -1,
    Hidden: 0,
    Visible: 1,
    FilterFieldType: 2,
    CodeGroupID: null,
    DBDescriptionColumn: null,
    Format: null,
    TableID: '',
    ChildFilterParameter: null,
    ...(typeof column === 'string' ? { ColumnName: column } : column),
  })),
  ...more,
});

/** A row with these values in the order of the layout's columns. */
export const rowOf = (
  PrimaryKey: string,
  values: readonly unknown[],
  more: Partial<FilterRow> = {},
): FilterRow => ({
  PrimaryKey,
  Row: values.map((Value, index) => ({ ColumnOrder: index + 1, PrimaryKey: null, Value })),
  ...more,
});
