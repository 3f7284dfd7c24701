import type { BaseDataPagingOptions, BaseDataQuerySpec } from '../../common/records/baseData';
import { type Condition, containsText } from '../../common/utils/containsText';

/** The values of a row's order terms. */
type Key = readonly unknown[];

/** SQLite sorts every number and every text between these two: minus infinity and the empty blob. */
const LOWEST = '-9e999';
const HIGHEST = "x''";

export interface Page {
  /** The row's key, selected as "SearchColumn": it leads to the rows after this one. */
  readonly key: string;
  /** The page's rows, from one range after the other: the conditions of each. */
  readonly ranges: readonly (readonly Condition[])[];
  readonly order: string;
  readonly limit: string;
}

const orEmpty = (column: string): string => `ifnull(${column},'')`;

/**
 * Describes one page of a list. Its order knows no two equal rows: first come the wanted columns, then all that is selected. So
 * the rows after a certain one are the same each time, however many share its name. A missing value counts as empty.
 */
export function pageOf(spec: BaseDataQuerySpec, options: BaseDataPagingOptions): Page | undefined {
  const { orderByColumns = [], searchByColumns = [], columnSelections = [] } = spec;
  const { pageSize = 0, searchString, concatString = ' - ' } = options;
  const [first] = orderByColumns;
  if (pageSize <= 0 || !first) return undefined;

  const others = options.orderByWithOneColumnOnly ? [] : orderByColumns.slice(1);
  const selected = columnSelections.map(orEmpty);
  const terms = [first, ...others.map(orEmpty)].map((column) => `${column} COLLATE NOCASE`).concat(selected);
  const isAscending = options.overrideOrderBy || (spec.orderByAsc ?? true);
  const direction = isAscending ? 'ASC' : 'DESC';

  const lastKey = options.scrollTop ? options.startIdentifier : options.endIdentifier;
  const after = lastKey ? (JSON.parse(lastKey) as Key) : undefined;
  const shared: Condition[] = [
    // Rows without any name are not offered.
    [`(${orderByColumns.map((column) => `${column} <> ''`).join(' OR ')})`],
    ...[searchString ?? []]
      .flat()
      .filter(Boolean)
      .map((text) => search(text, orderByColumns, concatString, searchByColumns)),
  ];
  const named = (key?: Key): Condition[] => [
    indexRange(first, isAscending, key),
    ...(key ? [rowsAfter(key, terms, isAscending)] : []),
    ...shared,
  ];
  // An index gives the values of a column in order, or the rows that have none: never both at once.
  const nameless = (key?: Key): Condition[] => [
    [`${first} IS NULL`],
    ...(key ? [rowsAfter(key.slice(1), terms.slice(1), isAscending)] : []),
    ...shared,
  ];
  const inOrder = isAscending ? [nameless, named] : [named, nameless];
  const started = after && inOrder.indexOf(after[0] === null ? nameless : named);
  const ranges = inOrder.slice(started).map((range, place) => range(place === 0 ? after : undefined));
  return {
    key: `json_array(${[first, ...others.map(orEmpty), ...selected].join()}) AS SearchColumn`,
    // Where one column alone names the rows, none without it is offered.
    ranges: orderByColumns.length > 1 ? ranges : [named(after)],
    order: `ORDER BY ${terms.map((term) => `${term} ${direction}`).join()}`,
    limit: `LIMIT ${Math.trunc(pageSize) - (options.withFirstItemBlank ? 1 : 0)}`,
  };
}

/**
 * Bounds the first order column on both sides, which leaves out only the rows without a value there. Without both
 * bounds the planner may pass over the column's index and sort the whole table: on the first page, and on every page of
 * a wide list.
 */
function indexRange(column: string, isAscending: boolean, after?: Key): Condition {
  const between = `${column} COLLATE NOCASE BETWEEN`;
  if (!after) return [`${between} ${LOWEST} AND ${HIGHEST}`];
  return [isAscending ? `${between} ? AND ${HIGHEST}` : `${between} ${LOWEST} AND ?`, after[0]];
}

/** Selects the rows that come behind a key. */
const rowsAfter = (key: Key, terms: readonly string[], isAscending: boolean): Condition => [
  `(${terms.join()}) ${isAscending ? '>' : '<'} (${terms.map(() => '?').join()})`,
  ...key,
];

/** Looks for a text in what the row is shown by, and in the further columns. */
function search(
  text: string,
  shown: readonly string[],
  separator: string,
  others: readonly string[],
): Condition {
  const name = `(${shown.map(orEmpty).join(' || ? || ')})`;
  const [sql, pattern] = containsText(name, text);
  const found = others.map((column) => containsText(column, text));
  return [
    `( ${[sql, ...found.map(([condition]) => condition)].join(' OR ')} )`,
    ...shown.slice(1).map(() => separator),
    pattern,
    ...found.flatMap(([, ...values]) => values),
  ];
}
