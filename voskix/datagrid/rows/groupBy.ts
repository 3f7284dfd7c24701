// Groups of rows, and the reducers that make group records of them.
import { equals } from '../../core/objects';
import { parseNumber } from '../../locale/parseNumber';
import { fieldValue, type Row } from '../columns/column';
import { add } from './aggregators';

export interface Group extends Row {
  key: Row;
  values: Row[];
}
type Reducer<Extra> = (group: Group, extra: Extra) => Row;
type Member<Extra> = (rows: readonly Row[], fields: readonly string[], extra?: Extra) => Row[];
interface ListOptions {
  list: readonly string[];
  exclude?: string;
}

const read = (row: Row, field: string): unknown =>
  field in row || !field.includes('.') ? row[field] : fieldValue(row, field);

/** Whether a row belongs to a group's record. */
export const belongsTo = (group: Row, row: Row, fields: readonly string[]): boolean =>
  fields.every((field) =>
    equals(group[field] ?? (group.key as Row | undefined)?.[field] ?? '', read(row, field) ?? ''),
  );

/** A text that equal values share, so that only a few keys have to be compared with a row's. */
const hashOf = (value: unknown): string =>
  value instanceof Date ? String(value.getTime()) : typeof value === 'object' ? '' : String(value);

/** The groups in the order of their first rows. Each row gets its index as `idx`. */
function groupsOf(rows: readonly Row[], fields: readonly string[]): Group[] {
  const groups: Group[] = [];
  const byHash = new Map<string, Group[]>();
  for (const [index, row] of rows.entries()) {
    const hash = fields.map((field) => hashOf(read(row, field))).join();
    const alike = byHash.get(hash) ?? [];
    let group = alike.find(({ key }) => fields.every((field) => equals(key[field], read(row, field))));
    if (!group) {
      group = { key: Object.fromEntries(fields.map((field) => [field, read(row, field)])), values: [] };
      byHash.set(hash, [...alike, group]);
      groups.push(group);
    }
    row.idx = index;
    group.values.push(row);
  }
  return groups;
}

const member =
  <Extra>(reduce: Reducer<Extra | undefined>): Member<Extra> =>
  (rows, fields, extra) =>
    groupsOf(rows, fields).map((group) => reduce(group, extra));

/** What a field holds in those of a group's rows that pass, without the empty ones. */
const presentIn = (rows: readonly Row[], field: string): unknown[] =>
  rows
    .flatMap((row) => (row._isFilteredOut ? [] : read(row, field)))
    .filter((each) => String(each ?? '').trim() !== '');
/** The numbers among them, also as somebody types them: "2,5". The others are remarks, such as "ill" in the place of a mark. */
export const numbersIn = (rows: readonly Row[], field = ''): number[] =>
  presentIn(rows, field)
    .map((each) => (Number.isNaN(Number(each)) ? parseNumber(String(each), { allowUnit: false }) : each))
    .map(Number)
    .filter((each) => !Number.isNaN(each));

/** Gives a group one figure, worked out from the numbers of a field. */
const figure =
  (name: string, compute: (numbers: number[]) => number): Reducer<string | undefined> =>
  ({ key, values }, field) => ({ ...key, values, [name]: compute(numbersIn(values, field)) });

const sumOf = (numbers: readonly number[]): number => numbers.reduce(add, 0);

function listed(row: Row, { list, exclude }: ListOptions = { list: [] }): Row[] {
  if (exclude && row[exclude]) return [];
  return list.filter((key) => row[key]).map((key) => ({ value: row[key], key }));
}

export const FIGURES = {
  none: ({ key, values }: Group): Row => ({ ...key, values }),
  sum: figure('sum', sumOf),
  max: figure('max', (numbers) => numbers.reduce((most, each) => Math.max(most, each), -Infinity)),
  min: figure('min', (numbers) => numbers.reduce((least, each) => Math.min(least, each), Infinity)),
  avg: figure('avg', (numbers) => sumOf(numbers) / numbers.length),
  count: ({ key, values }: Group, field = ''): Row => ({
    ...key,
    values,
    count: presentIn(values, field).length,
  }),
};
export const withList = ({ key, values }: Group, options?: ListOptions): Row => ({
  ...key,
  values,
  list: values.map((row) => listed(row, options)),
});

const MEMBERS = {
  none: member(FIGURES.none),
  sum: member(FIGURES.sum),
  max: member(FIGURES.max),
  min: member(FIGURES.min),
  avg: member(FIGURES.avg),
  count: member(FIGURES.count),
  list: member<ListOptions>(withList),
};

/** Groups rows by fields. Its members also reduce each group to a record. */
export const groupBy = Object.assign(groupsOf, MEMBERS, {
  /** Adds a member, whose reducer gets each group and the member's third argument. */
  register<Extra>(name: string, reduce: Reducer<Extra | undefined>): void {
    Object.defineProperty(groupsOf, name, { value: member(reduce), enumerable: true, configurable: true });
  },
});
