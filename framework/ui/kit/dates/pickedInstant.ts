import { fromWallTime, toWallTime } from '../../../common/dates/displayZone';

const MINUTE_MS = 60_000;
const DAY_MS = 86_400_000;

export interface ClockTime {
  /** 0 to 23. */
  readonly hour: number;
  readonly minute: number;
}
/** What a picker shows: a day of the calendar and a time on the clock. */
export interface Choice extends ClockTime {
  readonly day: Date;
}
/** All instants in epoch ms. */
export interface PickRules {
  /** The zone whose clocks the picker shows. */
  readonly zone: string;
  readonly openedOn: number;
  readonly isTimeEnabled: boolean;
  readonly earliest?: number;
  readonly latest?: number;
}
export type Picked =
  | { readonly instant: number; readonly brokenBound?: undefined }
  | { readonly brokenBound: 'earliest' | 'latest'; readonly bound: number };

const wholeMinute = (time: number): number => Math.floor(time / MINUTE_MS) * MINUTE_MS;

export function choiceOf(instant: number, zone: string): Choice {
  const wall = new Date(toWallTime(instant, zone));
  return {
    day: new Date(wall.getUTCFullYear(), wall.getUTCMonth(), wall.getUTCDate()),
    hour: wall.getUTCHours(),
    minute: wall.getUTCMinutes(),
  };
}

/** The day of an instant on that zone's clocks, as a number that orders days. */
export const dayNumber = (instant: number, zone: string): number =>
  Math.floor(toWallTime(instant, zone) / DAY_MS);

/** The instants at which the clocks show the choice: two in the hour that autumn repeats, the nearer one first. */
function instantsOf({ day, hour, minute }: Choice, { zone, openedOn }: PickRules): [number, number] {
  const wallTime = Date.UTC(day.getFullYear(), day.getMonth(), day.getDate(), hour, minute);
  const first = fromWallTime(wallTime, zone);
  const byNextDay = fromWallTime(wallTime + DAY_MS, zone) - DAY_MS;
  const second = toWallTime(byNextDay, zone) === wallTime ? byNextDay : first;
  return Math.abs(second - openedOn) < Math.abs(first - openedOn) ? [second, first] : [first, second];
}

function withinBounds(instant: number, rules: PickRules): Picked {
  const { zone, isTimeEnabled, latest = Number.POSITIVE_INFINITY } = rules;
  // A lower bound in the future, as from a clock that runs ahead, must not leave nothing to choose.
  const given = rules.earliest ?? Number.NEGATIVE_INFINITY;
  const earliest = given > latest ? wholeMinute(latest) : given;
  // Bounds count as finely as one can choose.
  const step = (time: number): number =>
    isTimeEnabled || !Number.isFinite(time) ? wholeMinute(time) : dayNumber(time, zone);
  if (step(instant) < step(earliest)) return { brokenBound: 'earliest', bound: earliest };
  if (step(instant) > step(latest)) return { brokenBound: 'latest', bound: latest };
  return { instant: Math.min(Math.max(instant, earliest), latest) };
}

/**
 * The instant of a choice, or the bound that it breaks. The instant is a whole minute, unless that lies just outside
 * a bound whose own minute or day was chosen: then it is the bound.
 */
export function pickedInstant(choice: Choice, rules: PickRules): Picked {
  const [nearer, other] = instantsOf(choice, rules);
  const picked = withinBounds(nearer, rules);
  const otherwise = picked.brokenBound && withinBounds(other, rules);
  return otherwise && !otherwise.brokenBound ? otherwise : picked;
}
