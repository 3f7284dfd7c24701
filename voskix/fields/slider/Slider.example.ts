/*
 * Describes the slider's example: the settings it starts with, the events it names and the markup
 * it is drawn into, where the class slider matches the control's selector.
 */
import { example } from '../../examples/Example';
import { SLIDER_DEFAULTS } from './Slider';

export default example({
  about: 'Picks a value on a track, whose ticks can name and colour its grades.',
  control: 'slider',
  defaults: SLIDER_DEFAULTS,
  // The step of 25 equals the distance between the ticks, so each stop has a colour, while only 0,
  // 50 and 100 have a description.
  settings: (data) => ({
    value: 75,
    step: 25,
    sliderBox: true,
    ticks: [
      { value: 0, description: data.markup('Worn'), color: 'very-poor' },
      { value: 25, color: 'poor' },
      { value: 50, description: data.markup('Fair'), color: 'adequate' },
      { value: 75, color: 'very-good' },
      { value: 100, description: data.markup('New'), color: 'superior' },
    ],
  }),
  events: 'change slidestart slidestop',
  draw: () => `
    <div class="field">
      <label for="belt">Condition of the belt</label>
      <input id="belt" class="slider host" type="range">
    </div>`,
  stays: ['[value]'],
});
