import $ from 'jquery';
import { control, controlOf } from '../../core/Control';
import { stripTags } from '../../core/sanitize';
import type { Given } from '../../core/settings';
import { UndoStack } from '../../core/UndoStack';
import { Locale } from '../../locale/Locale';
import type { DateParts } from '../../locale/state';
import { textIn } from '../culture';
import { asDate, type DayValue, partsOf } from '../days';
import { type DayLegendItem, LEGEND_DEFAULTS } from '../legend';
import type { MonthView } from '../monthview/MonthView';
import { PickerField } from '../pickerfield/PickerField';
import type { TimePicker } from '../timepicker/TimePicker';
import { insertDate, insertSelectedDate } from './choosing';
import { setUseCurrentTime } from './content';
import * as field from './field';
import * as pattern from './pattern';
import * as popup from './popup';
import * as ranges from './ranges';
import { getRangeValue, setRangeValueFromField } from './rangeText';
import { DATEPICKER_DEFAULTS, type DatePickerSettings } from './settings';
import './DatePicker.css';

export { DATEPICKER_DEFAULTS, type DatePickerSettings, type RangeData } from './settings';

/** A field for a date, a date with its time, or a range of dates, which is typed or picked from a month. */
@control('datepicker', DATEPICKER_DEFAULTS, { selector: 'input.datepicker', restarts: true })
export class DatePicker extends PickerField<DatePickerSettings> {
  /** The pattern in which the field is written and read. It is empty until the culture has arrived. */
  pattern = '';
  /** The pattern that has taken the place of the `dateFormat` "locale". It holds the time already. */
  resolvedFormat: string | undefined;
  ownPlaceholder: string | undefined;
  /** Writes the value that was given before the culture had arrived. */
  writeLater: (() => void) | undefined;
  isFullMonth = false;
  show24Hours = false;
  isSeconds = false;

  /** The picked date, Gregorian in every calendar. */
  currentDate: Date | null = null;
  currentDateIslamic: DateParts | undefined;
  /** The day on which the popup opens, in the picker's calendar. */
  currentYear = 0;
  currentMonth = 0;
  currentDay = 1;

  // The parts of the last popup. They outlive it: its day and its time count until the next one.
  calendar = $();
  calendarAPI: MonthView | undefined;
  timepicker: TimePicker | undefined;
  timepickerControl: TimePicker | undefined;
  /** The time of the last Today, as text. */
  time = '';
  popupClosestScrollable = $();
  /** Takes back the room that was made for the popup. */
  readonly fitted = new UndoStack();
  /** Whether the field gets the focus when a range is complete. */
  isFocusAfterClose = false;

  setLocale = pattern.setLocale;
  getSimilarApi = pattern.getSimilarApi;
  setCurrentCalendar = pattern.setCurrentCalendar;
  setFormat = pattern.setFormat;
  mask = pattern.mask;
  setPlaceholder = pattern.setPlaceholder;

  setValue = field.setValue;
  setValueFromField = field.setValueFromField;
  setTime = field.setTime;
  setToday = field.setToday;
  adjustDay = field.adjustDay;

  openCalendar = popup.openCalendar;
  closeCalendar = popup.closeCalendar;
  close = popup.closeCalendar;
  setFocusAfterOpen = popup.setFocusAfterOpen;
  containFocus = popup.containFocus;
  insertDate = insertDate;
  insertSelectedDate = insertSelectedDate;
  setUseCurrentTime = setUseCurrentTime;

  setRangeFirstPart = ranges.setRangeFirstPart;
  setRangeToElem = ranges.setRangeToElem;
  resetRange = ranges.resetRange;
  clearRangeDates = ranges.clearRangeDates;
  setWeekRange = ranges.setWeekRange;
  setRangeValueFromField = setRangeValueFromField;
  getRangeValue = getRangeValue;

  override settle(settings: DatePickerSettings): DatePickerSettings {
    if (!settings.legend?.length) settings.legend = LEGEND_DEFAULTS;
    if (settings.range.selectWeek)
      Object.assign(settings.range, { selectForward: true, minDays: 6, maxDays: 7 });
    return settings;
  }

