import { dispatch } from '../common/dispatch/CommonDispatcher';
import { application } from '../common/facts/application';
import { IsFeatureEnabled } from '../common/facts/features';
import { DownloadedSALocalStorage } from '../common/storage/DownloadedSALocalStorage';
import { SelectedAccountsLocalStorage } from '../common/storage/SelectedAccountsLocalStorage';
import { EquipmentMeterReadingService } from '../services/EquipmentMeterReadingService';
import { EquipmentServiceHistoryService } from '../services/EquipmentServiceHistoryService';
import { inGroups } from '../services/executor/inGroups';
import { startOfToday } from '../services/filterlists/contentRequest';
import { TransactionService } from '../services/TransactionService';
import { NavigationStore } from '../stores/NavigationStore';
import { SettingsStore } from '../stores/SettingsStore';
import { beginWithList, type ChosenList } from './chosenList';
import { readAsShown } from './contents/ChildFilterContentExecutor';
import { ContentDLLocalStorage } from './contents/ContentDLLocalStorage';
import { MainContentQueueManager } from './contents/MainContentQueueManager';
import { AccountMenuQueueManager } from './menus/AccountMenuQueueManager';
import { CalendarQueueManager } from './menus/CalendarQueueManager';
import { StartMenuQueueManager } from './menus/StartMenuQueueManager';
import { LeftPanelQueueManager } from './records/LeftPanelQueueManager';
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
const isHux = (): boolean => application.id === 'HUX';

/** Runs the parts one after the other, and says whether each has got everything. */
async function download(options: BatchDlStartOptions): Promise<boolean> {
  const { filterGroupID, mainTableID: mainTableId, hasLeftPanel, hasAccountMenu } = options;
  const withStartMenu = options.downloadStartMenu === true;
  ContentDLLocalStorage.clearStorage();
  const ends = [await beginWithList(options)];
  if (!isHux()) await readAsShown(filterGroupID, { P8: startOfToday() });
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

/** Fetches what the agenda's own load leaves out when the settings stop it after the rows. Nobody waits for it. */
function fetchAdditionalData(list: ChosenList): void {
  const isLeftOut =
    IsFeatureEnabled('EnableControlsForCalendarFiltersInRetrievingAdditionalData') &&
    SettingsStore.getStopFetchingDataAfterFilterResult();
  if (isHux() || !isLeftOut) return;
  void inGroups(keysOf(list), EquipmentMeterReadingService.getReportedAssignmentMeterReading);
  void TransactionService.fetchMultipleServiceAssignmentElementUnreportedInspectionTasks(keysOf(list));
  if (!SettingsStore.getEnableServiceHistoryRetrieval()) return;
  const equipmentIds = new Set(list.recordsToDL.flatMap(({ EquipmentId }) => EquipmentId || []));
  void inGroups([...equipmentIds], EquipmentServiceHistoryService.listByEquipmentID);
}

async function run(options: BatchDlStartOptions): Promise<boolean> {
  const isComplete = await succeeds('[BatchDlManager - startProcess]', async () => {
    if (!(await download(options))) return false;
    markDownloaded(keysOf(options));
    return true;
  });
  dispatch('DOWNLOAD_SELECTED_ASSIGNMENTS_DONE', { isComplete });
  if (isComplete) fetchAdditionalData(options);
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
