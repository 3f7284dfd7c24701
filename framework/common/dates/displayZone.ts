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

const ZONE_HOLDS_MS = 1000;
let asked: { zone: string; offset: number; at: number } | undefined;

/** The device's zone. Asking is slow and a list asks for each row, so the answer serves for a moment. */
export function deviceZone(): string {
  const [offset, now] = [new Date().getTimezoneOffset(), performance.now()];
  if (asked?.offset === offset && now - asked.at < ZONE_HOLDS_MS) return asked.zone;
  asked = { zone: new Intl.DateTimeFormat().resolvedOptions().timeZone, offset, at: now };
  return asked.zone;
}

const unknownZones = new Set<string>();

/** The zone in which times are shown: the server configuration's, or the device's own. */
export function displayZone(): string {
  const zone = regional.serverTimeZone;
  if (regional.useDeviceTimeZone || !zone || unknownZones.has(zone)) return deviceZone();
  try {
    clockOf(zone);
    return zone;
  } catch {
    unknownZones.add(zone);
    logger.warn(
      `[displayZone] The server's time zone "${zone}" is unknown; times are shown in the device's own`,
    );
    return deviceZone();
  }
}

/** Ms by which the zone's clocks are ahead of UTC at that instant. */
function offsetAt(instant: number, zone: string): number {
  const fields = new Map<string, number>();
  for (const { type, value } of clockOf(zone).formatToParts(instant)) fields.set(type, Number(value));
  const field = (name: string): number => fields.get(name) ?? 0;
  const shown = Date.UTC(
    field('year'),
    field('month') - 1,
    field('day'),
    field('hour'),
    field('minute'),
    field('second'),
  );
  return shown - Math.floor(instant / 1000) * 1000;
}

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
