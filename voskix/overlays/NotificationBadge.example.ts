/*
 * Describes an example of the badge on a plain button, with its defaults and the values that
 * position and color can take.
 */
import { example } from '../examples/Example';
import { NOTIFICATION_BADGE_DEFAULTS } from './NotificationBadge';

export default example({
  about: 'A coloured dot on a button or header: something here needs attention.',
  control: 'notificationbadge',
  defaults: NOTIFICATION_BADGE_DEFAULTS,
  choices: {
    position: ['upper-left', 'upper-right', 'lower-left', 'lower-right'],
    color: ['alert', 'warning', 'yield', 'complete', 'progress', 'caution'],
  },
  // Being neither tertiary nor an icon button, it gets the dot after its text.
  draw: () => '<button type="button" class="btn-secondary">Messages</button>',
});
