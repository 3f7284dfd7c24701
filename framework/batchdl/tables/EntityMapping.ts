/*
 * Stores for each list the tables behind its rows and tells the main one from those fetched along
 * with it. The two lookups for this select on the flag, and an unknown list gives undefined rather
 * than an empty result.
 */
import type { SqlDatabase } from 'platform/sql/database';
import { Table, write } from './table';

export interface TableRecord {
  TableId: string;
  TableName: string;
}
export interface ListTable extends TableRecord {
  /** The table of the list's rows; the others are fetched with them. */
  IsMainTable: boolean;
}

/**
 * The flag is part of the key, so one table can be stored for a list both as main table and as
 * sub-table.
 */
export const listTables = new Table<ListTable & { FilterGroupId: string }>(
  'entity_mapping',
  { FilterGroupId: 'id', TableId: 'id', TableName: 'text', IsMainTable: 'flag' },
  ['FilterGroupId', 'TableId', 'IsMainTable'],
);

/**
 * Nothing in the key limits a list to one main table; with several, the row written first answers.
 */
const mainTable = (db: SqlDatabase, FilterGroupId: string): Promise<TableRecord | undefined> =>
  listTables.first(db, { FilterGroupId, IsMainTable: true });
/**
 * Undefined also for a list that has only a main table.
 */
const subTables = (db: SqlDatabase, FilterGroupId: string): Promise<TableRecord[] | undefined> =>
  listTables.find(db, { FilterGroupId, IsMainTable: false });

/** The tables that the rows of a list lie in. */
export const EntityMapping = {
  addEntity: (db: SqlDatabase, FilterGroupId: string, tables: readonly ListTable[]): Promise<void> =>
    write(db, listTables.replacing(tables.map((table) => ({ ...table, FilterGroupId })))),
  getFilterMainTable: mainTable,
  getFilterMainTableId: async (db: SqlDatabase, FilterGroupId: string): Promise<string | undefined> =>
    (await mainTable(db, FilterGroupId))?.TableId,
  getFilterSubTables: subTables,

  // This app uses nothing of what follows.
  getFilterEntities: (db: SqlDatabase, FilterGroupId: string): Promise<ListTable[] | undefined> =>
    listTables.find(db, { FilterGroupId }),
  getFilterSubTableIds: async (db: SqlDatabase, FilterGroupId: string): Promise<string[] | undefined> =>
    (await subTables(db, FilterGroupId))?.map(({ TableId }) => TableId),
  isFilterHaveEntityEntry: (db: SqlDatabase, FilterGroupId: string): Promise<boolean> =>
    listTables.has(db, { FilterGroupId }),
};
