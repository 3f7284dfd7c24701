// The culture of the field, its pattern, and what follows from that: mask, rules and placeholder.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Locale } from '../../locale/Locale';
import { whenRegistered } from '../../locale/loading';
import { type Field, patternParts } from '../../locale/pattern';
import { cultureOf } from '../../validation/rules/dates';
import { chooseCalendar, formatIn, hasOwnCulture, takeLocale, whenCultureLoaded } from '../culture';
import { asDate, type DayValue } from '../days';
import type { DatePicker } from './DatePicker';
import type { DatePickerSettings } from './settings';

/** A placeholder that pages write to ask for the culture's own. */
const GENERIC_PLACEHOLDER = 'M / D / YYYY';

export const hasField = (pattern: string, field: Field): boolean =>
  patternParts(pattern).some((part) => part.field === field);

export const format = (picker: DatePicker, value: DayValue): string =>
  formatIn(picker, asDate(value), picker.pattern);

/** Reads a text in the field's pattern, or in another. */
export function parse(picker: DatePicker, text: string, pattern = picker.pattern): Date | undefined {
  const read = Locale.parseDate(text, { ...cultureOf(picker), pattern });
  return read && asDate(read);
}

/** The part of the pattern that is its time; nothing where it has none. */
export function timePatternOf(pattern: string): string | undefined {
  const parts = patternParts(pattern);
  const isTime = parts.map(({ field = '' }) => ['hour', 'minute', 'second', 'period'].includes(field));
  const texts = parts.slice(isTime.indexOf(true), isTime.lastIndexOf(true) + 1).map(({ text }) => text);
  return texts.join('') || undefined;
}

/** The pickers of the page whose setting has that value. */
export function getSimilarApi(name: keyof DatePickerSettings, value: unknown): DatePicker[] {
  const pickers = [...$('.datepicker')].flatMap((field) => controlOf(field, 'datepicker') ?? []);
  return pickers.filter(({ settings }) => settings[name] === value);
}

/**
 * Takes the culture and the language, and goes on when they have arrived: at once where none is named. In another
 * culture than its own, the field would make 3 April of 4 March.
 */
export function setLocale(this: DatePicker, then?: () => void): void {
  takeLocale(this);
  whenCultureLoaded(this, () => {
    takeLocale(this);
    if (hasOwnCulture(this)) {
      this.setCurrentCalendar();
      then?.();
      return;
    }
    const isCurrent = this.ticket('culture');
    whenRegistered(Locale.correctLocale(this.settings.locale ?? ''), () => {
      if (isCurrent()) this.setLocale(then);
    });
  });
}

/** Tells whether the field still lacks its culture, and asks for it again if so. Until then it reads and writes no date. */
export function lacksCulture(picker: DatePicker): boolean {
  if (!picker.pattern) picker.takeCulture();
  return !picker.pattern;
}

export function setCurrentCalendar(this: DatePicker): void {
  chooseCalendar(this, this.settings.language ?? '');
  this.isFullMonth = this.settings.dateFormat.includes('MMMM');
  this.setFormat();
  this.mask();
}

export function setFormat(this: DatePicker): void {
  const { settings, currentCalendar: calendar } = this;
  const withTime = (date: string, time: string | undefined): string =>
    settings.showTime && time ? `${date} ${time}` : date;
  if (settings.dateFormat === 'locale') {
    this.resolvedFormat = withTime(calendar.dateFormat.short, settings.timeFormat || calendar.timeFormat);
    settings.dateFormat = this.resolvedFormat;
  }
  const isWhole = settings.dateFormat === this.resolvedFormat;
  this.pattern = isWhole ? settings.dateFormat : withTime(settings.dateFormat, settings.timeFormat);
  this.show24Hours = this.pattern.includes('H');
  this.isSeconds = this.pattern.includes('ss');
}

export function mask(this: DatePicker): void {
  const { useMask, range } = this.settings;
  if (!useMask) return;
  this.setFormat();
  if (!this.isFullMonth && !controlOf(this.element, 'mask'))
    this.addDateMask({
      process: range.useRange ? 'rangeDate' : 'date',
      patternOptions: { format: this.pattern, ...(range.useRange && { delimeter: range.separator }) },
      processOnInitialize: false,
    });
  this.addRules(
    range.useRange
      ? { rangeDate: 'change blur' }
      : { date: 'change blur enter', availableDate: 'change blur' },
  );
  this.setPlaceholder();
}

export function setPlaceholder(this: DatePicker): void {
  const { placeholder, range } = this.settings;
  const present = this.element.attr('placeholder');
  if (!placeholder || ![undefined, GENERIC_PLACEHOLDER, this.ownPlaceholder].includes(present)) return;
  const start = range.first?.date ? format(this, range.first.date) : this.pattern;
  this.ownPlaceholder = range.useRange ? start + range.separator + this.pattern : this.pattern;
  this.setAttr(this.element, { placeholder: this.ownPlaceholder });
}
