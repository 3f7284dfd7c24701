// What the time log does with the report in its form.
import { announce } from 'tavrin-common/actions/announce';
import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { ServiceAssignmentReportedTimeActionCreator } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { SyncPointActions } from 'tavrin-common/actions/SyncPointActions';
import { ViewTransactionActionCreator } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { uploadAtSyncPoint } from 'tavrin-common/api/uploadPendingChanges';
import { TableIDs } from 'tavrin-common/common/constants';
import { storeChildFilterParameters } from 'tavrin-common/common/lists/childParameters';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { refreshReportsOfAgenda } from '../../detail/records/addItem';
import { asAwaitedReport, cacheRecord, stamped } from '../../rules/cacheRecord';
import { missingFields } from '../../rules/missingFields';
import { readRecordCheck } from '../../rules/readRecordCheck';
import { readKnownReports } from '../../rules/time/knownReports';
import { getMinDateValueAllowed } from '../../rules/time/minimumDates';
import { TimeReportUtils } from '../../rules/time/TimeReportUtils';
import {
  asFutureDraft,
  isTimeReportSyncPoint,
  withTimeReportFields,
} from '../../rules/time/timeReportFields';
import { ValidationUtils } from '../../rules/ValidationUtils';
import { completeWaitingChange } from '../../status/carryThrough';
import { waitingChange } from '../../status/waitingChange';
import type { OpenReport } from './editPermission';
import { hasWritten, refuse } from './saveEnds';

/** The request of a time report that the back office has refused. */
export interface FailedRequest {
  readonly id: string;
  readonly type: string;
}

export const openReport = (hasFailedTransaction = false): OpenReport => ({
  report: DetailStore.getEntities().ServiceAssignmentReportedTime,
  cacheStatus: DetailStore.getCacheStatus(),
  hasFailedTransaction,
});

export const assignmentOfReport = (): string => String(openReport().report?.ServiceAssignmentID ?? '');

/** The job's row in the agenda as it was last loaded, if it is there. */
function agendaRow(assignmentId: string) {
  const layout = CalendarFilterStore.getFilterLayoutForTimeLogSummary();
  const row = CalendarFilterStore.getSelectedFilterRowForTimeLogSummary(assignmentId);
  return layout && row && { layout, row };
}

/**
 * Asks for the failed request of the open report. The answer is taken from the outcome: the store keeps whichever came
 * last, and that may be another report's.
 */
async function readFailedRequest(): Promise<FailedRequest | undefined> {
  const outcome = await ViewTransactionActionCreator.getORREXRequestIDOfFailedTimeReport(
    TableIDs.ServiceAssignmentReportedTime,
    String(openReport().report?.PrimaryKey),
    'Failed',
  );
  if (!outcome.ok) return undefined;
  const { ORREXRequestTableID: id, TransactionType: type } = outcome.result;
  return id && type ? { id, type } : undefined;
}

/** What the rules of editing need to know of the open report. */
export interface PreparedReport {
  /** The earliest start that its job allows, by column. */
  readonly earliestStart: Record<string, number> | undefined;
  readonly failedRequest: Promise<FailedRequest | undefined>;
}

/** Starts the reads that editing the open report needs. */
export function prepareReport(): PreparedReport {
  const assignmentId = assignmentOfReport();
  const job = agendaRow(assignmentId);
  storeChildFilterParameters(job?.layout, job?.row, false);
  // A save goes by what the device knows of the other reports.
  void ServiceAssignmentReportedTimeActionCreator.fetchServiceAssignmentReportedTimeEntries(assignmentId);
  refreshReportsOfAgenda();
  return {
    earliestStart:
      job &&
      getMinDateValueAllowed({
        Layout: job.layout,
        Content: { MainTableID: job.layout.MainTableID, FilterRow: [job.row] },
      }),
    failedRequest: readFailedRequest(),
  };
}

/** Checks the report and keeps it on the device. True: it is stored. */
export async function saveTimeReport(rowLink: string | null | undefined): Promise<boolean> {
  const missing = missingFields();
  if (missing) return refuse(text('MessageBox_FieldsRequired'), missing);
  const id = assignmentOfReport();
  const check = readRecordCheck({ rowLink, reports: await readKnownReports(id) });
  const finding = await ValidationUtils.validateVoklEntities(check);
  if (finding?.kind === 'futureDraft') {
    const isDraft = await ask({
      message: finding.text,
      yes: text('Button_Confirm'),
      no: text('Button_Cancel'),
    });
    return isDraft === true && keep(asFutureDraft(check.current), rowLink);
  }
  if (finding) {
    DetailStore.refuseFields(finding);
    return refuse(finding.text);
  }

  const job = agendaRow(id);
  const status = getValueFromFilterRow(job?.layout, job?.row, 'ServiceAssignmentElement.Status');
  const admission = TimeReportUtils.checkReportTimeIsAllowed(check, { id, status });
  if (admission.end === 'refused') return refuse(admission.text);

  const entities = withTimeReportFields(check.current, DetailStore.getDeltaEntityData());
  // A completion that was left waiting goes on only with a report of its own job.
  const waiting = waitingChange();
  const awaited = waiting && StringUtils.equalsIgnoreCase(waiting.assignmentID, id) ? waiting : undefined;
  if (!(await keep(entities, rowLink, awaited?.assignmentID))) return false;
  if (awaited) {
    void completeWaitingChange(awaited, String(entities.ServiceAssignmentReportedTime?.PrimaryKey));
    return true;
  }
  if (isTimeReportSyncPoint(entities, status)) SyncPointActions.syncPointReached();
  if (SettingsStore.getTimeReportsTravelLabor())
    await announce('timeLog - upload', () => uploadAtSyncPoint(id));
  return true;
}

async function keep(
  entities: EntityMap,
  rowLink: string | null | undefined,
  awaitedBy?: string,
): Promise<boolean> {
  const change = cacheRecord({ entities, rowLink });
  if (!change) return false;
  return hasWritten(
    await EntityActionCreator.cacheEntity(
      stamped(awaitedBy ? asAwaitedReport(change, awaitedBy) : change),
      rowLink,
    ),
  );
}

/** Deletes the report, and with it its failed request. True: it is gone, or its removal is queued. */
export async function deleteTimeReport(failed: FailedRequest | undefined): Promise<boolean> {
  const change = cacheRecord({ entities: DetailStore.getEntities() });
  if (!change) return false;
  return hasWritten(
    failed
      ? await ViewTransactionActionCreator.deleteTransaction(failed.id, change.entityId, failed.type)
      : await ServiceAssignmentReportedTimeActionCreator.entityRemove(change),
  );
}
