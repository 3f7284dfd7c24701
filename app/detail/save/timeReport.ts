// What a save does with a time report.
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { asAwaitedReport } from '../../rules/cacheRecord';
import { REPORT } from '../../rules/time/reportedTime';
import { TimeReportUtils } from '../../rules/time/TimeReportUtils';
import { isTimeReportSyncPoint, withTimeReportFields } from '../../rules/time/timeReportFields';
import type { StatusChangeRequest } from '../../status/StatusChange';
import { isFromCachedTransaction, type OpenRecord } from '../OpenRecord';
import { refuse, type SaveStep } from './Save';

/** Gives the status change that goes on once this record is written. */
export const awaitedBy = ({ table, waitingStatusChange }: OpenRecord): StatusChangeRequest | undefined =>
  table === REPORT ? waitingStatusChange : undefined;

/** Where several operations are controlled, time by start and stop is reported only on work that is started. */
export const admitStartStop: SaveStep = async ({ record, check, isUpload, startWork }) => {
  if (isUpload || isFromCachedTransaction(record)) return undefined;
  const admission = TimeReportUtils.checkReportTimeIsAllowed(check, {
    id: awaitedBy(record)?.assignmentID ?? record.summary?.serviceAssignmentID,
    status: record.summary?.statusInNumeric,
  });
  if (admission.end === 'admitted') return undefined;
  if (admission.end === 'refused') return refuse(admission.text);
  if (!startWork) return undefined;
  if (admission.stopsOthers) {
    const question = {
      message: text('MessageBox_OperationsWillBeStoppedToProceed'),
      yes: text('Button_Yes'),
      no: text('Button_Cancel'),
    };
    if (!(await ask(question))) return 'stopped';
  }
  return (await startWork(admission.status, admission.stopsOthers)) ? undefined : 'stopped';
};

export const prepareTimeReport: SaveStep = (save) => {
  const { table, changes, summary } = save.record;
  if (table !== REPORT) return undefined;
  save.entities = withTimeReportFields(save.entities, changes);
  save.isSyncPoint = isTimeReportSyncPoint(save.entities, summary?.statusInNumeric);
  return undefined;
};

export function linkWaitingReport(change: EntityUpload, record: OpenRecord): EntityUpload {
  const waiting = awaitedBy(record);
  return waiting ? asAwaitedReport(change, waiting.assignmentID) : change;
}
