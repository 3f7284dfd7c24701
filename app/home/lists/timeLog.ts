// What the time log does with the report in its form.
import { NavigationActionCreator } from 'tavrin-common/actions/NavigationActionCreator';
import { ServiceAssignmentReportedTimeActionCreator } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { requestTypeOf } from 'tavrin-common/api/transactions/corrections';
import { refusalsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { type EntitySyncStatus, MenuItemTypes } from 'tavrin-common/common/constants';
import { isUnsentStatus } from 'tavrin-common/common/constants/syncStatuses';
import { isAccepted, type RefusedRequest } from 'tavrin-common/common/entities/standing';
import { storeChildFilterParameters } from 'tavrin-common/common/lists/childParameters';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import { refusedIn } from 'tavrin-common/common/lists/transactionStatus';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { NavigationStore } from 'tavrin-common/stores/NavigationStore';
import { text } from 'tavrin-common/ui/kit/text';
import { say } from '../../base/dialogs/say';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { nameOfListed } from '../../base/state/jobStatus';
import type { OpenRecord } from '../../detail/OpenRecord';
import { saveToCache } from '../../detail/save/saveToCache';
import { cacheRecord } from '../../rules/cacheRecord';
import { readEarliestStart } from '../../rules/time/minimumDates';
import { REPORT } from '../../rules/time/reportedTime';
import { showInJob } from '../../status/answers/jobTabs';
import type { OpenReport } from './editPermission';
import { type ListSelection, readSelectedRecord } from './ListSelection';
import { hasWritten } from './saveEnds';

export const openReport = (
  hasFailedTransaction = false,
  cacheStatus = DetailStore.getCacheStatus(),
): OpenReport => ({
  report: DetailStore.getEntities().ServiceAssignmentReportedTime,
  cacheStatus,
  hasFailedTransaction,
});

/** How the report's change stands by now: since the form has read it, it may have left. */
export async function readCacheStatus(): Promise<EntitySyncStatus | null> {
  const change = await LocalCache.getEntityUpload(String(openReport().report?.PrimaryKey));
  return change?.status ?? null;
}

export const assignmentOfReport = (): string => String(openReport().report?.ServiceAssignmentID ?? '');

/** The job's row in the agenda as it was last loaded, if it is there. */
function agendaRow(assignmentId: string) {
  const layout = CalendarFilterStore.getFilterLayoutForTimeLogSummary();
  const row = CalendarFilterStore.getSelectedFilterRowForTimeLogSummary(assignmentId);
  return layout && row && { layout, row };
}

/** Names the job of the open report, where that can be corrected; undefined once it has left the agenda. */
export function jobOfReport(): string | undefined {
  const job = agendaRow(assignmentOfReport());
  return job && nameOfListed(job.row);
}

/** Leads there. */
export function showReportInJob(): void {
  const agenda = NavigationStore.findEntry(MenuItemTypes.calendarfilter);
  if (!agenda) return;
  showInJob('time', assignmentOfReport());
  NavigationActionCreator.setSelectedMenu(agenda);
}

/** Finds the refused request of the open report, which may be of a job that has left the agenda. */
async function readRefusal(selection: ListSelection | undefined): Promise<RefusedRequest | undefined> {
  const key = String(openReport().report?.PrimaryKey);
  const isOwn = StringUtils.equalsIgnoreCase(selection?.primaryKey, key);
  const ofRow = isOwn ? refusedIn(selection?.layout, selection?.row) : [];
  const job = { serviceAssignmentID: assignmentOfReport() };
  const refused = await refusalsOf(key, ofRow, job, 'FROM_NETWORK_FALLBACK_TO_CACHE');
  return refused.find(({ id }) => id);
}

/** What the rules of editing need to know of the open report. */
export interface PreparedReport {
  /** The earliest start that its job allows, by column. Only the agenda knows when a job was planned. */
  readonly earliestStart: ReturnType<typeof readEarliestStart>;
  readonly refusal: Promise<RefusedRequest | undefined>;
}

/** Starts the reads that editing the open report needs. */
export function prepareReport(selection?: ListSelection): PreparedReport {
  const assignmentId = assignmentOfReport();
  const job = agendaRow(assignmentId);
  const cell = (column: ColumnName) => getValueFromFilterRow(job?.layout, job?.row, column);
  storeChildFilterParameters(job?.layout, job?.row, false);
  // A save goes by what the device knows of the other reports.
  void ServiceAssignmentReportedTimeActionCreator.fetchServiceAssignmentReportedTimeEntries(assignmentId);
  return {
    earliestStart: job
      ? readEarliestStart({
          assignmentId,
          elementId: String(cell('ServiceAssignmentElement.ServiceAssignmentElementID') ?? ''),
          plannedStart: cell('ServiceAssignment.AssignmentPlannedStartDATE'),
        })
      : Promise.resolve(undefined),
    refusal: readRefusal(selection),
  };
}

/** Reads the report in the form as the record that a save takes. Its job is the one that it names. */
export function openTimeReport(selection: ListSelection): OpenRecord | undefined {
  const serviceAssignmentID = assignmentOfReport();
  const job = agendaRow(serviceAssignmentID);
  const status = getValueFromFilterRow(job?.layout, job?.row, 'ServiceAssignmentElement.Status');
  const record = readSelectedRecord(selection);
  // A completion that was left waiting goes on only with a report of its own job.
  const isAwaited = StringUtils.equalsIgnoreCase(
    record?.waitingStatusChange?.assignmentID,
    serviceAssignmentID,
  );
  return (
    record && {
      ...record,
      summary: { serviceAssignmentID, statusInNumeric: status as string | number | null },
      waitingStatusChange: isAwaited ? record.waitingStatusChange : undefined,
    }
  );
}

/** Saves the report as its own form does. True: it is stored. */
export async function saveTimeReport(selection: ListSelection): Promise<boolean> {
  const record = openTimeReport(selection);
  return record !== undefined && (await saveToCache(record)) !== 'stopped';
}

/**
 * Deletes the report, or only what the office lacks of it: the failed request and the change that waits. A report that it
 * has never accepted goes with them. True: that is done, or queued.
 */
export async function deleteTimeReport(
  what: 'report' | 'transaction',
  refusal: RefusedRequest | undefined,
): Promise<boolean> {
  const change = cacheRecord({ entities: DetailStore.getEntities() });
  if (!change) return false;
  if (refusal?.id) {
    const { id, type = requestTypeOf(change) } = refusal;
    const { deleteTransaction } = ViewTransactionActionCreator;
    if (!(await hasWritten(await deleteTransaction(id, change.entityId, type, assignmentOfReport()))))
      return false;
  }
  if (what === 'transaction' && isAccepted(REPORT, openReport().report)) {
    const status = await readCacheStatus();
    if (status === 'QM_SYNC_IN_PROGRESS') {
      await say(text('TransactionStatus_Processing', 'Processing'), text('OfflineSync_Notification'));
      return false;
    }
    if (!isUnsentStatus(status)) return true;
    return hasWritten(
      await ViewTransactionActionCreator.deleteCachedTransaction({ ChangeID: change.entityId }),
    );
  }
  return hasWritten(await ServiceAssignmentReportedTimeActionCreator.entityRemove(change));
}
