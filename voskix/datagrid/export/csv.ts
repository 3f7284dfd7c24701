// The text of a CSV file that spreadsheet programs open.
import { cultureOf } from '../../locale/calendar';

export interface CsvOptions {
  /** Names the separator in a first line. */
  firstLine: boolean;
  char: string;
  /** Separates by tabs when the file is UTF-16. */
  flexChar: boolean;
  /** Writes UTF-16 when the text is not ASCII; otherwise the file is UTF-8 with a byte-order mark. */
  flexUtf8: boolean;
}
/** One character, "sep=" and one character, or the options. */
export type CsvSeparator = string | false | null | { [K in keyof CsvOptions]?: unknown };

const SIGNED_NUMBER = /^[+-]\s*\p{Sc}?\s*[.,]?\d[\d\s.,'’٫٬]*(?:e[+-]?\d+)?[%٪\p{Sc}]?$/iu;

/**
 * A text that only looks like a number: it has a needless zero, the plus of a telephone number, more digits than a number
 * keeps, or the form of an exponent or of a day of the year.
 */
const CODE = /^(?:[+-]?0\d+(?:[.,]\d+)?|\+\d{6,}|\d{16,}|\d+e\d+|\d{1,2}[-/]\d{1,2})$/i;
/** Whether a text is a name, such as a post code or a part number, that a spreadsheet would take for an amount or a date. */
export const isCode = (text: string): boolean => CODE.test(text.trim());

const isFalseLike = (value: unknown): boolean => /^(?:false|0+|null)$/i.test(String(value));

/** Puts a text that a spreadsheet would work out between single quotes. Numbers and a lone sign stay. */
export function guardFormula(text: string): string {
  if (!/^[=+\-@]./s.test(text)) return text;
  const bare = text.replace(cultureOf().currencySign ?? '$', '').trim();
  return SIGNED_NUMBER.test(bare) ? text : `'${text}'`;
}

export const withLeadingMinus = (text: string): string => text.replace(/^(.+)-$/s, '-$1');

export function csvOptionsOf(separator?: CsvSeparator): CsvOptions {
  const given = typeof separator === 'string' ? { char: separator.replace(/^sep=/, '') } : separator || {};
  const { char } = given;
  const isUsable = typeof char === 'string' && char.length === 1 && char !== '"' && !isFalseLike(char);
  return {
    char: isUsable ? char : ',',
    firstLine: !isFalseLike(given.firstLine),
    flexChar: !isFalseLike(given.flexChar),
    flexUtf8: !isFalseLike(given.flexUtf8),
  };
}

export function csvOf(
  rows: readonly (readonly string[])[],
  options: CsvOptions,
): { text: string; isUtf16: boolean } {
  const { char, firstLine, flexChar, flexUtf8 } = options;
  const isUtf16 = flexUtf8 && rows.some((cells) => cells.some((cell) => /\P{ASCII}/u.test(cell)));
  const separator = isUtf16 && flexChar ? '\t' : char;
  const lines = rows.map((cells) =>
    cells
      .map((cell) =>
        cell
          .replace(/\s*[\r\n]\s*/g, ' ')
          .replaceAll('"', '""')
          .trim(),
      )
      .join(`"${separator}"`),
  );
  if (firstLine && (flexUtf8 ? !isUtf16 : char !== ',')) lines.unshift(`sep=${char}`);
  return { text: `${flexUtf8 ? '' : '\ufeff'}"${lines.join('"\n"')}"`, isUtf16 };
}
