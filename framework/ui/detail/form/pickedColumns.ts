import { FilterFieldTypes } from '../../../common/constants';
import { DateUtils } from '../../../common/dates/DateUtils';
import type { FilterColumn, FilterRow } from '../../../common/records/lists';
import type { EntityRecord } from '../../../common/records/uploads';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';

const DATE_TYPES: readonly number[] = [FilterFieldTypes.date, FilterFieldTypes.dateTime];

/** A row has its cells as a list, as the server sends it, or as members, as the cache keeps it. */
function cellOf(row: FilterRow | null, { ColumnOrder }: FilterColumn): unknown {
  const members: EntityRecord = { ...row };
  const cell = row?.Row?.find((one) => one.ColumnOrder === ColumnOrder);
  return cell?.Value ?? members[`ColumnOrder${ColumnOrder}`] ?? null;
}

/** What a browsed row writes into the record: its cells that belong to a table. No row empties them. */
export const pickedColumns = (columns: readonly FilterColumn[], row: FilterRow | null): ColumnUpdate[] =>
  columns
    .filter(({ ColumnName }) => ColumnName.includes('.'))
    .map((column) => {
      const cell = cellOf(row, column);
      const isDateText = typeof cell === 'string' && DATE_TYPES.includes(column.FilterFieldType);
      return {
        ColumnName: column.ColumnName,
        Value: isDateText ? DateUtils.utcDateTimeToEpochTime(cell) || null : cell,
      };
    });
