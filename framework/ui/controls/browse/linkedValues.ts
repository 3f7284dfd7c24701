import { splitColumnName } from '../../../common/entities/entityMaps';
import type { EntityMap } from '../../../common/records/uploads';
import type { Changes } from '../../../stores/detail/deltaMap';
import type { BrowseEntry, ColumnUpdate, UserDefinedData } from '../../kit/fields/fieldTypes';
import { clearing, isSameKey, listOf } from '../recordValues';
import { isColumnName } from './columns';

/** A refused transaction that is being corrected: the record as it was sent, and what was changed since. */
export interface Correction {
  readonly loaded: EntityMap;
  readonly changes: Changes;
}

export function valueIn(record: EntityMap, columnName: string): unknown {
  const [table, column] = splitColumnName(columnName);
  return record[table]?.[column];
}

/** The column that an entry of `SetVal` takes its value from, and the one that it fills. */
const endsOf = (entry: string): readonly [source: string, target: string] => {
  const [source = '', target = source] = entry.split('=');
  return [source, target];
};
/** Whether a row that is picked in this field writes into that column. */
export const fills = (data: UserDefinedData | null, columnName: string): boolean =>
  listOf(data?.SetVal).some((entry) => endsOf(entry)[1] === columnName);

/**
 * What a picked row writes into the record; without a row, the same columns are emptied. An entry of `SetVal` is
 * "Source.Column=Target.Column", "constant=Target.Column", or one column that is both.
 */
export function linkedValues(
  data: UserDefinedData,
  item: BrowseEntry['item'],
  record: EntityMap,
  correction?: Correction,
): ColumnUpdate[] {
  const names = (key: string, target: string): boolean => listOf(data[key]).includes(target);

  function updateOf(entry: string): ColumnUpdate[] {
    const [source, target] = endsOf(entry);
    if (!record[splitColumnName(target)[0]] || (!item && names('OmitClr', target))) return [];
    if (correction && entry.includes('=') && names('UseEntityValOnLoad', target)) {
      const sent = valueIn(correction.loaded, target) ?? null;
      if (!Object.hasOwn(correction.changes, target)) return [{ ColumnName: target, Value: sent }];
      if (isSameKey(sent, correction.changes[target])) return [];
    }
    if (!item) return clearing(record, target);
    return [{ ColumnName: target, Value: isColumnName(source) ? (item[source] ?? null) : source }];
  }
  return listOf(data.SetVal)
    .flatMap(updateOf)
    .filter(
      ({ ColumnName, Value }) => (Value !== null && Value !== '') || !names('IgnoreNullOnSetVal', ColumnName),
    );
}
