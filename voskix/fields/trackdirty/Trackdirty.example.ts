/*
 * Describes an example with one text field that is tracked for changes, and whose opening step
 * edits it.
 */
import { example } from '../../examples/Example';
import './Trackdirty';

export default example({
  about: 'Marks a field whose value differs from the one that it began with.',
  control: 'trackdirty',
  events: 'dirty pristine afterresetdirty',
  draw: () => `
    <div class="field">
      <label for="meter-reading">Meter reading</label>
      <input type="text" id="meter-reading" class="host" value="18240" inputmode="numeric" data-trackdirty="true">
    </div>`,
  // Raises 18240 to 18252. Setting a value by script fires no event, so the change has to be
  // triggered.
  open: (_control, host) => host.val(Number(host.val()) + 12).trigger('change'),
});
