import { DateUtils } from '../../../common/dates/DateUtils';
import { columnValue, splitColumnName } from '../../../common/entities/entityMaps';
import { DetailStore } from '../../../stores/DetailStore';
import { isRealChange } from '../../../stores/detail/deltaMap';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';

/** Dates a meter's reading as it is entered: the date beside it is of the one before. One that was entered stays. */
export function dateOfReading(columnName: string, value: unknown): ColumnUpdate[] {
  const [table, column] = splitColumnName(columnName);
  const ColumnName = `${table}.LastMeterReadingDATE`;
  if (column !== 'LastMeterReadingValue' || DetailStore.isOwnEntry(ColumnName)) return [];
  const loaded = DetailStore.getEntities();
  const isNew = isRealChange(loaded, columnName, value);
  return [{ ColumnName, Value: isNew ? DateUtils.nowToEpochTime() : columnValue(loaded, ColumnName) }];
}
