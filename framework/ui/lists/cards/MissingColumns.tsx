import { useEffect } from 'react';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import { FaultNotice, logFault } from '../../kit/notices/FaultNotice';
import { text } from '../../kit/text';
import { lineOf } from './cardOf';

/**
 * Gives the columns that a list should show and cannot: those that its field names and its layout lacks, and those of
 * the card for which the server sends no cell. Rows with changes of this device say nothing of what the server sends.
 */
export function missingColumns(
  { ColumnList }: FilterLayoutResponse,
  rows: readonly FilterRow[],
  named: readonly string[] = [],
): string[] {
  const sent = rows.filter(({ CacheStatus, HasNoFilterContent }) => !CacheStatus && !HasNoFilterContent);
  const hasCell = (order: number): boolean =>
    !sent.length || sent.some(({ Row }) => Row?.some(({ ColumnOrder }) => ColumnOrder === order));
  return [
    ...named.filter((name) => !ColumnList.some(({ ColumnName }) => ColumnName === name)),
    ...ColumnList.filter((column) => lineOf(column) >= 0 && !hasCell(column.ColumnOrder)).map(
      ({ ColumnName }) => ColumnName,
    ),
  ];
}

/** Says above a list, and once in the log, which columns it has to do without. */
export function MissingColumns({ listId, columns }: { listId: string; columns: readonly string[] }) {
  const names = [...new Set(columns)].join(', ');
  useEffect(() => {
    if (names) logFault(`[MissingColumns] The list ${listId} has no column ${names}.`);
  }, [listId, names]);
  return (
    <FaultNotice
      message={text('Label_ListHasFaults', 'Parts of this list do not work. Tell your administrator.')}
      faults={names ? [`The list has no column ${names}.`] : []}
    />
  );
}
