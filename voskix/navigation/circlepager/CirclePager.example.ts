/*
 * Defines an example of the circlepager control in which five maintenance steps, one slide each,
 * sit inside a card, so that the controls have a footer to move into.
 */
import { example } from '../../examples/Example';
import '../cards/Cards.css';
import { CIRCLEPAGER_DEFAULTS } from './CirclePager';

const STEPS = {
  'Switch off': 'Lock the main switch, and keep the key with you.',
  Drain: 'Close both valves and let the housing run empty.',
  Open: 'Loosen the four bolts crosswise.',
  Replace: 'Fit the new seal dry. <a href="#CirclePager">Show the drawing</a>',
  Test: 'Fill, vent, and let the pump run for ten minutes.',
};

export default example({
  about:
    'Slides as a carousel, with a bullet for each view. Where the bullets do not fit, a page number leads.',
  control: 'circlepager',
  defaults: CIRCLEPAGER_DEFAULTS,
  settings: { showArrows: true, footerContainment: true },
  // Has an effect only once the carousel is active, because `show` returns early before that.
  open: (carousel) => carousel.next(),
  // With one slide in a view, `data-button-text` becomes the bullet's text.
  draw: () => `
    <div class="card"><div class="card-content">
      <div class="circlepager host"><div class="slides">
        ${Object.entries(STEPS)
          .map(
            ([name, text]) =>
              `<div class="slide" data-button-text="${name}"><h2>${name}</h2><p>${text}</p></div>`,
          )
          .join('')}
      </div></div>
    </div></div>`,
});
