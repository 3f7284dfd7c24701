// The calendars with all that they need: what a bundle imports that wants no more of the library.
import './datepicker/DatePicker';
import './timepicker/TimePicker';

export { clock } from '../core/dates';
export { Calendar, type CalendarSettings } from './calendar/Calendar';
export type { DateChange } from './calendartoolbar/settings';
export type { CalendarEvent, CalendarEventType } from './events/CalendarEvent';
export { MonthView, type SelectedDayArgs } from './monthview/MonthView';
export { WEEKVIEW_DEFAULTS, type WeekRecord, WeekView } from './weekview/WeekView';
