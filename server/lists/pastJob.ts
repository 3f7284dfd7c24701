/*
 * Decides from a job's joined records and reported rows whether anything on it is still open.
 */
import { StatusType } from 'tavrin-common/common/constants/statuses';
import type { JoinedRow } from './JoinedRow';

/** The customer has approved the job, and the office all that was reported on it. */
export function isPastJob(job: JoinedRow): boolean {
  // A job without rows in the table passes, since every() holds for none. A missing status becomes
  // 0 or NaN and fails the comparisons with 90 and 30.
  const all = (table: string, isDone: (record: JoinedRow['main']) => boolean) =>
    job.rowsIn(table).every(({ main }) => isDone(main));
  return (
    job.value('ServiceAssignmentElement.Status') === StatusType.WorkApprovedByCustomer &&
    job.value('ServiceAssignment.NumberOfTransactionErrors') === 0 &&
    all('ServiceAssignmentReportedTime', ({ Status }) => Number(Status) >= 90) &&
    all('ServiceMiscCostLine', ({ MiscCostStatus }) => Number(MiscCostStatus) >= 30) &&
    all('ServiceLine', ({ LineType, LineStatus }) => Number(LineType) !== 2 || Number(LineStatus) >= 90)
  );
}
