/*
 * Describes the spinbox to the examples: its defaults, its event and a labelled field whose
 * attributes, 0 to 24, win over the default bounds.
 */
import { example } from '../../examples/Example';
import { SPINBOX_DEFAULTS } from './Spinbox';

export default example({
  about: 'A field for a whole number, with buttons and arrow keys that step it.',
  control: 'spinbox',
  defaults: SPINBOX_DEFAULTS,
  events: 'change',
  draw: () => `
    <div class="field">
      <label for="filters-used">Filters used</label>
      <input id="filters-used" class="spinbox host" inputmode="numeric" min="0" max="24" value="2">
    </div>`,
});
