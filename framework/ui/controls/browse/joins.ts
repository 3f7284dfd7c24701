import type { BaseDataQuerySpec } from '../../../common/records/baseData';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { listOf } from '../recordValues';

const JOIN_TYPES: Readonly<Record<string, string>> = { Join: 'JOIN', LeftJoin: 'LEFT OUTER JOIN' };
const kindOf = (data: UserDefinedData): string => (data.Join ? 'Join' : 'LeftJoin');

export const hasJoins = (data: UserDefinedData): boolean => Boolean(data.Join || data.LeftJoin);

/** The joins of a browse field: a pair of columns for each table after the first. */
export function joinsOf(data: UserDefinedData): Pick<BaseDataQuerySpec, 'propertiesToJoinOn' | 'joinTypes'> {
  const pairs = data[kindOf(data)];
  if (!Array.isArray(pairs)) return {};
  const kinds = data.JoinType ? listOf(data.JoinType) : pairs.map(() => kindOf(data));
  return {
    propertiesToJoinOn: pairs.map(listOf),
    joinTypes: kinds.flatMap((kind) => JOIN_TYPES[kind] ?? []),
  };
}

/**
 * The second copy of a table, joined to the result: `{ "LeftJoin": "Equipment", "Alias": "Parent", "On":
 * "Parent.PrimaryKey=Equipment.ParentID" }`. `Tbl` names the copied table where it is another than the one in `On`.
 */
export function selfJoinOf({ SelfJoin }: UserDefinedData): BaseDataQuerySpec['selfJoin'] {
  if (!SelfJoin) return undefined;
  const join: UserDefinedData = Object(SelfJoin);
  const [table, filters] = [String(join[kindOf(join)]), String(join.On)];
  return {
    joinType: JOIN_TYPES[kindOf(join)] ?? '',
    tbl: String(join.Tbl ?? table),
    alias: String(join.Alias),
    filters,
    columnsFromJoinStatement: filters.split(/[ =]/).filter((piece) => piece.startsWith(`${table}.`)),
  };
}
