import { ServiceAssignmentReportedTimeAPI as TimeReports } from 'tavrin-common/api/ServiceAssignmentReportedTimeAPI';
import { StatusType } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { text } from 'tavrin-common/ui/kit/text';
import { Dispatcher } from '../../base/dispatch/Dispatcher';
import { liesInFuture } from '../checks/pendingTimeReports';
import type { StatusChangeRequest } from '../StatusChange';
import { targetOf } from '../statusNames';

/** Whether a pending report in the future holds the automatic ones back. The server is asked only if that can be. */
async function isHeldBack(request: StatusChangeRequest): Promise<boolean> {
  const canBe = SettingsStore.getAutoreportTime() && IsFeatureEnabled('HandlingFutureTimeInterval');
  if (!canBe || targetOf(request) === StatusType.Reset) return false;
  const [, pending] = await TimeReports.fetchPendingServiceAssignmentReportedTimeEntries(
    request.assignmentID,
  );
  return pending.some((report) => liesInFuture(report, DateUtils.nowToEpochTime()));
}

/**
 * Opens and closes the automatic time reports for a status that is about to be written. The change goes on whatever
 * becomes of them; gives the warning for time that has to be reported by hand.
 */
export async function reportTimeAutomatically(request: StatusChangeRequest): Promise<string | undefined> {
  if (await isHeldBack(request)) return undefined;
  const { status, assignmentID, assignmentElementID, isRevert } = request;
  const result = await TimeReports.processAutoTimeReporting(
    status,
    assignmentID,
    assignmentElementID,
    isRevert,
  );
  if (result.hasFailed)
    return text(
      'MessageBox_AutoTimeReportFailed',
      'The time could not be reported automatically. Check the time reports.',
    );
  if (!result.hasOverlap) return undefined;
  const message = text(
    'MessageBox_OverlappingAutoTimeReport',
    'Auto time report overlapped with an existing time report. Time transaction was not submitted or cancelled. New time report/s can be added manually.',
  );
  Dispatcher.dispatch('VALIDATE_OVERLAP_TIME_EXIST', { message });
  return message;
}
