/*
 * Describes a button example: its defaults, its choices, the settings and markup to start from,
 * and an opening ripple that has no event and so starts in the middle.
 */
import { example } from '../../examples/Example';
import { BUTTON_DEFAULTS, buttonStyles, buttonTypes } from './Button';

export default example({
  about: 'A button with style, icon, label and badge from its settings.',
  control: 'button',
  defaults: BUTTON_DEFAULTS,
  choices: { style: buttonStyles, type: buttonTypes },
  settings: (data) => ({
    style: 'btn-primary',
    text: data.text('Send reports'),
    icon: 'icon-upload',
    notificationBadge: true,
    hitbox: true,
  }),
  draw: () => '<button type="button">Send</button>',
  open: (button) => button.createRipple(),
});
