import type { AutomationAttributes } from '../../core/attributes';
import type { DateParts } from '../../locale/state';
import type { DisabledDays } from '../../validation/rules/disabledDays';
import type { ViewChange } from '../calendartoolbar/settings';
import type { CultureSettings } from '../culture';
import type { DayValue } from '../days';
import type { DayLegendItem } from '../legend';

export interface DisableSettings extends DisabledDays {
  /** Keeps the previous and next buttons between the months of the bounds. */
  restrictMonths?: boolean;
}
export const DISABLE_DEFAULTS: DisableSettings = {
  callback: null,
  dates: [],
  years: [],
  minDate: '',
  maxDate: '',
  dayOfWeek: [],
  isEnable: false,
  restrictMonths: false,
};

/** One end of a range, as the date picker writes it. The view paints by the date alone. */
export interface RangePart {
  date?: DayValue;
  cell?: JQuery;
  row?: JQuery;
  rowIdx?: number;
  cellIdx?: number;
}
export interface RangeSettings {
  useRange: boolean;
  start: Date | string;
  end: Date | string;
  separator: string;
  minDays: number;
  /** The longest range; 0 for no limit. */
  maxDays: number;
  /** The end may only follow the start. */
  selectForward: boolean;
  /** The end may only precede the start. */
  selectBackward: boolean;
  /** Disabled days count, and belong to a range. */
  includeDisabled: boolean;
  first?: RangePart;
  second?: RangePart;
  /** The grid as it was when the start was chosen. */
  extra?: { minCell?: JQuery; maxCell?: JQuery; min?: DayValue; max?: DayValue; cellLength?: number };
}
export const RANGE_DEFAULTS: RangeSettings = {
  useRange: false,
  start: '',
  end: '',
  separator: ' - ',
  minDays: 0,
  maxDays: 0,
  selectForward: false,
  selectBackward: false,
  includeDisabled: false,
};

/** A run of weeks that the view shows in place of one month. It applies only when both ends are set. */
export interface DisplayRange {
  start: Date | string;
  end: Date | string;
  months: { showAbbr: boolean };
}
export const DISPLAY_RANGE_DEFAULTS: DisplayRange = { start: '', end: '', months: { showAbbr: false } };

/** A selected day, in the view's calendar. */
export interface SelectedDayArgs {
  node: JQuery;
  key: string;
  day: number;
  month: number;
  year: number;
  /** What `selectDay` was given. It is true for Enter and Space. */
  close: unknown;
}

export interface MonthViewSettings extends CultureSettings {
  /** The first month, year and day: in the view's calendar, or Gregorian. */
  month: number;
  year: number;
  day: number;
  /** The day that a run of weeks shows as selected until one is. */
  activeDate: Date | null;
  activeDateIslamic: DateParts | null;
  /** The view stands in a date picker's popup, which then handles the today link. */
  isPopup: boolean;
  inPage: boolean;
  inPageTitleAsButton: boolean;
  inPageToggleable: boolean;
  inPageExpanded: boolean;
  /** The kind of header. "full" makes the title a month picker, and every `selectDay` notifies. */
  headerStyle: 'full' | 'simple' | (string & {});
  /** The first weekday. Null and 0 leave it to the culture. */
  firstDayOfWeek: number | null;
  disable: DisableSettings;
  legend: readonly DayLegendItem[] | null;
  showLegend?: boolean;
  /** Shows only the month-year pane. */
  hideDays: boolean;
  showMonthYearPicker: boolean;
  showWeekNumber: boolean;
  yearsAhead: number;
  yearsBack: number;
  range: RangeSettings;
  displayRange: DisplayRange;
  selectable: boolean;
  onSelected: ((cell: JQuery, args: SelectedDayArgs) => void) | null;
  /** Hears each key on a day first. False keeps the view from handling it. */
  onKeyDown: ((event: JQuery.TriggeredEvent, day: { cell: JQuery; key: string }) => unknown) | null;
  showToday: boolean;
  showNextPrevious: boolean;
  showViewChanger?: boolean;
  onChangeView: ((change: ViewChange) => void) | null;
  /** The date picker around the view has a time part. */
  showTime?: boolean;
  isMonthPicker: boolean;
  hitbox: boolean;
  attributes?: AutomationAttributes;
}

export const MONTHVIEW_DEFAULTS: MonthViewSettings = {
  locale: null,
  language: null,
  month: new Date().getMonth(),
  year: new Date().getFullYear(),
  day: new Date().getDate(),
  activeDate: null,
  activeDateIslamic: null,
  isPopup: false,
  inPage: false,
  inPageTitleAsButton: true,
  inPageToggleable: true,
  inPageExpanded: true,
  headerStyle: 'full',
  firstDayOfWeek: null,
  disable: DISABLE_DEFAULTS,
  legend: [],
  hideDays: false,
  showMonthYearPicker: true,
  showWeekNumber: false,
  yearsAhead: 3,
  yearsBack: 2,
  range: RANGE_DEFAULTS,
  displayRange: DISPLAY_RANGE_DEFAULTS,
  selectable: true,
  onSelected: null,
  onKeyDown: null,
  showToday: true,
  showNextPrevious: true,
  onChangeView: null,
  isMonthPicker: false,
  hitbox: false,
};
