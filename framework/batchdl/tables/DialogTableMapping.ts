/*
 * Keeps the main table and the sub-tables of each detail form as flat rows: one for the main table
 * and one for each sub-table. Reading folds these rows back into one record.
 */
import type { SqlDatabase } from 'platform/sql/database';
import type { TableRecord } from './EntityMapping';
import { Table, write } from './table';

interface DialogTableRow {
  MainTableId: string;
  MainTableName: string;
  /** '' in the row of the main table itself. */
  SubTableId: string;
  SubTableName: string;
}
export interface DialogTables {
  Main: TableRecord;
  Sub: TableRecord[];
}

export const dialogTables = new Table<DialogTableRow>(
  'dialog_table_mapping',
  { MainTableId: 'id', MainTableName: 'text', SubTableId: 'id', SubTableName: 'text' },
  ['MainTableId', 'SubTableId'],
);

/** The tables of a detail form. */
export const DialogTableMapping = {
  addDialogTables(db: SqlDatabase, main: TableRecord, subTables: readonly TableRecord[]): Promise<void> {
    // The extra row comes first, so a form without sub-tables still leaves a trace: two sub-tables
    // give three rows, none gives one.
    const rows = [{ TableId: '', TableName: '' }, ...subTables].map(({ TableId, TableName }) => ({
      MainTableId: main.TableId,
      MainTableName: main.TableName,
      SubTableId: TableId,
      SubTableName: TableName,
    }));
    return write(db, dialogTables.replacing(rows));
  },

  // This app uses nothing of what follows.
  async getDialogTableMappings(db: SqlDatabase, MainTableId: string): Promise<DialogTables | undefined> {
    const rows = await dialogTables.find(db, { MainTableId });
    // Each row carries the main table's ID and name, so any row, here the oldest, can supply them.
    if (!rows?.[0]) return undefined;
    return {
      Main: { TableId: rows[0].MainTableId, TableName: rows[0].MainTableName },
      Sub: rows
        .filter(({ SubTableId }) => SubTableId !== '')
        .map(({ SubTableId, SubTableName }) => ({ TableId: SubTableId, TableName: SubTableName })),
    };
  },
};
