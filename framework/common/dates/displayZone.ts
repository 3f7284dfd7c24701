import { logger } from '../../core/log/logger';
import { regional } from '../facts/regional';

const DAY_MS = 86_400_000;

const clocks = new Map<string, Intl.DateTimeFormat>();

/** Gives the format that reads a zone's clock. Throws for a zone that nobody knows. */
function clockOf(zone: string): Intl.DateTimeFormat {
  const known = clocks.get(zone);
  if (known) return known;
  const clock = new Intl.DateTimeFormat('en-US', {
    timeZone: zone,
    calendar: 'gregory',
    hourCycle: 'h23',
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
  });
  clocks.set(zone, clock);
  return clock;
}

/** The device's own zone. Its name is slow to ask for, and its clocks are read without. */
export const DEVICE_ZONE = '';

const unknownZones = new Set<string>();

/** The zone in which times are shown: the server configuration's, or the device's own. */
export function displayZone(): string {
  const zone = regional.serverTimeZone;
  if (regional.useDeviceTimeZone || !zone || unknownZones.has(zone)) return DEVICE_ZONE;
  try {
    clockOf(zone);
    return zone;
  } catch {
    unknownZones.add(zone);
    logger.warn(
      `[displayZone] The server's time zone "${zone}" is unknown; times are shown in the device's own`,
    );
    return DEVICE_ZONE;
  }
}

/** Date and time as the zone's clocks show them, from the year to the second. */
function fieldsAt(instant: number, zone: string): [number, number, ...number[]] {
  const at = new Date(instant);
  if (zone === DEVICE_ZONE)
    return [at.getFullYear(), at.getMonth(), at.getDate(), at.getHours(), at.getMinutes(), at.getSeconds()];
  const parts = new Map(
    clockOf(zone)
      .formatToParts(at)
      .map(({ type, value }) => [type, Number(value)]),
  );
  const field = (name: Intl.DateTimeFormatPartTypes): number => parts.get(name) ?? 0;
  const time = (['day', 'hour', 'minute', 'second'] as const).map(field);
  return [field('year'), field('month') - 1, ...time];
}

/** Ms by which the zone's clocks are ahead of UTC at that instant. */
const offsetAt = (instant: number, zone: string): number =>
  Date.UTC(...fieldsAt(instant, zone)) - Math.floor(instant / 1000) * 1000;

/**
 * What the zone's clocks show, as the epoch time at which a clock in UTC shows the same. Day.js formats that without
 * error; its own zones go wrong in the hour that the device's zone skips in spring.
 */
export const toWallTime = (instant: number, zone = displayZone()): number =>
  instant + offsetAt(instant, zone);

/** The reverse. Of two instants that show the same, the first; a time that the clocks skip moves on by what they skip. */
export function fromWallTime(wallTime: number, zone = displayZone()): number {
  const before = wallTime - offsetAt(wallTime - DAY_MS, zone);
  const after = wallTime - offsetAt(wallTime + DAY_MS, zone);
  return [before, after].find((instant) => toWallTime(instant, zone) === wallTime) ?? before;
}
