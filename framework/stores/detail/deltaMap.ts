import { EntityUtils } from '../../common/entities/EntityUtils';
import { splitColumnName } from '../../common/entities/entityMaps';
import type { EntityMap } from '../../common/records/uploads';
import { DialogLocalStorage } from '../../common/storage/DialogLocalStorage';
import { writeNote } from './notebooks';

/** What was entered in a form and is not saved yet, by "Table.Column". */
export type Changes = Readonly<Record<string, unknown>>;

/** Lies with the form's other state in local storage: every key press is safe there at once. */
export const deltaMap = {
  read: (dialogId: string | null): Changes =>
    DialogLocalStorage.getState(dialogId)?.deltaEntityValueMap ?? {},
  write: (dialogId: string | null, changes: Changes): void =>
    DialogLocalStorage.updateState(dialogId, { deltaEntityValueMap: changes }),
};

/** A copy of the record with the changes in it. Columns that the record lacks are no part of it. */
export function applyChanges(entities: EntityMap, changes: Changes): EntityMap {
  const changed = structuredClone(entities);
  for (const [key, value] of Object.entries(changes)) {
    const [table, column] = splitColumnName(key);
    const record = changed[table];
    if (!record) continue;
    if (EntityUtils.isHuxNotebook(table)) changed[table] = writeNote(record, key, value);
    else if (Object.hasOwn(record, column)) {
      record[column] = value;
      if (column === 'PrimaryKey' && Object.hasOwn(record, 'WarehouseID')) record.WarehouseID = value;
    }
  }
  return changed;
}

/** Does the change make a difference to the loaded record? */
export function isRealChange(entities: EntityMap, key: string, value: unknown): boolean {
  const [table, column] = splitColumnName(key);
  if (EntityUtils.isHuxNotebook(table)) return true;
  const record = entities[table];
  return record !== undefined && Object.hasOwn(record, column) && !isSame(record[column], value);
}

/** The server's 5 and a typed "5" are the same; a quantity of 0 that was emptied is not. */
function isSame(loaded: unknown, entered: unknown): boolean {
  const [a, b] = [loaded ?? '', entered ?? ''];
  if (typeof a === typeof b || a === '' || b === '') return a === b;
  return Number(a) === Number(b);
}
