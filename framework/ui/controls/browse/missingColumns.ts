import type { EntityMap } from '../../../common/records/uploads';
import { BaseDataDbService } from '../../../services/basedata/BaseDataDbService';
import { joinedColumnsOf } from '../../../services/basedata/joins';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { listOf } from '../recordValues';
import { columnsToRead } from './columns';
import { joinsOf } from './joins';
import { recordFilter } from './recordFilter';

/** The lists of a definition whose columns only show, order or find rows. A pick writes the same without them. */
const DISPENSABLE = ['Col', 'RequiredCol', 'OrderBy', 'SearchCol'] as const;

/** Lists the columns that a browse field reads and its tables lack. A table that is not on the device may still come. */
export async function missingColumnsOf(data: UserDefinedData, record: EntityMap): Promise<string[]> {
  const inFilter = recordFilter(data, record)?.filters.match(/\w+\.\w+/g) ?? [];
  const joined = joinedColumnsOf({ tablesToJoin: listOf(data.Tbl), ...joinsOf(data) });
  const inJoins = joined.map(({ table, column }) => `${table}.${column}`);
  const dispensable = DISPENSABLE.flatMap((key) => listOf(data[key]));
  const named = columnsToRead(data, [...dispensable, ...inFilter, ...inJoins]);
  const ofTables = listOf(data.Tbl).map(async (table) => {
    const known = (await BaseDataDbService.columnsOf(table)).map((name) => `${table}.${name}`.toLowerCase());
    const own = named.filter((column) => column.startsWith(`${table}.`) && /^\w+\.\w+$/.test(column));
    return known.length ? own.filter((column) => !known.includes(column.toLowerCase())) : [];
  });
  return (await Promise.all(ofTables)).flat();
}

/** The definition without the missing columns that it can spare. It stays whole when nothing would name its rows. */
export function withoutColumns(data: UserDefinedData, missing: readonly string[]): UserDefinedData {
  const rest = (key: string): string[] => listOf(data[key]).filter((column) => !missing.includes(column));
  if (!missing.length || !rest('Col').length) return data;
  const lists = DISPENSABLE.map((key) => [key, rest(key).length ? rest(key) : undefined]);
  return { ...data, ...Object.fromEntries(lists) };
}
