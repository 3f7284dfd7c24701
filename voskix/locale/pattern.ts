/** The part of a date that a token stands for. Each is filled once: the second "d" of "d. d." is text. */
export type Field =
  'year' | 'month' | 'day' | 'weekday' | 'hour' | 'minute' | 'second' | 'ms' | 'period' | 'zone';
export interface PatternPart {
  text: string;
  field?: Field;
}

const FIELDS: Record<string, Field> = {
  y: 'year',
  M: 'month',
  d: 'day',
  E: 'weekday',
  H: 'hour',
  h: 'hour',
  m: 'minute',
  s: 'second',
  S: 'ms',
  a: 'period',
  z: 'zone',
};
/** Words of some languages that are made of the letters of tokens: "5 de mayo", "ngày 5", "2024. gada 5. maijs". */
export const WORDS = /(?<!\p{L})(?:de|den|ngày|tháng|năm|gada)(?!\p{L})/u.source;
/** Text that would read as tokens can stand in brackets: "HH[ h ]mm". */
const QUOTED = /\[[^\]]*\]/.source;
const TOKENS = new RegExp(
  `${QUOTED}|${WORDS}|yyyy|yy?|M{1,4}|dd?|E{2,4}|HH?|hh?|mm|ss|SSS|zzzz|zz|(?<=^|\\s)a`,
  'gu',
);

/** Cuts a pattern into its tokens and the text between them. */
export function patternParts(pattern: string): PatternPart[] {
  const parts: PatternPart[] = [];
  const seen = new Set<Field>();
  let end = 0;
  const addText = (text: string): void => {
    const last = parts.at(-1);
    if (last && !last.field) last.text += text;
    else if (text) parts.push({ text });
  };
  for (const { 0: text, index } of pattern.matchAll(TOKENS)) {
    addText(pattern.slice(end, index));
    end = index + text.length;
    const field = new Set(text).size === 1 ? FIELDS[text.charAt(0)] : undefined;
    if (text.startsWith('[')) addText(text.slice(1, -1));
    else if (!field || seen.has(field)) addText(text);
    else parts.push({ text, field });
    if (field) seen.add(field);
  }
  addText(pattern.slice(end));
  return parts;
}

/** Tells whether a pattern has a day: beside one, some languages inflect the names of the months. */
export const isBesideDay = (parts: readonly PatternPart[]): boolean =>
  parts.some((part) => part.field === 'day');
