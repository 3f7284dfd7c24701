// What a culture is, and which one the page uses. Everything here also runs without a page.

export interface DateFormats {
  separator: string;
  timeSeparator: string;
  short: string;
  medium: string;
  long: string;
  full: string;
  month: string;
  year: string;
  dayOfWeek?: string;
  timestamp: string;
  timestampMillis?: string;
  hour?: string;
  datetime: string;
  datetimeMillis?: string;
  timezone?: string;
  timezoneLong?: string;
}
/** Year, month from 0, day, hours, minutes, seconds, milliseconds: how dates of the Umm al-Qura calendar travel. */
export type DateParts = readonly number[];

export interface CultureCalendar {
  name: string;
  dateFormat: DateFormats;
  days?: { wide: readonly string[]; abbreviated: readonly string[]; narrow: readonly string[] };
  /** `besideDay`: the form that a month's wide name takes beside a day, where the language has one of its own. */
  months?: { wide: readonly string[]; abbreviated: readonly string[]; besideDay?: readonly string[] };
  timeFormat: string;
  dayPeriods: readonly string[];
  firstDayofWeek?: number;
  /** The years of the Umm al-Qura calendar from 1318 on: the bits of their long months, and their first day. */
  yearInfo?: readonly (readonly [bits: number, startMs: number])[];
  minDate?: number;
  maxDate?: number;
  fromGregorian?(date: Date): DateParts | undefined;
}
export interface CultureNumbers {
  percentSign: string;
  percentFormat: string;
  percentSuffix: string;
  percentPrefix: string;
  minusSign: string;
  decimal: string;
  group: string;
  /** Digits beside the decimal sign, then in every further group; 0 ends the grouping. */
  groupSizes: readonly [number, number];
}
export interface CultureMessage {
  id: string;
  value: string;
  comment?: string;
}
export type Messages = Readonly<Record<string, CultureMessage>>;
export type Direction = 'left-to-right' | 'right-to-left';

export interface CultureRecord {
  name?: string;
  language?: string;
  englishName?: string;
  nativeName?: string;
  direction?: Direction;
  calendars?: readonly CultureCalendar[];
  currencySign?: string;
  currencyFormat?: string;
  numbers?: CultureNumbers;
  punctuation?: { comma: string };
  messages?: Messages;
  toUpperCase?(text: string): string;
  toLowerCase?(text: string): string;
}
export interface LanguageRecord {
  name: string;
  direction?: Direction | '';
  nativeName?: string;
  messages?: Messages;
}
/** Which culture a call is to use, if not the current one. */
export interface LocaleChoice {
  locale?: string;
  language?: string;
}

export const cultures: Record<string, CultureRecord> = {};
/** Texts by language, and by culture where one has its own. */
export const languages: Record<string, LanguageRecord> = {};

export const current = {
  /** While a culture loads, `name` runs ahead of `data`. */
  locale: { name: 'en-US', data: {} as CultureRecord, dataName: '' },
  /** The entry of `languages` itself; only a name while that language has not come. */
  language: { name: 'en' } as LanguageRecord,
};

export const currentLanguage = (): LanguageRecord => current.language;
/** Whether the current language reads from right to left. Layout asks `core/direction`, which reads the page. */
export const speaksRightToLeft = (): boolean => currentLanguage().direction === 'right-to-left';

/** Writes a text in lower case by the rules of the current culture: in Turkish, "I" is no "i". */
export const toLowerCase = (text: string): string =>
  current.locale.data.toLowerCase?.(text) ?? text.toLowerCase();

/** The number signs of a culture that brings none. */
export const numbers = (): CultureNumbers => ({
  percentSign: '%',
  percentFormat: '### %',
  percentSuffix: ' %',
  percentPrefix: '',
  minusSign: '-',
  decimal: '.',
  group: ',',
  groupSizes: [3, 3],
});
