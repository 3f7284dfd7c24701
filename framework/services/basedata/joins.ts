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

/** "Table.Column" or, of a table that is known, "Column". */
export function columnOf(name: string, table = ''): Column {
  const point = name.indexOf('.');
  return point > 0 ? { table: name.slice(0, point), column: name.slice(point + 1) } : { table, column: name };
}

/** None at all unless each table after the first has its pair of columns and its kind of join. */
export function joinsOf({
  tablesToJoin,
  propertiesToJoinOn = [],
  joinTypes = [],
}: BaseDataQuerySpec): Join[] {
  const tables = [tablesToJoin].flat();
  const others = tables.slice(1);
  if (propertiesToJoinOn.length !== others.length || joinTypes.length !== others.length) return [];
  return others.map((table, index) => {
    const [left = '', right = ''] = propertiesToJoinOn[index] ?? [];
    return {
      type: joinTypes[index] ?? '',
      table,
      left: columnOf(left, tables[index]),
      right: columnOf(right, table),
    };
  });
}
