import type { BaseDataPagingOptions, BaseDataQuerySpec } from '../../common/records/baseData';

/** A piece of a statement and the values of its placeholders. */
export type Part = readonly [sql: string, ...values: unknown[]];

/** The values of a row's order terms. */
type Key = readonly unknown[];

/** SQLite sorts every number and every text between these two: minus infinity and the empty blob. */
const LOWEST = '-9e999';
const HIGHEST = "x''";

export interface Page {
  /** The row's key, selected as "SearchColumn": it leads to the rows after this one. */
  readonly key: string;
  readonly conditions: readonly Part[];
  readonly order: string;
}

/**
 * Describes one page of a list. Its order knows no two equal rows: first come the wanted columns, then all that is selected. So
 * the rows after a certain one are the same each time, however many share its name.
 */
export function pageOf(spec: BaseDataQuerySpec, options: BaseDataPagingOptions): Page | undefined {
  const { orderByColumns = [], searchByColumns = [], columnSelections = [] } = spec;
  const { pageSize = 0, searchString, concatString = ' - ' } = options;
  const [first] = orderByColumns;
  if (pageSize <= 0 || !first) return undefined;

  const wanted = options.orderByWithOneColumnOnly ? [first] : orderByColumns;
  const selected = columnSelections.map((column) => `ifnull(${column},'')`);
  const terms = [...wanted.map((column) => `${column} COLLATE NOCASE`), ...selected];
  const isAscending = options.overrideOrderBy || (spec.orderByAsc ?? true);
  const direction = isAscending ? 'ASC' : 'DESC';

  const lastKey = options.scrollTop ? options.startIdentifier : options.endIdentifier;
  const after = lastKey ? (JSON.parse(lastKey) as Key) : undefined;
  return {
    key: `json_array(${[...wanted, ...selected].join()}) AS SearchColumn`,
    conditions: [
      // Rows without a name are not offered.
      ...(orderByColumns.length > 1
        ? orderByColumns.map((column): Part => [`${column} IS NOT NULL`])
        : [[`${first} <> ''`] satisfies Part]),
      indexRange(first, isAscending, after),
      ...(after ? [rowsAfter(after, terms, isAscending)] : []),
      ...(searchString ? [search(searchString, orderByColumns, concatString, searchByColumns)] : []),
    ],
    order: `ORDER BY ${terms.map((term) => `${term} ${direction}`).join()} LIMIT ${Math.trunc(pageSize) - (options.withFirstItemBlank ? 1 : 0)}`,
  };
}

/**
 * Bounds the first order column on both sides, which leaves out no row of the page. Without both bounds the planner
 * may pass over the column's index and sort the whole table: on the first page, and on every page of a wide list.
 */
function indexRange(column: string, isAscending: boolean, after?: Key): Part {
  const between = `${column} COLLATE NOCASE BETWEEN`;
  if (!after) return [`${between} ${LOWEST} AND ${HIGHEST}`];
  return [isAscending ? `${between} ? AND ${HIGHEST}` : `${between} ${LOWEST} AND ?`, after[0]];
}

/** Selects the rows that come behind a key. */
const rowsAfter = (key: Key, terms: readonly string[], isAscending: boolean): Part => [
  `(${terms.join()}) ${isAscending ? '>' : '<'} (${terms.map(() => '?').join()})`,
  ...key,
];

/** Looks for a text in what the row is shown by, and in the further columns. */
function search(text: string, shown: readonly string[], separator: string, others: readonly string[]): Part {
  const pattern = containsPattern(text);
  const like = (column: string): string => `${column} LIKE ? ESCAPE '\\'`;
  return [
    `( ${[shown.join(' || ? || '), ...others].map(like).join(' OR ')} )`,
    ...shown.slice(1).map(() => separator),
    pattern,
    ...others.map(() => pattern),
  ];
}

/** Makes the pattern for `LIKE ? ESCAPE '\'` that finds the text anywhere, its wildcards taken literally. */
export function containsPattern(text: string): string {
  return `%${text.replace(/[\\%_]/g, '\\$&')}%`;
}
