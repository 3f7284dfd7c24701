import { StatusType } from '../../common/constants';
import type { AssignmentStatusTime } from '../../common/records/transactions';

/** What a new time report proposes, in epoch ms. */
export interface TimeRange {
  readonly start?: number;
  readonly finish?: number;
}
type Times = readonly AssignmentStatusTime[];

/**
 * Gives the times from the last change to one of these statuses on; none without one. Their order counts and not their
 * minute: work may be taken up again in the minute in which it was stopped.
 */
const since = (times: Times, status: StatusType): Times => {
  const start = times.findLastIndex(({ Status }) => Status === status);
  return start < 0 ? [] : times.slice(start);
};
/** Gives the time of the first change to one of these statuses. */
const first = (times: Times, ...statuses: StatusType[]): number | undefined =>
  times.find(({ Status }) => statuses.some((one) => one === Status))?.UpdateDATE;

/**
 * Gives the time from the last start of the work to its completion, else to its first stop, else until now. Times in
 * their order.
 */
export function defaultLaborTime(times: Times, now: number): TimeRange {
  const [start, ...later] = since(times, StatusType.WorkStarted);
  if (!start) return {};
  const finish = first(later, StatusType.WorkCompleted) ?? first(later, StatusType.WorkStopped);
  return { start: start.UpdateDATE, finish: finish ?? now };
}

/** The way back once the work is completed, else the way there. Times in their order. */
export function defaultTravelTime(times: Times, now: number): TimeRange {
  const completed = since(times, StatusType.WorkCompleted);
  const returned = since(completed.length ? completed : times, StatusType.TravelBackStarted);
  const [back, ...afterBack] = returned.length ? returned : completed;
  if (back) {
    const finish = first(afterBack, StatusType.ArrivedOnDepot, StatusType.TravelBackStopped);
    return { start: back.UpdateDATE, finish: finish ?? now };
  }
  const [start, ...later] = since(times, StatusType.TravelStarted);
  if (!start) return {};
  const { WorkStarted, ArrivedOnSite, TravelStopped } = StatusType;
  return { start: start.UpdateDATE, finish: first(later, WorkStarted, ArrivedOnSite, TravelStopped) };
}
