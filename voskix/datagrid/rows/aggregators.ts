import { numberUtils } from '../../core/numbers';
import { type Column, fieldReader, type Row } from '../columns/column';

/** Adds without the noise of binary fractions: 0.1 and 0.2 give 0.3. */
export function add(sum: number, value: number): number {
  const places = Math.max(numberUtils.decimalPlaces(sum), numberUtils.decimalPlaces(value));
  return Number((sum + value).toFixed(Math.min(places, 100)));
}

export const aggregators = {
  /** The totals of the rows that pass, as a row: each stands under the field of its column. */
  aggregate(rows: readonly Row[], columns: readonly Column[]): Row {
    const totals: Row = {};
    for (const { aggregator, field } of columns) {
      if (aggregator !== 'sum' || !field) continue;
      const read = fieldReader(field);
      const steps = field.split('.');
      let record = totals;
      for (const step of steps.slice(0, -1)) {
        if (!Object.hasOwn(record, step)) record[step] = {};
        record = record[step] as Row;
      }
      record[steps.at(-1) ?? field] = rows.reduce(
        (sum, row) => (row._isFilteredOut ? sum : add(sum, Number(read(row)) || 0)),
        0,
      );
    }
    return totals;
  },
};
