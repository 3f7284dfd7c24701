import { isOwn, readKeptReports } from 'tavrin-common/api/time/readReports';
import type { ServiceAssignmentReportedTime } from 'tavrin-common/common/records/transactions';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { nameOfListed } from '../../base/state/jobStatus';
import type { OtherReport } from '../RecordCheck';
import { controlsSeveralOperations } from './severalOperations';

type Reports = readonly ServiceAssignmentReportedTime[];
type ReportsOfJobs = readonly (ServiceAssignmentReportedTime & Pick<OtherReport, 'otherJob'>)[];

/** What the device knows of the time that the technician has reported already. Others may work at the same time. */
export interface KnownReports {
  readonly ofAssignment: Reports;
  /** The reports of all the agenda's assignments, where several operations are controlled; otherwise none. */
  readonly ofAgenda: ReportsOfJobs;
}

/** Reads the last answers of the server with this device's changes: a save does not wait for a slow server. */
export async function readKnownReports(assignmentId: string): Promise<KnownReports> {
  const agenda = controlsSeveralOperations()
    ? (CalendarFilterStore.getFilterListForReportingSetting() ?? [])
    : [];
  const [ofAssignment, ofAgenda] = await Promise.all([
    readKeptReports([assignmentId]),
    readKeptReports(agenda.map(({ PrimaryKey }) => PrimaryKey)),
  ]);
  const others = agenda.filter(({ PrimaryKey }) => !StringUtils.equalsIgnoreCase(PrimaryKey, assignmentId));
  const names = new Map(others.map((row) => [row.PrimaryKey.toUpperCase(), nameOfListed(row)]));
  const named = (report: ServiceAssignmentReportedTime) => ({
    ...report,
    otherJob: names.get(String(report.ServiceAssignmentID).toUpperCase()),
  });
  return { ofAssignment: ofAssignment.filter(isOwn), ofAgenda: ofAgenda.filter(isOwn).map(named) };
}
