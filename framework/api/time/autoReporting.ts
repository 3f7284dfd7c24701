// Time reports that open and close by themselves as an assignment moves through its statuses.
import { LocalCache } from '../../common/cache/LocalCache';
import {
  ServiceAssignmentReportedTimeInjuryFreeFlags as InjuryFree,
  isRunningReport,
  ServiceAssignmentReportedTimeLineTypes as LineTypes,
  ServiceAssignmentReportedTimeStatus as Status,
  StatusType,
} from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import type { EntityUpload } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { settleAll } from '../../common/utils/PromiseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import {
  ENDED,
  endedDrafts,
  endRunning,
  finishOf,
  isAutomatic,
  isReportedElsewhere,
  SUBMITTED,
} from './endRunning';
import { changeOfReport, keepChange } from './keepReport';
import { newReportOf } from './newReport';
import { overlaps } from './overlaps';
import {
  fetchServiceAssignmentReportedTimeEntries,
  getIncompleteTimeReportFromCache,
  isDeleted,
  isOwn,
  lineTypeOf,
  readReports,
  statusOf,
} from './readReports';
import { removalOf, removeReport } from './removeReport';
import { getLastStatusAndUpdateDate, type StatusSince } from './statusHistory';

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
  /** Where the element has had this status, a report that is missing is made from the time of that status. */
  readonly startStatus?: StatusType;
  readonly isSubmitted?: boolean;
}
interface Moment {
  readonly assignmentId: string;
  readonly elementId: string;
  /** The time of the status change. */
  readonly date: number;
  /** The element's status before the change, as its card shows it; absent when that is not known. */
  readonly before?: StatusSince;
  /** The report that the technician has typed, and that is saved with the status change. */
  readonly typed?: Report;
}
/** The changes of time reports that belong to one status change. Whoever saves that saves these with it. */
export interface TimeChanges {
  readonly saved?: readonly EntityUpload[];
  /** Saved as well, with `isRemoved`; `removeReport` then sees to the rest. */
  readonly removed?: readonly EntityUpload[];
  /** A missing report was not made, since it would overlap another. */
  readonly hasOverlap?: boolean;
  /** Reports that were submitted already stay where all were to be removed. */
  readonly hasSubmitted?: boolean;
  /** A report could not be read or made; the log says why. */
  readonly hasFailed?: boolean;
}
export type AutoTimeResult = Required<Pick<TimeChanges, 'hasOverlap' | 'hasFailed'>>;

const DRAFT = { Status: Status.Draft, TimeReportMode: 0 } as const;

/** Makes an automatic report, which is not saved yet. */
async function newAutoReport(request: AutoTimeReportRequest): Promise<EntityUpload> {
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
  return changeOfReport(report, { isNew: true });
}

/** Gives the technician's reports. What he has typed counts as it is saved with this change. */
async function reportsBeside({ assignmentId, typed }: Moment): Promise<readonly Report[]> {
  const reports = await fetchServiceAssignmentReportedTimeEntries(assignmentId);
  const others = reports.filter(
    ({ PrimaryKey }) => !StringUtils.equalsIgnoreCase(PrimaryKey, typed?.PrimaryKey),
  );
  return [...others, ...(typed ? [typed] : [])].filter((report) => isOwn(report) && !isDeleted(report));
}

