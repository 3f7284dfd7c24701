// What the time log does with the report in its form.
import { type Outcome, resultOf } from 'tavrin-common/actions/announce';
import { ServiceAssignmentReportedTimeActionCreator } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { requestTypeOf } from 'tavrin-common/api/transactions/corrections';
import { refusalsOf } from 'tavrin-common/api/transactions/failedTransactions';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import type { EntitySyncStatus } from 'tavrin-common/common/constants';
import { isUnsentStatus } from 'tavrin-common/common/constants/syncStatuses';
import type { RefusedRequest } from 'tavrin-common/common/entities/standing';
import { storeChildFilterParameters } from 'tavrin-common/common/lists/childParameters';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import { refusedIn } from 'tavrin-common/common/lists/transactionStatus';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';
import { showInJob } from '../../base/navigation/showInJob';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { nameOfListed } from '../../base/state/jobStatus';
import type { OpenRecord } from '../../detail/OpenRecord';
import { removeWithRequest } from '../../detail/pending/deleteRecord';
import { changeOf } from '../../detail/save/changeOf';
import { saveToCache } from '../../detail/save/saveToCache';
import { readEarliestStart } from '../../rules/time/minimumDates';
import type { OpenReport } from './editPermission';
import { type ListSelection, readSelectedRecord } from './ListSelection';

export const openReport = (hasFailedTransaction = false): OpenReport => ({
  report: DetailStore.getEntities().ServiceAssignmentReportedTime,
  cacheStatus: DetailStore.getCacheStatus(),
  hasFailedTransaction,
});

/** How a report's change stands by now: since the form has read it, it may have left. */
export const readCacheStatus = async ({ route }: OpenRecord): Promise<EntitySyncStatus | null> =>
  (await LocalCache.getEntityUpload(route.primaryKey ?? ''))?.status ?? null;

export const assignmentOfReport = (): string => String(openReport().report?.ServiceAssignmentID ?? '');

/** The job's row in the agenda as it was last loaded, if it is there. */
function agendaRow(assignmentId: string) {
  const layout = CalendarFilterStore.getFilterLayoutForTimeLogSummary();
  const row = CalendarFilterStore.getSelectedFilterRowForTimeLogSummary(assignmentId);
  return layout && row && { layout, row };
}

const assignmentOf = ({ summary }: OpenRecord): string => summary?.serviceAssignmentID ?? '';

/** Names the job of a report, where that can be corrected; undefined once it has left the agenda. */
export function jobOfReport(record: OpenRecord): string | undefined {
  const job = agendaRow(assignmentOf(record));
  return job && nameOfListed(job.row);
}

/** Leads there. */
export const showReportInJob = (record: OpenRecord): void => showInJob({ id: assignmentOf(record) }, 'time');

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
  const summary = { serviceAssignmentID, statusInNumeric: status as string | number | null };
  return record && { ...record, summary };
}

/** Saves the report as its own form does. True: it is stored. */
export async function saveTimeReport(selection: ListSelection): Promise<boolean> {
  const record = openTimeReport(selection);
  return record !== undefined && (await saveToCache(record)) !== 'stopped';
}

/**
 * Gives up what the office lacks of a report: the refused request, and the change that waits. One that it has never accepted
 * goes with them.
 */
export async function giveUpReport(record: OpenRecord): Promise<Outcome<unknown>> {
  const key = record.route.primaryKey ?? '';
  if (!record.standing.isAccepted) return removeWithRequest(record, key);
  const { id, type = requestTypeOf(changeOf(record, record.loaded)) } = record.standing.refused[0] ?? {};
  if (id) resultOf(await ViewTransactionActionCreator.deleteTransaction(id, key, type, assignmentOf(record)));
  const status = await readCacheStatus(record);
  if (status === 'QM_SYNC_IN_PROGRESS') throw new Error(text('OfflineSync_Notification'));
  return isUnsentStatus(status)
    ? ViewTransactionActionCreator.deleteCachedTransaction({ ChangeID: key })
    : { ok: true, result: undefined };
}
