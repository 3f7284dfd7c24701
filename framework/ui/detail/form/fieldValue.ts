import { EntityUtils } from '../../../common/entities/EntityUtils';
import {
  columnValue,
  convertIfColumnNameIsPrimaryKey,
  splitColumnName,
} from '../../../common/entities/entityMaps';
import type { EntityMap, EntityRecord } from '../../../common/records/uploads';
import type { Changes } from '../../../stores/detail/deltaMap';
import { writeNote } from '../../../stores/detail/notebooks';
import type { FieldDescriptor, FieldProps } from '../formTypes';

const NO_CODES: readonly EntityRecord[] = [];

/** The codes that a field offers, out of the form's code lists by upper-case id. */
export const codesOf = (
  { codeGroupId }: FieldDescriptor,
  codeGroups: Readonly<Record<string, readonly EntityRecord[]>> | null,
): readonly EntityRecord[] => (codeGroupId && codeGroups?.[codeGroupId]) || NO_CODES;

/** The other application's notes: the loaded list with what was typed, chapter by chapter where there are codes. */
function notesWithChanges(notes: unknown, key: string, changes: Changes, codes: readonly EntityRecord[]) {
  const keys = codes.length ? codes.map(({ PrimaryKey }) => `${key}.${PrimaryKey}`) : [key];
  return keys
    .filter((each) => Object.hasOwn(changes, each))
    .reduce<unknown>((list, each) => writeNote(list, each, changes[each]), Array.isArray(notes) ? notes : []);
}

/** What a field shows: the loaded value, and the same with its pending change. A change to null counts. */
export function fieldValue(
  { columnName }: FieldDescriptor,
  loaded: EntityMap,
  changes: Changes,
  codes: readonly EntityRecord[] = NO_CODES,
): Pick<FieldProps, 'value' | 'initialValue'> {
  const [table, column] = splitColumnName(columnName);
  if (!column) return { value: null, initialValue: null };
  const key = convertIfColumnNameIsPrimaryKey(columnName);
  if (EntityUtils.isHuxNotebook(table)) {
    const notes = loaded[table] ?? null;
    return { value: notesWithChanges(notes, key, changes, codes), initialValue: notes };
  }
  const initialValue = loaded[table]?.[column] ?? columnValue(loaded, columnName);
  return { value: Object.hasOwn(changes, key) ? changes[key] : initialValue, initialValue };
}
