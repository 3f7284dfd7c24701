import { DamagedDatabaseError } from 'platform/sql/errors';
import { events } from '../constants';
import { eventEmitter } from '../eventEmitter';
import { askForTable, askForTables, type TableRequest } from './download';
import { IN_USE, isSame } from './names';
import { oneLoad } from './oneLoad';
import type { TableData } from './protocol';
import {
  allColumns,
  applyChanges,
  columnsOf,
  rememberFetch,
  replaceTables,
  type StoredTable,
  storedTables,
  storeWaiting,
} from './tables';

const { staticData } = events;

/** Brings tables up to date with what has changed since the times given for their ids. */
export const reloadDelta = (times: Readonly<Record<string, string>>): Promise<void> =>
  oneLoad(async (owner) => {
    eventEmitter.emit(staticData.staticDataPartialDeltaReloadStarted);
    const stored = await storedTables(IN_USE);
    const requests = Object.entries(times).map(([tableId, time]) =>
      requestFor(
        tableId,
        time,
        stored.find((table) => isSame(table.tableId, tableId)),
      ),
    );
    for await (const [request, data] of askForTables(requests, owner)) {
      const isApplied = request.since && (await fits(data)) && (await couldApply(data));
      if (!isApplied)
        await replace(request.since ? await askForTable({ ...request, since: '' }, owner) : data, request);
      eventEmitter.emit(staticData.staticDataTableSynced, { TableName: data.TableName });
    }
    await rememberFetch();
  });

/**
 * Says from when a table's changes are wanted.
 * The caller counts from the end of the last load by the device's clock, the table itself from its own download
 * by the server's. Changes between the two would be lost, so the earlier one counts. A table that is not there
 * yet is wanted as a whole.
 */
function requestFor(tableId: string, time: string, stored?: StoredTable): TableRequest {
  if (!stored) return { tableId };
  const since = Math.min(utcTime(time), utcTime(stored.timestamp));
  return {
    tableId,
    tableName: stored.tableName,
    since: Number.isNaN(since) ? '' : new Date(since).toISOString(),
  };
}

/** Parses a time to epoch ms; a text without a zone is in UTC. */
const utcTime = (text: string): number => Date.parse(/(Z|[+-]\d\d:?\d\d)$/i.test(text) ? text : `${text}Z`);

/** Changes can be applied to a table that has a key and still has the columns of the server's. */
async function fits(data: TableData): Promise<boolean> {
  const ours = (await columnsOf(data.TableName)).map((name) => name.toLowerCase());
  const theirs = new Set(allColumns(data).map((name) => name.toLowerCase()));
  return theirs.has('primarykey') && ours.length === theirs.size && ours.every((name) => theirs.has(name));
}

/** Applies the changes, unless the table is damaged: then it is wanted as a whole. */
const couldApply = (data: TableData): Promise<boolean> =>
  applyChanges(data).then(
    () => true,
    (error: unknown) => {
      if (error instanceof DamagedDatabaseError) return false;
      throw error;
    },
  );

async function replace(data: TableData, { tableId }: TableRequest): Promise<void> {
  await storeWaiting(tableId, data, null);
  await replaceTables([tableId]);
}
