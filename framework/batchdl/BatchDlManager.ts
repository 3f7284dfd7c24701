import { DateUtils } from '../common/dates/DateUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { appDoes } from '../common/facts/application';
import { DownloadedSALocalStorage } from '../common/storage/DownloadedSALocalStorage';
import { storedNumber } from '../common/storage/LocalStore';
import { SelectedAccountsLocalStorage } from '../common/storage/SelectedAccountsLocalStorage';
import { zelk } from '../core/zelk';
import { FilterListService } from '../services/FilterListService';
import { startOfToday } from '../services/filterlists/contentRequest';
import { NavigationStore } from '../stores/NavigationStore';
import { beginWithList, type ChosenList } from './chosenList';
import { ContentDLLocalStorage } from './contents/ContentDLLocalStorage';
import { MainContentQueueManager } from './contents/MainContentQueueManager';
import { downloadJobs } from './jobs';
import { AccountMenuQueueManager } from './menus/AccountMenuQueueManager';
import { CalendarQueueManager } from './menus/CalendarQueueManager';
import { StartMenuQueueManager } from './menus/StartMenuQueueManager';
import { FROM_SERVER, succeeds } from './steps';

export interface BatchDlStartOptions extends ChosenList {
  readonly hasLeftPanel?: boolean;
  /** A row hands its key to its child lists as `CodeID`. */
  readonly useCodeIDInsteadChildParams?: boolean;
  /** Counts only without a left panel. */
  readonly hasAccountMenu?: boolean;
  readonly accountId?: string;
  readonly downloadStartMenu?: boolean;
}

const keysOf = ({ recordsToDL }: ChosenList): string[] => recordsToDL.map((row) => row.RowPrimaryKey);

/** Runs the parts one after the other, and says whether each has got everything. */
async function download(options: BatchDlStartOptions): Promise<boolean> {
  const { filterGroupID, mainTableID: mainTableId, hasLeftPanel, hasAccountMenu } = options;
  const withStartMenu = options.downloadStartMenu === true;
  ContentDLLocalStorage.clearStorage();
  const ends = [await beginWithList(options)];
  if (!appDoes('downloadsAccounts'))
    await FilterListService.getContentAsShown(filterGroupID, { P8: startOfToday() }, { mode: FROM_SERVER });
  if (hasLeftPanel) ends.push(await downloadJobs(options, ends.every(Boolean)));
  else ends.push(await MainContentQueueManager.startProcessSequence({ ...options, mainTableId }));
  if (hasAccountMenu && !hasLeftPanel)
    ends.push(await AccountMenuQueueManager.startProcessSequence(keysOf(options)));
  if (withStartMenu) ends.push(await StartMenuQueueManager.startProcessSequence());
  if (appDoes('downloadsAccounts') && NavigationStore.getHasCalendarFilter())
    ends.push(await CalendarQueueManager.startProcessSequence(keysOf(options), withStartMenu));
  return ends.every(Boolean);
}

function markDownloaded(keys: readonly string[]): void {
  const { existingAccounts, retrieveDLMode } = SelectedAccountsLocalStorage;
  // In this mode a download only renews accounts that the device has already.
  if (appDoes('downloadsAccounts') && retrieveDLMode() === 0)
    DownloadedSALocalStorage.set(existingAccounts.get());
  else DownloadedSALocalStorage.add(...keys);
  existingAccounts.clear();
}

/** The start of a download that has not got everything, in epoch ms. */
const unfinishedSince = storedNumber('KEY_UNFINISHED_DOWNLOAD_STORAGE', 0);

/** What a download has read on a day when it failed need not be read again; any other one reads all anew. */
async function resuming(work: () => Promise<boolean>): Promise<boolean> {
  const unfinished = unfinishedSince.get();
  const start = unfinished >= DateUtils.todayToEpochTime() ? unfinished : DateUtils.nowToEpochTime();
  unfinishedSince.set(start);
  zelk.takingAlong.countFrom(start);
  try {
    const isComplete = await work();
    if (isComplete) unfinishedSince.clear();
    return isComplete;
  } finally {
    zelk.takingAlong.countFrom();
  }
}

async function run(options: BatchDlStartOptions): Promise<boolean> {
  const isComplete = await succeeds('[BatchDlManager - startProcess]', () =>
    resuming(async () => {
      if (!(await download(options))) return false;
      if (!options.hasLeftPanel) markDownloaded(keysOf(options));
      return true;
    }),
  );
  dispatch('DOWNLOAD_SELECTED_ASSIGNMENTS_DONE', { isComplete });
  return isComplete;
}

let lastRun: Promise<unknown> = Promise.resolve();

export const BatchDlManager = {
  /**
   * Fetches the chosen rows with all that is needed to work on them without a network, and announces the end. The result
   * is true when everything has come from the server. Rows are marked as downloaded when all are there, jobs each by
   * itself. Runs take turns: they share their work tables.
   */
  startProcess(options: BatchDlStartOptions): Promise<boolean> {
    const thisRun = lastRun.then(() => run(options));
    lastRun = thisRun.catch(() => undefined);
    return thisRun;
  },
};
