// The download of assignments. Each counts for itself: one that lacks something keeps no other from being marked.
import { LocalCache } from '../common/cache/LocalCache';
import { ZelkUtils } from '../common/device/ZelkUtils';
import { getChildFilterParameters } from '../common/lists/childParameters';
import { keyedRows } from '../common/lists/keyedRows';
import { DownloadedSALocalStorage } from '../common/storage/DownloadedSALocalStorage';
import { StringUtils } from '../common/utils/StringUtils';
import { FilterListService } from '../services/FilterListService';
import { startOfToday } from '../services/filterlists/contentRequest';
import { BatchDlDB } from './BatchDlDB';
import { type ChosenList, chosenListId } from './chosenList';
import { ContentFilterQueueManager, TOP_LEVEL } from './contents/ContentFilterQueueManager';
import { LeftPanelQueueManager } from './records/LeftPanelQueueManager';
import { FROM_SERVER, succeeds } from './steps';
import type { ParamsBatch } from './tables/ParamsMapping';
import type { ChosenAssignment } from './tables/ServAssignToDlList';

/** An assignment that was made on this device is all here, though the office has nothing of it yet. */
async function isOnlyHere(assignmentId: string): Promise<boolean> {
  const change = await LocalCache.getEntityUpload(assignmentId);
  return change?.status === 'CACHED_NEW' || change?.serverHasIt === 'NO';
}

/** Gives what the list's rows hand to the lists below them, as the agenda does when one is opened. */
async function readRows(list: string): Promise<ParamsBatch['Entries']> {
  const today = { P8: startOfToday() };
  const { Layout, FilterRow } = await FilterListService.getContentAsShown(list, today, { mode: FROM_SERVER });
  return keyedRows(FilterRow).map((row) => ({
    RowPrimaryKey: row.PrimaryKey,
    ParamsToPass: { ...getChildFilterParameters(Layout, row) },
  }));
}

/** Downloads one job with all below its row. The result is false while something is missing. */
async function downloadJob(
  job: ChosenAssignment,
  list: string,
  rows: ParamsBatch['Entries'],
  hasScreens: boolean,
): Promise<boolean> {
  const own = rows.filter((row) => StringUtils.equalsIgnoreCase(row.RowPrimaryKey, job.RowPrimaryKey));
  await BatchDlDB.clearContents();
  await BatchDlDB.clearAssignToDlListDB();
  await BatchDlDB.addServiceAssignmentToDL([job]);
  await BatchDlDB.addParamsMappingEntries({ TreeLevel: TOP_LEVEL, FilterGroupId: list, Entries: own });
  const hasLists = !own.length || (await ContentFilterQueueManager.startProcessSequence());
  const { isComplete, isThere } = await LeftPanelQueueManager.startProcessSequence();
  if (!isComplete || !hasLists) return false;
  // One that the office has taken away is no failure, but does not lie on the device either.
  if (hasScreens && (isThere || (await isOnlyHere(job.RowPrimaryKey))))
    DownloadedSALocalStorage.add(job.RowPrimaryKey);
  return true;
}

/**
 * Downloads the chosen jobs one after the other, and marks those that have come whole; none while the lists and forms
 * that they share are missing.
 */
export async function downloadJobs({ recordsToDL }: ChosenList, hasScreens: boolean): Promise<boolean> {
  const list = await chosenListId();
  const rows = await readRows(list);
  let isComplete = true;
  for (const job of recordsToDL) {
    const isThere = await succeeds(`[jobs - downloadJob] ${job.RowPrimaryKey}`, () =>
      downloadJob(job, list, rows, hasScreens),
    );
    isComplete &&= isThere;
    if (!isThere && !ZelkUtils.isServerUsable()) break;
  }
  return isComplete;
}
