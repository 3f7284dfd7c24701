import { columnValue } from '../../../common/entities/entityMaps';
import type { DialogDefinition } from '../../../common/records/dialogs';
import type { EntityMap } from '../../../common/records/uploads';
import { placeColumnsOf, rowColumnsOf } from '../../controls/browse/rowColumns';
import { isSameKey } from '../../controls/recordValues';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';
import type { FieldDescriptor } from '../formTypes';

/**
 * Empties what the record shows of a field's row when the updates make it another row: the stock of an item is none of the
 * warehouse that is picked next. Updates that know the new row say it themselves.
 */
export function outdatedRows(
  fields: Iterable<FieldDescriptor>,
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
  return [...fields]
    .flatMap(({ userDefinedData: data }) =>
      data && placeColumnsOf(data).some(isMoved) ? rowColumnsOf(data, dialog) : [],
    )
    .filter(isOutdated)
    .map((ColumnName) => ({ ColumnName, Value: null }));
}
