import { BatchDlDB } from '../BatchDlDB';
import { drain, marked } from '../steps';
import { QueueStatus } from '../tables/queue';
import { ApiCallTypes, type ScreenRow } from '../tables/ScreenDLQueue';
import { ScreenItemExecutor } from './ScreenItemExecutor';
import { noteTables, queueDialog, queueList } from './screenRows';

/** A form that was read for another list gives only its tables. So a list of records within their own form ends the tree. */
async function answerFromMapping({ QueueId, DataReference }: ScreenRow, mainTableId: string): Promise<void> {
  const tables = await BatchDlDB.getDialogTableMappings(mainTableId);
  if (tables) await noteTables(DataReference.filterGroupId ?? '', tables);
  await BatchDlDB.updateScreenRequestStatus(QueueId, QueueStatus.Done);
}

/** Learns the shape of the lists and forms below the chosen list, before any of their rows are fetched. */
export const ScreenQueueManager = {
  async addInitialQueueItems(filterGroupId: string, mainTableId: string): Promise<void> {
    await queueList(filterGroupId);
    await queueDialog(filterGroupId, mainTableId);
  },
  addDialogQueueItem: queueDialog,

  /** Runs one row at a time, also those that are added meanwhile. */
  startQueueItemExecution(): Promise<boolean> {
    const seenTables = new Set<string>();
    return drain({
      name: 'ScreenQueueManager',
      take: async () =>
        marked(await BatchDlDB.getScreenNextPendingRequest(1), ({ QueueId }) =>
          BatchDlDB.updateScreenRequestStatus(QueueId, QueueStatus.Processing),
        ),
      run(row) {
        const table = row.ApiCallType === ApiCallTypes.Dialog && row.DataToUse.mainTableId;
        if (table && seenTables.has(table)) return answerFromMapping(row, table);
        if (table) seenTables.add(table);
        return ScreenItemExecutor.executeItem(row);
      },
    });
  },
};
