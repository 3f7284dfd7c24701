// The culture of a calendar view, which need not be that of the page.
import { fillPattern } from '../locale/formatDate';
import { Locale } from '../locale/Locale';
import { whenSettled } from '../locale/loading';
import type { CultureCalendar, CultureRecord } from '../locale/state';

export interface CultureSettings {
  /** The name of the culture; null for the current one. */
  locale: string | null;
  /** The language of names and texts; null for that of the culture. */
  language: string | null;
  /** Which of the culture's calendars to use; the first without it. */
  calendarName?: string | null;
}
export interface CultureView {
  settings: Partial<CultureSettings>;
  locale: CultureRecord;
  language: string;
  currentCalendar: CultureCalendar;
  isIslamic: boolean;
  isRTL: boolean;
  ticket(name: string): () => boolean;
}

/** The views whose setting `language` was written by `takeCulture`, not by their caller. */
const followers = new WeakSet<object>();

/**
 * Runs a step when the view's culture and language are there or will not come: at once if they are there, never after
 * `teardown`. Without them the view goes on with the page's culture.
 */
export function whenCultureLoaded(view: CultureView, run: () => void): void {
  const { locale, language } = view.settings;
  const isCurrent = view.ticket('culture');
  whenSettled(Locale.getLocale(language ?? undefined), () =>
    whenSettled(Locale.getLocale(locale ?? undefined), () => {
      if (isCurrent()) run();
    }),
  );
}

/** The loaded culture of that name, else the current one. */
const cultureNamed = (name: string | null | undefined): CultureRecord =>
  (name && Locale.cultures[Locale.correctLocale(name) ?? '']) || Locale.currentLocale.data;

/** Whether the view has the culture that its settings name, not the page's in its place. */
export function hasOwnCulture({ settings, locale }: CultureView): boolean {
  const name = Locale.correctLocale(settings.locale ?? '');
  return !name || name === locale.name;
}

/** Gives a picker or toolbar its culture. The language is its own, else that of its own culture, else the page's. */
export function takeLocale(view: CultureView): void {
  const { locale, language } = view.settings;
  view.locale = cultureNamed(locale);
  view.language = language || (locale && view.locale.language) || Locale.currentLanguage.name;
}

/** Waits for the view's culture, gives it to the view, and then builds. */
export function buildInCulture(view: CultureView, build: () => void): void {
  whenCultureLoaded(view, () => {
    takeCulture(view);
    build();
  });
}

/** Gives a view its culture, language and calendar, and writes the language into its settings. */
function takeCulture(view: CultureView): void {
  const { settings } = view;
  view.locale = cultureNamed(settings.locale);
  if (!settings.language) followers.add(view);
  view.language = settings.language ||= view.locale.language ?? 'en';
  chooseCalendar(view);
}

/** Lets a language that came with the culture go with it, when new settings name another one or the page has got one. */
export function settleLanguage(
  view: CultureView,
  settings: CultureSettings,
  given: Partial<CultureSettings>,
): void {
  if (given.language) followers.delete(view);
  if (!followers.has(view)) return;
  const isOther = given.locale
    ? given.locale !== view.locale.name
    : !settings.locale && view.locale !== Locale.currentLocale.data;
  if (isOther) settings.language = null;
}

/** Gives a view its culture's calendar, with the names of its own language or another. */
export function chooseCalendar(view: CultureView, language = view.language): void {
  const { locale, settings } = view;
  view.currentCalendar = Locale.calendar(locale.name, language, settings.calendarName ?? undefined);
  view.isIslamic = view.currentCalendar.name === 'islamic-umalqura';
  view.isRTL = locale.direction === 'right-to-left';
}

/** Writes a date in a pattern, with the numbers and names of the view's calendar. */
export const formatIn = (view: CultureView, date: Date, pattern: string): string =>
  fillPattern(date, pattern, view.currentCalendar, { toUmalqura: view.isIslamic });

/** Writes a date in a format that the view's culture has a name for. */
export function formatAs(view: CultureView, date: Date, name: 'full' | 'long' | 'year' | 'hour'): string {
  const { dateFormat, timeFormat } = view.currentCalendar;
  return formatIn(view, date, dateFormat[name] ?? timeFormat);
}

/** The text of a key in the view's language; the key itself where there is none. */
export const textIn = (view: Pick<CultureView, 'locale' | 'language'>, key: string): string =>
  Locale.translate(key, { locale: view.locale.name, language: view.language, showBrackets: false });
