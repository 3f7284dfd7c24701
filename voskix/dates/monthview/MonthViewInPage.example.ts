/*
 * Sets up an example of a month view inside a page, with week numbers and a legend that colours
 * Saturdays, and clicks the month-year button on opening so that the pane shows unfolded.
 */
import { example } from '../../examples/Example';
import { MONTHVIEW_DEFAULTS } from './MonthView';

export default example({
  about: 'A small month view within a page: it folds away, and its title opens lists of months and years.',
  control: 'monthview',
  defaults: MONTHVIEW_DEFAULTS,
  events: 'selected monthrendered monthviewexpanded monthviewcollapsed',
  settings: (data) => ({
    inPage: true,
    showWeekNumber: true,
    showLegend: true,
    legend: [{ name: data.text('On call'), color: 'amber05', dayOfWeek: [6] }],
  }),
  open: (_view, host) => host.find('.btn-monthyear-pane')[0]?.click(),
  draw: () => '<div class="monthview"></div>',
});
