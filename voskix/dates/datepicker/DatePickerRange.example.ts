/*
 * Describes a demo of the field in range mode, whose settings come from a function because the
 * legend entry takes its name from `data`, and whose sample value holds both days.
 */
import { example } from '../../examples/Example';
import { DATEPICKER_DEFAULTS } from './DatePicker';

export default example({
  about: 'A field for a range of days, which two picks make.',
  control: 'datepicker',
  defaults: DATEPICKER_DEFAULTS,
  settings: (data) => ({
    range: { useRange: true },
    showLegend: true,
    legend: [{ name: data.text('On call'), color: 'amber06', dayOfWeek: [6] }],
  }),
  events: 'change listclosed',
  open: (picker) => picker.openCalendar(),
  draw: () => `
    <div class="field">
      <label for="day">Shutdown of the plant</label>
      <input id="day" class="datepicker host" value="3/10/2026 - 3/18/2026">
    </div>`,
});
