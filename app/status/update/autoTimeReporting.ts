import { ServiceAssignmentReportedTimeAPI as TimeReports } from 'tavrin-common/api/ServiceAssignmentReportedTimeAPI';
import { isOwn, pendingAmong, readKeptReports } from 'tavrin-common/api/time/readReports';
import { withTimeout } from 'tavrin-common/api/withTimeout';
import { isUnderWay, StatusType } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { ServiceAssignmentReportedTime } from 'tavrin-common/common/records/transactions';
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { text } from 'tavrin-common/ui/kit/text';
import { Dispatcher } from '../../base/dispatch/Dispatcher';
import { REPORT } from '../../rules/time/reportedTime';
import { liesInFuture, timeChangesOf } from '../checks/pendingTimeReports';
import type { StatusChangeRequest } from '../StatusChange';
import { targetOf } from '../statusNames';

/** A slow server is not waited for any longer: what the device knows has to do then. */
const PATIENCE_MS = 2_000;

/** Whether a pending report of the technician's in the future holds the automatic ones back. The server is asked only if that can be. */
async function isHeldBack(request: StatusChangeRequest): Promise<boolean> {
  const canBe = SettingsStore.getAutoreportTime() && IsFeatureEnabled('HandlingFutureTimeInterval');
  if (!canBe || targetOf(request) === StatusType.Reset) return false;
  const { assignmentID } = request;
  const reports = await withTimeout(
    TimeReports.fetchServiceAssignmentReportedTimeEntries(assignmentID),
    PATIENCE_MS,
  ).catch(() => readKeptReports([assignmentID]));
  // A report that is saved with the status counts as it was typed, not as it is stored.
  const { entityId, entityMap } = request.timeReport ?? {};
  const typed = entityMap?.[REPORT] as ServiceAssignmentReportedTime | undefined;
  const asTyped = (report: ServiceAssignmentReportedTime) =>
    StringUtils.equalsIgnoreCase(report.PrimaryKey, entityId) ? { ...report, ...typed } : report;
  const now = DateUtils.nowToEpochTime();
  return pendingAmong(reports, false)
    .map(asTyped)
    .some((report) => isOwn(report) && liesInFuture(report, now));
}

export interface TimeOfStatus {
  /** The reports that are to be saved with the status. */
  readonly changes: readonly EntityUpload[];
  /** Says what the technician has to look after by hand. */
  readonly warning?: string;
}

const notReported = (): string =>
  text(
    'MessageBox_AutoTimeReportFailed',
    'The time could not be reported automatically. Check the time reports.',
  );

/** Opens and closes the automatic time reports for a status. The change goes on whatever becomes of them. */
export async function reportTimeAutomatically(request: StatusChangeRequest): Promise<TimeOfStatus> {
  const typed = request.timeReport ? [request.timeReport] : [];
  if (await isHeldBack(request))
    return { changes: typed, warning: isUnderWay(targetOf(request)) ? notReported() : undefined };
  const { saved, removed, hasFailed, hasOverlap, hasSubmitted } = await timeChangesOf(request);
  const changes = [...typed, ...saved, ...removed];
  if (hasFailed) return { changes, warning: notReported() };
  if (hasSubmitted) {
    const warning = text(
      'MessageBox_SubmittedTimeReportsStay',
      'The time reports that were submitted already stay.',
    );
    return { changes, warning };
  }
  if (!hasOverlap) return { changes };
  const warning = text(
    'MessageBox_OverlappingAutoTimeReport',
    'Auto time report overlapped with an existing time report. Time transaction was not submitted or cancelled. New time report/s can be added manually.',
  );
  Dispatcher.dispatch('VALIDATE_OVERLAP_TIME_EXIST', { message: warning });
  return { changes, warning };
}
