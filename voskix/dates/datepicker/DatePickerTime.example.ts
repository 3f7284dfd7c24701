/*
 * Describes a demo of the field with `showTime` on, so its sample value carries a time behind the
 * date and its popup gains a time part.
 */
import { example } from '../../examples/Example';
import { DATEPICKER_DEFAULTS } from './DatePicker';

export default example({
  about: 'A field for a date with its time.',
  control: 'datepicker',
  defaults: DATEPICKER_DEFAULTS,
  settings: { showTime: true },
  events: 'change listclosed',
  open: (picker) => picker.openCalendar(),
  draw: () => `
    <div class="field">
      <label for="day">Work started</label>
      <input id="day" class="datepicker host" value="3/12/2026 8:35 AM">
    </div>`,
});
