// The order of rows: numbers before texts, texts without regard to case, and empty values last in both directions.
import { type Column, fieldReader, type Row } from '../columns/column';

export type SortColumn = Pick<Column, 'field' | 'sortFunction'>;

export function sortKeyOf(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  // No number begins with a letter, and reading a text as one is slow.
  const number = /^[a-z]/i.test(value) ? Number.NaN : Number(value);
  return Number.isFinite(number) && value.trim() ? number : value.toUpperCase();
}

function keyReader({ field, sortFunction }: SortColumn): (row: Row) => unknown {
  const read = fieldReader(field);
  return sortFunction ? (row) => sortFunction(read(row)) ?? '' : (row) => sortKeyOf(read(row));
}

const compare = (x: unknown, y: unknown): number =>
  (x as number) > (y as number) ? 1 : (y as number) > (x as number) ? -1 : 0;

function compareKeys(x: unknown, y: unknown, direction: number): number {
  if (x === '' || y === '') return Number(x === '') - Number(y === '');
  if (typeof x === typeof y) return direction * compare(x, y);
  if (typeof x === 'number' && typeof y === 'string') return -direction;
  if (typeof x === 'string' && typeof y === 'number') return direction;
  return direction * compare(String(x).toLowerCase(), String(y).toLowerCase());
}

export function rowComparison(column: SortColumn, isAscending = true): (one: Row, other: Row) => number {
  const key = keyReader(column);
  return (one, other) => compareKeys(key(one), key(other), isAscending ? 1 : -1);
}

interface Keyed {
  row: Row;
  key: unknown;
}

/** Sorts in place, as `rowComparison` would, but works each key out once. Rows with equal keys keep their order. */
export function sortRows(rows: Row[], column: SortColumn, isAscending = true): void {
  const read = keyReader(column);
  const [filled, empty]: [Keyed[], Keyed[]] = [[], []];
  for (const row of rows) {
    const key = read(row);
    (key === '' ? empty : filled).push({ row, key });
  }
  // Dates compare several times slower than their numbers.
  if (filled.every(({ key }) => key instanceof Date)) for (const each of filled) each.key = Number(each.key);
  filled.sort(comparisonFor(filled, isAscending ? 1 : -1));
  filled.concat(empty).forEach(({ row }, index) => {
    rows[index] = row;
  });
}

/** Most columns hold only texts or only numbers, which need none of the rules for mixed kinds. */
function comparisonFor(keyed: readonly Keyed[], direction: number): (one: Keyed, other: Keyed) => number {
  if (keyed.every(({ key }) => typeof key === 'string'))
    return ({ key: x }, { key: y }) => ((x as string) < (y as string) ? -direction : x === y ? 0 : direction);
  if (keyed.every(({ key }) => typeof key === 'number'))
    return ({ key: x }, { key: y }) => direction * ((x as number) - (y as number));
  return (one, other) => compareKeys(one.key, other.key, direction);
}
