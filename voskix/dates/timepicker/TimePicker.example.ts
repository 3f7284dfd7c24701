/*
 * Describes the time picker as an example, with its defaults, the formats to try, and a field
 * whose `timepicker` class matches the control's selector.
 */
import { example } from '../../examples/Example';
import { TIMEPICKER_DEFAULTS } from './TimePicker';

export default example({
  about: 'A field for a time of the day, typed or chosen from lists.',
  control: 'timepicker',
  defaults: TIMEPICKER_DEFAULTS(),
  choices: { timeFormat: [undefined, 'HH:mm', 'h:mm a', 'h:mm:ss a'] },
  events: 'change',
  open: (picker) => picker.openTimePopup(),
  draw: () => `
    <div class="field">
      <label for="arrived-at">Arrived on site</label>
      <input id="arrived-at" class="timepicker host" value="8:35 AM">
    </div>`,
});
