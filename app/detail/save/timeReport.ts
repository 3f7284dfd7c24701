// What a save does with a time report.
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import { asAwaitedReport } from '../../rules/cacheRecord';
import { REPORT } from '../../rules/time/reportedTime';
import { isTimeReportSyncPoint, withTimeReportFields } from '../../rules/time/timeReportFields';
import type { StatusChangeRequest } from '../../status/StatusChange';
import type { OpenRecord } from '../OpenRecord';
import type { SaveStep } from './Save';

/** Gives the status change that goes on once this record is written. */
export const awaitedBy = ({ table, waitingStatusChange }: OpenRecord): StatusChangeRequest | undefined =>
  table === REPORT ? waitingStatusChange : undefined;

export const prepareTimeReport: SaveStep = (save) => {
  save.entities = withTimeReportFields(save.entities, save.record.changes);
  // Runs after the fields are filled in, since it judges the entities that the line above has
  // replaced. It assigns the flag outright, so a value set by an earlier step does not survive.
  save.isSyncPoint = isTimeReportSyncPoint(save.entities);
  return undefined;
};

/**
 * Without a waiting status change the upload passes through untouched. Otherwise it is tied to the
 * assignment that the change names, not to one read from the record.
 */
export function linkWaitingReport(change: EntityUpload, record: OpenRecord): EntityUpload {
  const waiting = awaitedBy(record);
  return waiting ? asAwaitedReport(change, waiting.assignmentID) : change;
}
