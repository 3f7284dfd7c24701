/*
 * Describes a demo of the single-date field, with one weekday disabled and the settings on that
 * let keys write today or step the date by a day.
 */
import { example } from '../../examples/Example';
import { DATEPICKER_DEFAULTS } from './DatePicker';

export default example({
  about: 'A field for a date, typed or picked from a month.',
  control: 'datepicker',
  defaults: DATEPICKER_DEFAULTS,
  settings: {
    placeholder: true,
    disable: { dayOfWeek: [0] },
    todayWithKeyboard: true,
    incrementWithKeyboard: true,
  },
  events: 'change listclosed',
  open: (picker) => picker.openCalendar(),
  draw: () => `
    <div class="field">
      <label for="day">Next service</label>
      <input id="day" class="datepicker host" value="3/12/2026">
    </div>`,
});
