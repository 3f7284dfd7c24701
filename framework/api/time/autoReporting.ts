// Time reports that open and close by themselves as an assignment moves through its statuses.
import { discardChange } from '../../common/cache/removeRecord';
import {
  ServiceAssignmentReportedTimeInjuryFreeFlags as InjuryFree,
  ServiceAssignmentReportedTimeLineTypes as LineTypes,
  ServiceAssignmentReportedTimeStatus as Status,
  StatusType,
} from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { settleAll } from '../../common/utils/PromiseUtils';
import { SettingsStore } from '../../stores/SettingsStore';
import { changeOfReport, keepReport } from './keepReport';
import { newReportOf } from './newReport';
import { overlaps } from './overlaps';
import {
  fetchServiceAssignmentReportedTimeEntries,
  getIncompleteTimeReportFromCache,
  isDeleted,
  readReports,
} from './readReports';
import { removeReport } from './removeReport';
import { getLastStatusAndUpdateDate } from './statusHistory';

export interface AutoTimeReportRequest {
  readonly serviceAssignmentID: string;
  readonly reportedTimeLineType: LineTypes;
  readonly startDate: number;
  /** The report's end; absent for a report that keeps running. */
  readonly finishDate?: number;
  /** False: the report stays a draft. */
  readonly isSubmitted?: boolean;
}
export interface Closing {
  readonly lineType: LineTypes;
  /** While the element has this status, a report that is missing is made from the time of that status. */
  readonly startStatus?: StatusType;
  readonly isSubmitted?: boolean;
}
interface Moment {
  readonly assignmentId: string;
  readonly elementId: string;
  readonly now: number;
}
export interface AutoTimeResult {
  /** A missing report was not made, since it would overlap another. */
  readonly hasOverlap: boolean;
  /** A report could not be read or saved; the log says why. */
  readonly hasFailed: boolean;
}

const DRAFT = { Status: Status.Draft, TimeReportMode: 0 } as const;
const SUBMITTED = { Status: Status.Preliminary, ForApproval: 1, TimeReportMode: 2 } as const;

/** Makes an automatic report and saves it on the device. */
export async function cacheAutoTimeReport(request: AutoTimeReportRequest): Promise<void> {
  const report: Report = {
    ...(await newReportOf(request.serviceAssignmentID, request.reportedTimeLineType)),
    ActualStartDATE: request.startDate,
    ActualFinishDATE: request.finishDate ?? null,
    TransactionDATE: null,
    InjuryFreeFlag: InjuryFree.Yes,
    ForApproval: 1,
    AutoReporting: 1,
    ...(request.isSubmitted ? SUBMITTED : DRAFT),
  };
  await keepReport(report, true);
}

/** Closes the running report of a line type, or makes the one that should have been running. */
export async function updateCacheAutoTimeReport(
  { assignmentId, elementId, now }: Moment,
  { lineType, startStatus, isSubmitted }: Closing,
): Promise<'OVERLAP' | undefined> {
  // After the clock was set back, a report ends where it began and not before.
  const finishAfter = (start: number | null): number => Math.max(now, start ?? 0);

  const running = await getIncompleteTimeReportFromCache(assignmentId, lineType);
  if (running) {
    const ActualFinishDATE = finishAfter(running.ActualStartDATE);
    await keepReport({ ...running, ActualFinishDATE, ...(isSubmitted && SUBMITTED) });
    return undefined;
  }
  const last = startStatus && (await getLastStatusAndUpdateDate(assignmentId, elementId));
  if (!last || last.status !== startStatus) return undefined;
  const [startDate, finishDate] = [last.statusTimeStamp, finishAfter(last.statusTimeStamp)];
  const reports = await fetchServiceAssignmentReportedTimeEntries(assignmentId);
  if (reports.some((report) => !isDeleted(report) && overlaps(startDate, finishDate, report)))
    return 'OVERLAP';
  await cacheAutoTimeReport({
    serviceAssignmentID: assignmentId,
    reportedTimeLineType: lineType,
    startDate,
    finishDate,
    isSubmitted,
  });
  return undefined;
}

