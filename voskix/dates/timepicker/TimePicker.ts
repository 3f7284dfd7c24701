import $ from 'jquery';
import { control, controlOf } from '../../core/Control';
import { isForField } from '../../core/labelsOf';
import type { Given } from '../../core/settings';
import { UndoStack } from '../../core/UndoStack';
import { uniqueId } from '../../core/uniqueId';
import { Locale } from '../../locale/Locale';
import { type Clock, parseTime } from '../../locale/parseTime';
import { cultureOf } from '../../validation/rules/dates';
import { buildInCulture, chooseCalendar, hasOwnCulture, settleLanguage, textIn } from '../culture';
import { PickerField } from '../pickerfield/PickerField';
import { hasGoneOn } from '../pickerfield/popover';
import * as popup from './popup';
import { selectedParts } from './selectors';
import { normalised, TIMEPICKER_DEFAULTS, type TimePickerSettings } from './settings';
import { clockOf, hourText, partsOf, roundClock, type TimeParts, writeClock } from './timeParts';
import './TimePicker.css';

export { TIMEPICKER_DEFAULTS, type TimePickerSettings } from './settings';
export type { TimeParts } from './timeParts';

const FALLBACK_FORMAT = 'h:mm a';
/** How long after the field's blur the focus has arrived at its next place. */
const BLUR_DELAY_MS = 20;

/** A field for a time of the day, which is typed or chosen from lists. The time exists only as the field's text. */
@control('timepicker', TIMEPICKER_DEFAULTS(), { selector: 'input.timepicker' })
export class TimePicker extends PickerField<TimePickerSettings> {
  readonly id = `${uniqueId(this.element, 'timepicker')}-id`;
  readonly hoursId = `timepicker-hours-${this.id}`;
  readonly minutesId = `timepicker-minutes-${this.id}`;
  readonly secondsId = `timepicker-seconds-${this.id}`;
  readonly periodId = `timepicker-period-${this.id}`;

  dayPeriods: readonly string[] = [];
  // The lists of the last popup.
  hourSelect = $();
  minuteSelect = $();
  secondSelect = $();
  periodSelect = $();
  /** The time that the field held when the popup was built. */
  initValues: TimeParts = { hours: '1', minutes: '00' };
  /** Ends the controls in the popup. */
  readonly drawn = new UndoStack();
  /** Whether `timeFormat` came with the culture, and so goes with it. */
  private followsCulture = false;

  openTimePopup = popup.openTimePopup;
  closeTimePopup = popup.closeTimePopup;
  close = popup.closeTimePopup;
  buildStandardPopup = popup.buildStandardPopup;
  setupStandardEvents = popup.setupStandardEvents;
  afterShow = popup.afterShow;
  onPopupHide = popup.onPopupHide;

  get format(): string {
    return this.settings.timeFormat ?? FALLBACK_FORMAT;
  }
  get hasPeriodList(): boolean {
    return !this.is24HourFormat() && this.hasDayPeriods();
  }
  /** The time that the lists show. */
  get selectedClock(): Clock {
    return clockOf(selectedParts(this), this.dayPeriods);
  }

  override settle(settings: TimePickerSettings, given: Given<TimePickerSettings>): TimePickerSettings {
    settleLanguage(this, settings, given);
    return this.followsCulture ? { ...settings, timeFormat: given.timeFormat } : settings;
  }
  override init(): this {
    buildInCulture(this, () => {
      this.setup();
      this.followsCulture = !this.settings.timeFormat;
      this.setCurrentCalendar();
      super.init();
    });
    return this;
  }
  setCurrentCalendar(): void {
    chooseCalendar(this);
    this.settings.timeFormat ||= this.currentCalendar.timeFormat || FALLBACK_FORMAT;
    this.dayPeriods = this.currentCalendar.dayPeriods;
  }
  setup(): void {
    this.settings = normalised(this.settings, this.element[0]?.dataset ?? {});
  }

  override build(): void {
    const { parentElement } = this.settings;
    this.setAttr(this.element, { autocomplete: 'off' });
    if (parentElement) {
      $(parentElement).empty();
      this.trigger = $();
      this.buildStandardPopup();
      this.setupStandardEvents();
    } else {
      this.addTrigger('clock');
      this.addAria();
      this.addMask();
      this.roundMinutes();
    }
    this.addAttributes();
  }
  addAria(): void {
    this.describe(textIn(this, 'UseArrow'), Locale.translate('TimepickerTriggerButton'));
  }
  addMask(): void {
    controlOf(this.element, 'mask')?.destroy();
    this.addRules({ time: 'blur change enter' });
    this.addDateMask({ process: 'date', patternOptions: { format: this.format } });
  }
  addAttributes(): void {
    this.mark(this.element);
    this.mark(this.trigger, 'trigger');
  }
  override handleEvents(): void {
    this.off('.field');
    if (!this.trigger.length) return;
    this.listen(this.trigger, 'click.field', () => this.toggleTimePopup());
    this.listen(this.label, 'click.field', (event) => isForField(event) && this.focusField());
    this.on('keydown.field', ({ key }) => {
      if (key !== (this.isOpen() ? 'Escape' : 'ArrowDown')) return true;
      this.toggleTimePopup();
      return false;
    });
    this.on('blur.field', () => {
      this.after(BLUR_DELAY_MS, () => this.isFocused || this.closeTimePopup());
    });
  }
  protected override readTyped(): void {
    // Whoever has heard of the typed time must hear of the written one.
    if (!this.isUntouched && this.rewrite()) this.raise('change');
  }
  toggleTimePopup(): void {
    if (this.isOpen()) this.closeTimePopup();
    else this.openTimePopup();
  }

