import { DateMeasurements, DateRelation } from '../constants';
import { serverTime } from './serverTime';

/** A time in epoch ms, or as a date text of the server. */
type Time = number | string | null | undefined;

export interface RemainingTime {
  readonly scheduledAt: DateRelation;
  readonly days: number;
  readonly hours: number;
  readonly minutes: number;
  readonly seconds: number;
}

const UNIT_MS: Readonly<Record<DateMeasurements, number>> = { hours: 3_600_000, seconds: 1000 };

const toEpoch = (time: Time): number =>
  typeof time === 'number' ? time : serverTime.utcDateTimeToEpochTime(time);

/** Finish minus start; null when one of them is missing. */
function getEpochDifference(
  start: Time,
  finish: Time,
  unit: DateMeasurements,
  keepFractions = false,
): number | null {
  if (!start || !finish) return null;
  const difference = (toEpoch(finish) - toEpoch(start)) / UNIT_MS[unit];
  if (Number.isNaN(difference)) return null;
  return keepFractions ? difference : Math.trunc(difference) || 0;
}

function remaining(scheduledAt: DateRelation, count: number): RemainingTime {
  const minutes = Math.floor(count / 60);
  const hours = Math.floor(minutes / 60);
  return {
    scheduledAt,
    days: Math.floor(hours / 24),
    hours: hours % 24,
    minutes: minutes % 60,
    seconds: count % 60,
  };
}

/** How long until an event starts, while it runs until it ends, and afterwards since then. */
function calculateRemainingTime(start: Time, finish: Time, now: Time): RemainingTime {
  const untilStart = getEpochDifference(now, start, DateMeasurements.Seconds);
  if (untilStart !== null && untilStart >= 0) return remaining(DateRelation.Future, untilStart);
  const untilFinish = getEpochDifference(now, finish, DateMeasurements.Seconds);
  if (untilFinish !== null && untilFinish >= 0) return remaining(DateRelation.Present, untilFinish);
  return remaining(DateRelation.Past, Math.abs(untilFinish ?? untilStart ?? 0));
}

export const differences = { getEpochDifference, calculateRemainingTime };
