import { BatchDlDB } from '../BatchDlDB';
import type { DialogTables } from '../tables/DialogTableMapping';
import { QueueSources } from '../tables/queue';
import { ApiCallTypes } from '../tables/ScreenDLQueue';

/** Queues a list's layout and its filters. */
export async function queueList(filterGroupId: string): Promise<void> {
  for (const ApiCallType of [ApiCallTypes.FilterLayout, ApiCallTypes.SubFilterLayout])
    await BatchDlDB.addScreenEntry({
      ApiCallType,
      Source: QueueSources.Online,
      DataToUse: { filterGroupId },
    });
}

/** Queues the form that the rows of a list open. */
export const queueDialog = (filterGroupId: string, mainTableId: string): Promise<void> =>
  BatchDlDB.addScreenEntry({
    ApiCallType: ApiCallTypes.Dialog,
    Source: QueueSources.BaseData,
    DataToUse: { mainTableId },
    DataReference: { filterGroupId },
  });

/** Notes the tables of that form as those of the list. */
export const noteTables = (filterGroupId: string, { Main, Sub }: DialogTables): Promise<void> =>
  BatchDlDB.addEntity(filterGroupId, [
    { ...Main, IsMainTable: true },
    ...Sub.map((table) => ({ ...table, IsMainTable: false })),
  ]);
