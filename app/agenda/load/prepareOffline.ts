// Reads ahead what the listed assignments need without a network; the core keeps the answers. Only what has come from
// the server is noted as done, so the next load tries the rest again.
import { announce } from 'tavrin-common/actions/announce';
import { failedRequestsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { TableIDs } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { DialogUtils } from 'tavrin-common/common/dialogs/DialogUtils';
import { visibleGroups } from 'tavrin-common/common/dialogs/visibleGroups';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { getChildFilterParameters } from 'tavrin-common/common/lists/childParameters';
import { isRefused } from 'tavrin-common/common/lists/transactionStatus';
import type { DialogDefinition } from 'tavrin-common/common/records/dialogs';
import type { ParamMap } from 'tavrin-common/common/records/uploads';
import { readAheadMarks } from 'tavrin-common/common/storage/readAheadMarks';
import { ServiceAssignmentLocalStorage } from 'tavrin-common/common/storage/ServiceAssignmentLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { promiseDelay } from 'tavrin-common/common/utils/PromiseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { ReadMode } from 'tavrin-common/core/types';
import { zelk } from 'tavrin-common/core/zelk';
import { type Job, jobReader } from 'tavrin-common/services/assignments/readJob';
import { isRefusedForGood, requireAll } from 'tavrin-common/services/assignments/requireAll';
import { DialogService } from 'tavrin-common/services/DialogService';
import { inGroups } from 'tavrin-common/services/executor/inGroups';
import { FilterListService } from 'tavrin-common/services/FilterListService';
import { startOfToday } from 'tavrin-common/services/filterlists/contentRequest';
import { ServiceAssignmentReportedTimeService as HoursService } from 'tavrin-common/services/ServiceAssignmentReportedTimeService';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { displayedTabs } from 'tavrin-common/ui/detail/form/tabs';
import { takesNewRecords } from 'tavrin-common/ui/lists/child/listKind';
import type { AgendaRow } from '../../base/state/AgendaList';
import { type AgendaLoad, keysOf, textIn } from './AgendaLoad';
import { keepChildLayouts } from './childLayouts';
import { readMenuLists, retireMenuLists } from './readMenuLists';

/** The cards are drawn first. */
const HEAD_START_MS = 100;
const DAY_MS = 86_400_000;
const COMING_DAYS = 7;
const mode = 'TAKE_ALONG';
type JobReader = ReturnType<typeof jobReader>;
type MarkedJob = Job & { readonly mark: string };
let newest: AgendaLoad | undefined;
const { assignmentIds: knownIds } = ServiceAssignmentLocalStorage;
const { dueBrowseLists } = readAheadMarks;

const isLimitedBySettings = (): boolean =>
  IsFeatureEnabled('EnableControlsForCalendarFiltersInRetrievingAdditionalData');
/** A load that waits behind this one goes on with what is left, and knows the jobs that have come since. */
const mayRead = (load: AgendaLoad): boolean =>
  load === newest && ZelkUtils.isServerUsable() && load.crmUserId === (UserLocalStorage.getCrmUserId() ?? '');

/** Names the list of safety tasks by which jobs are read now. It can become known after the first of them were. */
const safetyList = (): string =>
  ServiceAssignmentLocalStorage.safetyInspectionGroup.get()?.FilterGroupID ?? 'none';

/** Today's jobs come first, then those of the coming days, what was planned earlier with the last of them, then the rest. */
function urgencyOf(load: AgendaLoad, row: AgendaRow): number {
  const start = DateUtils.utcDateTimeToEpochTime(textIn(load, row, 'plannedStart')) ?? 0;
  const daysAhead = Math.floor((start - DateUtils.todayToEpochTime()) / DAY_MS);
  return daysAhead >= 0 ? daysAhead : COMING_DAYS - 1;
}

/** All by which the kept answers of a job are found, and whether the office has just planned it anew. */
function placeOf(load: AgendaLoad, row: AgendaRow): string {
  const { P8: _today, ...params } = getChildFilterParameters(load.layout, row) ?? {};
  const versions = (['newAssignment', 'newElement'] as const).map((column) => textIn(load, row, column));
  return JSON.stringify([keysOf(load, row), params, versions]);
}

/** The jobs that are not on the device yet, the most urgent first. The server has nothing yet of one that was made here. */
function jobsToRead(load: AgendaLoad): MarkedJob[] {
  const list = safetyList();
  return load.rows
    .filter((row) => !row.HasNoFilterContent)
    .toSorted((one, other) => urgencyOf(load, one) - urgencyOf(load, other))
    .flatMap((row) => {
      const job = keysOf(load, row);
      return job ? { ...job, mark: `${list} ${placeOf(load, row)}` } : [];
    })
    .filter(({ assignmentId: id, mark }) => !knownIds.has(id) || readAheadMarks.job(id).get() !== mark);
}

async function readJobs(load: AgendaLoad, jobs: readonly MarkedJob[], readJob: JobReader): Promise<void> {
  await inGroups(jobs, async (job) => {
    if (!mayRead(load) || !(await readJob(job))) return;
    readAheadMarks.job(job.assignmentId).set(job.mark);
    knownIds.add(job.assignmentId);
  });
}

/** Reads a list, and gives whether that is done with: it has come, or the server refuses it for good. */
async function readsList(name: string, read: () => Promise<unknown>): Promise<boolean> {
  const outcome = await announce(`prepareOffline - ${name}`, read);
  return outcome.ok || isRefusedForGood(outcome.error);
}

/** Reads the lists from which the form's browse fields choose: all for new work, else those that have failed. */
async function readBrowseLists(dialog: DialogDefinition, hasNewWork: boolean): Promise<void> {
  const lists = DialogUtils.getListIds(dialog, ['FilterBrowseControl']);
  if (hasNewWork) dueBrowseLists.set(lists);
  for (const id of lists.filter(dueBrowseLists.has)) {
    const isDone = await readsList(`browse list ${id}`, async () => {
      await FilterListService.getFilterLayoutAndMetaData(id);
      await FilterListService.getContentAsShown(id, { P8: startOfToday() }, { mode });
    });
    if (isDone) dueBrowseLists.remove(id);
  }
}

/** The form's lists to which the technician adds records: without a network nobody should enter twice what is there. */
async function growingLists(dialog: DialogDefinition): Promise<readonly string[]> {
  const ids = DialogUtils.getListIds(dialog, ['FilterListControl']);
  const layouts = await Promise.allSettled(ids.map((id) => FilterListService.getFilterLayout(id, mode)));
  // A list of which nobody knows yet what it is counts too: read in vain, it leaves the job to the next load.
  return layouts.flatMap((layout, index) =>
    layout.status === 'rejected' || takesNewRecords(layout.value) ? (ids[index] ?? []) : [],
  );
}

/** Reads a job's list as its tab does. The server has no rows for the list of hours while the job itself has none. */
async function readEntryList(
  filterGroupId: string,
  assignmentId: string,
  params: ParamMap | undefined,
  mode: ReadMode,
): Promise<void> {
  if (
    StringUtils.equalsIgnoreCase(filterGroupId, ServiceAssignmentLocalStorage.timeReportFilterGroupId.get())
  ) {
    // A server that refuses these may have the list all the same.
    const hours = await HoursService.getServiceAssignmentReportedTimeEntries(assignmentId, mode).catch(
      () => undefined,
    );
    if (hours?.length === 0) return FilterListService.keepEmpty(filterGroupId, params, zelk.askedAtOf(hours));
  }
  await FilterListService.getContentAsShown(filterGroupId, params, { mode });
}

/**
 * Reads the rows into which the technician types on the jobs of the coming days, and those to which he adds others. Work is
 * not finished without its readings and results, so they have to be there to be entered. All lists are read of a job that is
 * planned for today, whose notes say how to get in. They are read too when the office has refused something of a job that was
 * read before, and once that is mended, with the log that names the refused: what is entered without a network corrects that.
 * The menu's lists tell of it too.
 */
async function readEntryLists(
  load: AgendaLoad,
  rows: readonly AgendaRow[],
  dialog: DialogDefinition,
  readJustNow: readonly Job[],
): Promise<void> {
  const groups = visibleGroups(dialog, undefined);
  const known = rows.filter((row) => !row.HasNoFilterContent);
  const growing = await growingLists(dialog);
  const fresh = new Set(readJustNow.map((job) => job.assignmentId));
  await inGroups(known, async (row) => {
    const assignmentId = textIn(load, row, 'assignmentId');
    const mark = readAheadMarks.entryLists(assignmentId);
    const hasFailed = isRefused({ requestStatus: textIn(load, row, 'requestStatus') });
    const state = `${hasFailed ? textIn(load, row, 'requestId') : 'true'} ${placeOf(load, row)}`;
    const isToday = urgencyOf(load, row) === 0;
    const wanted = isToday ? `${state} today` : state;
    const read = mark.get() ?? '';
    if (read.startsWith(wanted) || !mayRead(load)) return;
    const isNews = read ? !read.startsWith(state) : hasFailed && !fresh.has(assignmentId);
    const params = getChildFilterParameters(load.layout, row);
    const tabs = displayedTabs(groups, {
      isNewEntity: false,
      mainTableId: TableIDs.ServiceAssignment,
      leftPanelLayout: load.layout,
      leftPanelContent: { FilterRow: [row] },
    });
    const group = tabs.map((tab) => tab.group);
    const idsOf = (type: string): string[] =>
      DialogUtils.getListIds({ ...dialog, groups: { group } }, [type]);
    const others = idsOf('FilterListControl').filter((id) => isNews || isToday || growing.includes(id));
    const lists = [...idsOf('EditableFilterControl'), ...others];
    if (isNews) retireMenuLists();
    const how = isNews ? 'TAKE_ANEW' : mode;
    const reads = lists.map((id) => readEntryList(id, assignmentId, params, how));
    const operation = {
      orderNumber: textIn(load, row, 'orderNumber'),
      operationNumber: textIn(load, row, 'operationNumber'),
    };
    requireAll(await Promise.allSettled([...reads, isNews && failedRequestsOf(operation, how)]));
    mark.set(wanted);
  });
}

async function readForm(): Promise<DialogDefinition | undefined> {
  const form = await announce('prepareOffline - Fetch Dialog error:', async () => {
    const { dialog } = await DialogService.getParsedDialogMeta(TableIDs.ServiceAssignment);
    await announce('prepareOffline - lists of a job', () => keepChildLayouts(dialog));
    return dialog;
  });
  return form.ok ? form.result : undefined;
}

async function prepare(load: AgendaLoad): Promise<void> {
  const dialog = await readForm();
  if (isLimitedBySettings() && SettingsStore.getStopFetchingDataAfterFilterResult()) return;
  await promiseDelay(HEAD_START_MS);
  if (!mayRead(load)) return;
  const isComing = (row: AgendaRow): boolean => urgencyOf(load, row) < COMING_DAYS;
  const coming = load.rows.filter(isComing);
  const jobs = jobsToRead({ ...load, rows: coming });
  const later = jobsToRead({ ...load, rows: load.rows.filter((row) => !isComing(row)) });
  const [readJob, hasNewWork] = [jobReader(), jobs.length + later.length > 0];
  await Promise.all([readJobs(load, jobs, readJob), dialog && readBrowseLists(dialog, hasNewWork)]);
  if (dialog) await readEntryLists(load, coming, dialog, jobs);
  await readJobs(load, later, readJob);
  await readMenuLists(() => mayRead(load));
}

let lastRun: Promise<unknown> = Promise.resolve();

/** Prepares one load at a time; of those that wait meanwhile only the newest counts. Never rejects. */
export async function prepareOffline(load: AgendaLoad): Promise<void> {
  newest = load;
  lastRun = lastRun.then(async () => {
    if (load === newest) await announce('prepareOffline', () => prepare(load));
  });
  await lastRun;
}
