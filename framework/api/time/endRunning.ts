import { LocalCache } from '../../common/cache/LocalCache';
import { isRunningReport } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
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
} from './readReports';
import { removeReport } from './removeReport';

const MINUTE_MS = 60_000;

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
  const [{ records }, ofDevice] = await Promise.all([
    readReports(ServiceAssignmentID, mode),
    getServiceAssignmentReportedTimeFromCache(ServiceAssignmentID),
  ]);
  const own = new Set(ofDevice.map(({ PrimaryKey }) => PrimaryKey.toUpperCase()));
  return records.some(
    (report) =>
      !own.has(report.PrimaryKey.toUpperCase()) &&
      isOwn(report) &&
      !isDeleted(report) &&
      !isRunningReport(report) &&
      Number(report.AutoReporting) === 1 && // what he types by hand may be a part of it
      lineTypeOf(report) === lineTypeOf(running) &&
      overlaps(start, start + MINUTE_MS, report),
  );
}

/**
 * Ends what runs by itself on an assignment whose status counts no more: the office has given it another one, or the change
 * is given up. Nobody else would end it, as no job has that status any more. What is reported already is removed.
 */
export async function endRunning(
  assignmentId: string,
  {
    date = DateUtils.nowToEpochTimeZeroSec(),
    changes = {},
  }: { date?: number; changes?: Partial<Report> } = {},
): Promise<void> {
  if (!isAutomatic()) return;
  const reports = await getServiceAssignmentReportedTimeFromCache(assignmentId);
  for (const report of reports) {
    if (!isRunningReport(report) || !isOwn(report) || isDeleted(report)) continue;
    if (await isReportedElsewhere(report)) {
      await removeReport({ entityId: report.PrimaryKey, entityMap: { [REPORT]: { ...report } } });
      continue;
    }
    const finished = { ...changes, ActualFinishDATE: finishOf(report, date) };
    await LocalCache.upsertEntityAndMergeEntityMap({
      entityId: report.PrimaryKey,
      entityMap: { [REPORT]: finished },
    });
  }
}
