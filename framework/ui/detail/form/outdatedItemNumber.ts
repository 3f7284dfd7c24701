import type { EntityMap } from '../../../common/records/uploads';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';

/**
 * Empties the number of the item that has failed if it is the machine's, and another item is entered. A report for several
 * jobs shows none, but each of them has that of its machine.
 */
export function outdatedItemNumber(
  columnName: string,
  value: unknown,
  { ServiceAssignment: job }: EntityMap,
): ColumnUpdate[] {
  const number = job?.ItemCausingFailureSerialNumber;
  const isOther =
    columnName === 'ServiceAssignment.ItemCausingFailureProductNo' && value !== job?.EquipmentNumber;
  return isOther && (!number || number === job?.EquipmentSerialNumber)
    ? [{ ColumnName: 'ServiceAssignment.ItemCausingFailureSerialNumber', Value: null }]
    : [];
}
