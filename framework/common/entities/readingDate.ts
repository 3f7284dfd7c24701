import { DateUtils } from '../dates/DateUtils';
import { isNumeric } from '../utils/ParseUtils';
import { splitColumnName } from './entityMaps';

/**
 * Dates a meter's reading as it is entered, wherever that is, and also one that repeats the last: the date beside it is of the one
 * before. What is no reading has no date. Undefined for a value of any other column.
 */
export function readingDate(
  columnName: string,
  value: unknown,
): { readonly column: string; readonly date?: number } | undefined {
  const [table, name] = splitColumnName(columnName);
  if (name !== 'LastMeterReadingValue') return undefined;
  return {
    column: `${table}.LastMeterReadingDATE`,
    date: isNumeric(value) ? DateUtils.nowToEpochTime() : undefined,
  };
}
