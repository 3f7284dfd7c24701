import { stringUtils } from '../core/strings';
import { calendar } from '../locale/calendar';
import { CARET_TRAP, DIGITS_REGEX, type Mask, type MaskResult, type PatternOptions } from './constants';
import type { ConformResult, MaskOptions, PipeAnswer } from './MaskAPI';

export const DEFAULT_DATETIME_MASK_OPTIONS = { format: 'M/d/yyyy' } satisfies PatternOptions;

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
};
const TOKENS = /d{1,2}|M{1,4}|y{1,4}|H{1,2}|h{1,2}|m{1,2}|s{1,2}|a|z{1,4}|E{1,4}/g;
/** A name of a month, a weekday or a time zone: as many characters as its token has letters. */
const LETTER = /\p{L}/u;

const escaped = stringUtils.escapeRegExp;

/** One slot for each character of the words for morning and afternoon, whichever it turns out to be. */
function dayPeriodSlots(): RegExp[] {
  const [first = 'AM', second = ''] = calendar().dayPeriods;
  return Array.from(first, (char, i) => new RegExp([char, second[i] ?? char].map(escaped).join('|'), 'i'));
}

function slotsOf(token: string, pieces: readonly string[], index: number): RegExp[] {
  if (token === 'a') return dayPeriodSlots();
  const largest = DATE_MAX_VALUES[token];
  if (largest === undefined) return Array.from(token, () => LETTER);
  const digits = String(largest);
  const piece = pieces[index] ?? '';
  const isHigh = Number(piece[0]) > Number(digits[0]);
  const isEnded = piece.length === 1 && piece !== '0' && !isHigh && pieces.length > index + 1;
  // A single digit is enough where no second one can follow, or where the text has gone on.
  const isSingle = piece && ((token.length === 1 && isHigh) || (isEnded && !/^(HH|hh)$/.test(token)));
  return Array.from(isSingle ? '1' : digits, () => DIGITS_REGEX);
}

export function dateMask(text: string, given: PatternOptions = {}): MaskResult {
  const format = given.format || DEFAULT_DATETIME_MASK_OPTIONS.format;
  const literals = [...new Set(format.replace(/[dMyHhmsa]+/g, ''))];
  const classes = literals.map((char) => (char.trim() ? escaped(char) : '\\s')).join('');
  const literalRegex = classes ? new RegExp(`[${classes}]+`) : /(?!)/;
  const pieces = text.split(literalRegex);

  const mask: (string | RegExp)[] = [];
  let end = 0;
  for (const [index, { 0: token, index: start }] of [...format.matchAll(TOKENS)].entries()) {
    if (index > 0) mask.push(CARET_TRAP, ...format.slice(end, start), CARET_TRAP);
    mask.push(...slotsOf(token, pieces, index));
    end = start + token.length;
  }
  return { mask, literals, literalRegex };
}

/** Two dates of one pattern, joined by the separator of the range. */
export function rangeDateMask(text: string, given: PatternOptions = {}): MaskResult {
  const delimiter = given.delimeter ?? ' - ';
  const [first = '', second] = text.split(delimiter);
  const start = dateMask(first, given);
  const end = dateMask(second ?? '', given);
  const literals = [...new Set([...(start.literals ?? []), ...delimiter])];
  const separator = [CARET_TRAP, ...delimiter, CARET_TRAP];
  return {
    mask: [...((start.mask || []) as Mask), ...separator, ...((end.mask || []) as Mask)],
    literals,
    literalRegex: start.literalRegex,
  };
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
