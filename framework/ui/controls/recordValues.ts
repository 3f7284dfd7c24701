import { splitColumnName } from '../../common/entities/entityMaps';
import type { EntityMap } from '../../common/records/uploads';
import { isNumeric } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import type { BrowseEntry, ColumnUpdate } from '../kit/fields/fieldTypes';

/** A key of a definition that holds one text or a list of them; a missing one is an empty list. */
export const listOf = (value: unknown): string[] =>
  StringUtils.isNull(value) ? [] : [value].flat().map(String);

/** A record and a table may spell the same key as 6 and "6", or in another letter case. */
export const isSameKey = (a: unknown, b: unknown): boolean =>
  StringUtils.equalsIgnoreCase(String(a ?? ''), String(b ?? ''));

/** Whether a field shows this entry already: picking it again changes nothing. */
export const isChosen = ({ item, value }: BrowseEntry, shown: unknown): boolean =>
  isSameKey(value, shown) || (!item && StringUtils.isNullOrEmptyOrNULLString(shown));

/** The ways in which the base data may hold a value. Its columns have no types, so "6" does not find 6. */
export function spellingsOf(value: unknown): (string | number)[] {
  const text = String(value);
  if (StringUtils.isGUID(value)) return [text.toUpperCase(), text.toLowerCase()];
  return isNumeric(text) && String(Number(text)) === text ? [text, Number(text)] : [text];
}

/** The value of the empty entry of a list: 0 where its keys are numbers. */
export const emptyKeyLike = (key: unknown): 0 | null => (typeof key === 'number' ? 0 : null);

/** Leaves out what the record holds already and, unless they may overwrite them, the updates of columns that are filled. */
export const newsOf = (
  updates: readonly ColumnUpdate[],
  record: EntityMap,
  mayOverwrite: (update: ColumnUpdate) => boolean,
): ColumnUpdate[] =>
  updates.filter((update) => {
    const [table, column] = splitColumnName(update.ColumnName);
    const present = record[table]?.[column];
    const isEmpty = StringUtils.isNullOrEmptyOrNULLString(present);
    return !isSameKey(present, update.Value) && (isEmpty || mayOverwrite(update));
  });

/**
 * Empties the columns that still hold what a row has given them. What was typed over it is the technician's, and stays
 * when the row goes.
 */
export const takingBack = (given: readonly ColumnUpdate[], record: EntityMap): ColumnUpdate[] =>
  given.flatMap(({ ColumnName, Value }) => {
    const [table, column] = splitColumnName(ColumnName);
    const present = record[table]?.[column];
    return present && isSameKey(present, Value) ? clearing(record, ColumnName) : [];
  });

/** The update that empties a column; none where the record lacks it. */
export function clearing(record: EntityMap, columnName: string): ColumnUpdate[] {
  const [table, column] = splitColumnName(columnName);
  const value = record[table]?.[column];
  return value === undefined ? [] : [{ ColumnName: columnName, Value: emptyKeyLike(value) }];
}
