/*
 * Assembles SQL as a list of parts, each a text followed by the values for its placeholders. Texts
 * and values are joined separately at the end but in the same order, which keeps each `?` with its
 * value. A page adds its key column, order, limit and one or more ranges of rows; a self-join
 * wraps the finished text and adds no values.
 */
import type { BaseDataPagingOptions, BaseDataQuerySpec } from '../../common/records/baseData';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import type { Condition } from '../../common/utils/containsText';
import { RequestError } from '../../core/errors';
import { isCurrentUser, joinsOf } from './joins';
import { pageOf } from './paging';

export interface Statement {
  readonly query: string;
  readonly values: readonly unknown[];
}

const aliasOf = (column: string): string => column.replace('.', '_');
const selected = (column: string): string => `${column} AS ${aliasOf(column)}`;

/** Builds the one SELECT that answers a form's description of what may be chosen. Values are bound, never written into it. */
export function buildQuery(spec: BaseDataQuerySpec, paging: BaseDataPagingOptions = {}): Statement {
  const { columnSelections = [], orderByColumns = [], multiFilters, selfJoin } = spec;
  const [firstTable] = [spec.tablesToJoin].flat();
  if (!firstTable) throw new RequestError('no query');
  const page = pageOf(spec, paging);
  const columns = [
    ...(page ? [page.key] : []),
    ...(columnSelections.length ? columnSelections.map(selected) : ['*']),
    ...(selfJoin?.columnsFromJoinStatement ?? []).map((column) => `${selected(column)}1`),
  ];
  // The brackets keep an OR inside the filters from reaching past the ANDs that join them to other
  // conditions.
  const filter: Condition[] = multiFilters?.filters
    ? [[`( ${multiFilters.filters} )`, ...multiFilters.values]]
    : [];
  const direction = (spec.orderByAsc ?? true) ? 'ASC' : 'DESC';
  const order = orderByColumns.map((column) => `${column} COLLATE NOCASE ${direction}`).join();

  const rowsOf = (conditions: readonly Condition[]): Condition[] => [
    [`${spec.distinct ? 'SELECT DISTINCT' : 'SELECT'} ${columns.join()} FROM ${firstTable}`],
    ...joinParts(spec),
    ...[...conditions, ...filter].map(
      ([sql, ...values], index): Condition => [`${index ? 'AND' : 'WHERE'} ${sql}`, ...values],
    ),
    [page ? `${page.order} ${page.limit}` : order && `ORDER BY ${order}`],
  ];
  // With two ranges and a limit of 30, each sub-query may give 30 rows, so the limit stands once
  // more at the end. Without a page the single range is empty and just the filters apply.
  const [range = [], ...more] = page?.ranges ?? [];
  // A sub-query keeps its order only with a limit of its own.
  const parts: Condition[] = more.length
    ? [
        ...[range, ...more].flatMap((each, place): Condition[] => [
          [place ? 'UNION ALL SELECT * FROM (' : 'SELECT * FROM ('],
          ...rowsOf(each),
          [')'],
        ]),
        [page?.limit ?? ''],
      ]
    : rowsOf(range);
  const query = parts.map(([sql]) => sql).join(' ');
  return {
    query: selfJoin ? joinedOnceMore(query, selfJoin, spec.columnsForSelfJoin) : query,
    values: parts.flatMap(([, ...values]) => values),
  };
}

function joinParts(spec: BaseDataQuerySpec): Condition[] {
  return joinsOf(spec).map(({ type, table, left, right }) => {
    // The user's key is bound as a value. Its `?` stands before those of the WHERE clause, so
    // `rowsOf` has to list the joins before the conditions.
    const start = `${type} ${table} ON ${left.table}.${left.column}=`;
    return isCurrentUser(right)
      ? [`${start}?`, UserLocalStorage.getCrmUserId() ?? '']
      : [`${start}${right.table}.${right.column}`];
  });
}

/** Uses the finished statement as a table, and joins one of its own tables to it under another name. */
function joinedOnceMore(
  query: string,
  {
    joinType,
    tbl,
    alias,
    filters,
    columnsFromJoinStatement = [],
  }: NonNullable<BaseDataQuerySpec['selfJoin']>,
  columnsForSelfJoin: readonly string[] = [],
): string {
  // "Equipment.City" in the filters becomes "TEMP.Equipment_City1", the name `buildQuery` gave
  // that column in the inner statement. Each column is replaced at its first occurrence only.
  const condition = columnsFromJoinStatement.reduce(
    (text, column) => text.replace(column, `TEMP.${aliasOf(column)}1`),
    filters,
  );
  const columns = ['TEMP.*', ...columnsForSelfJoin.map(selected)].join();
  return `SELECT ${columns} FROM ( ${query} ) TEMP ${joinType} ${tbl} AS ${alias} ON ${condition}`;
}
