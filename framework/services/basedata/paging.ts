import type { BaseDataPagingOptions, BaseDataQuerySpec } from '../../common/records/baseData';

/** A piece of a statement and the values of its placeholders. */
export type Part = readonly [sql: string, ...values: unknown[]];

export interface Page {
  /** Selected as "SearchColumn": leads to the rows after this one. */
  readonly key: string;
  readonly conditions: readonly Part[];
  readonly order: string;
}

/**
 * One page of a list. Its order knows no two equal rows: first come the wanted columns, then all that is selected. So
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

  const after = options.scrollTop ? options.startIdentifier : options.endIdentifier;
  return {
    key: `json_array(${[...wanted, ...selected].join()}) AS SearchColumn`,
    conditions: [
      // Rows without a name are not offered.
      ...(orderByColumns.length > 1
        ? orderByColumns.map((column): Part => [`${column} IS NOT NULL`])
        : [[`${first} <> ''`] satisfies Part]),
      ...(after ? rowsAfter(after, first, terms, isAscending ? '>' : '<') : []),
      ...(searchString ? [search(searchString, orderByColumns, concatString, searchByColumns)] : []),
    ],
    order: `ORDER BY ${terms.map((term) => `${term} ${direction}`).join()} LIMIT ${Math.trunc(pageSize) - (options.withFirstItemBlank ? 1 : 0)}`,
  };
}

/** The first condition says nothing new, but an index can answer it. */
function rowsAfter(key: string, first: string, terms: readonly string[], sign: '>' | '<'): Part[] {
  const values = JSON.parse(key) as readonly unknown[];
  return [
    [`${first} ${sign}= ? COLLATE NOCASE`, values[0]],
    [`(${terms.join()}) ${sign} (${terms.map(() => '?').join()})`, ...values],
  ];
}

/** In the text that the row is shown by, or in one of the further columns. */
function search(text: string, shown: readonly string[], separator: string, others: readonly string[]): Part {
  const pattern = `%${text.replace(/[\\%_]/g, '\\$&')}%`;
  const like = (column: string): string => `${column} LIKE ? ESCAPE '\\'`;
  return [
    `( ${[shown.join(' || ? || '), ...others].map(like).join(' OR ')} )`,
    ...shown.slice(1).map(() => separator),
    pattern,
    ...others.map(() => pattern),
  ];
}
