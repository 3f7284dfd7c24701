import type { AutomationAttributes } from '../../core/attributes';
import type { Given } from '../../core/settings';
import type { TooltipSettings } from '../../overlays/tooltip/settings';
import type { ViewChange } from '../calendartoolbar/settings';
import type { CultureSettings } from '../culture';
import type { CalendarEvent, CalendarEventType, EventDraft } from '../events/CalendarEvent';
import type { TooltipSources } from '../events/EventTooltips';
import type { DayLegendItem } from '../legend';
import {
  DISABLE_DEFAULTS,
  DISPLAY_RANGE_DEFAULTS,
  type DisableSettings,
  type DisplayRange,
  type MonthViewSettings,
} from '../monthview/settings';
import type { WeekViewSettings } from '../weekview/settings';
import type { Calendar } from './Calendar';

/** A template: its markup, the element that holds it, or that element's id. It is filled with `{ event }`. */
export type Template = string | JQuery | HTMLElement;
/** What "eventclick", "eventdblclick" and the tooltip functions get. */
export interface MonthEventArgs {
  month: number;
  year: number;
  event: CalendarEvent;
}

export interface CalendarSettings extends CultureSettings, TooltipSources<MonthEventArgs> {
  eventTypes: readonly CalendarEventType[];
  events: CalendarEvent[];
  /** The shown month and year, which the calendar keeps up to date. */
  month: number;
  year: number;
  /** The day that is selected first. */
  day: number;
  showViewChanger: boolean;
  /** Is asked for the events of each month. It answers, now or later, with them and their types. */
  onRenderMonth:
    | ((
        element: JQuery,
        respond: (events?: CalendarEvent[], eventTypes?: readonly CalendarEventType[]) => void,
        args: { api: Calendar; month: number; year: number },
      ) => void)
    | null;
  /** The details of one event of the selected day: a pane of the accordion. */
  template: Template | null;
  /** The same as a row of the list for phones. */
  mobileTemplate: Template | null;
  upcomingEventDays: number;
  /** The event form. The id of each field names the event's field that it writes. A look at another month closes it. */
  modalTemplate: Template | null;
  /** The settings of the form's popover, in place of the calendar's own. */
  modalOptions?: Given<TooltipSettings>;
  /** The id of the context menu of events. */
  menuId: string | null;
  menuSelected: ((selected: JQuery.TriggeredEvent, item: JQuery, eventId: string) => void) | null;
  newEventDefaults: EventDraft;
  /** Hears the view changer, which then switches nothing by itself. */
  onChangeView: ((change: ViewChange) => void) | null;
  onSelected?: MonthViewSettings['onSelected'];
  showToday: boolean;
  hitbox: boolean;
  firstDayOfWeek?: number;
  weekViewSettings: Pick<
    WeekViewSettings,
    'firstDayOfWeek' | 'startHour' | 'endHour' | 'showAllDay' | 'showTimeLine'
  >;
  disable: DisableSettings;
  showEventLegend: boolean;
  dayLegend: readonly DayLegendItem[] | null;
  displayRange: DisplayRange;
  attributes?: AutomationAttributes;
}

export const CALENDAR_DEFAULTS: CalendarSettings = {
  eventTypes: [],
  events: [],
  locale: null,
  language: null,
  month: new Date().getMonth(),
  year: new Date().getFullYear(),
  day: new Date().getDate(),
  showViewChanger: true,
  onRenderMonth: null,
  template: null,
  mobileTemplate: null,
  upcomingEventDays: 14,
  modalTemplate: null,
  menuId: null,
  menuSelected: null,
  eventTooltip: 'overflow',
  iconTooltip: 'overflow',
  newEventDefaults: { title: 'NewEvent', subject: '', isAllDay: true, comments: '' },
  onChangeView: null,
  showToday: true,
  hitbox: false,
  weekViewSettings: { firstDayOfWeek: 0, startHour: 7, endHour: 19, showAllDay: true, showTimeLine: true },
  disable: DISABLE_DEFAULTS,
  showEventLegend: true,
  dayLegend: null,
  displayRange: DISPLAY_RANGE_DEFAULTS,
};
