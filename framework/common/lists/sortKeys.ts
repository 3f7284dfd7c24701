/*
 * Sorts list rows by what the user sees in the chosen column. Prepared rows and cards each have a
 * function that adds convertedSelectedSortByValue, and both take the key from sortKey.
 * sortByConvertedColumn expects rows that went through one of them, orders them by that key and
 * takes it off again.
 */
import { FilterFieldTypes, isDateField } from '../constants';
import type { EntityRecord } from '../records/uploads';
import { ParseUtils } from '../utils/ParseUtils';
import { StringUtils } from '../utils/StringUtils';
import { writtenIn } from '../utils/writtenNumber';
import { cardViewTextConversion, type StatusList } from './cardText';

/** What the row is sorted by; undefined for a row without a value, which comes last in either order. */
export type Sortable<T> = T & { convertedSelectedSortByValue: unknown };

interface Cell {
  readonly ColumnName: string;
  readonly FilterFieldType: number;
  readonly Value: unknown;
  readonly Caption?: string | null;
  readonly CodeGroupID?: string | null;
}
type Codes = readonly EntityRecord[] | null | undefined;

/** Dates and amounts by their size, all else as it is shown. */
function sortKey(cell: Cell, statusList: StatusList | null | undefined, codes: Codes): unknown {
  const { ColumnName, FilterFieldType, Value, Caption, CodeGroupID } = cell;
  // Undefined marks a row without a value; zero does not count as empty and gets a key.
  if (StringUtils.isNull(Value) || Value === '') return undefined;
  if (isDateField(FilterFieldType)) return Value;
  const shown = cardViewTextConversion(
    ColumnName,
    FilterFieldType,
    Value,
    statusList,
    codes,
    Caption,
    CodeGroupID,
  ).toLowerCase();
  // A number sorts by size only while its shown text is that number as writtenIn writes it. Where
  // cardViewTextConversion shows something else for it, the row sorts by that text, so the order
  // fits what is on screen.
  const isAmount = FilterFieldType === FilterFieldTypes.decimal || typeof Value === 'number';
  const amount = ParseUtils.parseFloat(Value);
  return isAmount && shown === writtenIn(ColumnName, amount) ? amount : shown;
}

/** Prepared rows, whose cells know their column. */
export function getFilterByConvertedColumn<
  T extends { readonly filterRow: { readonly Row: readonly Cell[] } },
>(
  items: readonly T[],
  statusList: StatusList | null | undefined,
  codeGroups: Readonly<Record<string, readonly EntityRecord[]>> | null | undefined,
  sortBy: string,
): Sortable<T>[] {
  return items.map((item) => {
    const cell = item.filterRow.Row.find(({ ColumnName }) => ColumnName === sortBy);
    const codes = cell?.CodeGroupID ? codeGroups?.[cell.CodeGroupID] : undefined;
    // An item without a cell for sortBy gets undefined as its key, and so goes to the end.
    return { ...item, convertedSelectedSortByValue: cell && sortKey(cell, statusList, codes) };
  });
}

/** Cards, which carry their values by column name. */
export function getFilterByConvertedColumnV2<T extends { readonly RawContent: EntityRecord | string }>(
  rows: readonly T[],
  ColumnName: string,
  FilterFieldType: number,
  statusList?: StatusList | null,
  codes?: Codes,
  Caption?: string | null,
  CodeGroupID?: string | null,
): Sortable<T>[] {
  return rows.map((row) => {
    const { RawContent } = row;
    // Content may still be JSON text; isJson serves as the parser here, and its result is read as
    // the record.
    const values = typeof RawContent === 'string' ? StringUtils.isJson(RawContent) : RawContent;
    const Value = (values as EntityRecord | undefined)?.[ColumnName];
    const cell = { ColumnName, FilterFieldType, Value, Caption, CodeGroupID };
    return { ...row, convertedSelectedSortByValue: sortKey(cell, statusList, codes) };
  });
}

/** Rows with equal keys keep their order; those without a key are last, not lost. */
export function sortByConvertedColumn<T>(rows: readonly Sortable<T>[], isDescending: boolean): T[] {
  // Rows without a key are set aside before sorting, so that the reversal for descending order
  // can't bring them to the front.
  const keyed = rows.filter(({ convertedSelectedSortByValue: key }) => key !== undefined);
  const rest = rows.filter(({ convertedSelectedSortByValue: key }) => key === undefined);
  const sorted = keyed.toSorted((a, b) =>
    order(a.convertedSelectedSortByValue, b.convertedSelectedSortByValue),
  );
  if (isDescending) sorted.reverse();
  return [...sorted, ...rest].map(({ convertedSelectedSortByValue: _, ...row }) => row as T);
}

/**
 * Two numbers are subtracted; any other pair is compared as text. With the numeric option "job 9"
 * comes before "job 10", where a plain comparison would put "job 10" first.
 */
function order(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b;
  return String(a).localeCompare(String(b), undefined, { numeric: true });
}
