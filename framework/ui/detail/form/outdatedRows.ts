import { columnValue, splitColumnName } from '../../../common/entities/entityMaps';
import type { DialogDefinition } from '../../../common/records/dialogs';
import type { EntityMap } from '../../../common/records/uploads';
import { isEntered, placeColumnsOf, rowColumnsOf } from '../../controls/browse/rowColumns';
import { isSameKey } from '../../controls/recordValues';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';
import type { FieldDescriptor } from '../formTypes';

/**
 * Empties what the record shows of a field's row when the updates make it another row: the stock of an item is none of the
 * warehouse that is picked next. Updates that know the new row say it themselves.
 */
export function outdatedRows(
  fields: readonly FieldDescriptor[],
  dialog: DialogDefinition,
  updates: readonly ColumnUpdate[],
  record: EntityMap,
): ColumnUpdate[] {
  const isMoved = (column: string): boolean =>
    updates.some(
      ({ ColumnName, Value }) => ColumnName === column && !isSameKey(Value, columnValue(record, column)),
    );
  const isOutdated = (column: string): boolean =>
    columnValue(record, column) !== null && !updates.some(({ ColumnName }) => ColumnName === column);
  return fields
    .flatMap(({ userDefinedData: data }) =>
      data && placeColumnsOf(data).some(isMoved) ? rowColumnsOf(data, dialog) : [],
    )
    .filter(isOutdated)
    .map((ColumnName) => ({ ColumnName, Value: null }));
}

/**
 * Empties the location in a warehouse when the updates choose another one, unless a field asks for it. It comes back with
 * the warehouse that the record had.
 */
export const outdatedLocations = (
  dialog: DialogDefinition,
  updates: readonly ColumnUpdate[],
  loaded: EntityMap,
  record: EntityMap,
): ColumnUpdate[] =>
  updates.flatMap((update) => {
    const [table, column] = splitColumnName(update.ColumnName);
    const ColumnName = `${table}.WarehouseLocationID`;
    const isTold = updates.some((other) => other.ColumnName === ColumnName);
    if (column !== 'WarehouseID' || isTold || isEntered(ColumnName, dialog)) return [];
    const isBack = isSameKey(update.Value, columnValue(loaded, update.ColumnName));
    const Value = isBack ? columnValue(loaded, ColumnName) : null;
    return columnValue(record, ColumnName) === Value ? [] : { ColumnName, Value };
  });
