/*
 * Shows a row for a van's stock with one action at each side of its content. The control finds its
 * parts by the class names in this markup, so they have to stay as they are.
 */
import { createIcon } from '../../core/icons';
import { example } from '../../examples/Example';
import { SWIPE_CONTAINER_DEFAULTS } from './SwipeAction';

export default example({
  about: 'A row with an action at each side, which a swipe reaches.',
  control: 'swipeaction',
  defaults: SWIPE_CONTAINER_DEFAULTS,
  choices: { swipeType: ['reveal', 'continuous'] },
  events: 'click',
  stays: ['[tabindex]', '[aria-hidden]'],
  // The row rests at 85, the width of the left area; 85 more brings the right button into sight.
  open: (row) => row.container.scrollLeft(170),
  draw: () => `
    <div class="swipe-action">
      <div class="swipe-container">
        <div class="swipe-action-left">
          <button type="button" class="btn-swipe-action-left">${createIcon('cart')}Reserve</button>
        </div>
        <div class="swipe-element">
          <div><p>Shaft seal</p><p class="note">Van, shelf 2</p></div>
          <a href="#SwipeAction">Details</a>
        </div>
        <div class="swipe-action-right">
          <button type="button" class="btn-swipe-action-right">${createIcon('delete')}Remove</button>
        </div>
      </div>
    </div>`,
});
