import { isDateField } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { convertIfColumnNameIsPrimaryKey, convertMapToEntityAll } from '../../common/entities/entityMaps';
import { mapFilterRowValues } from '../../common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import type { EntityMap } from '../../common/records/uploads';

/** The row with its dates in epoch ms, as records have them. */
export function withEpochTimes(row: FilterRow, layout: FilterLayoutResponse): FilterRow {
  const dates = layout.ColumnList.filter(({ FilterFieldType }) => isDateField(FilterFieldType));
  const Row = row.Row.map((cell) => {
    const isDate = dates.some(({ ColumnOrder }) => ColumnOrder === cell.ColumnOrder);
    if (!isDate || typeof cell.Value !== 'string') return cell;
    return { ...cell, Value: DateUtils.utcDateTimeToEpochTime(cell.Value) || null };
  });
  return { ...row, Row };
}

/** The records that a row of a list of inspection tasks shows, by table. */
export function recordsOfRow(row: FilterRow, layout: FilterLayoutResponse): EntityMap {
  const values = Object.entries(mapFilterRowValues(layout, row));
  return convertMapToEntityAll(
    Object.fromEntries(values.map(([name, value]) => [convertIfColumnNameIsPrimaryKey(name), value])),
  );
}
