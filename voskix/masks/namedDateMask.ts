import type { CultureCalendar } from '../locale/state';
import { CARET_TRAP, DIGITS_REGEX, type Mask } from './constants';
import { agreement, DATE_MAX_VALUES, type DateField, type DateLayout, periodOf, slotFor } from './dateFields';

const LETTER = /[\p{L}\p{M}]/u;
const LETTERS = /^[\p{L}\p{M}]*/u;

/**
 * The mask of a date with names in it: "5 de enero de 2024". Nobody knows where a name ends before it has ("červen",
 * "červenec"), so this mask follows the text: a separator is taken where it was typed, and written only where the
 * text has gone on without it.
 */
export function namedDateMask(text: string, { lead, fields }: DateLayout, calendar: CultureCalendar): Mask {
  const mask: (string | RegExp)[] = [];
  let rest = text;
  const separate = (separator: string): void => {
    for (const char of separator) {
      const isTyped = rest.startsWith(char);
      mask.push(isTyped || !rest ? slotFor(char) : char);
      if (isTyped) rest = rest.slice(char.length);
    }
  };

  separate(lead);
  for (const field of fields) {
    const slots = typedSlots(rest, field, calendar);
    rest = rest.slice(slots.length);
    // A field may stand empty before its separator while it is rewritten.
    if (slots.length || (field.behind && rest.startsWith(field.behind))) {
      mask.push(...slots);
      separate(field.behind);
    } else mask.push(...openSlots(field.token, calendar), CARET_TRAP, ...field.behind, CARET_TRAP);
  }
  return mask;
}

/** One slot for each character at the start of the text that belongs to the field. */
function typedSlots(text: string, { token, behind }: DateField, calendar: CultureCalendar): RegExp[] {
  if (token in DATE_MAX_VALUES) return openSlots(token, calendar).slice(0, /^\d*/.exec(text)?.[0].length);
  if (token === 'a') {
    const { period, slots } = periodOf(text, calendar.dayPeriods);
    return slots.slice(0, agreement(text, period));
  }
  // A time zone stands last and may hold anything: "GMT+1".
  const length = token.startsWith('z') ? text.length : nameLength(text, namesOf(token, calendar), behind);
  return Array.from(text.slice(0, length), (char) => (LETTER.test(char) ? LETTER : slotFor(char)));
}

function openSlots(token: string, { dayPeriods }: CultureCalendar): RegExp[] {
  if (token === 'a') return periodOf('', dayPeriods).slots;
  const largest = DATE_MAX_VALUES[token];
  return largest ? Array.from(String(largest), () => DIGITS_REGEX) : Array.from(token, () => LETTER);
}

function namesOf(token: string, { days, months }: CultureCalendar): readonly string[] {
  const names = {
    MMM: months?.abbreviated,
    MMMM: months?.wide.concat(months.besideDay ?? []),
    EE: days?.narrow,
    EEE: days?.abbreviated,
    EEEE: days?.wide,
  };
  return names[token as keyof typeof names] ?? [];
}

/** A name takes any letters, so that it can be corrected in its middle; other characters only where a name has them. */
function nameLength(text: string, names: readonly string[], behind: string): number {
  const known = Math.max(0, ...names.map((name) => agreement(text, name)));
  const isWhole = names.some((name) => name.length === known && agreement(text, name) === known);
  if (isWhole && behind && text[known] === behind[0]) return known;
  return known + (LETTERS.exec(text.slice(known))?.[0].length ?? 0);
}
