/*
 * Describes the popover for the examples, with the defaults that it shares with the tooltip. A
 * click opens it below its button.
 */
import { example } from '../../examples/Example';
import { TOOLTIP_DEFAULTS } from './Tooltip';

export default example({
  about: 'A panel beside its trigger that stays until it is dismissed.',
  control: 'popover',
  defaults: TOOLTIP_DEFAULTS,
  choices: { placement: ['top', 'right', 'bottom', 'left'] },
  // `content` is the id of the hidden element that `draw` puts beside the button, so the two must
  // agree.
  settings: (data) => ({
    content: '#site-access',
    title: data.markup('Access to the site'),
    trigger: 'click',
    placement: 'bottom' as const,
    closebutton: true,
  }),
  events: 'beforeshow show aftershow hide',
  draw: () => `<button type="button" class="btn-secondary">Site access</button>
    <div id="site-access" class="hidden">
      <p>Report at gate 2. Helmet and ear protection are required in the pump hall.</p>
      <p><a href="#call">Call the gatehouse</a></p>
    </div>`,
  open: (popover) => popover.show(),
});
