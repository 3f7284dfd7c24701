import { isByHours, ServiceAssignmentReportedTimeStatus } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { ServiceAssignmentReportedTimeStore } from 'tavrin-common/stores/ServiceAssignmentReportedTimeStore';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { startedBeside } from '../../base/state/jobStatus';
import { extractEntity, type Finding, type RecordCheck } from '../RecordCheck';
import { type Admission, admit, refusalOfType } from './admission';
import { isAutomaticAndOpen, REPORT } from './reportedTime';
import { controlsSeveralOperations, parallelSetting } from './severalOperations';

const isSameKey = (one: unknown, other: unknown): boolean =>
  Boolean(one) && StringUtils.equalsIgnoreCase(String(one), String(other));

/** Whether a status change of this assignment waits for its labour time to be reported. */
function isAwaited(assignmentId: unknown): boolean {
  const waiting = ServiceAssignmentReportedTimeStore.getReportLaborTimePriorToOperationCompletion();
  return (
    waiting instanceof Object && 'assignmentID' in waiting && isSameKey(waiting.assignmentID, assignmentId)
  );
}

/** The job of the time report in the open form, as far as it decides on that. */
interface ReportedWork {
  readonly id: unknown;
  readonly status: unknown;
  readonly isCorrection?: boolean;
}

/** What may be done with the time report in the open form. */
export const TimeReportUtils = {
  /**
   * Decides whether a record that has passed `ValidationUtils` may be saved now. It admits whatever is no time report,
   * everything unless several operations are controlled, and the report for which a status change waits.
   */
  checkReportTimeIsAllowed(
    { table, current, settings, reportsOfAgenda }: RecordCheck,
    assignment: ReportedWork,
  ): Admission {
    if (table !== REPORT || !settings.controlsSeveralOperations || isAwaited(assignment.id))
      return { end: 'admitted' };
    const report = extractEntity(current, REPORT);
    return admit(report, {
      status: assignment.status,
      isCorrection: assignment.isCorrection,
      reports: reportsOfAgenda,
      parallelOperation: parallelSetting(),
      isOtherStarted: startedBeside(assignment.id).length > 0,
    });
  },

  /** Says why time of that type cannot be reported now. */
  refusalOfType: (type: unknown, { id, ...work }: ReportedWork): Finding | undefined =>
    controlsSeveralOperations() && !isAwaited(id)
      ? refusalOfType(type, { ...work, parallelOperation: parallelSetting() })
      : undefined,

  /** Whether the open record is a time report that may be deleted: not yet sent for approval, and not running. */
  evaluateDeleteButton(): boolean {
    if (DetailStore.getMainTableName() !== REPORT || !IsFeatureEnabled('EnhancedTimeReporting')) return false;
    const report = extractEntity(DetailStore.getEntities(), REPORT);
    const cacheStatus = DetailStore.getCacheStatus();
    const isStillOwn =
      cacheStatus === 'CACHED' ||
      cacheStatus === 'CACHED_NEW' ||
      ParseUtils.parseInt(report.Status) <= ServiceAssignmentReportedTimeStatus.Rejected;
    const isRunning =
      SettingsStore.getAutoreportTime() &&
      !isByHours(ParseUtils.parseInt(report.TimeReportLineType)) &&
      isAutomaticAndOpen(report);
    return isStillOwn && !isRunning;
  },
};