  override build(): void {
    const { autocompleteAttribute, hitbox } = this.settings;
    const autocomplete = stripTags(autocompleteAttribute ?? '').replace(/[^a-z\d-]/gi, '');
    this.setAttr(this.element.filter('input'), { autocomplete: autocomplete || null });
    this.addTrigger('calendar', hitbox ? '{hitbox: true}' : undefined);
    this.setExtraAttributes();
    this.addAria();
    this.takeCulture();
    if (!controlOf(this.trigger, 'button')) this.childControl(this.trigger, 'button');
  }
  /** Begins to read and write as soon as the field's culture is there, with what was written meanwhile. */
  takeCulture(): void {
    this.setLocale(() => {
      const { range } = this.settings;
      this.addAria();
      // A text for the culture that is on its way is read when that has come.
      if (range.useRange && !range.first && !(this.isAhead && this.text)) this.setRangeValueFromField();
      this.writeLater?.();
      this.writeLater = undefined;
    });
  }
  addAria(): void {
    this.describe(textIn(this, 'PressDown'), Locale.translate('DatePickerTriggerButton'));
  }
  setExtraAttributes(): void {
    this.mark(this.element);
    this.mark(this.trigger, 'trigger');
  }
  override handleEvents(): void {
    this.listen(this.trigger, 'click', () => (this.isOpen() ? this.closeCalendar() : this.openCalendar()));
    this.handleKeys(this.element);
    this.on('change.datepicker-rangeclear keyup.datepicker-rangeclear', () => {
      if (!this.isOpen() && !this.text) this.clearRangeDates();
    });
    // A host that is a button closes the popup by its click. Dismissed by the press before that, it would open again.
    this.on('mouseup touchend', (event) => {
      if (this.isOpen() && this.element.is('button')) event.stopPropagation();
    });
  }
  protected override readTyped(): void {
    // The focus that leaves for the popup has just had the field read.
    if (this.text && !this.popup.length) this.setValueFromField();
  }
  handleKeys(element: JQuery): void {
    if (element.is(this.popup))
      this.listen(element, 'keydown.popup.datepicker-tab', (event) => popup.handlePopupKey(this, event));
    else this.listen(element, 'keydown', ({ key }) => field.handleFieldKey(this, key ?? ''));
  }

  /** The date that stands in the field; null where it holds none. */
  getCurrentDate(): Date | null {
    const { element, settings, currentDate } = this;
    if (element.is('input') && !this.text) return null;
    return settings.range.useRange || !element.is('input') ? currentDate : (this.shownDate ?? null);
  }
  /** The current date may be a month that was only looked at. Where it is what the field shows, it knows what the pattern leaves out. */
  private get shownDate(): Date | undefined {
    const { currentDate, text } = this;
    return currentDate && pattern.format(this, currentDate) === text
      ? currentDate
      : pattern.parse(this, text);
  }
  protected override noted(text: string): (() => string) | undefined {
    const { useRange, separator } = this.settings.range;
    const days = (useRange ? text.split(separator) : [text]).map((day) => pattern.parse(this, day));
    const write = (): string => days.map((day) => day && pattern.format(this, day)).join(separator);
    return days.every(Boolean) ? write : undefined;
  }
  /** Makes a date the current one in all fields, and writes nothing. */
  setCurrentDate(value: DayValue): void {
    const date = asDate(value);
    this.currentDate = date;
    this.currentDateIslamic = this.isIslamic ? Locale.gregorianToUmalqura(date) : undefined;
    [this.currentYear, this.currentMonth, this.currentDay] = partsOf(this, date);
  }
  /** A date as the picker hands it on: in the Umm al-Qura calendar, as its parts. */
  inCalendar(date: Date): DayValue {
    return (this.isIslamic && Locale.gregorianToUmalqura(date)) || date;
  }
  /** A number that orders dates and Umm al-Qura parts in time. */
  getTime(value: DayValue): number {
    return asDate(value).getTime();
  }
  /** Triggers "change" and "input"; in a range picker, with the range. */
  raiseChange(withRange = true): void {
    const { data } = this.settings.range;
    for (const event of ['change', 'input']) this.raise(event, ...(withRange && data ? [data] : []));
  }
  loadLegend(legend?: readonly DayLegendItem[]): void {
    if (legend?.length) this.calendarAPI?.loadLegend(legend);
  }

  override updated(given?: Given<DatePickerSettings>): this {
    const { locale, pattern, resolvedFormat, settings } = this;
    const writeAgain = given?.range ? undefined : this.noteWritten(!given);
    this.closeCalendar();
    if (resolvedFormat && settings.dateFormat === resolvedFormat) settings.dateFormat = 'locale';
    this.resolvedFormat = undefined;
    super.updated(given);
    // The page may have another culture or format by now, in which 3/4/2024 is another day. Cultures with the same pattern
    // may differ in their calendars and names.
    if (this.pattern !== pattern || this.locale !== locale) writeAgain?.();
    return this;
  }
  /**
   * Notes the day or range that the picker has written last, or that the user has found in the field. The result
   * writes it in the present pattern. What the page has put there since may be in that pattern already, unless it has the
   * same settings as before and looks as the picker would have written it.
   */
  private noteWritten(hasSameSettings: boolean): (() => void) | undefined {
    const { isWritten, settings } = this;
    const { useRange } = settings.range;
    const isKnown = (!useRange && this.isUntouched) || (hasSameSettings && this.notedOwn(this.text));
    if (!isWritten && (this.isAhead || !isKnown)) return undefined;
    if (!useRange) {
      const date = this.shownDate;
      return date && (() => this.setValue(date));
    }
    if (!isWritten || !settings.range.first) this.setRangeValueFromField();
    const { first, second } = settings.range;
    return () => {
      Object.assign(this.settings.range, { first, second });
      this.write(this.getRangeValue());
    };
  }
  override teardown(): this {
    this.closeCalendar();
    this.calendarAPI?.destroy();
    this.calendarAPI = this.timepicker = this.timepickerControl = undefined;
    this.pattern = '';
    controlOf(this.element, 'mask')?.destroy();
    this.element.removeAttr('data-mask');
    return super.teardown();
  }
  override destroy(): void {
    // The field's own rules may name those of the picker, which cannot work without it.
    this.element.off('.validate');
    super.destroy();
  }
}
