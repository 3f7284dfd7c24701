/*
 * Brings base-data tables from the server into the database in two steps. Each answer is first
 * stored as a waiting table, and `replaceTables` puts the waiting ones into use after the last has
 * come. The exported loads run through `oneLoad`, which queues them and hands in the owner, and
 * they share `download`, which reports progress by events. An error on the way rejects before the
 * replacement.
 */
import { events } from '../constants';
import { eventEmitter } from '../eventEmitter';
import { askForTableList, askForTables, type TableRequest } from './download';
import { IN_USE, isSame, WAITING } from './names';
import { oneLoad } from './oneLoad';
import { dropWaiting, lastUpdate, replaceTables, storedTables, storeWaiting } from './tables';

const { staticData } = events;

/** Goes on with a load that was cut off, or starts one. */
export const loadOrUpdate = (): Promise<void> => oneLoad(loadAll);

/** Loads everything anew. What is there stays in use until then. */
export const reload = (): Promise<void> =>
  oneLoad(async (owner) => {
    // Without this, `loadAll` would count the waiting tables as arrived and not ask for them
    // again.
    await dropWaiting();
    eventEmitter.emit(staticData.staticDataClearDone);
    await loadAll(owner);
  });

export const reloadPartialAwaited = (tableIds: readonly string[]): Promise<void> =>
  oneLoad(async (owner) => {
    eventEmitter.emit(staticData.staticDataPartialReloadStarted);
    const known = await storedTables(IN_USE);
    // A table that is not in use yet has no known name; its id is then announced instead.
    const nameOf = (id: string) => known.find(({ tableId }) => isSame(tableId, id))?.tableName;
    const requests = tableIds.map((tableId) => ({ tableId, tableName: nameOf(tableId) }));
    // With null as owner, `loadAll` does not take these tables for arrived ones if this load is
    // cut off.
    await download(requests, owner, null);
    await replaceTables(tableIds);
  });

async function loadAll(owner: string): Promise<void> {
  eventEmitter.emit(staticData.staticDataInitializing, { lastBasedataUpdate: await lastUpdate() });
  const list = await askForTableList(owner);
  const arrived = (await storedTables(WAITING)).filter((table) => table.owner === owner);
  const hasArrived = (id: string): boolean => arrived.some(({ tableId }) => isSame(tableId, id));
  // Tables from the cut-off load are announced too, so listeners hear of the whole list.
  for (const { TableID, TableName = TableID } of list) {
    if (!hasArrived(TableID)) continue;
    announceStart(TableName);
    announceEnd(TableName);
  }
  const missing = list.filter(({ TableID }) => !hasArrived(TableID));
  const requests = missing.map(({ TableID, TableName }) => ({ tableId: TableID, tableName: TableName }));
  await download(requests, owner, owner);
  // Takes the whole list, not just `missing`: the tables that had arrived earlier are still
  // waiting.
  await replaceTables(
    list.map(({ TableID }) => TableID),
    owner,
  );
}

async function download(
  requests: readonly TableRequest[],
  owner: string,
  resumableBy: string | null,
): Promise<void> {
  const titleOf = ({ tableName, tableId }: TableRequest): string => tableName ?? tableId;
  const answers = askForTables(requests, owner, (request) => announceStart(titleOf(request)));
  for await (const [request, data] of answers) {
    // Stored before the end is announced, so a table that was reported done can be resumed from.
    await storeWaiting(request.tableId, data, resumableBy);
    announceEnd(titleOf(request));
  }
}

const announceStart = (TableName: string): void => {
  eventEmitter.emit(staticData.staticDataFileStarted, { TableName });
};

/** Announces that a table has come; each table is one file. */
function announceEnd(TableName: string): void {
  eventEmitter.emit(staticData.staticDataFileDone, { DownloadedFiles: 1, FilesRemaining: 0, TableName });
  eventEmitter.emit(staticData.staticDataTableDone, { TableName });
}
