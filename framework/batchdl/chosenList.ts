import { StringUtils } from '../common/utils/StringUtils';
import { BatchDlDB } from './BatchDlDB';
import { ScreenQueueManager } from './screens/ScreenQueueManager';
import type { ChosenAssignment } from './tables/ServAssignToDlList';

/** Rows to download, and the list that they come from. */
export interface ChosenList {
  readonly recordsToDL: readonly ChosenAssignment[];
  readonly filterGroupID: string;
  readonly mainTableID: string;
}

/** Empties the work tables, makes the list the top of the filter tree, and learns the lists and forms below it. */
export async function beginWithList({
  recordsToDL,
  filterGroupID,
  mainTableID,
}: ChosenList): Promise<boolean> {
  const list = filterGroupID.toUpperCase();
  await BatchDlDB.clearBatchDLDB();
  await BatchDlDB.clearAssignToDlListDB();
  await BatchDlDB.addServiceAssignmentToDL(recordsToDL);
  await BatchDlDB.addFilterLayoutChildFilterMapping(StringUtils.emptyGUID(), [list]);
  await ScreenQueueManager.addInitialQueueItems(list, mainTableID.toUpperCase());
  return ScreenQueueManager.startQueueItemExecution();
}

export async function chosenListId(): Promise<string> {
  const [list] = (await BatchDlDB.getChildFilterLayoutMapping(StringUtils.emptyGUID())) ?? [];
  if (!list) throw new Error('No list has been chosen for download');
  return list;
}
