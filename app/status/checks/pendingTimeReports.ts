import { ServiceAssignmentReportedTimeAPI as TimeReports } from 'tavrin-common/api/ServiceAssignmentReportedTimeAPI';
import { pendingAmong, REPORT, withoutSubmitted } from 'tavrin-common/api/time/readReports';
import { DateMeasurements, StatusType } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { getString } from 'tavrin-common/common/facts/texts';
import type { ServiceAssignmentReportedTime as Report } from 'tavrin-common/common/records/transactions';
import type { EntityUpload } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import type { StatusChangeRequest } from '../StatusChange';
import { type Check, tolerant } from './CheckRun';
import { readCodes, timeReportLine, totalsLines } from './lineTexts';

const LONGEST_HOURS = 24;
const LONG_DATE_AND_TIME = 1;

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

/** Gives the changes that keep the automatic reports in step with the status. Nothing of them is stored yet. */
export const timeChangesOf = (request: StatusChangeRequest): ReturnType<typeof TimeReports.timeChangesOf> =>
  TimeReports.timeChangesOf({
    status: request.status,
    assignmentId: request.assignmentID,
    elementId: request.assignmentElementID,
    isRevert: request.isRevert,
    before: request.before,
    date: request.changeStatusDate,
    typed: request.timeReport?.entityMap?.[REPORT] as Report | undefined,
  });

/** The reports that are made of time that was begun on another device. They count as running: the status saves them. */
const madeBy = (saved: readonly EntityUpload[]): readonly Report[] =>
  saved
    .filter(({ status }) => status === 'CACHED_NEW')
    .map(({ entityMap }) => ({ ...(entityMap?.[REPORT] as Report), ActualFinishDATE: null }));

/** Says how such time is corrected: the tab has no row of it. */
const addByHand = ({ ActualStartDATE }: Report): string =>
  getString(
    'MessageBox_AddRunningTime',
    'It has been running since {0}. Enter its start and finish in the tab "Time", with "Add".',
    DateUtils.utcDateTimeToLocalDateTime(ActualStartDATE, LONG_DATE_AND_TIME),
  );

/** Finds the time reports that are still to be submitted. One that cannot be right has to be corrected first. */
export const pendingTimeReports = tolerant(
  'checkPendingTimeReport',
  'Checking of Pending Time Report fails:',
  async ({ request, status, flags, details, pending }) => {
    if (!IsFeatureEnabled('EnhancedTimeReporting')) return;
    const known = await TimeReports.fetchServiceAssignmentReportedTimeEntries(request.assignmentID);
    // By now the device also knows what another one has reported.
    const { saved, removed } = await timeChangesOf(request);
    const made = madeBy(saved);
    const stays = ({ PrimaryKey }: Report) => !removed.some(({ entityId }) => entityId === PrimaryKey);
    const all = [...known.filter(stays), ...made];
    const records = await withoutSubmitted(request.assignmentID, pendingAmong(all, false));
    const now = DateUtils.nowToEpochTime();
    if (records.some((report) => liesInFuture(report, now))) flags.add('HAS_FUTURE_TIME_REPORT');
    const closed = (report: Report) => closedBy(status, request.changeStatusDate, report);
    if (records.some((report) => isTooLong(closed(report)))) flags.add('HAS_24_HRS_TIME_REPORT');
    const unlisted = made.find((report) => isTooLong(closed(report)));
    if (unlisted) details.set('HAS_24_HRS_TIME_REPORT', addByHand(unlisted));
    if (!records.length || flags.has('HAS_FUTURE_TIME_REPORT') || flags.has('HAS_24_HRS_TIME_REPORT')) return;

    const reasons = await readCodes(AppCodeGroupIDs.kRejectionReasonCODE);
    const lines = records.map((report) => timeReportLine(closed(report), reasons));
    const text = [...lines, ...totalsLines(all.map(closed))].join('\n');
    pending.hours = { records, text };
  },
);

/** Sees to work that has no time report at all. Some settings report the planned time, so it is the last check. */
export const labourTime: Check = async ({ request, record, flags, laborTime }) => {
  const { saved } = await timeChangesOf(request);
  if (madeBy(saved).length) return; // the status reports it
  const { isMissing, isUnread, report } = await TimeReports.laborTimeAtApproval(await record);
  if (isMissing) flags.add('HAS_NO_TIME_REPORT');
  if (isUnread) flags.add('HAS_UNREAD_TIME_REPORTS');
  if (report) laborTime.push(report);
};
