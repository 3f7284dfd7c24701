/*
 * Describes the week view for the examples: sample events, a week from Monday with Sundays
 * disabled, and the bare element that the control is built on.
 */
import { example } from '../../examples/Example';
import { sampleJobs } from '../events/sampleJobs';
import { WEEKVIEW_DEFAULTS } from './WeekView';

export default example({
  about: 'The events of a week or a day in a table of hours.',
  control: 'weekview',
  defaults: WEEKVIEW_DEFAULTS,
  events: 'weekrendered eventclick eventdblclick',
  settings: (data) => ({
    ...sampleJobs(data),
    firstDayOfWeek: 1,
    showViewChanger: false,
    disable: { dayOfWeek: [0] },
  }),
  draw: () => '<div class="week-view"></div>',
});
