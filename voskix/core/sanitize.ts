import type { Config } from 'dompurify';
import { cleanMarkup } from './cleanMarkup';
import { escapeHTML, htmlEntities } from './escape';

/** Pages show pictures just taken ("blob:") and link to any app ("geo:"); scripts stay out. */
export const RICH: Config = {
  ADD_TAGS: ['use'],
  ADD_ATTR: ['target', 'focusable'],
  ALLOW_UNKNOWN_PROTOCOLS: true,
};

const CONSOLE_CALL =
  /console\.(?:assert|clear|count|debug|dirxml|dir|error|exception|groupCollapsed|groupEnd|group|info|log|markTimeline|profileEnd|profile|table|timeEnd|timeStamp|time|trace|warn)(?:\s*\([^)]+\);?)?/gi;

/** Removes the calls of the console that pasted examples bring along. */
export function sanitizeConsoleMethods(text: string): string;
export function sanitizeConsoleMethods<T>(value: T): T;
export function sanitizeConsoleMethods(value: unknown): unknown {
  return typeof value === 'string' ? value.replace(CONSOLE_CALL, '') : value;
}

/** The start of a tag or a comment, or a last "<" that the next text could make one. */
const MARKUP = /<(?:[a-z!?/]|$)/i;

/**
 * Makes markup from outside fit for the page: what could run or load code goes, the rest stays. A text without
 * markup comes back whole. Values that are meant as text never belong here: they take `.text()` or `escapeHTML`.
 */
export function sanitizeHTML(markup: string | null | undefined): string {
  const text = String(markup || '');
  // Cleaned last: taking text out of cleaned markup could join its pieces to something new.
  return MARKUP.test(text) ? cleanMarkup(sanitizeConsoleMethods(text), RICH) : text;
}

/** The text without anything that has the form of a tag; an unclosed one ends with the text. */
export function stripHTML(text: string | null | undefined): string {
  return text ? String(text).replace(/<\/?[^>]+(?:>|$)/g, '') : '';
}

type Text = string | null | undefined;

/**
 * Removes tags, comments and processing instructions, also one that the text leaves unclosed. The tags of a list
 * such as `<b><i>` stay, with their harmless attributes, and the result is then markup.
 */
export function stripTags(text: Text, allowed?: string): string;
export function stripTags(value: number, allowed?: string): number;
export function stripTags(text: Text | number, allowed?: string): string | number {
  if (typeof text === 'number') return text;
  if (!text) return '';
  const names = Array.from(
    (allowed ?? '').toLowerCase().matchAll(/<([a-z][a-z0-9]*)>/g),
    ([, name = '']) => name,
  );
  if (names.length) return cleanMarkup(text, { ...RICH, ADD_TAGS: [], ALLOWED_TAGS: ['#text', ...names] });
  return without(/<!--[\s\S]*?(?:-->|$)|<\?[\s\S]*?(?:\?>|$)|<\/?[a-z][^>]*(?:>|$)/gi, text);
}
/** Removes tags from what is shown as a text. There an unclosed "<" is only a sign: "Pipe <DN50". */
export const plainText = (text: Text | number): string =>
  typeof text === 'number'
    ? String(text)
    : without(/<!--[\s\S]*?-->|<\?[\s\S]*?\?>|<\/?[a-z][^<>]*>/gi, text || '');

/** Takes all matches out of a text, also those to which their neighbours join. */
function without(pattern: RegExp, text: string): string {
  let [before, rest] = ['', text];
  while (rest !== before) {
    before = rest;
    rest = rest.replace(pattern, '');
  }
  return rest;
}

function only(pattern: RegExp) {
  function keep(text: Text): string;
  function keep(value: number): number;
  function keep(value: Text | number): string | number {
    return typeof value === 'number' ? value : stripTags(value).replace(pattern, '');
  }
  return keep;
}
export const ensureAlphaNumeric = only(/[^a-z0-9-]/gi);
export const ensureAlphaNumericWithSpaces = only(/[^a-z0-9 ]/gi);

/** "hello world" becomes "helloWorld". */
export function toCamelCase(text: string): string;
export function toCamelCase<T>(value: T): T;
export function toCamelCase(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  const words = ensureAlphaNumericWithSpaces(value).toLowerCase();
  return words.replace(/[^a-z0-9]+(.)/g, (_, next: string) => next.toUpperCase());
}

/** The text that markup shows, with the white space around it. */
export function unescapeHTML(text: string): string;
export function unescapeHTML<T>(value: T): T;
export function unescapeHTML(value: unknown): unknown {
  if (typeof value !== 'string' || !value.trim()) return value;
  const start = value.slice(0, value.length - value.trimStart().length);
  const end = value.slice(value.trimEnd().length);
  const shown = new DOMParser().parseFromString(value, 'text/html').documentElement.textContent;
  return `${start}${shown.trim()}${end}`;
}

/** Writes each run of white space in the first element's markup as one blank. */
export function removeWhiteSpaceCharacters(elements: JQuery | null | undefined): string {
  const [element] = elements ?? [];
  if (!element) return '';
  element.innerHTML = element.innerHTML.replace(/\s+/g, ' ').trim();
  return element.innerHTML;
}

/** What a browser leaves out before it reads an address. */
const UNREAD = /^[\p{Cc} ]+|[\t\n\r]/gu;

/** Whether an address stays on this server; "//host" and "/\host" do not. */
export function isUrlLocal(url: string): boolean {
  return /^(?:#|\/$|\/[^/\\]|~\/)/.test(url.replace(UNREAD, ''));
}

export const xssUtils = {
  stripHTML,
  stripTags,
  sanitizeConsoleMethods,
  sanitizeHTML,
  removeWhiteSpaceCharacters,
  ensureAlphaNumeric,
  ensureAlphaNumericWithSpaces,
  toCamelCase,
  escapeHTML,
  unescapeHTML,
  htmlEntities,
  isUrlLocal,
};
