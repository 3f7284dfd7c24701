/*
 * Builds a demo in which a click places a note beside its button, flipping it to a roomier side if
 * it sticks out and nudging it if it still does.
 */
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { example } from '../../examples/Example';
import { DEFAULT_PLACE_SETTINGS } from './Place';

export default example({
  about: 'Puts a floating element beside another one and keeps it on the screen.',
  control: 'place',
  defaults: DEFAULT_PLACE_SETTINGS,
  choices: { placement: ['top', 'left', 'right', 'bottom'] },
  events: 'beforeplace afterplace',
  draw() {
    const note = $('<p class="host floating">Beside the button, wherever that is</p>');
    const button = $('<button type="button" class="btn-secondary">Place it here</button>');
    button.on('click', () => {
      const place = controlOf(note, 'place');
      const { placement } = place?.settings ?? {};
      // Below or above the button, y is the gap of 8 pixels; to its left or right, it shifts the
      // centred note down.
      place?.place({ parent: button, placement: placement ?? null, y: 8, strategies: ['flip', 'nudge'] });
    });
    return $('<div>').append(button, note);
  },
});
