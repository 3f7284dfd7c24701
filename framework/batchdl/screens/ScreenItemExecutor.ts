import { StringUtils } from '../../common/utils/StringUtils';
import { FilterListService } from '../../services/FilterListService';
import { BatchDlDB } from '../BatchDlDB';
import { FROM_SERVER } from '../steps';
import { QueueStatus } from '../tables/queue';
import { ApiCallTypes, type ScreenRow } from '../tables/ScreenDLQueue';
import { readForm } from './readForm';
import { noteTables, queueDialog, queueList } from './screenRows';

const [CHILD_LIST, BROWSE_LIST] = [1, 2];

async function layout({ DataToUse: { filterGroupId = '' } }: ScreenRow): Promise<void> {
  const read = await FilterListService.getFilterLayout(filterGroupId, FROM_SERVER);
  await BatchDlDB.saveFilterLayout(read);
  await BatchDlDB.addRowActionLinkMapping(filterGroupId, Number(read.RowAction), read.RowLink);
  if (read.MainTableID) await queueDialog(filterGroupId, read.MainTableID.toUpperCase());
}

async function filters({ DataToUse: { filterGroupId = '' } }: ScreenRow): Promise<void> {
  const metadata = await FilterListService.getMetadata(filterGroupId, FROM_SERVER);
  // A list without parts is asked for under its own id, as the screens do.
  const whole = [{ FilterID: filterGroupId, Description: '' }];
  const SubFilterList = metadata.SubFilterList?.length ? metadata.SubFilterList : whole;
  await BatchDlDB.addFilterMetadataMapping({ ...metadata, SubFilterList });
}

/** Whether the list stands in a form of its own table, at any depth. Its rows' lists would lead round in a circle. */
async function isInOwnForm(filterGroupId: string, tableId: string): Promise<boolean> {
  const above = new Set<string>();
  const climb = async (list: string): Promise<boolean> => {
    const parent = await BatchDlDB.getParentFilterLayoutGroupId(list);
    if (!parent || parent === StringUtils.emptyGUID() || above.has(parent)) return false;
    above.add(parent);
    return (
      StringUtils.equalsIgnoreCase(await BatchDlDB.getFilterMainTableId(parent), tableId) || climb(parent)
    );
  };
  return climb(filterGroupId);
}

/** Hangs the form's child lists under the list whose rows open it. Without a form there is nothing below that list. */
async function dialog(row: ScreenRow): Promise<void> {
  const [{ mainTableId = '' }, { filterGroupId = '' }] = [row.DataToUse, row.DataReference];
  const form = await readForm(mainTableId);
  if (!form) return;
  await BatchDlDB.addDialogTables(form.Main, form.Sub);
  await noteTables(filterGroupId, form);
  const lists = [
    ...form.childLists.map((FilterGroupId) => ({ FilterGroupId, Type: CHILD_LIST })),
    ...form.browseLists.map((FilterGroupId) => ({ FilterGroupId, Type: BROWSE_LIST })),
  ];
  await BatchDlDB.addDialogChildFilterMapping(mainTableId, lists);
  await BatchDlDB.addFilterTypeMapping(filterGroupId, lists);
  if (await isInOwnForm(filterGroupId, mainTableId)) return;
  await BatchDlDB.addFilterLayoutChildFilterMapping(filterGroupId, form.childLists);
  for (const child of form.childLists) await queueList(child);
}

const DOWNLOADS: Partial<Record<ApiCallTypes, (row: ScreenRow) => Promise<void>>> = {
  [ApiCallTypes.FilterLayout]: layout,
  [ApiCallTypes.SubFilterLayout]: filters,
  [ApiCallTypes.Dialog]: dialog,
};

export const ScreenItemExecutor = {
  /** Fetches one layout, set of filters or form, notes what it says, and queues what it leads to. */
  async executeItem(row: ScreenRow): Promise<void> {
    await DOWNLOADS[row.ApiCallType]?.(row);
    await BatchDlDB.updateScreenRequestStatus(row.QueueId, QueueStatus.Done);
  },
};
