import { ServiceAssignmentReportedTimeAPI as TimeReports } from 'tavrin-common/api/ServiceAssignmentReportedTimeAPI';
import { withoutSubmitted } from 'tavrin-common/api/time/readReports';
import { DateMeasurements, StatusType } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { ServiceAssignmentReportedTime as Report } from 'tavrin-common/common/records/transactions';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import { type Check, tolerant } from './CheckRun';
import { readCodes, timeReportLine, totalsLines } from './lineTexts';

const LONGEST_HOURS = 24;

export const liesInFuture = ({ ActualStartDATE, ActualFinishDATE }: Report, now: number): boolean =>
  IsFeatureEnabled('HandlingFutureTimeInterval') &&
  now < Math.max(ActualStartDATE ?? 0, ActualFinishDATE ?? 0);

/** The report as the status leaves it: the end of the work closes the automatic one that is running. */
function closedBy(status: number, date: number | null, report: Report): Report {
  const isEnd = status === StatusType.WorkCompleted || status === StatusType.WorkApprovedByCustomer;
  const endsWithWork = isEnd && ParseUtils.parseInt(report.AutoReporting) !== 0;
  return endsWithWork && !report.ActualFinishDATE ? { ...report, ActualFinishDATE: date } : report;
}

function isTooLong({ ActualStartDATE: start, ActualFinishDATE: finish }: Report): boolean {
  const hours = DateUtils.getEpochDifference(start, finish, DateMeasurements.Hours, true);
  return IsFeatureEnabled('AllowTechToReportEarlierDatesAndTimes') && (hours ?? 0) > LONGEST_HOURS;
}

/** Finds the time reports that are still to be submitted. One that cannot be right has to be corrected first. */
export const pendingTimeReports = tolerant(
  'checkPendingTimeReport',
  'Checking of Pending Time Report fails:',
  async ({ request, status, flags, pending }) => {
    if (!IsFeatureEnabled('EnhancedTimeReporting')) return;
    const [all, open] = await TimeReports.fetchPendingServiceAssignmentReportedTimeEntries(
      request.assignmentID,
    );
    const records = await withoutSubmitted(request.assignmentID, open);
    const now = DateUtils.nowToEpochTime();
    if (records.some((report) => liesInFuture(report, now))) flags.add('HAS_FUTURE_TIME_REPORT');
    const closed = (report: Report) => closedBy(status, request.changeStatusDate, report);
    if (records.some((report) => isTooLong(closed(report)))) flags.add('HAS_24_HRS_TIME_REPORT');
    if (!records.length || flags.has('HAS_FUTURE_TIME_REPORT') || flags.has('HAS_24_HRS_TIME_REPORT')) return;

    const reasons = await readCodes(AppCodeGroupIDs.kRejectionReasonCODE);
    const lines = records.map((report) => timeReportLine(closed(report), reasons));
    const text = [...lines, ...totalsLines(all.map(closed))].join('\n');
    pending.hours = { records, text };
  },
);

/** Sees to work that has no time report at all. Some settings report the planned time, so it is the last check. */
export const labourTime: Check = async ({ record, flags, laborTime }) => {
  const { isMissing, isUnread, report } = await TimeReports.laborTimeAtApproval(await record);
  if (isMissing) flags.add('HAS_NO_TIME_REPORT');
  if (isUnread) flags.add('HAS_UNREAD_TIME_REPORTS');
  if (report) laborTime.push(report);
};
