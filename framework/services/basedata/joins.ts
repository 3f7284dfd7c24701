import type { BaseDataQuerySpec } from '../../common/records/baseData';

export interface Column {
  readonly table: string;
  readonly column: string;
}
interface Join {
  readonly type: string;
  readonly table: string;
  readonly left: Column;
  readonly right: Column;
}

/** Splits "Table.Column"; a plain "Column" belongs to the table that is given. */
export function columnOf(name: string, table = ''): Column {
  const point = name.indexOf('.');
  return point > 0 ? { table: name.slice(0, point), column: name.slice(point + 1) } : { table, column: name };
}

/** Says whether a side of a join stands for the signed-in user's key: "CURRENT_USER" or "CURRENT_USER.PrimaryKey". */
export const isCurrentUser = ({ table, column }: Column): boolean =>
  /CURRENT_USER/i.test(`${table}.${column}`);

/**
 * Lists the joins of a query. There are none unless each table after the first has its entry of columns and its kind of
 * join; an entry that is no pair joins nothing.
 */
export function joinsOf({
  tablesToJoin,
  propertiesToJoinOn = [],
  joinTypes = [],
}: BaseDataQuerySpec): Join[] {
  const tables = [tablesToJoin].flat();
  const others = tables.slice(1);
  if (propertiesToJoinOn.length !== others.length || joinTypes.length !== others.length) return [];
  return others.flatMap((table, index) => {
    const [left, right, ...more] = propertiesToJoinOn[index] ?? [];
    if (left === undefined || right === undefined || more.length) return [];
    return {
      type: joinTypes[index] ?? '',
      table,
      left: columnOf(left, tables[index]),
      right: columnOf(right, table),
    };
  });
}

/** Lists the columns of tables that a query's joins compare. */
export const joinedColumnsOf = (spec: BaseDataQuerySpec): Column[] =>
  joinsOf(spec)
    .flatMap(({ left, right }) => [left, right])
    .filter((side) => !isCurrentUser(side));