/** Closes the running report of a line type, or makes the one that should have been running. */
async function closed(moment: Moment, { lineType, startStatus, isSubmitted }: Closing): Promise<TimeChanges> {
  const { assignmentId, elementId, date, before } = moment;
  const running = await getIncompleteTimeReportFromCache(assignmentId, lineType);
  if (running) {
    // Nobody waits for a slow server here: what the device knows of the other reports has to do.
    if (await isReportedElsewhere(running, 'ONLY_FROM_CACHE'))
      return { removed: [removalOf(changeOfReport(running))], hasOverlap: true };
    const finished = { ...running, ActualFinishDATE: finishOf(running, date), ...(isSubmitted && SUBMITTED) };
    return { saved: [changeOfReport(finished, { known: running })] };
  }
  if (!startStatus || (before?.status ?? startStatus) !== startStatus) return {};
  const last = await getLastStatusAndUpdateDate(assignmentId, elementId, before);
  if (last?.status !== startStatus) return {};
  const startDate = last.statusTimeStamp;
  const finishDate = finishOf({ ActualStartDATE: startDate }, date);
  const reports = await reportsBeside(moment);
  // The report that ran since then may have been ended by hand, and moved to another time.
  const hasRun = (report: Report) =>
    Number(report.AutoReporting) === 1 && lineTypeOf(report) === lineType && report.UpdateDATE >= startDate;
  if (last.isOfDevice && reports.some(hasRun)) return {};
  if (reports.some((report) => overlaps(startDate, finishDate, report))) return { hasOverlap: true };
  const report = await newAutoReport({
    serviceAssignmentID: assignmentId,
    reportedTimeLineType: lineType,
    startDate,
    finishDate,
    isSubmitted,
  });
  return { saved: [report] };
}

async function withoutRunning(assignmentId: string, lineType: LineTypes): Promise<TimeChanges> {
  const running = await getIncompleteTimeReportFromCache(assignmentId, lineType);
  return running ? { removed: [removalOf(changeOfReport(running))] } : {};
}

/**
 * Removes the technician's own reports of the assignment, also on the server. What he has submitted there stays. It has
 * failed where some could not be read.
 */
async function withoutOwn(assignmentId: string): Promise<TimeChanges> {
  const [{ records, isRead }, changes] = await Promise.all([
    readReports(assignmentId),
    LocalCache.getServiceAssignmentReportedTime(assignmentId).catch(() => []),
  ]);
  const atServer = (report: Report) =>
    !changes.some(
      ({ entityId, serverHasIt }) =>
        serverHasIt !== 'YES' && StringUtils.equalsIgnoreCase(entityId, report.PrimaryKey),
    );
  const own = records.filter((report) => isOwn(report) && !isDeleted(report));
  const submitted = own.filter(
    (report) => statusOf(report) > Status.Rejected && !isRunningReport(report) && atServer(report),
  );
  const removed = own
    .filter((report) => !submitted.includes(report))
    .map((each) => removalOf(changeOfReport(each)));
  return { removed, hasSubmitted: submitted.length > 0, hasFailed: !isRead };
}

type Step = (moment: Moment) => Promise<TimeChanges>;
type Steps = Readonly<Partial<Record<number, readonly Step[]>>>;

const TRAVEL = { lineType: LineTypes.TravelByStartStop, startStatus: StatusType.TravelStarted };
const LABOR = { lineType: LineTypes.LaborByStartStop, startStatus: StatusType.WorkStarted };

const open =
  ({ lineType }: Closing): Step =>
  async (moment) => {
    const { assignmentId, date } = moment;
    const now = DateUtils.nowToEpochTimeZeroSec();
    const reports = date < now ? await reportsBeside(moment) : [];
    // What runs is closed by the same change.
    if (reports.some((report) => overlaps(date, now, report))) return { hasOverlap: true };
    const report = { serviceAssignmentID: assignmentId, reportedTimeLineType: lineType, startDate: date };
    return { saved: [await newAutoReport(report)] };
  };
const close =
  (closing: Closing): Step =>
  (moment) =>
    closed(moment, closing);
const submit = (closing: Closing): Step => close({ ...closing, isSubmitted: true });

/** What a new status does to the reports. Travel or work that begins leaves no earlier report running. */
const STEPS: Steps = {
  [StatusType.TravelStarted]: [
    close({ lineType: TRAVEL.lineType }),
    close({ lineType: LABOR.lineType }),
    open(TRAVEL),
  ],
  [StatusType.ArrivedOnSite]: [close(TRAVEL), close({ lineType: LABOR.lineType })],
  [StatusType.WorkStarted]: [close(TRAVEL), close({ lineType: LABOR.lineType }), open(LABOR)],
};
const STEPS_OF_REVERT: Steps = {
  ...STEPS,
  [StatusType.ArrivedOnSite]: [({ assignmentId }) => withoutRunning(assignmentId, LABOR.lineType)],
  [StatusType.Reset]: [({ assignmentId }) => withoutOwn(assignmentId)],
};
const withoutDoubles: Step = async ({ assignmentId }) => {
  const { records } = await readReports(assignmentId, 'ONLY_FROM_CACHE');
  return { removed: endedDrafts(records).doubles.map((each) => removalOf(changeOfReport(each))) };
};
/** Any other status ends travel and work: which one follows which is the office's to say. */
const ending = (status: number): readonly Step[] =>
  ENDED.includes(status) ? [withoutDoubles, submit(TRAVEL), submit(LABOR)] : [close(TRAVEL), close(LABOR)];

