// What the masks of dates share: a format cut into fields, and the slots of numbers and day periods.
import { stringUtils } from '../core/strings';
import { WORDS } from '../locale/pattern';

/** A token of a date format, and the text between it and the next one. */
export interface DateField {
  readonly token: string;
  readonly behind: string;
}
export interface DateLayout {
  /** The text before the first token. */
  readonly lead: string;
  readonly fields: readonly DateField[];
}

/** The largest value of each numeric token: its digits are the token's slots. */
export const DATE_MAX_VALUES: Readonly<Record<string, number>> = {
  d: 31,
  dd: 31,
  M: 12,
  MM: 12,
  y: 9999,
  yy: 99,
  yyy: 9999,
  yyyy: 9999,
  h: 12,
  hh: 12,
  H: 23,
  HH: 23,
  m: 59,
  mm: 59,
  s: 59,
  ss: 59,
  SSS: 999,
};

// The group holds a token. Without it the match is a word of the format, or Lithuanian "m." (year) or "d." (day).
const TOKENS = new RegExp(
  `${WORDS}|(?<=y )m\\.|(?<=d )d\\.|(d{1,2}|M{1,4}|y{1,4}|H{1,2}|h{1,2}|m{1,2}|s{1,2}|SSS|a|z{1,4}|E{1,4})`,
  'gu',
);

export function layoutOf(format: string): DateLayout {
  const found = [...format.matchAll(TOKENS)].filter((match) => match[1]);
  const fields = found.map(({ 0: token, index }, i) => ({
    token,
    behind: format.slice(index + token.length, found[i + 1]?.index),
  }));
  return { lead: format.slice(0, found[0]?.index), fields };
}

/** A slot that takes any of these characters, whatever their case. */
export const slotFor = (...chars: (string | undefined)[]): RegExp =>
  new RegExp(chars.flatMap((char) => (char ? stringUtils.escapeRegExp(char) : [])).join('|'), 'i');

/** The number of characters at their start in which a text and a word agree, whatever their case. */
export function agreement(text: string, word: string): number {
  let length = 0;
  while (length < word.length && text[length]?.toUpperCase() === word[length]?.toUpperCase()) length++;
  return length;
}

/** The day period with which a text begins, and its slots. Each slot takes the character of either period. */
export function periodOf(
  text: string,
  [first = 'AM', second = '']: readonly string[],
): { period: string; slots: RegExp[] } {
  const period = agreement(text, second) > agreement(text, first) ? second : first;
  return { period, slots: Array.from(period, (_, i) => slotFor(first[i], second[i])) };
}
