import { columnValue } from '../../../common/entities/entityMaps';
import type { EntityMap } from '../../../common/records/uploads';
import { switchTableOf, switchUpdates } from '../../controls/choice/switchTable';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';
import type { FieldDescriptor } from '../formTypes';

/**
 * Empties the fields whose value is the key of a row in another table now, with what that row had filled: the place of a
 * customer is none of his machine.
 */
export function outdatedPlaces(
  fields: Iterable<FieldDescriptor>,
  before: EntityMap,
  after: EntityMap,
): ColumnUpdate[] {
  return [...fields].flatMap(({ columnName, userDefinedData: data }) => {
    const place = columnValue(before, columnName);
    if (!data?.Switch || !place || place !== columnValue(after, columnName)) return [];
    const table = switchTableOf(data, before);
    if (!table || table.name === switchTableOf(data, after)?.name) return [];
    return [
      { ColumnName: columnName, Value: null },
      ...switchUpdates(data, table.sources ?? [], null, after),
    ];
  });
}