/** A status change that is about to be saved. */
export interface StatusOfAssignment {
  readonly status: number | string;
  readonly assignmentId: string;
  readonly elementId: string;
  readonly isRevert?: boolean;
  readonly before?: StatusSince;
  /** When the status was reached; absent for now. */
  readonly date?: number | null;
  readonly typed?: Report;
}

/** Gives the changes that keep the reports in step with a status. A step that fails stops no other; never rejects. */
export async function timeChangesOf({
  status,
  assignmentId,
  elementId,
  isRevert = false,
  before,
  date,
  typed,
}: StatusOfAssignment): Promise<Required<TimeChanges>> {
  const made: TimeChanges[] = [];
  const target = ParseUtils.parseInt(status);
  // Whoever resets work is asked whether its reports are to go, also where none are automatic.
  const isAsked = isRevert && target === StatusType.Reset;
  const isOn = isAutomatic() || (isAsked && IsFeatureEnabled('EnhancedTimeReporting'));
  const steps = (isRevert ? STEPS_OF_REVERT : STEPS)[target] ?? ending(target);
  const moment = {
    assignmentId,
    elementId,
    before,
    typed,
    date: date ?? DateUtils.nowToEpochTimeZeroSec(),
  };
  for (const step of isOn ? steps : []) {
    try {
      made.push(await step(moment));
    } catch (error) {
      LoggerUtils.logZelkError('[autoReporting - timeChangesOf]', error);
      made.push({ hasFailed: true });
    }
  }
  return {
    saved: made.flatMap(({ saved = [] }) => saved),
    removed: made.flatMap(({ removed = [] }) => removed),
    hasOverlap: made.some(({ hasOverlap }) => hasOverlap),
    hasSubmitted: made.some(({ hasSubmitted }) => hasSubmitted),
    hasFailed: made.some(({ hasFailed }) => hasFailed),
  };
}

/** Saves changes that belong to no status change. Rejects once all have settled, if one failed. */
const keepChanges = ({ saved = [], removed = [] }: TimeChanges): Promise<unknown> =>
  settleAll([...saved.map(keepChange), ...removed.map(removeReport)]);

/** Makes an automatic report and saves it on the device. */
export const cacheAutoTimeReport = async (request: AutoTimeReportRequest): Promise<void> =>
  keepChange(await newAutoReport(request));

/** Closes the running report of a line type, or makes the one that should have been running, and saves it. */
export async function updateCacheAutoTimeReport(
  moment: Moment,
  closing: Closing,
): Promise<'OVERLAP' | undefined> {
  const changes = await closed(moment, closing);
  await keepChanges(changes);
  return changes.hasOverlap ? 'OVERLAP' : undefined;
}

/** Ends what runs, or as a revert drops all that the technician may still take back. Rejects when some may be left. */
export async function processResetStatus(assignmentId: string, isRevert = false): Promise<void> {
  if (!isRevert) return endRunning(assignmentId);
  const changes = await withoutOwn(assignmentId);
  await keepChanges(changes);
  if (changes.hasFailed) throw new Error(`Some time reports of ${assignmentId} could not be read`);
}

/** Keeps the reports in step with a status that is saved apart from them. Never rejects. */
export async function processAutoTimeReporting(
  status: number | string,
  assignmentId: string,
  elementId: string,
  isRevert = false,
): Promise<AutoTimeResult> {
  const changes = await timeChangesOf({ status, assignmentId, elementId, isRevert });
  const { hasOverlap, hasFailed } = changes;
  const isKept = await keepChanges(changes).then(
    () => true,
    () => false,
  );
  return { hasOverlap, hasFailed: hasFailed || !isKept };
}
