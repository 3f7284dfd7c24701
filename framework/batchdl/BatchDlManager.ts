import { dispatch } from '../common/dispatch/CommonDispatcher';
import { application } from '../common/facts/application';
import { DownloadedSALocalStorage } from '../common/storage/DownloadedSALocalStorage';
import { SelectedAccountsLocalStorage } from '../common/storage/SelectedAccountsLocalStorage';
import { FilterListService } from '../services/FilterListService';
import { startOfToday } from '../services/filterlists/contentRequest';
import { NavigationStore } from '../stores/NavigationStore';
import { beginWithList, type ChosenList } from './chosenList';
import { ContentDLLocalStorage } from './contents/ContentDLLocalStorage';
import { MainContentQueueManager } from './contents/MainContentQueueManager';
import { AccountMenuQueueManager } from './menus/AccountMenuQueueManager';
import { CalendarQueueManager } from './menus/CalendarQueueManager';
import { StartMenuQueueManager } from './menus/StartMenuQueueManager';
import { LeftPanelQueueManager } from './records/LeftPanelQueueManager';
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
const isHux = (): boolean => application.id === 'HUX';

/** Runs the parts one after the other, and says whether each has got everything. */
async function download(options: BatchDlStartOptions): Promise<boolean> {
  const { filterGroupID, mainTableID: mainTableId, hasLeftPanel, hasAccountMenu } = options;
  const withStartMenu = options.downloadStartMenu === true;
  ContentDLLocalStorage.clearStorage();
  const ends = [await beginWithList(options)];
  if (!isHux())
    await FilterListService.getContentAsShown(filterGroupID, { P8: startOfToday() }, { mode: FROM_SERVER });
  ends.push(await MainContentQueueManager.startProcessSequence({ ...options, mainTableId }));
  if (hasLeftPanel) ends.push(await LeftPanelQueueManager.startProcessSequence());
  else if (hasAccountMenu) ends.push(await AccountMenuQueueManager.startProcessSequence(keysOf(options)));
  if (withStartMenu) ends.push(await StartMenuQueueManager.startProcessSequence());
  if (isHux() && NavigationStore.getHasCalendarFilter())
    ends.push(await CalendarQueueManager.startProcessSequence(keysOf(options), withStartMenu));
  return ends.every(Boolean);
}

function markDownloaded(keys: readonly string[]): void {
  const { existingAccounts, retrieveDLMode } = SelectedAccountsLocalStorage;
  // In this mode a download only renews accounts that the device has already.
  if (isHux() && retrieveDLMode() === 0) DownloadedSALocalStorage.set(existingAccounts.get());
  else DownloadedSALocalStorage.add(...keys);
  existingAccounts.clear();
}

async function run(options: BatchDlStartOptions): Promise<boolean> {
  const isComplete = await succeeds('[BatchDlManager - startProcess]', async () => {
    if (!(await download(options))) return false;
    markDownloaded(keysOf(options));
    return true;
  });
  dispatch('DOWNLOAD_SELECTED_ASSIGNMENTS_DONE', { isComplete });
  return isComplete;
}

let lastRun: Promise<unknown> = Promise.resolve();

export const BatchDlManager = {
  /**
   * Fetches the chosen rows with all that is needed to work on them without a network, and announces the end. Only when
   * everything has come from the server are they marked as downloaded, and the result is true. Runs take turns: they
   * share their work tables.
   */
  startProcess(options: BatchDlStartOptions): Promise<boolean> {
    const thisRun = lastRun.then(() => run(options));
    lastRun = thisRun.catch(() => undefined);
    return thisRun;
  },
};
