import { DateUtils } from '../../../common/dates/DateUtils';
import { columnValue, splitColumnName } from '../../../common/entities/entityMaps';
import { isNumeric } from '../../../common/utils/ParseUtils';
import { DetailStore } from '../../../stores/DetailStore';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';

/**
 * Dates a meter's reading as it is entered, also one that repeats the last: the date beside it is of the one before. A date
 * that was entered stays.
 */
export function dateOfReading(columnName: string, value: unknown): ColumnUpdate[] {
  const [table, column] = splitColumnName(columnName);
  const ColumnName = `${table}.LastMeterReadingDATE`;
  if (column !== 'LastMeterReadingValue' || DetailStore.isOwnEntry(ColumnName)) return [];
  const before = columnValue(DetailStore.getEntities(), ColumnName);
  return [{ ColumnName, Value: isNumeric(value) ? DateUtils.nowToEpochTime() : before }];
}
