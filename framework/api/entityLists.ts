import { TableIDs } from '../common/constants';
import type { EntityListItem, EntityMap, EntityRecord } from '../common/records/uploads';

type Table = keyof typeof TableIDs;

/** The records of these tables as a request for several takes them. A table without a record that has a key is left out. */
export const entityListOf = (entities: EntityMap, ...tables: readonly Table[]): EntityListItem[] =>
  tables.flatMap((table) => {
    const Value = entities[table];
    return Value?.PrimaryKey ? [{ TableID: TableIDs[table], Value }] : [];
  });

/** The list with further values in the records of one table. */
export const withValues = (
  list: readonly EntityListItem[],
  table: Table,
  valuesOf: (record: EntityRecord) => EntityRecord,
): EntityListItem[] =>
  list.map(({ TableID, Value }) => ({
    TableID,
    Value: TableID.toUpperCase() === TableIDs[table] ? { ...Value, ...valuesOf(Value) } : Value,
  }));

/** The list's records of one table, in its order. */
export const recordsOf = (list: readonly EntityListItem[], table: Table): EntityRecord[] =>
  list.filter(({ TableID }) => TableID.toUpperCase() === TableIDs[table]).map(({ Value }) => Value);
