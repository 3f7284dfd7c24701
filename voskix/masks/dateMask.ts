import { stringUtils } from '../core/strings';
import { calendar, cultureOf, gregorian } from '../locale/calendar';
import { CARET_TRAP, DIGITS_REGEX, type Mask, type MaskResult, type PatternOptions } from './constants';
import {
  agreement,
  DATE_MAX_VALUES,
  type DateField,
  type DateLayout,
  layoutOf,
  periodOf,
} from './dateFields';
import type { ConformResult, MaskOptions, PipeAnswer } from './MaskAPI';
import { namedDateMask } from './namedDateMask';

export const DEFAULT_DATETIME_MASK_OPTIONS = { format: 'M/d/yyyy' } satisfies PatternOptions;

const NOTHING = /(?!)/;
const escaped = stringUtils.escapeRegExp;
/** Whether a field of a date is written in letters. */
const isNamed = ({ token }: DateField): boolean => /^(MMM|E|z)/.test(token);

/** The mask of a date or time as its text now stands: a month of one digit takes one slot. */
export function dateMask(text: string, given: PatternOptions = {}): MaskResult {
  return maskOf(text, layoutOf(given.format || DEFAULT_DATETIME_MASK_OPTIONS.format), given.locale);
}

/** The mask of two dates of one pattern, joined by the separator of the range. */
export function rangeDateMask(text: string, given: PatternOptions = {}): MaskResult {
  return maskOf(text, rangeLayoutOf(given), given.locale);
}

function rangeLayoutOf({ format, delimeter = ' - ' }: PatternOptions): DateLayout {
  const { lead, fields } = layoutOf(format || DEFAULT_DATETIME_MASK_OPTIONS.format);
  const first = fields.map((field, index) =>
    index === fields.length - 1 ? { ...field, behind: field.behind + delimeter + lead } : field,
  );
  return { lead, fields: [...first, ...fields] };
}

/**
 * A date or time with the separators of its format in place of others that people type: "5/3/2024" becomes
 * "5.3.2024". A separator that went unheard would join two numbers.
 */
export function inOwnSeparators(text: string, options: PatternOptions): string {
  const { fields } =
    options.delimeter === undefined
      ? layoutOf(options.format || DEFAULT_DATETIME_MASK_OPTIONS.format)
      : rangeLayoutOf(options);
  if (fields.some(isNamed)) return text;
  const ends = fields.filter(({ token, behind }) => token in DATE_MAX_VALUES && behind);
  let index = 0;
  return text.replace(/(?<=\d)\D/g, (typed) => {
    const own = ends[index++]?.behind ?? typed;
    return own.includes(typed) || !/[./:-]/.test(typed) ? typed : (own.trim()[0] ?? ' ');
  });
}

function maskOf(text: string, layout: DateLayout, locale?: string): MaskResult {
  const { lead, fields } = layout;
  const names = cultureOf({ locale }).calendars?.[0] ?? gregorian();
  const literals = [...new Set(lead + fields.map(({ behind }) => behind).join(''))];
  // Names hold separators themselves ("jan.", "thg 2"), so there the engine must not jump at one.
  if (fields.some(isNamed))
    return { mask: namedDateMask(text, layout, names), literals, literalRegex: NOTHING };

  const classes = literals.map((char) => (char.trim() ? escaped(char) : '\\s')).join('');
  const literalRegex = classes ? new RegExp(`[${classes}]+`) : NOTHING;
  const mask: (string | RegExp)[] = lead ? [...lead, CARET_TRAP] : [];
  let rest = text.startsWith(lead) ? text.slice(lead.length) : text;
  for (const [index, { token, behind }] of fields.entries()) {
    const touchesNext = !behind && index < fields.length - 1;
    if (token === 'a') {
      const { period, slots } = periodOf(rest, names.dayPeriods);
      // A separator inside a period, as the blank of "p. m.", is written like those between the fields.
      mask.push(...slots.map((slot, i) => literals.find((char) => char === period[i]) ?? slot));
      rest = rest.slice(agreement(rest, period));
    }
    const separator = touchesNext ? null : literalRegex.exec(rest);
    const end = touchesNext ? String(DATE_MAX_VALUES[token] ?? '').length : (separator?.index ?? rest.length);
    if (token !== 'a') mask.push(...numberSlots(token, rest.slice(0, end), Boolean(separator)));
    rest = rest.slice(end + (separator?.[0].length ?? 0));
    if (behind || touchesNext) mask.push(CARET_TRAP, ...behind, CARET_TRAP);
  }
  return { mask, literals, literalRegex };
}

/** A number takes one slot where no second digit can follow, or where the text has gone on behind it. */
function numberSlots(token: string, piece: string, hasGoneOn: boolean): Mask {
  const digits = String(DATE_MAX_VALUES[token]);
  // A zero alone is no day and no month, but it is the hour after midnight.
  const isEnded = hasGoneOn && piece.length === 1 && (piece !== '0' || /^H/.test(token));
  const isSingle = isEnded || (token.length === 1 && Number(piece[0]) > Number(digits[0]));
  return Array.from(isSingle ? '1' : digits, () => DIGITS_REGEX);
}

const SMALLEST: Readonly<Record<string, number>> = { yy: 0 };

/** Puts a zero before a digit that can only be the second one, and refuses days and months that do not exist. */
export function autocorrectedDatePipe(
  { conformedValue = '', placeholder = '', placeholderChar = '_' }: ConformResult,
  options: MaskOptions & { dateFormat?: string } = {},
): PipeAnswer {
  const format = options.dateFormat ?? calendar().dateFormat.short;
  const tokens = format.split(/[^dMy]+/).filter(Boolean);
  const chars = [...conformedValue];
  const characterIndexes: number[] = [];
  for (const token of tokens) {
    const position = format.indexOf(token);
    const highest = Number(String(DATE_MAX_VALUES[token] ?? '9')[0]);
    if (Number(chars[position]) > highest) {
      chars[position + 1] = chars[position] ?? '';
      chars[position] = '0';
      characterIndexes.push(position);
    }
  }
  const runs = placeholder.split(new RegExp(`[^${escaped(placeholderChar)}]+`));
  const parts = conformedValue.split(/\D+/);
  const isWrong = tokens.some((token, k) => {
    const part = parts[k] ?? '';
    const isComplete = part.length >= Math.max(runs[k]?.length ?? 0, token.length);
    return (
      Number(part) > (DATE_MAX_VALUES[token] ?? Number.POSITIVE_INFINITY) ||
      (isComplete && Number(part) < (SMALLEST[token] ?? 1))
    );
  });
  return isWrong ? false : { value: chars.join(''), characterIndexes };
}
