import { dateUtils } from '../core/dates';
import { calendar } from './calendar';
import type { LocaleChoice } from './state';

/** A time of the day, with the hours from 0 to 23. No date is involved: 2:30 is one also where a day lacks it. */
export type Clock = [hours: number, minutes: number, seconds: number];

const SEPARATOR = '\\s*[^\\d\\p{L}]\\s*';
/** A day period, a number with or without separators, and a day period again. */
const TIME = new RegExp(
  `^(\\D*)(\\d{1,2})(?:${SEPARATOR}(\\d{1,2})(?:${SEPARATOR}(\\d{1,2}))?|(\\d\\d))?(\\D*)$`,
  'u',
);
const lettersOf = (text: string): string => text.toLowerCase().replace(/[^\p{L}\p{M}]/gu, '');

/** The half of the day that a text names: 0 before noon, 1 after it, -1 where it holds nothing, and else nothing. */
function halfOf(text: string, dayPeriods: readonly string[]): 0 | 1 | -1 | undefined {
  if (!text.trim()) return -1;
  const letters = lettersOf(text);
  const half = [dayPeriods, ['AM', 'PM']]
    .map((names) => names.findIndex((name) => letters && lettersOf(name) === letters))
    .find((index) => index >= 0);
  return half === undefined ? undefined : half ? 1 : 0;
}

/**
 * Reads a time that was typed, with any separator, without its minutes ("8 AM") or as one number ("0930"). Nothing
 * when that is no whole time, or there is none of that kind: "8:", "25:00".
 */
export function parseTime(text: string, { locale, language }: LocaleChoice = {}): Clock | undefined {
  const [, before = '', hour, minute, second, rest, behind = ''] = TIME.exec(text) ?? [];
  const { dayPeriods } = calendar(locale, language);
  const half = halfOf(before + behind, dayPeriods);
  const [hours, minutes, seconds] = [hour, minute ?? rest, second].map((part) => Number(part ?? 0)) as Clock;
  if (!hour || half === undefined || hours > 23 || minutes > 59 || seconds > 59) return undefined;
  if (half >= 0 && (hours < 1 || hours > 12)) return undefined;
  return [dateUtils.hoursTo24(hours, half), minutes, seconds];
}
