/*
 * Sets up an example of a slider with two handles: `draw` gives its markup and `settings` its
 * options, and both handles show their values in tooltips from the start.
 */
import { example } from '../../examples/Example';
import { SLIDER_DEFAULTS } from './Slider';

export default example({
  about: 'A slider with two handles picks an interval.',
  control: 'slider',
  defaults: SLIDER_DEFAULTS,
  settings: (data) => ({
    range: true,
    min: 20,
    max: 90,
    value: [45, 70],
    tooltipContent: ['', data.text(' °C')],
    persistTooltip: true,
    showTooltipOnLoad: true,
  }),
  events: 'change',
  draw: () => `
    <div class="field">
      <label for="flow">Flow temperature</label>
      <input id="flow" class="slider host" type="range">
    </div>`,
  stays: ['[value]'],
});