async function dropRunning(assignmentId: string, lineType?: LineTypes): Promise<void> {
  const running = await getIncompleteTimeReportFromCache(assignmentId, lineType);
  if (running) await discardChange(running.PrimaryKey);
}

/**
 * A reset drops the running report. As a revert it removes all reports of the assignment, also on the server, and
 * rejects when some may be left that could not be read.
 */
export async function processResetStatus(assignmentId: string, isRevert = false): Promise<void> {
  if (!isRevert) return dropRunning(assignmentId);
  const { records, isRead } = await readReports(assignmentId);
  await settleAll(
    records.filter((report) => !isDeleted(report)).map((report) => removeReport(changeOfReport(report))),
  );
  if (!isRead) throw new Error(`The time reports of ${assignmentId} could not be read, so some may be left`);
}

type Step = (moment: Moment) => Promise<unknown>;
type Steps = Readonly<Partial<Record<number, readonly Step[]>>>;

const TRAVEL = { lineType: LineTypes.TravelByStartStop, startStatus: StatusType.TravelStarted };
const LABOR = { lineType: LineTypes.LaborByStartStop, startStatus: StatusType.WorkStarted };

const open =
  ({ lineType }: Closing): Step =>
  ({ assignmentId, now }) =>
    cacheAutoTimeReport({
      serviceAssignmentID: assignmentId,
      reportedTimeLineType: lineType,
      startDate: now,
    });
const close =
  (closing: Closing): Step =>
  (moment) =>
    updateCacheAutoTimeReport(moment, closing);
const submit = (closing: Closing): Step => close({ ...closing, isSubmitted: true });

/** What a new status does to the reports. The steps run in turn, so that none meets the work of the next. */
const STEPS: Steps = {
  [StatusType.TravelStarted]: [open(TRAVEL)],
  [StatusType.TravelStopped]: [close(TRAVEL)],
  [StatusType.ArrivedOnSite]: [close(TRAVEL), close({ lineType: LABOR.lineType })],
  [StatusType.WorkStarted]: [close(TRAVEL), open(LABOR)],
  [StatusType.WorkStopped]: [close(LABOR)],
  [StatusType.Deferred]: [close(TRAVEL), close(LABOR)],
  [StatusType.Rejected]: [submit(TRAVEL), submit(LABOR)],
  [StatusType.WorkCompleted]: [submit(LABOR)],
  [StatusType.ToBeReasigned]: [submit(LABOR)],
  [StatusType.Reset]: [({ assignmentId }) => processResetStatus(assignmentId)],
};
const STEPS_OF_REVERT: Steps = {
  ...STEPS,
  [StatusType.ArrivedOnSite]: [({ assignmentId }) => dropRunning(assignmentId, LABOR.lineType)],
  [StatusType.Reset]: [({ assignmentId }) => processResetStatus(assignmentId, true)],
};

/** Keeps the reports in step with a status that is about to be saved. A step that fails stops no other; never rejects. */
export async function processAutoTimeReporting(
  status: number | string,
  assignmentId: string,
  elementId: string,
  isRevert = false,
): Promise<AutoTimeResult> {
  const result = { hasOverlap: false, hasFailed: false };
  if (!SettingsStore.getAutoreportTime() || !IsFeatureEnabled('EnhancedTimeReporting')) return result;
  const moment = { assignmentId, elementId, now: DateUtils.nowToEpochTimeZeroMS() };
  for (const step of (isRevert ? STEPS_OF_REVERT : STEPS)[ParseUtils.parseInt(status)] ?? []) {
    try {
      if ((await step(moment)) === 'OVERLAP') result.hasOverlap = true;
    } catch (error) {
      LoggerUtils.logZelkError('[ServiceAssignmentReportedTimeAPI - processAutoTimeReporting]', error);
      result.hasFailed = true;
    }
  }
  return result;
}
