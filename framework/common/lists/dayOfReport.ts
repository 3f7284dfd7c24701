import type { FilterRow } from '../records/lists';
import type { ColumnName } from '../records/tables';
import type { Layout } from './rowValues';

/**
 * Makes a function that gives the row of a time report its day. The office dates a report by start and finish when it books
 * it; until then that is of the day on which it starts. Rows of other lists stay as they are.
 */
export function givesDay({ ColumnList }: Layout): (row: FilterRow) => FilterRow {
  const orderOf = (name: ColumnName) => ColumnList.find(({ ColumnName }) => ColumnName === name)?.ColumnOrder;
  const day = orderOf('ServiceAssignmentReportedTime.TransactionDATE');
  const start = orderOf('ServiceAssignmentReportedTime.ActualStartDATE');
  if (!day || !start) return (row) => row;
  return (row) => {
    const valueIn = (order: number) => row.Row.find(({ ColumnOrder }) => ColumnOrder === order)?.Value;
    const Value = valueIn(start);
    if (valueIn(day) || !Value) return row;
    return { ...row, Row: row.Row.map((cell) => (cell.ColumnOrder === day ? { ...cell, Value } : cell)) };
  };
}