  is24HourFormat(format = this.format): boolean {
    return format.includes('H');
  }
  hasSeconds(format = this.format): boolean {
    return format.includes('ss');
  }
  hasDayPeriods(format = this.format): boolean {
    return format.includes('a');
  }
  hourText(hour: number | string): string {
    return hourText(hour, this.format);
  }
  getTimeSeparator(): string {
    return this.currentCalendar.dateFormat.timeSeparator;
  }
  /** The culture's word for "AM" or "PM". */
  translateDayPeriod(text: string): string {
    const [before = 'AM', after = 'PM'] = this.dayPeriods;
    if (/am/i.test(text)) return before;
    return /pm/i.test(text) ? after : text;
  }
  /** The last hour that is offered, on the clock of that day period. */
  getMaxHourRange(parts: TimeParts, hasPeriods: boolean, period = parts.period): number {
    const [, last] = this.settings.hourRange;
    if (!hasPeriods) return last;
    if (period === 'AM' || period === this.dayPeriods[0]) return Math.min(last, 12);
    return last > 12 ? last - 12 : 12;
  }

  /** The parts of a text. What cannot be read is 1:00 in the morning. */
  getTimeFromField(text = this.text): TimeParts {
    return partsOf(this.read(text) ?? [1, 0, 0], this.format, this.dayPeriods);
  }
  /** The parts of a text that is written in the culture's own format, each with two digits. */
  getTimeFromField2(text = this.text): TimeParts {
    const { timestamp, hour = this.currentCalendar.timeFormat } = this.currentCalendar.dateFormat;
    const pattern = this.hasSeconds() ? timestamp : hour;
    const [hours, minutes, seconds] = this.read(text) ?? [1, 0, 0];
    return {
      hours: Locale.pad(this.is24HourFormat() ? hours : hours % 12 || 12),
      minutes: Locale.pad(minutes),
      ...(this.hasSeconds() && { seconds: Locale.pad(seconds) }),
      ...(this.hasDayPeriods(pattern) && { period: this.translateDayPeriod(hours < 12 ? 'AM' : 'PM') }),
    };
  }
  setTimeOnField(): void {
    this.write(writeClock(this.selectedClock, this.format, this.currentCalendar));
    this.raise('change');
    if (!hasGoneOn(this)) this.focusField();
  }
  /** Rounds the field's minutes to the step, where that is asked for, and tells whether that has changed them. */
  roundMinutes(): boolean {
    return this.settings.roundToInterval && this.rewrite();
  }
  /** Writes the field's time as the format has it, and tells whether the text is another now. */
  private rewrite(): boolean {
    const { roundToInterval, minuteInterval } = this.settings;
    const clock = this.read(this.typedText) ?? this.read(this.text);
    // Before the culture has come that the field names, its text stays.
    if (!clock || !hasOwnCulture(this)) return false;
    const written = roundToInterval ? roundClock(clock, minuteInterval) : clock;
    const text = writeClock(written, this.format, this.currentCalendar);
    if (text === this.text) return false;
    this.write(text);
    return true;
  }
  /** The field's text; in the compact form, without its separators and with two digits for the hour. */
  value(isCompact = false): string {
    const text = String(this.element.val() ?? '');
    if (!isCompact) return text;
    const bare = text.replaceAll(this.getTimeSeparator(), '');
    const [digits = '', period = ''] = bare.split(/\s/);
    return digits && digits.length < 4 ? `0${digits}${period}` : bare;
  }

  override updated(given?: Given<TimePickerSettings>): this {
    const { format, isWritten, locale, text } = this;
    const write = isWritten ? this.noted(text) : this.notedOwn(text);
    super.updated(given);
    // The page may have another culture by now, also one that only writes "PM" in another way.
    if (!given && write && (this.format !== format || this.locale !== locale)) this.write(write());
    return this;
  }
  protected override noted(text: string): (() => string) | undefined {
    const clock = this.read(text);
    return clock && (() => writeClock(clock, this.format, this.currentCalendar));
  }
  override teardown(): this {
    this.onPopupHide();
    return super.teardown();
  }

  private read(text: string): Clock | undefined {
    return parseTime(text, cultureOf(this));
  }
}
