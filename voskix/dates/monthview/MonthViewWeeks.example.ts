/*
 * Sets up an example whose `displayRange` makes the view show whole weeks across several months,
 * with the months' names abbreviated.
 */
import { example } from '../../examples/Example';
import { MONTHVIEW_DEFAULTS } from './MonthView';

export default example({
  about: 'A run of weeks in place of one month, such as the time of a maintenance contract.',
  control: 'monthview',
  defaults: MONTHVIEW_DEFAULTS,
  events: 'selected rangerendered',
  settings: { displayRange: { start: '2026-09-16', end: '2026-11-03', months: { showAbbr: true } } },
  draw: () => '<div class="monthview"></div>',
});
