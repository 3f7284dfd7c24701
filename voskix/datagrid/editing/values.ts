// From what was typed to what a row holds.
import { equals, isPlainObject } from '../../core/objects';
import { parseNumber, plainNumeral } from '../../locale/parseNumber';
import { type Column, fieldReader, isTicked, type Row } from '../columns/column';
import { momentIn, typedInto } from '../columns/moments';
import type { Datagrid } from '../Datagrid';
import { momentKindOf } from '../formatters/dates';

/** The value in the kind and form of what its cell holds; undefined keeps it as it is. An empty cell follows its column. */
export function coerceValue(
  this: Datagrid,
  value: unknown,
  old: unknown,
  column: Column,
  row: number,
  cell: number,
): unknown {
  if (column.serialize) return column.serialize(value, old, column, row, cell, this.rowData(row));
  const like = old === '' ? firstIn(this, column) : old;
  const isListed = Array.isArray(like) && column.editor?.kind === 'multiselect';
  if (isListed && !Array.isArray(value)) return value === '' ? [] : [value];
  if (typeof value === 'boolean') return asTick(this, value, like, column);
  // The editor of a number gives one, also where the row holds it as a text.
  if (typeof value === 'number')
    return typeof like === 'string' && isNumeral(like) ? String(value) : undefined;
  if (typeof value !== 'string' || !value.trim()) return undefined;
  const kind = momentKindOf(column) ?? (old instanceof Date ? 'date' : undefined);
  if (kind) {
    const moment = likeIn(this, column, old);
    return isBlank(moment) && !column.sourceFormat ? undefined : typedInto(old, value, column, kind, moment);
  }
  if (typeof like === 'number') return numberIn(value);
  if (typeof like !== 'string' || !(isNumberFilter(column) || column.aggregator)) return undefined;
  // A typing error has no number's form. The other numbers of its column have.
  const number = isNumeral(like) ? like : firstIn(this, column, (each) => isNumeral(String(each)));
  // A text may be the number of a part or an order, where each digit counts.
  return number && typeof number === 'string' ? plainNumeral(value, { allowUnit: false }) : numberIn(value);
}

/** The first value of a column that is one, or the first of a kind. */
function firstIn(grid: Datagrid, { field }: Column, isWanted = (value: unknown) => value !== ''): unknown {
  const read = fieldReader(field);
  const row = grid.activeRows().find((item) => isWanted(read(item)));
  return read(row);
}

const isNumeral = (text: string): boolean => text.trim() !== '' && Number.isFinite(Number(text));
const isNumberFilter = ({ filterType = '' }: Column): boolean =>
  /^(?:integer|decimal|number|percent)$/.test(filterType);

/** How rows hold a no and a yes, besides `false` and `true`. */
const NO_AND_YES: readonly (readonly unknown[])[] = [
  [0, 1],
  ['0', '1'],
  ['N', 'Y'],
  ['n', 'y'],
  ['No', 'Yes'],
  ['no', 'yes'],
  ['false', 'true'],
];

/** A yes or no as the row has it. What other words mean, the column tells. */
function asTick(grid: Datagrid, isOn: boolean, old: unknown, column: Column): unknown {
  if (column.editor?.kind !== 'checkbox') return undefined;
  const pair = NO_AND_YES.find((each) => each.includes(old)) ?? [];
  if (!column.isChecked) return Number.isNaN(Number(pair[0])) ? undefined : pair[Number(isOn)];
  const held = [...new Set(grid.activeRows().map(fieldReader(column.field)))].filter((value) => value !== '');
  // A column with more words than two has none that stands for "not this one".
  return [...pair, ...(held.length > 2 ? [] : held)].find((value) => isTicked(value, column) === isOn);
}

/** Whether a value says that there is no date. */
const isBlank = (value: unknown): boolean => (value ?? '') === '' || /^0+$/.test(String(value));

/** The value that a new date or time is to be like: that of the cell, or else the first of its column that is one. */
export function likeIn(grid: Datagrid, column: Column, old: unknown): unknown {
  const kind = momentKindOf(column);
  const isMoment = (value: unknown): boolean =>
    !isBlank(value) && momentIn(value, column, kind) !== undefined;
  if (isMoment(old)) return old;
  const read = fieldReader(column.field);
  const row = grid.activeRows().find((item) => isMoment(read(item)));
  if (row) return read(row);
  return isBlank(old) ? '' : old;
}

/** The number in a text that holds nothing else. One with more digits than a number can hold stays a text. */
export function numberIn(typed: string): number | string | undefined {
  const number = parseNumber(typed, { allowUnit: false });
  if (Number.isNaN(number)) return undefined;
  const isRounded = Number.isInteger(number) && !Number.isSafeInteger(number);
  return isRounded ? plainNumeral(typed) : number;
}

/** Whether writing one value over the other would change nothing. */
export function isSameValue(one: unknown, other: unknown): boolean {
  if (one instanceof Date && other instanceof Date) return Object.is(one.getTime(), other.getTime());
  return Array.isArray(one) || isPlainObject(one)
    ? equals(one, other)
    : one === other || Object.is(one, other);
}

/** Sets a row's field. The records on the way of "a.b.c" are made where they are missing. */
export function writeField(item: Row, field: string, value: unknown): void {
  const steps = field.split('.');
  if (steps.some((step) => step === '__proto__' || step === 'prototype')) return;
  const last = steps.pop() ?? field;
  let record = item;
  for (const step of steps) {
    if (typeof record[step] !== 'object' || record[step] === null) record[step] = {};
    record = record[step] as Row;
  }
  record[last] = value;
}
