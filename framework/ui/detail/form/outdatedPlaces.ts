import { columnValue } from '../../../common/entities/entityMaps';
import type { EntityMap } from '../../../common/records/uploads';
import { switchTableOf, switchUpdates } from '../../controls/choice/switchTable';
import { takingBack } from '../../controls/recordValues';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';
import type { FieldDescriptor } from '../formTypes';

/**
 * Empties the fields whose value is the key of a row in another table now, with what that row has given to others: the
 * place of a customer is none of his machine. As long as nobody has read the row, all goes that it could have given.
 */
export function outdatedPlaces(
  fields: Iterable<FieldDescriptor>,
  before: EntityMap,
  after: EntityMap,
  givenBy: ReadonlyMap<string, readonly ColumnUpdate[]>,
): ColumnUpdate[] {
  return [...fields].flatMap(({ columnName, userDefinedData: data }) => {
    const place = columnValue(before, columnName);
    if (!data?.Switch || !place || place !== columnValue(after, columnName)) return [];
    const table = switchTableOf(data, before);
    if (!table || table.name === switchTableOf(data, after)?.name) return [];
    const given = givenBy.get(columnName);
    return [
      { ColumnName: columnName, Value: null },
      ...(given ? takingBack(given, after) : switchUpdates(data, table.sources ?? [], null, after)),
    ];
  });
}
