import { base64 } from '../../core/codec/base64';
import { type XmlRecord, xmlParser } from '../../core/codec/xmlParser';
import { environment } from '../../core/environment';
import { EMPTY_GUID } from '../constants';
import { getString, withValues } from '../facts/texts';
import { isNumeric, ParseUtils } from './ParseUtils';
import { UuidGenerator } from './UuidGenerator';

type Text = string | null | undefined;
/** The tests for emptiness narrow to these, so that callers can go on with what is not empty. */
type Absent = null | undefined;

const GUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;
const NULL_TEXT = /^(null|undefined)?$/i;

const isNull = (value: unknown): value is Absent => value === null || value === undefined;

/** Booleans count as empty, numbers never. */
function isEmpty(value: unknown): value is Absent {
  if (typeof value !== 'object' || value === null)
    return isNull(value) || value === '' || typeof value === 'boolean';
  return !(value instanceof Date) && Object.keys(value).length === 0;
}

/** Whether a value is null, empty, or one of the texts "NULL" and "UNDEFINED", which servers send for nothing. */
const isNullOrEmptyOrNULLString = (value: unknown): value is Absent =>
  isEmpty(value) || (typeof value === 'string' && NULL_TEXT.test(value));

/** Languages whose region says more than the plain name. Keys in lower case. */
const LANGUAGE_NAMES: Readonly<Record<string, string>> = {
  'pt-br': 'Brazilian Portuguese',
  'zh-cn': 'Chinese (Simplified)',
  'zh-tw': 'Chinese (Traditional)',
};
/** XML begins with "<": a zero after it, or a byte-order mark before it, says that the text is UTF-16. */
function decodeXml(encoded: string): string {
  const binary = atob(encoded);
  const bytes = new Uint8Array(binary.length);
  for (let at = 0; at < binary.length; at++) bytes[at] = binary.charCodeAt(at); // `Uint8Array.from` takes four times as long
  const isUtf16 = bytes[1] === 0 || (bytes[0] ?? 0) >= 0xfe;
  return isUtf16 ? base64.decode(encoded) : new TextDecoder().decode(bytes);
}

/** Made when it is asked: the device takes long to load its names of languages, and the start needs none. */
const englishNameOf = (language: string): string | undefined =>
  new Intl.DisplayNames(['en'], { type: 'language' }).of(language);

export const StringUtils = {
  isNull,
  isEmpty,
  isNullOrEmpty: isEmpty,
  isNullOrEmptyOrNULLString,
  isNullOrEmptyOrNULLStringWithTrim: (value: unknown): value is Absent =>
    isNullOrEmptyOrNULLString(typeof value === 'string' ? value.trim() : value),
  isNumeric,
  isTrue: (value: unknown): boolean =>
    value === true || (typeof value === 'string' && value.toUpperCase() === 'TRUE'),
  isGUID: (value: unknown): value is string => typeof value === 'string' && GUID.test(value),

  /** The parsed value; undefined when the text is no JSON. */
  isJson(text: unknown): unknown {
    try {
      return JSON.parse(String(text));
    } catch {
      return undefined;
    }
  },

  /** Letter case is ignored. */
  contains: (text: Text, part: Text): boolean =>
    !isNullOrEmptyOrNULLString(text) && text.toLowerCase().includes((part ?? '').toLowerCase()),
  endsWithSome: (text: Text, endings: readonly string[]): boolean =>
    endings.some((ending) => (text ?? '').endsWith(ending)),
  equalsIgnoreCase: (a: Text, b: Text): boolean => (a ?? '').toLowerCase() === (b ?? '').toLowerCase(),

  /** "{0}" to "{9}" become the values. */
  getCompositeString: (text: Text, values: readonly unknown[]): string | null =>
    text ? withValues(text, values) : null,

  /** "a", "a And b", "a, b, And c". */
  joinInOxfordComma(texts: readonly string[], joiner = getString('Label_And', 'And')): string {
    if (texts.length < 3) return texts.join(` ${joiner} `);
    return `${texts.slice(0, -1).join(', ')}, ${joiner} ${texts.at(-1)}`;
  },

  padLeft: (value: unknown, length: number, char = '0'): string => String(value).padStart(length, char),
  parseInt: ParseUtils.parseInt,

  /** Counts the decimal places as they are written: 1 for 1.5, 2 for "1.50", 3 for 1e-3. */
  decimalPlaces(value: unknown): number {
    const [, digits = '', exponent = '0'] = /(?:\.(\d*))?(?:e([+-]?\d+))?$/i.exec(String(value)) ?? [];
    return Math.max(0, digits.length - Number(exponent));
  },

  /** Gives a random whole number from `low` to `high`, both included. */
  randomIntFromInterval: (low: number, high: number): number =>
    low + Math.floor(environment.random() * (high - low + 1)),
  generateGUID: UuidGenerator.generateUUID,
  emptyGUID: (): string => EMPTY_GUID,

  /** The record that the XML in a base64 text makes; undefined for an empty text. */
  transformXmlBase64toJson: (text: Text): XmlRecord | undefined =>
    text ? xmlParser.xmlToJson(xmlParser.textToXml(decodeXml(text))) : undefined,

  /** The language's English name; the code itself when it is none. */
  async localeToString(code: string): Promise<string> {
    if (!code) return '';
    const tag = code.replaceAll('_', '-').toLowerCase();
    try {
      return LANGUAGE_NAMES[tag] ?? englishNameOf(tag.replace(/-.*/, '')) ?? code;
    } catch {
      return code;
    }
  },

  // This app uses nothing of what follows.
  startsWith: (text: Text, prefix: string): boolean => (text ?? '').startsWith(prefix),
  endsWith: (text: Text, suffix: string): boolean => (text ?? '').endsWith(suffix),
  convertNullString: <T>(value: T): NonNullable<T> | '' => value ?? '',
  parseFloat: ParseUtils.parseFloat,
};
