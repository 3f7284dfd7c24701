import { discardChange } from '../../common/cache/removeRecord';
import {
  isByHours,
  isRunningReport,
  ServiceAssignmentReportedTimeLineTypes as LineTypes,
  ServiceAssignmentReportedTimeStatus as Status,
  TimeReportingPriorToOperationCompletionTypes,
} from '../../common/constants';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import type { EntityMap, EntityUpload } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { settleAll } from '../../common/utils/PromiseUtils';
import { DayFactsStore } from '../../stores/DayFactsStore';
import { SettingsStore } from '../../stores/SettingsStore';
import { changeOfReport, keepChange } from './keepReport';
import { newReportOf } from './newReport';
import { isDeleted, lineTypeOf, readReports, statusOf } from './readReports';

const { STOP_TECH, USE_RUNTIME } = TimeReportingPriorToOperationCompletionTypes;

function forApproval(report: Report): Report {
  const status = statusOf(report);
  const isPreliminaryNow = status === Status.Draft || status === Status.Rejected;
  const submitted: Report = {
    ...report,
    Status: isPreliminaryNow ? Status.Preliminary : status,
    ForApproval: 1,
  };
  if (isByHours(lineTypeOf(report))) return { ...submitted, TimeReportMode: 1 };
  // The back office dates a new report by its start and finish.
  return {
    ...submitted,
    TimeReportMode: 2,
    TransactionDATE: report.TimeSuffix ? report.TransactionDATE : null,
  };
}

async function submit(report: Report): Promise<void> {
  const isAutomatic = ParseUtils.parseInt(report.AutoReporting) !== 0;
  if (!isAutomatic || !isRunningReport(report))
    return keepChange(changeOfReport(forApproval(report), { known: report }));
  // Without automatic reporting no status will ever close this report. Unknown settings don't say that.
  const isClosedLater = SettingsStore.getAutoreportTime() || DayFactsStore.isMissing('settings');
  if (!isClosedLater) await discardChange(report.PrimaryKey);
}

/** Saves the reports as to be approved; the next sync point sends them. Rejects once all have settled, if one failed. */
export async function submitServiceAssignmentReportedTimeForApproval(
  reports: readonly Report[] = [],
): Promise<void> {
  await settleAll(reports.map(submit));
}

/** Makes a labour report of that many hours, to be approved. */
async function laborTime(assignmentId: string, LaborRunTimeHrs = 0): Promise<EntityUpload> {
  const report = await newReportOf(assignmentId, LineTypes.LaborByHours);
  return changeOfReport(forApproval({ ...report, LaborRunTimeHrs }), { isNew: true });
}
/** Makes the same and saves it. */
export const saveLaborTime = async (assignmentId: string, runTimeHours = 0): Promise<void> =>
  keepChange(await laborTime(assignmentId, runTimeHours));

/** The hours that were planned for the work; undefined when none are known. */
function plannedHours({
  ServiceAssignment,
  ServiceAssignmentElement: element,
}: EntityMap): number | undefined {
  const planned = ParseUtils.parseWithDefault(
    ServiceAssignment?.PlannedCompletionTime,
    -1,
    ParseUtils.parseFloat,
  );
  const ofElement = ParseUtils.parseWithDefault(element?.RunTime, -1, ParseUtils.parseFloat);
  const byElementType: Readonly<Record<string, number>> = {
    1: planned > 0 ? planned : ofElement,
    2: planned,
  };
  const hours = byElementType[String(element?.ElementType)] ?? -1;
  return hours >= 0 ? hours : undefined;
}

export interface LaborTimeAtApproval {
  /** True: the technician has to be asked to report time. */
  readonly isMissing: boolean;
  /** True: there may be reports that could not be read. */
  readonly isUnread?: boolean;
  /** The planned hours as a report, to be saved with the approval. */
  readonly report?: EntityUpload;
}

/**
 * Sees to an assignment that is about to be approved without any time report. Where the settings say so, the planned
 * hours are reported, unless reports may exist that could not be read: the office would count both.
 */
export async function laborTimeAtApproval(entities: EntityMap): Promise<LaborTimeAtApproval> {
  const assignmentId = String(entities.ServiceAssignment?.PrimaryKey);
  const { records, isRead } = await readReports(assignmentId);
  if (!records.every(isDeleted)) return { isMissing: false };
  const hasRule = IsFeatureEnabled('AdditionalChecksOnWorkCompletionForTimeReports');
  const rule = hasRule ? SettingsStore.getTimeReportingPriorToOperationCompletion() : undefined;
  if (rule === STOP_TECH) return { isMissing: true, isUnread: !isRead };

  const hours = plannedHours(entities);
  const reportsZero = IsFeatureEnabled('AllowZeroReporting') && SettingsStore.getReportWhenRuntimeIsZero();
  const reportsPlanned = hasRule ? rule === USE_RUNTIME : reportsZero && hours === 0;
  if (!reportsPlanned || !isRead) return { isMissing: reportsPlanned, isUnread: !isRead };
  return { isMissing: false, report: await laborTime(assignmentId, hours) };
}

/** Does the same for an approval that is saved apart from it, and saves the hours. True: the technician is to be asked. */
export async function prepareCreationOfLaborTime(entities: EntityMap): Promise<boolean> {
  const { isMissing, report } = await laborTimeAtApproval(entities);
  if (report) await keepChange(report);
  return isMissing;
}
