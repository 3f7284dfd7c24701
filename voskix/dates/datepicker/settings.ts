import type { DayValue } from '../days';
import type { DayLegendItem } from '../legend';
import {
  DISABLE_DEFAULTS,
  type DisableSettings,
  RANGE_DEFAULTS,
  type RangeSettings,
} from '../monthview/settings';
import type { PickerFieldSettings } from '../pickerfield/PickerField';
import type { TimePickerSettings } from '../timepicker/settings';

/** What "change" and "input" carry in a range picker. It has no end while only the first date is chosen. */
export interface RangeData {
  value: string;
  dates: DayValue[];
  startDate: DayValue;
  start: string;
  endDate?: DayValue;
  end?: string;
}
interface PickerRange extends RangeSettings {
  /** A click picks a whole week. */
  selectWeek: boolean;
  /** A text that is read in place of the field's. */
  value?: string;
  data?: RangeData;
}

type TimeSettings = Partial<
  Pick<TimePickerSettings, 'timeFormat' | 'minuteInterval' | 'secondInterval' | 'mode' | 'roundToInterval'>
>;

export interface DatePickerSettings extends PickerFieldSettings, TimeSettings {
  showTime: boolean;
  /** Today keeps the present time, and the lists offer it. */
  useCurrentTime: boolean;
  /** A pattern, or "locale" for the culture's short one, which then takes its place. */
  dateFormat: string;
  /** Shows the pattern in the empty field. */
  placeholder: boolean;
  /** The first weekday; 0 leaves it to the culture. */
  firstDayOfWeek: number;
  disable: DisableSettings;
  showLegend: boolean;
  showMonthYearPicker: boolean;
  showWeekNumber: boolean;
  /** Offers month and year only. */
  hideDays: boolean;
  hitbox: boolean;
  yearsAhead: number;
  yearsBack: number;
  legend: readonly DayLegendItem[];
  range: PickerRange;
  /** The rule "availableDate" compares in UTC. */
  useUTC: boolean;
  hideButtons: boolean;
  showToday: boolean;
  /** Gives the date on which the popup opens. */
  onOpenCalendar: (() => DayValue | null | undefined) | null;
  /** The picker moves a calendar to a date, and has nothing to clear. */
  isMonthPicker: boolean;
  autocompleteAttribute: string | null;
  /** Installs the mask, the rules and the placeholder. */
  useMask: boolean;
  /** Minus and plus step the date by a day. */
  incrementWithKeyboard: boolean;
  /** T writes today. */
  todayWithKeyboard: boolean;
}

export const DATEPICKER_DEFAULTS: DatePickerSettings = {
  showTime: false,
  useCurrentTime: false,
  timeFormat: undefined,
  minuteInterval: undefined,
  secondInterval: undefined,
  mode: undefined,
  roundToInterval: undefined,
  dateFormat: 'locale',
  placeholder: false,
  firstDayOfWeek: 0,
  disable: DISABLE_DEFAULTS,
  showLegend: false,
  showMonthYearPicker: true,
  showWeekNumber: false,
  hideDays: false,
  hitbox: false,
  yearsAhead: 3,
  yearsBack: 2,
  legend: [],
  range: { ...RANGE_DEFAULTS, selectWeek: false },
  calendarName: null,
  locale: null,
  language: null,
  useUTC: false,
  hideButtons: false,
  showToday: true,
  onOpenCalendar: null,
  isMonthPicker: false,
  attributes: null,
  autocompleteAttribute: 'off',
  useMask: true,
  tabbable: true,
  incrementWithKeyboard: false,
  todayWithKeyboard: false,
};
