import { assignmentOf } from '../../common/cache/jobOf';
import { LocalCache } from '../../common/cache/LocalCache';
import { isWaiting } from '../../common/cache/recordLife';
import {
  asksForApproval,
  isByHours,
  isRunningReport,
  ServiceAssignmentReportedTimeStatus as Status,
} from '../../common/constants';
import { isFailedStatus } from '../../common/constants/syncStatuses';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { ServiceAssignmentReportedTime as Report } from '../../common/records/transactions';
import type { EntityUploadRecord } from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import { originOf } from '../../core/read/answerOrigin';
import type { ReadMode } from '../../core/types';
import { ServiceAssignmentReportedTimeService } from '../../services/ServiceAssignmentReportedTimeService';
import { type MergedReading, readWithChanges, withChanges } from '../assignmentRecords';

export const REPORT = 'ServiceAssignmentReportedTime';

export const statusOf = (report: Report): number => ParseUtils.parseInt(report.Status);
export const lineTypeOf = (report: Report): number => ParseUtils.parseInt(report.TimeReportLineType);
export const isDeleted = (report: Report): boolean => statusOf(report) === Status.Deleted;
/** Whether a report says what the signed-in technician did. One that names nobody counts as such. */
export const isOwn = ({ TechnicianCRMUserID: technician }: Report): boolean =>
  !technician || StringUtils.equalsIgnoreCase(technician, UserLocalStorage.getCrmUserId());

async function askServer(assignmentId: string, mode?: ReadMode): Promise<readonly Report[]> {
  try {
    return await ServiceAssignmentReportedTimeService.getServiceAssignmentReportedTimeEntries(
      assignmentId,
      mode,
    );
  } catch (error) {
    if (mode === 'ONLY_FROM_CACHE') throw error;
    LoggerUtils.logZelkError(
      '[ServiceAssignmentReportedTimeAPI - getServiceAssignmentReportedTimeFromServer - ServiceAssignmentReportedTimeService.getServiceAssignmentReportedTimeEntries]',
      `Error encountered when retrieving ServiceAssignmentReportedTime with serviceAssignmentID: ${assignmentId} error:`,
      error,
    );
    throw error;
  }
}

export const getServiceAssignmentReportedTimeFromServer = (
  assignmentId: string,
): Promise<readonly Report[]> => askServer(assignmentId);

/** The reports that were saved on this device, sent or not. */
export const getServiceAssignmentReportedTimeFromCache = async (
  assignmentId: string,
): Promise<readonly Report[]> =>
  withChanges<Report>(REPORT, [], await LocalCache.getServiceAssignmentReportedTime(assignmentId));

/** Reads the server's reports and the device's side by side. Never rejects. */
export const readReports = (assignmentId: string, mode?: ReadMode): Promise<MergedReading<Report>> =>
  readWithChanges(
    REPORT,
    askServer(assignmentId, mode),
    LocalCache.getServiceAssignmentReportedTime(assignmentId),
  );

/** Gives the reports of several assignments in one list, and reads their changes at once. Never rejects. */
async function readTogether(
  assignmentIds: readonly string[],
  ask: (assignmentId: string) => Promise<readonly Report[]>,
): Promise<readonly Report[]> {
  const [changes, answers] = await Promise.all([
    LocalCache.getServiceAssignmentReportedTime(...assignmentIds).catch(() => []),
    Promise.all(assignmentIds.map((id) => ask(id).catch(() => []))),
  ]);
  const changesOf = new Map<string, EntityUploadRecord[]>(assignmentIds.map((id) => [id.toUpperCase(), []]));
  for (const change of changes) changesOf.get(assignmentOf(change))?.push(change);
  return assignmentIds.flatMap((id, place) =>
    withChanges(REPORT, answers[place] ?? [], changesOf.get(id.toUpperCase()) ?? []),
  );
}

/** What the device knows of the reports of several assignments. */
export const readKeptReports = (assignmentIds: readonly string[]): Promise<readonly Report[]> =>
  readTogether(assignmentIds, (id) => askServer(id, 'ONLY_FROM_CACHE'));

/**
 * The reports of all assignments of an agenda. These requests stand back behind those that a screen waits for. Most
 * assignments have no reports, and the server is not asked again about one that had none a moment ago.
 */
export const readReportsOfAgenda = (assignmentIds: readonly string[]): Promise<readonly Report[]> =>
  readTogether(assignmentIds, async (id) => {
    const known = await askServer(id, 'TAKE_ALONG').catch(() => askServer(id, 'ONLY_FROM_CACHE'));
    return known.length && originOf(known) === 'KEPT' ? askServer(id) : known;
  });

/** The reports that are known, for those who only show them: that one is missing here proves nothing. */
export const fetchServiceAssignmentReportedTimeEntries = async (
  assignmentId: string,
): Promise<readonly Report[]> => (await readReports(assignmentId)).records;

/** The reports that still need the technician. `widen`: also those that wait for approval, where a feature says so. */
export function pendingAmong(reports: readonly Report[], widen: boolean): readonly Report[] {
  const countsApproval =
    IsFeatureEnabled('FlagTimeReportStatus20AsPending') ||
    IsFeatureEnabled('RetainCompletedWOWithPendingTimeReportsInAgendaList');
  const limit = widen && countsApproval ? Status.ForApproval : Status.Rejected;
  return reports.filter((report) => statusOf(report) <= limit);
}

export async function fetchPendingServiceAssignmentReportedTimeEntries(
  assignmentId: string,
  widen = false,
): Promise<[all: readonly Report[], pending: readonly Report[]]> {
  const reports = await fetchServiceAssignmentReportedTimeEntries(assignmentId);
  return [reports, pendingAmong(reports, widen)];
}

/** The first of the technician's own reports that runs, of that line type or of any. */
export const runningAmong = (reports: readonly Report[], lineType?: number | null): Report | undefined =>
  reports.find(
    (report) =>
      isRunningReport(report) &&
      isOwn(report) &&
      !isDeleted(report) &&
      (!lineType || lineTypeOf(report) === lineType),
  );

/** The first running report of the technician's that was saved on this device, of that line type or of any. */
export async function getIncompleteTimeReportFromCache(
  assignmentId: string,
  lineType?: number | null,
): Promise<Report | undefined> {
  if (lineType && isByHours(lineType)) return undefined;
  return runningAmong(await getServiceAssignmentReportedTimeFromCache(assignmentId), lineType);
}

/**
 * Leaves out the reports whose submission is queued or sent. They may still be preliminary in what was read, and submitted
 * again they would reach the server twice.
 */
export async function withoutSubmitted(
  assignmentId: string,
  reports: readonly Report[],
): Promise<readonly Report[]> {
  const changes = await LocalCache.getServiceAssignmentReportedTime(assignmentId);
  const handedOver = changes
    .filter((change) => !isWaiting(change) && !isFailedStatus(change.status))
    .map(({ entityMap }) => entityMap[REPORT]);
  const isSubmitted = (report: Report): boolean =>
    statusOf(report) === Status.Preliminary &&
    asksForApproval(report) &&
    handedOver.some((own) => own?.PrimaryKey === report.PrimaryKey && own.UpdateDATE === report.UpdateDATE);
  return reports.filter((report) => !isSubmitted(report));
}
