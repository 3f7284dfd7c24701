/*
 * Sets up the notification's example: `draw` gives the host a header, and `create` builds the bar
 * that goes below it.
 */
import { example } from '../../examples/Example';
import { NOTIFICATION_DEFAULTS, Notification, notificationTypes } from './Notification';

export default example({
  about: 'A bar under the header, with a message that stays until it is closed.',
  control: 'notification',
  defaults: NOTIFICATION_DEFAULTS,
  choices: { type: notificationTypes },
  // The longer selector keeps the bar from settling under a header outside the stage.
  settings: (data) => ({
    parent: '.stage .header',
    message: data.markup('The visit at <b>Harbour Bakery</b> has moved to 14:30.'),
    link: data.url('#order-4711'),
    linkText: data.text('Show the order'),
  }),
  opensAtOnce: true,
  draw: () => '<div><div class="header"><div class="title">Agenda</div></div></div>',
  create: (host, settings) => new Notification(host, settings),
});
