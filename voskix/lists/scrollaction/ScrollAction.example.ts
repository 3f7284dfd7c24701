/*
 * Shows the scrollaction control on a list of readings, whose heading gets the class while the
 * list is scrolled down.
 */
import $ from 'jquery';
import { example } from '../../examples/Example';
import './ScrollAction';

/**
 * Runs from "1 March: 4200 h" to "20 March: 4523 h".
 */
const READINGS = Array.from({ length: 20 }, (_, day) => `<li>${day + 1} March: ${4200 + day * 17} h</li>`);

export default example({
  about: 'Gives other elements a class while an area is scrolled down.',
  control: 'scrollaction',
  settings: { classToAdd: 'in-hand' },
  open: (_action, host) => host.scrollTop((host.scrollTop() ?? 0) + 200),
  draw: () => {
    const markup = $(`<div class="samples">
      <h2 class="js-scroll-target ui-section-header">Meter readings</h2>
      <ul class="host scrollable" tabindex="0" aria-label="Meter readings">${READINGS.join('')}</ul>
    </div>`);
    // The fixed height is what makes the list scroll.
    markup.find('.host').height(240);
    return markup;
  },
});
