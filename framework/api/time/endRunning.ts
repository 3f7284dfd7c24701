import { LocalCache } from '../../common/cache/LocalCache';
import {
  isRunningReport,
  ServiceAssignmentReportedTimeStatus as Status,
  StatusType,
} from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { automaticTimeOf } from '../../common/entities/standing';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import type { ReadMode } from '../../core/types';
import { SettingsStore } from '../../stores/SettingsStore';
import { overlaps } from './overlaps';
import {
  getServiceAssignmentReportedTimeFromCache,
  isDeleted,
  isOwn,
  lineTypeOf,
  REPORT,
  readReports,
  statusOf,
} from './readReports';
import { removeReport } from './removeReport';
import { readStatusHistory } from './statusHistory';

const MINUTE_MS = 60_000;

export const SUBMITTED = { Status: Status.Preliminary, ForApproval: 1, TimeReportMode: 2 } as const;

/** The statuses after which the technician gives the work no other. */
export const ENDED: readonly number[] = [
  StatusType.Rejected,
  StatusType.ToBeReasigned,
  StatusType.WorkCompleted,
  StatusType.WorkApprovedByCustomer,
  StatusType.CancelledNotification,
  StatusType.Cancelled,
];

/** The statuses that end travel, each of which the technician may have given on another device. */
const AFTER_TRAVEL: readonly number[] = [
  StatusType.TravelStopped,
  StatusType.ArrivedOnSite,
  StatusType.WorkStarted,
];

/** Whether time reports open and close by themselves. */
export const isAutomatic = (): boolean =>
  IsFeatureEnabled('EnhancedTimeReporting') && SettingsStore.getAutoreportTime();

/** After the clock was set back, a report ends where it began and not before. */
export const finishOf = ({ ActualStartDATE }: Pick<Report, 'ActualStartDATE'>, date: number): number =>
  Math.max(date, ActualStartDATE ?? 0);

/**
 * Whether the technician has reported on another device what began to run on this one, since he has stopped it there. Their
 * starts may differ by seconds: a status has its time to the minute.
 */
export async function isReportedElsewhere(running: Report, mode?: ReadMode): Promise<boolean> {
  const { ServiceAssignmentID, AutoReporting, ActualStartDATE: start } = running;
  if (!AutoReporting || !start || !ServiceAssignmentID) return false;
  const { records } = await readReports(ServiceAssignmentID, mode);
  return records.some(
    (report) =>
      isOwn(report) &&
      !isDeleted(report) &&
      !isRunningReport(report) &&
      Number(report.AutoReporting) === 1 && // what he types by hand may be a part of it
      lineTypeOf(report) === lineTypeOf(running) &&
      overlaps(start, start + MINUTE_MS, report),
  );
}

/** Whether a report holds all of another one's time, to the minute. */
const holds = (report: Report, { ActualStartDATE, ActualFinishDATE }: Report): boolean =>
  Number(report.ActualStartDATE) < Number(ActualStartDATE) + MINUTE_MS &&
  Number(ActualFinishDATE) < Number(report.ActualFinishDATE) + MINUTE_MS;

/**
 * Finds the `drafts` of time that has reported itself on this device, has ended and is not handed in. Of `doubles` the technician has
 * handed in all on another device, too: he has paused there what he had begun here. Of `missing` he has handed in nothing yet.
 */
export function endedDrafts(
  reports: readonly Report[],
): Readonly<Record<'drafts' | 'doubles' | 'missing', readonly Report[]>> {
  const own = reports.filter((report) => isOwn(report) && !isDeleted(report));
  const handedIn = own.filter((report) => statusOf(report) !== Status.Draft);
  const drafts = own.filter((report) => automaticTimeOf({ [REPORT]: { ...report } }) === 'ENDED');
  const isDouble = (draft: Report): boolean =>
    handedIn.some((report) => lineTypeOf(report) === lineTypeOf(draft) && holds(report, draft));
  const isInPart = ({ ActualStartDATE, ActualFinishDATE }: Report): boolean =>
    handedIn.some((report) => overlaps(Number(ActualStartDATE), Number(ActualFinishDATE), report));
  return {
    drafts,
    doubles: drafts.filter(isDouble),
    missing: drafts.filter((draft) => !isDouble(draft) && !isInPart(draft)),
  };
}

/**
 * Ends what runs by itself on an assignment whose status counts no more: the office has given it another one, or the change
 * is given up. Nobody else would end it, as no job has that status any more. What is reported already is removed. Where
 * `reported` has the job's reports, time that is missing among them is submitted.
 */
export async function endRunning(
  assignmentId: string,
  {
    date = DateUtils.nowToEpochTimeZeroSec(),
    reported,
  }: { date?: number; reported?: readonly Report[] } = {},
): Promise<void> {
  if (!isAutomatic()) return;
  const reports = await getServiceAssignmentReportedTimeFromCache(assignmentId);
  for (const report of reports) {
    if (!isRunningReport(report) || !isOwn(report) || isDeleted(report)) continue;
    if (await isReportedElsewhere(report)) {
      await removeReport({ entityId: report.PrimaryKey, entityMap: { [REPORT]: { ...report } } });
      continue;
    }
    const ActualFinishDATE = finishOf(report, date);
    const ended = { ...report, ActualFinishDATE };
    const isMissing = reported && endedDrafts([...reported, ended]).missing.includes(ended);
    await LocalCache.upsertEntityAndMergeEntityMap({
      entityId: report.PrimaryKey,
      entityMap: { [REPORT]: { ActualFinishDATE, ...(isMissing && SUBMITTED) } },
    });
  }
}

/**
 * Ends what runs by itself on work to which the office has given another status, at the time of that. Reports of work on which
 * the technician gives no status any more are submitted, since nothing else would do that. False: it is still to be done.
 */
export async function endOvertaken({
  assignmentId,
  elementId,
  status,
}: {
  assignmentId: string;
  elementId: string;
  status: number;
}): Promise<boolean> {
  if (!isAutomatic()) return true;
  const { records, isRead } = await readStatusHistory(assignmentId, elementId);
  if (!isRead) return false;
  const user = UserLocalStorage.getCrmUserId() ?? '';
  const [own] = await LocalCache.getMaxChangeStatusDatePerId([{ assignmentId, elementId }], user);
  const since = own ? DateUtils.utcDateTimeToEpochTime(own.ChangeStatusDate) : 0;
  const isEnd = ENDED.includes(status);
  // Where the office gives the job out anew, he was on his way until then: who has arrived before is a colleague.
  const isOnHisWay = own?.Status === StatusType.TravelStarted;
  const hasGoneOn = isOnHisWay && status > StatusType.TravelStarted && !isEnd;
  const ends = hasGoneOn ? [status, ...AFTER_TRAVEL] : [status];
  // The history names nobody: a colleague on the job may have come to the same status.
  const given = records.filter((each) => ends.includes(each.Status) && each.UpdateDATE >= since);
  // Colleagues sign off their parts of the work before the office completes it.
  const date = given.at(isEnd && !isOnHisWay ? -1 : 0)?.UpdateDATE ?? DateUtils.nowToEpochTimeZeroSec();
  // Nobody hands in hours that end at a guess.
  const reports = isEnd && given.length === 1 ? await readReports(assignmentId) : undefined;
  if (reports && !reports.isCertain) return false;
  return endRunning(assignmentId, { date, reported: reports?.records }).then(
    () => true,
    () => false,
  );
}
