import type { AutomationAttributes } from '../../core/attributes';
import type { CultureSettings } from '../culture';
import type { CalendarToolbar } from './CalendarToolbar';

export type ViewName = 'month' | 'week' | 'day';
export interface ViewChange {
  viewName: ViewName;
  /** The view changer's `select`. */
  elem: HTMLElement;
  api: CalendarToolbar;
}
/** What "change-date", "change-prev" and "change-next" carry. */
export interface DateChange {
  selectedDate: Date;
  isToday: boolean;
  isApply?: boolean;
}

export interface CalendarToolbarSettings extends CultureSettings {
  month: number;
  year: number;
  showToday: boolean;
  showNextPrevious: boolean;
  /** Gives the date at which the month picker opens. */
  onOpenCalendar: (() => Date | null | undefined) | null;
  /** The first weekday of the month picker, as the owner has it; else the culture's. */
  firstDayOfWeek?: number;
  onChangeView: ((change: ViewChange) => void) | null;
  /** Puts the title at the start of the bar, not in its middle. */
  isAlternate: boolean;
  /** The title opens the owner's month-year pane. */
  isMenuButton: boolean;
  showViewChanger: boolean;
  viewChangerValue: ViewName;
  /** The title opens a date picker, where that control is loaded. */
  isMonthPicker: boolean;
  inPage: boolean;
  /** False leaves the title of an in-page bar plain text, with a button beside it. */
  inPageTitleAsButton: boolean;
  /** Changes nothing: all buttons of the bar are large enough for a finger. */
  hitbox: boolean;
  attributes?: AutomationAttributes;
}

export const CALENDARTOOLBAR_DEFAULTS: CalendarToolbarSettings = {
  month: new Date().getMonth(),
  year: new Date().getFullYear(),
  locale: null,
  language: null,
  showToday: true,
  showNextPrevious: true,
  onOpenCalendar: null,
  onChangeView: null,
  isAlternate: false,
  isMenuButton: true,
  showViewChanger: false,
  viewChangerValue: 'month',
  isMonthPicker: false,
  inPage: false,
  inPageTitleAsButton: true,
  hitbox: false,
};
