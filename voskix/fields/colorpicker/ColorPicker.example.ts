/*
 * Describes a demonstration of the colour picker on a field that starts with #2578A9, takes its
 * text for no colour from the example data, and opens through `toggleList`.
 */
import { example } from '../../examples/Example';
import { COLORPICKER_DEFAULTS } from './ColorPicker';

export default example({
  about: 'A field for a colour, typed as digits or chosen from a grid of swatches.',
  control: 'colorpicker',
  defaults: COLORPICKER_DEFAULTS,
  settings: (data) => ({ clearableText: data.text('No marking') }),
  events: 'change listclosed',
  draw: () => `
    <div class="field">
      <label for="cable-marking">Cable marking</label>
      <input id="cable-marking" class="colorpicker host" value="#2578A9">
    </div>`,
  open: (picker) => picker.toggleList(),
  stays: ['[value]'],
});
