/*
 * Describes the popdown for the examples: its markup, its settings and how to open it.
 */
import { example } from '../../examples/Example';
import { POPDOWN_DEFAULTS } from './Popdown';

export default example({
  about: 'A panel with fields or any other content, under the button that opens it.',
  control: 'popdown',
  defaults: POPDOWN_DEFAULTS,
  settings: { autoFocus: true },
  // The panel directly follows the button, which is how setup() finds it without data-popdown;
  // autoFocus then goes to the hours field.
  draw: () => `<button type="button" class="btn-secondary">Meter reading</button>
    <div class="popdown">
      <div class="field"><label for="popdown-hours">Operating hours</label><input id="popdown-hours" value="18250"></div>
      <label class="check"><input type="checkbox">The meter was replaced</label>
    </div>`,
  open: (popdown) => popdown.open(),
});
