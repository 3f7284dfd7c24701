export type NumberParser = (value: unknown) => number;

const DECIMAL = /^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i;

/** A finite number, or a text that is one from end to end. */
export function isNumeric(value: unknown): boolean {
  if (typeof value === 'string') return DECIMAL.test(value) && Number.isFinite(Number(value));
  return typeof value === 'number' && Number.isFinite(value);
}

/** Whether a text is a number as fields report it: digits, and a point whatever the language. */
export const isPlainNumber = (text: string): boolean => /^-?\d+(\.\d+)?$/.test(text);

function toNumber(value: unknown): number {
  const number = typeof value === 'number' ? value : Number.parseFloat(String(value));
  return Number.isFinite(number) ? number : 0;
}
/** `|| 0` turns -0 into 0. */
const toWhole: NumberParser = (value) => Math.trunc(toNumber(value)) || 0;

function parseWithDefault<D>(value: unknown, otherwise: D, parser: NumberParser = toWhole): number | D {
  return isNumeric(value) ? parser(value) : otherwise;
}

/** Numbers out of fields and server values. What begins with no number is 0. */
export const ParseUtils = {
  parseInt: toWhole,
  parseFloat: toNumber,
  parseWithDefault,

  /** Parses a number within its bounds; undefined for an emptied field, which must not be stored as the lower bound. */
  parseWithBoundaries(
    text: string | null | undefined,
    parser: NumberParser,
    min: number,
    max: number,
  ): number | undefined {
    return isNumeric(text) ? Math.min(Math.max(parser(text), min), max) : undefined;
  },

  // This app uses nothing of what follows.
  parseFromEntityWithDefault<D>(
    record: Readonly<Record<string, unknown>> | null | undefined,
    field: string,
    otherwise: D,
    parser?: NumberParser,
  ): number | D {
    return parseWithDefault(record?.[field], otherwise, parser);
  },
};
