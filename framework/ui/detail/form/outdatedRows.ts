import { columnValue, splitColumnName } from '../../../common/entities/entityMaps';
import type { DialogDefinition } from '../../../common/records/dialogs';
import type { EntityMap } from '../../../common/records/uploads';
import { DetailStore } from '../../../stores/DetailStore';
import { placeColumnsOf, rowColumnsOf } from '../../controls/browse/rowColumns';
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

/** What is said of a choice in a line: where it lies in the warehouse, or which piece of the item it is and how that is told. */
const saidOf = (choice: string): readonly string[] => {
  const [table, column] = splitColumnName(choice);
  if (column === 'WarehouseID') return [`${table}.WarehouseLocationID`];
  return choice === 'ServiceLine.ProductID'
    ? ['ServiceLine.SerialNumber', 'ServiceLine.ProductDescription', 'Product.LotControl']
    : [];
};

/**
 * Empties what was said of the choice before, unless the updates say it anew, or the technician has entered it in this edit. It
 * comes back with the choice that the record had.
 */
export const outdatedWords = (
  updates: readonly ColumnUpdate[],
  loaded: EntityMap,
  record: EntityMap,
): ColumnUpdate[] =>
  updates.flatMap(({ ColumnName: choice, Value: chosen }) => {
    if (isSameKey(chosen, columnValue(record, choice))) return [];
    const isBack = isSameKey(chosen, columnValue(loaded, choice));
    return saidOf(choice).flatMap((ColumnName) => {
      const isTold = updates.some((other) => other.ColumnName === ColumnName);
      const Value = isBack ? columnValue(loaded, ColumnName) : null;
      const isRight = columnValue(record, ColumnName) === Value;
      return isTold || isRight || DetailStore.isOwnEntry(ColumnName) ? [] : { ColumnName, Value };
    });
  });
