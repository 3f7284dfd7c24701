import { parseTime } from '../../locale/parseTime';

/** Reads the time of day from a text. Rows may hold it behind a date, as servers write it. */
export function readTime(text: string): Date | undefined {
  const [time] = /\d+[:.]\d\d.*/.exec(text) ?? [];
  const clock = time && parseTime(time.replace(/(?:\.\d{3,})?(?:Z|[+-]\d\d:?\d\d)?$/, ''));
  // Not today: on the day the clocks go forward, one hour does not exist.
  return clock ? new Date(2001, 0, 1, ...clock) : undefined;
}
