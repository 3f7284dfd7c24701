import type { SqlRow } from 'platform/sql/engine';
import { database } from '../database/database';
import { reloadDelta } from './deltaLoad';
import { loadOrUpdate, reload, reloadPartialAwaited } from './fullLoad';
import { createIndexes, dropIndexes } from './indexes';
import { mending } from './mending';
import { IN_USE, quoted } from './names';
import { setNewTableColumns } from './newColumns';
import { provideSearchIndex } from './searchIndexes';
import { select } from './selectStatement';
import { columnsOf, isTableExist, lastUpdate, outdatedTableIds, tableIds } from './tables';

/** All rows, or those whose column has one of the values in any letter case. */
async function get(tableName: string, column?: string, values?: unknown): Promise<SqlRow[]> {
  const all = `SELECT * FROM ${quoted(tableName, IN_USE)}`;
  if (column === undefined || values === undefined) return (await database().exec(all)).rows;
  await provideSearchIndex(tableName, column);
  // One text for any number of values.
  const sql = `${all} WHERE ${quoted(column)} COLLATE NOCASE IN (SELECT value FROM json_each(?))`;
  const list = JSON.stringify(Array.isArray(values) ? values : [values]);
  return (await database().exec(sql, [list])).rows;
}

/** The server's reference tables, kept on the device. */
export const staticData = {
  get: (...asked: Parameters<typeof get>) => mending(() => get(...asked)),
  select: (...asked: Parameters<typeof select>) => mending(() => select(...asked)),
  tableIds,
  outdatedTableIds,
  isTableExist,
  columnsOf,
  lastUpdate,
  createIndexes,
  setNewTableColumns,
  loadOrUpdate,
  reload,
  reloadDelta,
  reloadPartialAwaited,

  // This app uses nothing of what follows.
  dropIndexes,
};
