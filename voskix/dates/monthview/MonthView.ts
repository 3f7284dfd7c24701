import $ from 'jquery';
import { Control, control } from '../../core/Control';
import type { Given } from '../../core/settings';
import { stringUtils } from '../../core/strings';
import { Locale } from '../../locale/Locale';
import type { DateParts } from '../../locale/state';
import type { CalendarToolbar } from '../calendartoolbar/CalendarToolbar';
import { buildInCulture, chooseCalendar, settleLanguage } from '../culture';
import { asDate, type DayValue, dayInMonth, monthLength, partsOf, partsOfKey, startOfDay } from '../days';
import type { CalendarEvent } from '../events/CalendarEvent';
import { LEGEND_DEFAULTS } from '../legend';
import { handleKeys } from './dayKeys';
import * as dayLegend from './dayLegend';
import * as dayWalks from './dayWalks';
import * as disabledDays from './disabledDays';
import { buildFrame } from './frame';
import * as grid from './grid';
import * as monthYearPane from './monthYearPane';
import * as picklists from './picklists';
import * as ranges from './ranges';
import { setRipple } from './ripple';
import * as selection from './selection';
import { MONTHVIEW_DEFAULTS, type MonthViewSettings } from './settings';
import './MonthView.css';

export { MONTHVIEW_DEFAULTS, type MonthViewSettings, type SelectedDayArgs } from './settings';

export interface DayMapEntry {
  key: string;
  elem: JQuery;
  /** The events of the day, which a calendar adds. */
  events?: CalendarEvent[];
}
/** What the view asks of the date picker around it. */
export interface RangeOwner {
  setTime(date: DayValue): DayValue;
  setRangeToElem(date: DayValue, isFirst: boolean): unknown;
}

/** The days of a month, or of a run of weeks, as a grid from which one is picked. */
@control('monthview', MONTHVIEW_DEFAULTS, { selector: '.monthview:not(.calendar-monthview)' })
export class MonthView extends Control<MonthViewSettings> {
  locale = Locale.currentLocale.data;
  language = '';
  currentCalendar = Locale.calendar();
  isIslamic = false;
  isRTL = false;
  /** The culture writes the year before the month. */
  yearFirst = false;

  /** The selected day. A run of weeks has none until one is selected. */
  currentDate: Date | undefined;
  currentDateIslamic: DateParts | undefined;
  /** The shown year and month and the selected day's number, in the view's calendar. */
  currentYear = 0;
  currentMonth = 0;
  currentDay = 1;
  todayYear = 0;
  todayMonth = 0;
  todayDay = 0;
  todayDateIslamic: DateParts | undefined;
  /** The page names no other day than the selected one, which so lasts through a rebuilding. */
  private keepsDay = false;
  lastClickedKey: string | undefined;
  /** The selected day from before the picks in the month-year pane that are not applied yet. */
  dateBeforePick: Date | undefined;
  /** The bounds that a run of weeks wrote into `disable` itself. */
  ownBounds: { minDate: string; maxDate: string } | undefined;

  dayMap: DayMapEntry[] = [];
  header = $();
  table = $();
  dayNames = $();
  days = $();
  /** The legend under the table. */
  legend = $();
  monthYearPane = $();
  calendarToolbarEl = $();
  calendarToolbarAPI: CalendarToolbar | undefined;
  datepickerApi: RangeOwner | undefined;

  showMonth = grid.showMonth;
  showRange = grid.showRange;
  selectDay = selection.selectDay;
  setToday = selection.setToday;
  activeTabindex = selection.activeTabindex;
  handleKeys = handleKeys;
  isDateDisabled = disabledDays.isDateDisabled;
  setDisabled = disabledDays.setDisabled;
  validatePrevNext = disabledDays.validatePrevNext;
  validateDisplayRange = disabledDays.validateDisplayRange;
  getDateRange = dayWalks.getDateRange;
  getDifferenceToDate = dayWalks.getDifferenceToDate;
  setRangeOnCell = ranges.setRangeOnCell;
  setRangeSelected = ranges.setRangeSelected;
  setRangeSelection = ranges.setRangeSelection;
  setRangeSelByClick = ranges.setRangeSelByClick;
  loadLegend = dayLegend.loadLegend;
  addLegend = dayLegend.addLegend;
  getLegendColor = dayLegend.getLegendColor;
  setLegendColor = dayLegend.setLegendColor;
  appendMonthYearPicker = picklists.appendMonthYearPicker;
  getPaneSelection = picklists.getPaneSelection;
  handleMonthYearPane = monthYearPane.handleMonthYearPane;
  setMonthYearFromPane = monthYearPane.setMonthYearFromPane;
  setRipple = setRipple;

