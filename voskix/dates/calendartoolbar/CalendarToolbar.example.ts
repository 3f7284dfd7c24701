/*
 * Sets up a demo of the bar with the view changer and the month picker turned on, and names the
 * three events it raises.
 */
import { example } from '../../examples/Example';
import { CALENDARTOOLBAR_DEFAULTS, CalendarToolbar } from './CalendarToolbar';

export default example({
  about: 'The bar above a month or week view. It only announces what the user wants.',
  control: 'calendartoolbar',
  defaults: CALENDARTOOLBAR_DEFAULTS,
  settings: { showViewChanger: true, isMonthPicker: true },
  events: 'change-date change-prev change-next',
  create: (host, settings) => new CalendarToolbar(host, settings),
  draw: () => '<div class="calendar-toolbar"></div>',
});
