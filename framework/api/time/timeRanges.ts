import { StatusType } from '../../common/constants';
import type { AssignmentStatusTime } from '../../common/records/transactions';

/** What a new time report proposes, in epoch ms. */
export interface TimeRange {
  readonly start?: number;
  readonly finish?: number;
}
type Times = readonly AssignmentStatusTime[];

const last = (times: Times, status: StatusType): number | undefined =>
  times.findLast(({ Status }) => Status === status)?.UpdateDATE;

/** Gives the time when the first change to one of these statuses came after the start. */
const next = (times: Times, start: number, ...statuses: StatusType[]): number | undefined =>
  times.find(({ Status, UpdateDATE }) => UpdateDATE >= start && statuses.some((one) => one === Status))
    ?.UpdateDATE;

/**
 * Gives the time from the last start of the work to its completion, else to its first stop, else until now. Times in
 * their order.
 */
export function defaultLaborTime(times: Times, now: number): TimeRange {
  const start = last(times, StatusType.WorkStarted);
  if (start === undefined) return {};
  const finish = next(times, start, StatusType.WorkCompleted) ?? next(times, start, StatusType.WorkStopped);
  return { start, finish: finish ?? now };
}

/** The way back once the work is completed, else the way there. Times in their order. */
export function defaultTravelTime(times: Times, now: number): TimeRange {
  const completed = times.findLastIndex(({ Status }) => Status === StatusType.WorkCompleted);
  const recent = times.slice(Math.max(0, completed));
  const back = last(recent, StatusType.TravelBackStarted) ?? times[completed]?.UpdateDATE;
  if (back !== undefined) {
    const finish = next(recent, back, StatusType.ArrivedOnDepot, StatusType.TravelBackStopped);
    return { start: back, finish: finish ?? now };
  }
  const start = last(times, StatusType.TravelStarted);
  if (start === undefined) return {};
  const { WorkStarted, ArrivedOnSite, TravelStopped } = StatusType;
  return { start, finish: next(times, start, WorkStarted, ArrivedOnSite, TravelStopped) };
}
