import type { BaseDataQuerySpec } from '../../../common/records/baseData';
import type { EntityMap } from '../../../common/records/uploads';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { listOf } from '../recordValues';
import { columnsToRead, isColumnName, keyColumnOf } from './columns';
import { type Condition, inParentheses, joinedBy, oneOf } from './conditions';
import { joinsOf, selfJoinOf } from './joins';
import { multiFilter, recordFilter } from './recordFilter';
import { placeColumnsOf } from './rowColumns';

function allRowsQuery(data: UserDefinedData, moreColumns?: readonly string[]): BaseDataQuerySpec {
  const selfJoin = selfJoinOf(data);
  // The second copy of a table is joined last, when the rows have been searched, ordered and cut into pages.
  const isOfCopy = (column: string): boolean =>
    selfJoin !== undefined && column.startsWith(`${selfJoin.alias}.`);
  const inner = (columns: readonly string[]): string[] => columns.filter((column) => !isOfCopy(column));
  const columns = columnsToRead(data, moreColumns);
  // A row is named, and found, by all that the list shows of it, whatever column orders the list.
  const order = inner([...new Set([...listOf(data.OrderBy), ...listOf(data.Col)])].filter(isColumnName));
  return {
    distinct: true,
    tablesToJoin: listOf(data.Tbl),
    columnSelections: inner(columns),
    columnsForSelfJoin: columns.filter(isOfCopy),
    // Without an order there would be no pages.
    orderByColumns: order.length ? order : [keyColumnOf(data)],
    orderByAsc: data.OrderByAsc !== false,
    searchByColumns: inner(listOf(data.SearchCol)),
    ...joinsOf(data),
    selfJoin,
  };
}

/** The rows that a browse field offers for that record. */
export const listQuery = (
  data: UserDefinedData,
  record: EntityMap,
  moreColumns?: readonly string[],
): BaseDataQuerySpec => ({ ...allRowsQuery(data, moreColumns), multiFilters: recordFilter(data, record) });

/** The rows with this key, whether or not the list would offer them today. */
export const keyQuery = (data: UserDefinedData, value: unknown): BaseDataQuerySpec => ({
  ...allRowsQuery(data),
  multiFilters: oneOf(keyColumnOf(data), [value]),
});

/** The row that a field's value stands for. It never reads a whole table. */
export function currentRowQuery(data: UserDefinedData, record: EntityMap, value: unknown): BaseDataQuerySpec {
  const ofKey = keyQuery(data, value);
  const inPlace = placeColumnsOf(data).length ? multiFilter(data, record) : undefined;
  return inPlace ? { ...ofKey, multiFilters: inPlace } : ofKey;
}

/** Narrows a list to the rows that fulfil a condition of their own. */
export function narrowed(query: BaseDataQuerySpec, condition: Condition): BaseDataQuerySpec {
  const conditions = [query.multiFilters, condition].flatMap((each) => (each ? inParentheses(each) : []));
  return { ...query, multiFilters: joinedBy('AND', conditions) };
}
