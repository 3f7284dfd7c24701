import { EntityUtils } from '../../common/entities/EntityUtils';
import { splitColumnName } from '../../common/entities/entityMaps';
import type { EntityMap } from '../../common/records/uploads';
import { writeNote } from './notebooks';

/** What was entered in a form and is not saved yet, by "Table.Column". */
export type Changes = Readonly<Record<string, unknown>>;

/**
 * A copy of the record with the changes in it. One of a column or table that the record lacks adds that, if the form
 * has a place for the table.
 */
export function applyChanges(
  entities: EntityMap,
  changes: Changes,
  hasPlace: (table: string) => boolean,
): EntityMap {
  const changed = structuredClone(entities);
  for (const [key, value] of Object.entries(changes)) {
    const [table, column] = splitColumnName(key);
    // A form names its fields freely, also by what every object has.
    if (!column || table in Object.prototype || !hasPlace(table)) continue;
    if (EntityUtils.isHuxNotebook(table)) {
      changed[table] = writeNote(changed[table], key, value);
      continue;
    }
    const record = { ...changed[table], [column]: value };
    if (column === 'PrimaryKey' && Object.hasOwn(record, 'WarehouseID')) record.WarehouseID = value;
    changed[table] = record;
  }
  return changed;
}

/** Does the change make a difference to the loaded record? A column that it lacks is empty. */
export function isRealChange(entities: EntityMap, key: string, value: unknown): boolean {
  const [table, column] = splitColumnName(key);
  return EntityUtils.isHuxNotebook(table) || !isSame(entities[table]?.[column], value);
}

/** The server's 5 and a typed "5" are the same; a quantity of 0 that was emptied is not. */
function isSame(loaded: unknown, entered: unknown): boolean {
  const [a, b] = [loaded ?? '', entered ?? ''];
  if (typeof a === typeof b || a === '' || b === '') return a === b;
  return Number(a) === Number(b);
}
