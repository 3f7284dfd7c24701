import { calendar } from '../../locale/calendar';

/** Reads the time of day from a text, in a clock of twelve or of twenty-four hours. */
export function readTime(text: string): Date | undefined {
  const match = /(\d+):(\d\d)(?::(\d\d))?/.exec(text);
  if (!match) return undefined;
  const [hours = 0, minutes, seconds] = match.slice(1).map((part) => Number(part) || 0);
  const period = calendar().dayPeriods.findLastIndex((name) => name && text.includes(name));
  // Not today: on the day the clocks go forward, one hour does not exist.
  return new Date(2001, 0, 1, period < 0 ? hours : (hours % 12) + 12 * period, minutes, seconds);
}
