// Intervals of reported time, and when two of them share time. Meeting end to end is no overlap.
import { isByHours, ServiceAssignmentReportedTimeStatus } from 'tavrin-common/common/constants';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { type OtherReport, timeOf } from '../RecordCheck';

/** A span of time in epoch ms. An end that is missing is NaN, so no comparison with it holds. */
export interface Interval {
  readonly start: number;
  readonly finish: number;
}

const DAY_MS = 86_400_000;

export const intervalOf = ({ ActualStartDATE, ActualFinishDATE }: OtherReport): Interval => ({
  start: timeOf(ActualStartDATE),
  finish: timeOf(ActualFinishDATE),
});
export const isLongerThanDay = ({ start, finish }: Interval): boolean => finish - start > DAY_MS;
export const liesAhead = ({ start, finish }: Interval, now: number): boolean => start > now || finish > now;

const covers = (own: Interval, other: Interval): boolean =>
  own.start <= other.start && other.finish <= own.finish;
const startsWithin = (own: Interval, other: Interval): boolean =>
  other.start <= own.start && own.start < other.finish;
const endsWithin = (own: Interval, other: Interval): boolean =>
  other.start < own.finish && own.finish <= other.finish;
const endsWhileOtherRuns = (own: Interval, other: Interval): boolean =>
  !other.finish && other.start < own.finish;

/** Whether an interval, or the one end that it has, shares time with a finished one. */
export const sharesTime = (own: Interval, other: Interval): boolean =>
  [covers, startsWithin, endsWithin].some((test) => test(own, other));

/** Whether a report takes up time: it is neither by hours nor deleted, nor that of steps pressed within one minute. */
const isTimed = ({ TimeReportLineType, Status, ActualStartDATE, ActualFinishDATE }: OtherReport): boolean =>
  !isByHours(ParseUtils.parseInt(TimeReportLineType)) &&
  ActualStartDATE !== ActualFinishDATE &&
  ParseUtils.parseInt(Status) <= ServiceAssignmentReportedTimeStatus.Completed;

export interface Collision {
  readonly kind: 'overlap' | 'laterStart';
  readonly other: OtherReport;
}

/**
 * Says how a time report collides with the others, and with which one, if it does. A report that `isRunning` gets its finish
 * later, and would then run over every report that starts after it: that is 'laterStart'.
 */
export function checkIfReportedTimeIsOverlapping(
  own: Interval,
  reports: readonly OtherReport[],
  isRunning = false,
): Collision | undefined {
  const timed = reports.filter(isTimed);
  const find = (kind: Collision['kind'], test: (time: Interval) => boolean): Collision | undefined => {
    const other = timed.find((report) => test(intervalOf(report)));
    return other && { kind, other };
  };
  return (
    find('overlap', (time) => covers(own, time) || startsWithin(own, time)) ??
    (isRunning ? find('laterStart', (time) => time.start >= own.start) : undefined) ??
    find('overlap', (time) => endsWithin(own, time) || endsWhileOtherRuns(own, time))
  );
}
