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

/** The intervals of the reports that have a place in time: neither by hours nor deleted. */
const intervalsOf = (reports: readonly OtherReport[]): Interval[] =>
  reports
    .filter(
      ({ TimeReportLineType, Status }) =>
        !isByHours(ParseUtils.parseInt(TimeReportLineType)) &&
        ParseUtils.parseInt(Status) <= ServiceAssignmentReportedTimeStatus.Completed,
    )
    .map(intervalOf);

/**
 * Says how a time report collides with the others, if it does. A report that `isRunning` gets its finish later, and
 * would then run over every report that starts after it: that is 'laterStart'.
 */
export function checkIfReportedTimeIsOverlapping(
  own: Interval,
  reports: readonly OtherReport[],
  isRunning = false,
): 'overlap' | 'laterStart' | undefined {
  const others = intervalsOf(reports);
  if (others.some((other) => covers(own, other) || startsWithin(own, other))) return 'overlap';
  if (isRunning && others.some((other) => other.start >= own.start)) return 'laterStart';
  return others.some((other) => endsWithin(own, other) || endsWhileOtherRuns(own, other))
    ? 'overlap'
    : undefined;
}
