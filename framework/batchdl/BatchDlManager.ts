import { DateUtils } from '../common/dates/DateUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { askedIn } from '../common/dispatch/visits';
import { appDoes } from '../common/facts/application';
import { DownloadedSALocalStorage } from '../common/storage/DownloadedSALocalStorage';
import { storedJson } from '../common/storage/LocalStore';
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
import { succeeds } from './steps';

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
  // Jobs may have come or changed since the last try.
  if (!appDoes('downloadsAccounts'))
    await FilterListService.getContentAsShown(
      filterGroupID,
      { P8: startOfToday() },
      { mode: 'WAIT_FOR_NETWORK' },
    );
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

/** A download that has not got everything. Times are epoch ms. */
interface Unfinished {
  readonly start: number;
  /** When it was last at work, as far as that was noted. */
  readonly lastAt: number;
  readonly rows: readonly string[];
}
const unfinished = storedJson<Unfinished | null>('KEY_UNFINISHED_DOWNLOAD', null);
/** So long after it was cut off, a download goes on. What it has read before may have changed by then. */
const RESUMABLE_MS = 900_000;

/** What a download of the same rows has read just now, when it failed, need not be read again. Any other one reads all anew. */
async function resuming(rows: readonly string[], work: () => Promise<boolean>): Promise<boolean> {
  const last = unfinished.get();
  const now = DateUtils.nowToEpochTime();
  const age = now - (last?.lastAt ?? 0);
  const isSame = last !== null && age >= 0 && age < RESUMABLE_MS && String(last.rows) === String(rows);
  const start = isSame ? last.start : now;
  const note = (): void => unfinished.set({ start, lastAt: DateUtils.nowToEpochTime(), rows });
  note();
  zelk.takingAlong.countFrom(start);
  let isComplete = false;
  try {
    isComplete = await work();
    return isComplete;
  } finally {
    if (isComplete) unfinished.clear();
    else note();
    zelk.takingAlong.countFrom();
  }
}

async function run(options: BatchDlStartOptions, isStillThere: () => boolean): Promise<boolean> {
  const isComplete = await succeeds('[BatchDlManager - startProcess]', () =>
    resuming(keysOf(options), async () => {
      if (!(await download(options))) return false;
      if (!options.hasLeftPanel) markDownloaded(keysOf(options));
      return true;
    }),
  );
  if (isStillThere()) dispatch('DOWNLOAD_SELECTED_ASSIGNMENTS_DONE', { isComplete });
  return isComplete;
}

let lastRun: Promise<unknown> = Promise.resolve();

export const BatchDlManager = {
  /**
   * Fetches the chosen rows with all that is needed to work on them without a network, and announces the end. The result
   * is true when everything has come from the server. Rows are marked as downloaded when all are there, jobs each by
   * itself. Runs take turns: they share their work tables. The next user hears nothing of the last one's.
   */
  startProcess(options: BatchDlStartOptions): Promise<boolean> {
    const isStillThere = askedIn('user');
    const thisRun = lastRun.then(() => run(options, isStillThere));
    lastRun = thisRun.catch(() => undefined);
    return thisRun;
  },
};
