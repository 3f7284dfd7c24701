import { columnValue } from '../../../common/entities/entityMaps';
import { readingDate } from '../../../common/entities/readingDate';
import { DetailStore } from '../../../stores/DetailStore';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';

/** Gives the date of a meter's reading that is entered in the form. A date that was entered itself stays. */
export function dateOfReading(columnName: string, value: unknown): ColumnUpdate[] {
  const dated = readingDate(columnName, value);
  if (!dated || DetailStore.isOwnEntry(dated.column)) return [];
  const before = columnValue(DetailStore.getEntities(), dated.column);
  return [{ ColumnName: dated.column, Value: dated.date ?? before }];
}
