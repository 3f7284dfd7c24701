/*
 * Describes a demonstration of the clear button on a filled text field, with the button reachable
 * by Tab, which it is not by default.
 */
import { example } from '../../examples/Example';
import { CLEARABLE_DEFAULTS } from './Clearable';

export default example({
  about: 'A button in a text field that empties it.',
  control: 'clearable',
  defaults: CLEARABLE_DEFAULTS,
  settings: { tabbable: true },
  events: 'change cleared',
  draw: () => `
    <div class="field">
      <label for="serial-number">Serial number</label>
      <input type="text" id="serial-number" class="host" value="HP-2291-0457" autocomplete="off">
    </div>`,
});
