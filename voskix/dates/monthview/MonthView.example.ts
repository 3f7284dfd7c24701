/*
 * Describes the month view for the examples: its defaults, the choices to try, the events to
 * watch, and the markup it starts from.
 */
import { example } from '../../examples/Example';
import { MONTHVIEW_DEFAULTS } from './MonthView';

export default example({
  about: 'The days of a month as a grid from which one is picked, with days that are disabled or coloured.',
  control: 'monthview',
  defaults: MONTHVIEW_DEFAULTS,
  choices: { headerStyle: ['full', 'simple'], firstDayOfWeek: [null, 1, 6] },
  events: 'selected monthrendered',
  // Month 4 is May, as months count from 0, so both holiday dates fall in the month shown.
  settings: (data) => ({
    year: 2026,
    month: 4,
    day: 12,
    firstDayOfWeek: 1,
    showLegend: true,
    disable: { dayOfWeek: [0] },
    legend: [
      { name: data.text('Public holiday'), color: 'azure06', dates: ['2026-05-04', '2026-05-25'] },
      { name: data.text('On call'), color: 'amber05', dayOfWeek: [6] },
    ],
  }),
  draw: () => '<div class="monthview"></div>',
});
