// Whether a row meets the conditions of the filter row. Each condition is read once, and gives a test for the rows.
import { readDate } from '../../dates/days';
import { parseNumber } from '../../locale/parseNumber';
import { type Column, fieldReader, isTicked, optionKey, type Row } from '../columns/column';
import { DAY_STEP, datePatternOf, momentIn, momentScale, readDay } from '../columns/moments';
import type { FilterExpression } from '../settings';
import { isChoice, isNumeric, isTemporal } from './operators';

export type RowTest = (item: Row, index: number) => boolean;
/** Gives the function that reads the text which a column's cells show. */
export type ShownTexts = (column: Column) => (item: Row, index: number) => string;
type ValueTest = (value: unknown) => boolean;
/** Puts a value on a line of numbers; NaN for one that cannot be read. */
type Scale = (value: unknown) => number;

export const RANGE_SEPARATOR = ' - ';
const NUMBER_RANGE = /^\(?(.*?\d.*?)\)?\s*-\s*\(?(.*?\d.*?)\)?$/;

const OPPOSITES = new Map([
  ['does-not-contain', 'contains'],
  ['does-not-equal', 'equals'],
  ['does-not-start-with', 'start-with'],
  ['does-not-end-with', 'end-with'],
  ['is-not-empty', 'is-empty'],
  ['not-selected', 'selected'],
]);
const TEXT_TESTS = new Map<string, (text: string, wanted: string) => boolean>([
  ['contains', (text, wanted) => text.includes(wanted)],
  ['equals', (text, wanted) => text === wanted],
  ['start-with', (text, wanted) => text.startsWith(wanted)],
  ['end-with', (text, wanted) => text.endsWith(wanted)],
]);
/** The tests of the difference between a row's value and the one wanted. NaN fails them all. */
const ORDER_TESTS = new Map<string, (difference: number) => boolean>([
  ['equals', (difference) => difference === 0],
  ['less-than', (difference) => difference < 0],
  ['less-equals', (difference) => difference <= 0],
  ['greater-than', (difference) => difference > 0],
  ['greater-equals', (difference) => difference >= 0],
]);

/** Dates count by the parts that the filter's pattern has: what the cells don't show can't be asked for. */
function dateScale(column: Column, pattern?: string): Scale {
  const place = momentScale(pattern);
  return (value) => {
    // Somebody types a day alone also where the cells show times.
    const moment =
      momentIn(value, column) ?? (typeof value === 'string' && value && (readDay(value) ?? readDate(value)));
    return moment ? place(moment) : Number.NaN;
  };
}

function timeScale(column: Column, isBySecond: boolean): Scale {
  return (value) => {
    const time = momentIn(value, column, 'time');
    if (!(time instanceof Date)) return Number.NaN;
    return (time.getHours() * 60 + time.getMinutes()) * 60 + (isBySecond ? time.getSeconds() : 0);
  };
}

const typedNumber: Scale = (value) =>
  typeof value === 'number' ? value : Number(parseNumber(String(value)));
/** A row's text is first taken as a program writes numbers, and then as the culture does. */
const storedNumber: Scale = (value) =>
  value === '' || Number.isNaN(Number(value)) ? typedNumber(value) : Number(value);

/** The scales of what the rows hold and of what was typed. */
function scalesOf(column: Column, { format }: FilterExpression): [stored: Scale, typed: Scale] {
  if (column.filterType === 'time')
    return [column, {}].map((each) => timeScale(each, Boolean(format?.includes('s')))) as [Scale, Scale];
  if (column.filterType === 'date') {
    const dateFormat = format ?? datePatternOf(column.dateFormat);
    return [dateScale(column, dateFormat), dateScale({ dateFormat }, dateFormat)];
  }
  if (column.numberFormat?.style !== 'percent') return [storedNumber, typedNumber];
  return [(value) => Number((storedNumber(value) * 100).toPrecision(12)), typedNumber];
}

function scaleTest(column: Column, condition: FilterExpression, operator: string): ValueTest {
  const [stored, typed] = scalesOf(column, condition);
  // A day from the calendar stands in the field with midnight, and means the whole day.
  const scaleFor = (limits: readonly number[]): Scale =>
    column.filterType === 'date' && limits.every((limit) => limit % DAY_STEP === 0)
      ? (value) => Math.floor(stored(value) / DAY_STEP) * DAY_STEP
      : stored;
  if (operator !== 'in-range') {
    const [wanted, holds] = [typed(condition.value), ORDER_TESTS.get(operator)];
    const placeOf = scaleFor([wanted]);
    return (value) => holds?.(placeOf(value) - wanted) ?? true;
  }
  const text = String(condition.value).trim();
  const ends = isNumeric(column.filterType) ? NUMBER_RANGE.exec(text)?.slice(1) : text.split(RANGE_SEPARATOR);
  // While only its start has been given, the range is that one value.
  const limits = (ends ?? [text]).map(typed).filter((limit) => !Number.isNaN(limit));
  const [from, to] = [Math.min(...limits), Math.max(...limits)];
  const placeOf = scaleFor(limits);
  return (value) => {
    const place = placeOf(value);
    return place >= from && place <= to;
  };
}

function textTest(operator: string, given: unknown): (text: string) => boolean {
  const wanted = String(given ?? '').toLowerCase();
  const [test, holds] = [TEXT_TESTS.get(operator), ORDER_TESTS.get(operator)];
  if (test) return (text) => test(text.toLowerCase(), wanted);
  const { compare } = new Intl.Collator(undefined, { numeric: true, sensitivity: 'accent' });
  const difference = (text: string): number => Number(text) - Number(wanted) || compare(text, wanted);
  return (text) => !holds || (text !== '' && holds(difference(text)));
}

function choiceTest(column: Column, given: unknown): ValueTest {
  const keyOf = (value: unknown): string => optionKey(value, column);
  const chosen = new Set([given].flat().map(keyOf));
  return (value) => [value].flat().some((each) => chosen.has(keyOf(each)));
}

function positiveTest(
  column: Column,
  condition: FilterExpression,
  operator: string,
  shown?: ShownTexts,
): RowTest {
  const { filterType } = column;
  const read = fieldReader(column.field);
  const onValue =
    (test: ValueTest): RowTest =>
    (item) =>
      test(read(item));
  if (operator === 'is-empty') return onValue((value) => String(value).trim() === '');
  if (operator === 'selected') return onValue((value) => isTicked(value, column));
  if (isChoice(filterType)) return onValue(choiceTest(column, condition.value));
  if (isNumeric(filterType) || isTemporal(filterType)) return onValue(scaleTest(column, condition, operator));
  const test = textTest(operator, condition.value);
  const textIn = shown?.(column) ?? ((item: Row) => String(read(item)));
  return (item, index) => test(textIn(item, index));
}

/** The test that a row meets all conditions. One for a column that the grid does not have counts for nothing. */
export function rowTestOf(
  conditions: readonly FilterExpression[],
  columns: readonly Column[],
  shown?: ShownTexts,
): RowTest {
  const tests = conditions.flatMap((condition): RowTest | [] => {
    const column = columns.find(({ id }) => id !== undefined && id === condition.columnId);
    if (!column || condition.operator === 'selected-notselected') return [];
    const opposite = OPPOSITES.get(condition.operator);
    const typed = { ...column, filterType: column.filterType ?? condition.filterType };
    const test = positiveTest(
      typed,
      condition,
      opposite ?? condition.operator,
      shown && (() => shown(column)),
    );
    return opposite ? (item, index) => !test(item, index) : test;
  });
  return (item, index) => tests.every((test) => test(item, index));
}
