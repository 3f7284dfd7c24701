import type { ServiceAssignmentReportedTime } from '../../common/records/transactions';

type Times = Pick<ServiceAssignmentReportedTime, 'ActualStartDATE' | 'ActualFinishDATE'>;

/**
 * Whether a span shares time with a report; meeting end to end is no overlap, and nothing is shared with what has no length.
 * A running report counts from its start alone, and a report by hours has no place in time.
 */
export function overlaps(start: number, finish: number, report: Times): boolean {
  const { ActualStartDATE: from, ActualFinishDATE: to } = report;
  if (!from) return false;
  if (!to) return start <= from && from < finish;
  return Math.max(start, from) < Math.min(finish, to);
}
