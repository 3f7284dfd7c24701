import type { EntityMap } from '../../../common/records/uploads';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';

/** Empties the number of the item that has failed if it is the machine's, and another item is entered. */
export function outdatedItemNumber(
  columnName: string,
  value: unknown,
  { ServiceAssignment: job }: EntityMap,
): ColumnUpdate[] {
  const number = job?.ItemCausingFailureSerialNumber;
  const isOther =
    columnName === 'ServiceAssignment.ItemCausingFailureProductNo' && value !== job?.EquipmentNumber;
  return isOther && number && number === job?.EquipmentSerialNumber
    ? [{ ColumnName: 'ServiceAssignment.ItemCausingFailureSerialNumber', Value: null }]
    : [];
}
