// From what was typed to what a row holds.
import { equals, isPlainObject } from '../../core/objects';
import { asDate, type DayValue } from '../../dates/days';
import { calendar } from '../../locale/calendar';
import { type DateOptions, formatDate } from '../../locale/formatDate';
import { parseNumber } from '../../locale/parseNumber';
import type { Column, Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { readDay } from '../formatters/readDay';

/** The value in the form that its column stores; undefined keeps it as it is. */
export function coerceValue(
  this: Datagrid,
  value: unknown,
  old: unknown,
  column: Column,
  row: number,
  cell: number,
): unknown {
  if (column.serialize) return column.serialize(value, old, column, row, cell, this.rowData(row));
  if (typeof value !== 'string' || !value.trim()) return undefined;
  if (column.sourceFormat) return inSourceFormat(value, old, column);
  if (old instanceof Date) return corrected(old, value, column);
  const isNumeric = typeof old === 'number' || (old === '' && (isNumberFilter(column) || column.aggregator));
  return isNumeric ? numberIn(value) : undefined;
}

const isNumberFilter = ({ filterType = '' }: Column): boolean =>
  /^(?:integer|decimal|number|percent)$/.test(filterType);

/** Reads a date or time as its editor shows it, or else as the rows have it. */
function readTyped(text: string, column: Column): DayValue | undefined {
  return readDay(text, shownFormat(column)) ?? readDay(text, column.sourceFormat);
}
function shownFormat({
  editor,
  editorOptions,
  timeFormat,
  dateFormat,
}: Column): string | DateOptions | undefined {
  return editor?.kind === 'time'
    ? String(editorOptions?.timeFormat ?? timeFormat ?? calendar().timeFormat)
    : dateFormat;
}

/** The date that a cell holds with the day or the time that was typed. What its editor doesn't show stays. */
function corrected(old: Date, text: string, column: Column): Date | undefined {
  const typed = readTyped(text, column);
  if (!typed) return undefined;
  const [day, time] = [asDate(typed), new Date(old)];
  const format = shownFormat(column);
  const pattern = typeof format === 'object' ? (format.pattern ?? format.date) : format;
  if (column.editor?.kind === 'time')
    return new Date(time.setHours(day.getHours(), day.getMinutes(), day.getSeconds()));
  const hasTime = /[Hh]|datetime/.test(pattern ?? '');
  return hasTime ? day : new Date(time.setFullYear(day.getFullYear(), day.getMonth(), day.getDate()));
}

/** Writes a date or time that was typed as the rows have it. */
function inSourceFormat(text: string, old: unknown, column: Column): string | undefined {
  const { sourceFormat } = column;
  const date = readTyped(text, column);
  const format = typeof sourceFormat === 'object' ? sourceFormat : { pattern: sourceFormat };
  // The picker of an Umm al-Qura culture must not change the calendar of a row that holds a Gregorian date.
  const isGregorian = (typeof old === 'string' ? readDay(old, format) : old) instanceof Date;
  const written = date && formatDate(date, { ...format, toGregorian: isGregorian && Array.isArray(date) });
  return written?.includes('NaN') ? undefined : written;
}

/** The number in a text that holds nothing else. */
export function numberIn(typed: string): number | string | undefined {
  const number = parseNumber(typed, { allowUnit: false });
  return Number.isNaN(number) ? undefined : number;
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
