import $ from 'jquery';

/** What a caller may hand over of a settings record: any part of it, and any part of its nested records. */
export type Given<S> = { [K in keyof S]?: Part<S[K]> };
type Part<T> = T extends readonly unknown[] | ((...args: never[]) => unknown)
  ? T
  : T extends object
    ? Partial<T>
    : T;
type PlainRecord = Record<string, unknown>;

/**
 * Settings of a control: its defaults, over them the options in the markup, over them what the caller gave.
 * Nested records are merged key by key; lists, elements and instances are taken as they are; a missing value
 * changes nothing.
 */
export function mergeSettings<S extends object>(
  element: JQuery | Element | null | undefined,
  given: Given<S> | undefined,
  defaults: S,
): S {
  return overlay(overlay(overlay({}, defaults), parseSettings(element)), given ?? {}) as S;
}

/**
 * The options that stand in an element's markup, in JSON or its relaxed form: `{placement: bottom, offset: {x: 4}}`.
 * Text that is neither is the page author's mistake and throws.
 */
export function parseSettings(
  element: JQuery | Element | null | undefined,
  attribute = 'data-options',
): PlainRecord {
  const text = $(element ?? []).attr(attribute);
  return text?.includes('{') ? JSON.parse(text.replace(TOKENS, asJSON)) : {};
}

// Quoted texts, numbers and bare words. What is quoted is taken whole, so that a colon or an apostrophe
// inside a text does no harm.
const TOKENS = /"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'|-?\d[\w.+-]*|[A-Za-z_$.#][\w $.#-]*/g;

function asJSON(token: string): string {
  if (token.startsWith("'")) {
    const inner = token.slice(1, -1).replace(/\\.|"/g, (c) => ({ '"': '\\"', "\\'": "'" })[c] ?? c);
    return `"${inner}"`;
  }
  const word = token.trim();
  return /^["\d-]|^(true|false|null|undefined)$/.test(word) ? token : `"${word}"`;
}

function overlay(base: PlainRecord, source: object): PlainRecord {
  for (const [key, value] of Object.entries(source)) {
    if (value === undefined) continue;
    const old = base[key];
    base[key] = $.isPlainObject(value)
      ? overlay($.isPlainObject(old) ? { ...(old as PlainRecord) } : {}, value)
      : value;
  }
  return base;
}
