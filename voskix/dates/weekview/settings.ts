import type { AutomationAttributes } from '../../core/attributes';
import type { ViewChange } from '../calendartoolbar/settings';
import type { CultureSettings } from '../culture';
import type { CalendarEvent, CalendarEventType } from '../events/CalendarEvent';
import type { TooltipSources } from '../events/EventTooltips';
import type { DayLegendItem } from '../legend';
import type { WeekView } from './WeekView';

/** What "weekrendered" and `onChangeWeek` tell. */
export interface WeekRecord {
  isDayView: boolean;
  isStackedView: boolean;
  startDate: Date;
  endDate: Date;
  elem: JQuery;
  api: WeekView;
}
/** What "eventclick", "eventdblclick" and the tooltip functions get. */
export interface WeekEventArgs {
  settings: WeekViewSettings;
  event: CalendarEvent;
}

export interface WeekViewSettings extends CultureSettings, TooltipSources<WeekEventArgs> {
  eventTypes: readonly CalendarEventType[];
  /** The ids of the types whose events are not drawn. */
  filteredTypes: readonly string[];
  events: CalendarEvent[];
  firstDayOfWeek: number;
  /** The first and the last day. Without them the shown days stay; at first they are this week's. */
  startDate: Date | null;
  endDate: Date | null;
  showAllDay: boolean;
  showTimeLine: boolean;
  /** An event that lies wholly outside the hours is not drawn. */
  startHour: number;
  endHour: number;
  disable: { dayOfWeek?: readonly number[] };
  showToday: boolean;
  showViewChanger: boolean;
  hitbox: boolean;
  onChangeView: ((change: ViewChange) => void) | null;
  onChangeWeek: ((week: WeekRecord) => void) | null;
  /** Is asked for the events of each run of days. It answers, now or later, with them and perhaps their types. */
  onRenderWeek:
    | ((
        element: JQuery,
        respond: (events?: CalendarEvent[], eventTypes?: readonly CalendarEventType[]) => void,
        week: WeekRecord,
      ) => void)
    | null;
  /** Lists each day's events, in place of the table of hours. */
  stacked?: boolean;
  /** The stacked layout shows one day in a narrow window. */
  responsive?: boolean;
  showFooter?: boolean;
  borderless?: boolean;
  hideToolbar?: boolean;
  showLegend?: boolean;
  legend?: readonly DayLegendItem[] | null;
  attributes?: AutomationAttributes;
}

export const WEEKVIEW_DEFAULTS: WeekViewSettings = {
  eventTypes: [{ id: 'example', label: 'Example', color: 'emerald07', checked: true, click: () => {} }],
  filteredTypes: [],
  events: [],
  locale: null,
  language: null,
  firstDayOfWeek: 0,
  startDate: null,
  endDate: null,
  showAllDay: true,
  showTimeLine: true,
  startHour: 7,
  endHour: 19,
  disable: { dayOfWeek: [] },
  showToday: true,
  showViewChanger: true,
  hitbox: false,
  onChangeView: null,
  onChangeWeek: null,
  onRenderWeek: null,
  eventTooltip: 'overflow',
  iconTooltip: 'overflow',
};
