// From the input's text to the grid's selection, and back.
import { translate } from '../../locale/translate';
import { fieldValue, type Row } from '../columns/column';
import { fromDataIndex } from '../rows/nodes';
import type { SelectedRow } from '../settings';
import type { Lookup } from './Lookup';
import type { LookupField } from './settings';

function valueIn(lookup: Lookup, item: Row | undefined, field: LookupField = lookup.settings.field): string {
  if (!item) return '';
  const value =
    typeof field === 'function' ? field(item, lookup.element, lookup.grid) : fieldValue(item, field);
  return String(value ?? '');
}

const entryValue = (lookup: Lookup, { value, data }: SelectedRow): string => value ?? valueIn(lookup, data);

/** Selects the rows of a text's values. A value without a row, which may lie on another page, becomes an entry all the same. */
export function selectGridRows(this: Lookup, text: string): void {
  const { grid } = this;
  const { field } = this.settings;
  if (!grid) return;
  const known = knownEntries(this);
  const isTaken = (value: string): boolean => this.selectRowByValue(field, value);
  const isSingle = grid.settings.selectable === 'single';
  const absent = isSingle
    ? [text].filter((value) => value && !isTaken(value))
    : valuesLeft(this, text, isTaken);
  for (const value of absent) {
    const isIt = (entry: SelectedRow): boolean => entryValue(this, entry) === value;
    if (grid._selectedRows.some(isIt)) continue;
    const data = known.find(isIt)?.data ?? (typeof field === 'string' ? { [field]: value } : {});
    grid._selectedRows.push({ data, value } as SelectedRow);
  }
  this.chosen = [...grid._selectedRows];
  if (!absent.length) return;
  grid.syncSelectedUI();
  this.modal?.element
    .find('.contextual-toolbar .selection-count')
    .text(`${grid._selectedRows.length} ${translate('Selected')}`);
}

/** Selects what is chosen among the rows that have come. The input's text tells it only until the first ones are there. */
export function selectChosen(lookup: Lookup): void {
  const { grid, chosen } = lookup;
  if (!grid || !chosen) {
    lookup.selectGridRows(lookup.text);
    return;
  }
  const held = new Set(grid._selectedRows.filter(({ value }) => value === undefined));
  const left = chosen.filter((entry) => !held.has(entry)).map((entry) => entryValue(lookup, entry));
  grid._selectedRows = [...held];
  lookup.selectGridRows(left.join(lookup.settings.delimiter));
}

/** The entries of the values that were chosen before, whose rows may lie on another page. */
const knownEntries = ({ chosen = [], selectedRows = [] }: Lookup): SelectedRow[] => [
  ...chosen,
  ...selectedRows,
];

/**
 * Hands the values of a text over, and gives those that were not taken. A value may hold the delimiter itself: where
 * rows have such ones, the longest is tried first.
 */
function valuesLeft(lookup: Lookup, text: string, take: (value: string) => boolean): string[] {
  const { delimiter } = lookup.settings;
  const parts = text.split(delimiter).filter((part) => part.trim());
  const left: string[] = [];
  const known = new Set(knownEntries(lookup).map((entry) => entryValue(lookup, entry)));
  const isDoubtful = [
    ...known,
    ...(lookup.grid?.activeRows() ?? []).map((item) => valueIn(lookup, item)),
  ].some((value) => value.includes(delimiter));
  for (let at = 0; at < parts.length; ) {
    let count = isDoubtful ? parts.length - at : 1;
    const value = (): string => parts.slice(at, at + count).join(delimiter);
    while (count > 0 && !take(value()) && !known.has(value())) count--;
    if (!count || !take(value())) left.push(count ? value() : (parts[at] ?? ''));
    at += Math.max(count, 1);
  }
  return doMerge(left);
}

export function selectRowByValue(this: Lookup, field: LookupField, value: unknown): boolean {
  const { grid, element } = this;
  const { match, options } = this.settings;
  if (!options || !grid) return false;
  const text = String(value);
  const matches = (item: Row): boolean =>
    match ? match(text, item, element, grid) : valueIn(this, item, field).trim() === text.trim();
  const indexes = grid
    .activeRows()
    .flatMap((item, index) => (matches(item) ? fromDataIndex(grid, index) : []));
  if (indexes.length) grid.selectRows(indexes, false, true);
  return indexes.length > 0;
}

function write(lookup: Lookup, values: readonly string[]): void {
  lookup.element.val(values.join(lookup.settings.delimiter));
  for (const event of ['change', 'input']) lookup.raise(event, lookup.selectedRows);
}

export function insertRows(this: Lookup): void {
  const { grid } = this;
  // Without a change there is nothing to write, and before its rows have come the grid knows nothing of the value.
  if (!grid || !this.isChanged || !this.chosen) return;
  // The value from before may still stand in the list of a source's grid.
  this.selectedRows = grid._selectedRows.slice(grid.settings.selectable === 'single' ? -1 : 0);
  const values = this.selectedRows.map((entry) => entryValue(this, entry));
  for (const { data } of this.selectedRows) delete data._selected;
  // Before "change", at which the page may lead on to another field.
  if (!this.isOpen) this.element[0]?.focus();
  write(this, this.settings.allowDuplicates ? values : doMerge(values));
  this.applyAutoWidth();
}

/** Replaces the value of a lookup whose grid has a source. */
export function updateSelectedRows(this: Lookup, rows?: readonly SelectedRow[] | null): void {
  if (!this.settings.options?.source) return;
  const valuesOf = (entries?: readonly SelectedRow[] | null): string[] =>
    (entries ?? []).map((entry) => entryValue(this, entry));
  const values = valuesOf(rows);
  if (JSON.stringify(values) === JSON.stringify(valuesOf(this.selectedRows))) return;
  this.selectedRows = [...(rows ?? [])];
  const { grid } = this;
  if (grid) {
    grid.unSelectAllRows(true, true);
    grid._selectedRows = [];
    this.selectGridRows(values.join(this.settings.delimiter));
    grid.syncSelectedUI();
  }
  write(this, values);
}

/** The items of all lists, each once. Items with the same text are the same. */
export function doMerge<T>(...lists: readonly (readonly T[])[]): T[] {
  const items = new Map<string, T>();
  for (const item of lists.flat()) if (!items.has(String(item))) items.set(String(item), item);
  return [...items.values()];
}