  /** Whether the view shows a run of weeks in place of one month. */
  get hasDisplayRange(): boolean {
    return Boolean(this.settings.displayRange.start && this.settings.displayRange.end);
  }
  /** The weekday of the first column, 0 for Sunday. */
  get firstWeekday(): number {
    return this.settings.firstDayOfWeek || this.currentCalendar.firstDayofWeek || 0;
  }
  /** The day cells, in the order of their days. */
  get cells(): JQuery {
    return this.days.find('td');
  }

  override settle(settings: MonthViewSettings, given: Given<MonthViewSettings>): MonthViewSettings {
    settleLanguage(this, settings, given);
    if (!settings.legend?.length) settings.legend = LEGEND_DEFAULTS;
    settings.inPage = stringUtils.toBoolean(settings.inPage);
    return settings;
  }
  override init(): this {
    return this.setLocaleThenBuild();
  }
  setLocaleThenBuild(): this {
    buildInCulture(this.teardown(), () => super.init());
    return this;
  }
  setCurrentCalendar(): void {
    chooseCalendar(this);
  }

  override get isInUse(): boolean {
    return this.element.has(':focus').length > 0;
  }
  override updated(given: Given<MonthViewSettings> = {}): this {
    this.keepsDay = [given.year, given.month, given.day].every((each) => each === undefined);
    return super.updated(given);
  }
  override build(): void {
    const { year, month, day } = this.settings;
    const selected = this.keepsDay ? this.currentDate : undefined;
    this.yearFirst = this.currentCalendar.dateFormat.year.startsWith('y');
    // The culture may be another one, in whose calendar the selected day has other numbers.
    if (!selected || !this.settings.range.useRange)
      this.setCurrentDate(selected ?? dayInMonth(this, year, month, day));
    if (this.hasDisplayRange) this.buildRange(selected);
    else buildFrame(this, () => this.showMonth(this.currentMonth, this.currentYear));
  }
  buildRange(selected?: Date): void {
    const { settings } = this;
    settings.showMonthYearPicker = false;
    if (settings.inPage) Object.assign(settings, { yearsAhead: 4, yearsBack: 1 });
    if (!selected) this.currentDate = this.currentDateIslamic = undefined;
    buildFrame(this, () => this.showRange(settings.displayRange.start, settings.displayRange.end));
  }
  override handleEvents(): void {
    selection.handleSelection(this);
    ranges.handleRangeHover(this);
    dayLegend.handleLegendHover(this);
    this.handleMonthYearPane();
    this.handleKeys();
  }

  /** Makes a day the current one in all fields, and draws nothing. */
  setCurrentDate(date: Date): void {
    const parts = partsOf(this, date);
    this.currentDate = startOfDay(date);
    this.currentDateIslamic = this.isIslamic ? parts : undefined;
    [this.currentYear, this.currentMonth, this.currentDay] = parts;
  }
  /** The cell of a day key; an empty set for a day outside the grid. */
  cellOf(key: string): JQuery {
    return this.dayMap.find((entry) => entry.key === key)?.elem ?? $();
  }
  getCellDate(cell: JQuery | HTMLElement): { year: number; month: number; day: number } {
    const [year, month, day] = partsOfKey($(cell).attr('data-key') ?? '');
    return { year, month, day };
  }
  /** A number that orders dates and Umm al-Qura parts in time; on request by their day alone. */
  getTime(date: DayValue, ignoresTime = false): number {
    return (ignoresTime ? startOfDay(asDate(date)) : asDate(date)).getTime();
  }
  /** The length of a month, which is counted from 1 in a Gregorian view and from 0 in an Umm al-Qura one. */
  daysInMonth(year: number, month: number): number {
    return monthLength(this, year, this.isIslamic ? month : month - 1);
  }
}
