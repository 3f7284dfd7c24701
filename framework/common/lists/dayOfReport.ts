import type { FilterRow } from '../records/lists';
import type { ColumnName } from '../records/tables';
import type { Layout } from './rowValues';

/**
 * Makes a function that gives the row of a time report its day. The office dates a report by start and finish when it books
 * that, or another start; until then it is of the day on which it starts. Rows of other lists stay as they are. `ofOffice` is
 * the row without the changes of this device.
 */
export function givesDay({ ColumnList }: Layout): (row: FilterRow, ofOffice?: FilterRow) => FilterRow {
  const orderOf = (name: ColumnName) => ColumnList.find(({ ColumnName }) => ColumnName === name)?.ColumnOrder;
  const day = orderOf('ServiceAssignmentReportedTime.TransactionDATE');
  const start = orderOf('ServiceAssignmentReportedTime.ActualStartDATE');
  if (!day || !start) return (row) => row;
  const valueIn = ({ Row }: FilterRow, order: number) =>
    Row.find(({ ColumnOrder }) => ColumnOrder === order)?.Value;
  return (row, ofOffice = row) => {
    const Value = valueIn(row, start);
    const isDated = valueIn(row, day) && Value === valueIn(ofOffice, start);
    if (isDated || !Value) return row;
    return { ...row, Row: row.Row.map((cell) => (cell.ColumnOrder === day ? { ...cell, Value } : cell)) };
  };
}
