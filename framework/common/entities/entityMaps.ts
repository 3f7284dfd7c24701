import type { EntityMap, EntityRecord } from '../records/uploads';

/** The update's columns over those of the base. A column that is undefined says nothing, null is a value. */
export function mergeEntityMaps(
  base: EntityMap | null | undefined,
  update: EntityMap | null | undefined,
): EntityMap {
  const merged: EntityMap = { ...base };
  for (const [table, record] of Object.entries(update ?? {})) {
    merged[table] = mergeRecords(merged[table], record);
  }
  return merged;
}

export function mergeRecords(base: EntityRecord | undefined, update: EntityRecord | undefined): EntityRecord {
  const said = Object.entries(update ?? {}).filter(([, value]) => value !== undefined);
  return { ...base, ...Object.fromEntries(said) };
}

/** The reference with the override's values, in those tables and columns only that the reference holds. */
export function mergeOnlyExistingPropertiesOfReferenceMap(
  reference: EntityMap,
  override: EntityMap,
): EntityMap {
  return Object.fromEntries(
    Object.entries(reference).map(([table, record = {}]) => {
      const known = Object.entries(override[table] ?? {}).filter(([column]) => Object.hasOwn(record, column));
      return [table, mergeRecords(record, Object.fromEntries(known))];
    }),
  );
}

/** {"Table.Column": value} as {Table: {Column: value}}. */
export function convertMapToEntityAll(flat: Readonly<Record<string, unknown>>): EntityMap {
  const entities: EntityMap = {};
  for (const [name, value] of Object.entries(flat)) {
    const [table, column] = splitColumnName(name);
    if (column) entities[table] = { ...entities[table], [column]: value };
  }
  return entities;
}

/** Gives the records without these columns, each named "Table.Column". */
export const withoutColumns = (entities: EntityMap, names: readonly string[]): EntityMap =>
  Object.fromEntries(
    Object.entries(entities).map(([table, record = {}]) => [
      table,
      Object.fromEntries(Object.entries(record).filter(([column]) => !names.includes(`${table}.${column}`))),
    ]),
  );

/** "ServiceLine.Qty" → ["ServiceLine", "Qty"]; a name without a point has no column. */
export function splitColumnName(name: string): [table: string, column: string] {
  const point = name.indexOf('.');
  return point < 0 ? [name, ''] : [name.slice(0, point), name.slice(point + 1)];
}

/** A list calls a table's own key "ServiceLine.ServiceLineID"; in the record it is "ServiceLine.PrimaryKey". */
export function convertIfColumnNameIsPrimaryKey(columnName: string): string {
  const [table, column] = splitColumnName(columnName);
  return column === `${table}ID` ? `${table}.PrimaryKey` : columnName;
}

/** The value of "Table.Column" in a record; null where the record lacks the table or the column. */
export function columnValue(entities: EntityMap, columnName: string): unknown {
  const [table, column] = splitColumnName(columnName);
  const [, keptAs] = splitColumnName(convertIfColumnNameIsPrimaryKey(columnName));
  return entities[table]?.[keptAs] ?? entities[table]?.[column] ?? null;
}
