import { LocalCache } from '../../common/cache/LocalCache';
import { isRunningReport } from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import { SettingsStore } from '../../stores/SettingsStore';
import { getServiceAssignmentReportedTimeFromCache, isDeleted, isOwn, REPORT } from './readReports';

/** Whether time reports open and close by themselves. */
export const isAutomatic = (): boolean =>
  IsFeatureEnabled('EnhancedTimeReporting') && SettingsStore.getAutoreportTime();

/** After the clock was set back, a report ends where it began and not before. */
export const finishOf = ({ ActualStartDATE }: Pick<Report, 'ActualStartDATE'>, date: number): number =>
  Math.max(date, ActualStartDATE ?? 0);

/**
 * Ends what runs by itself on an assignment whose status counts no more: the office has given it another one, or the change
 * is given up. Nobody else would end it, as no job has that status any more.
 */
export async function endRunning(
  assignmentId: string,
  {
    date = DateUtils.nowToEpochTimeZeroMS(),
    changes = {},
  }: { date?: number; changes?: Partial<Report> } = {},
): Promise<void> {
  if (!isAutomatic()) return;
  const reports = await getServiceAssignmentReportedTimeFromCache(assignmentId);
  for (const report of reports) {
    if (!isRunningReport(report) || !isOwn(report) || isDeleted(report)) continue;
    const finished = { ...changes, ActualFinishDATE: finishOf(report, date) };
    await LocalCache.upsertEntityAndMergeEntityMap({
      entityId: report.PrimaryKey,
      entityMap: { [REPORT]: finished },
    });
  }
}
