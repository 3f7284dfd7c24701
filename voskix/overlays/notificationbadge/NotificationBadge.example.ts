/*
 * Shows the badge on a plain button, with its positions and colours to choose from; being no icon
 * button, it gets the dot after its text.
 */
import { example } from '../../examples/Example';
import {
  NOTIFICATION_BADGE_COLOR_OPTIONS,
  NOTIFICATION_BADGE_DEFAULTS,
  NOTIFICATION_BADGE_POSITION_OPTIONS,
} from './NotificationBadge';

export default example({
  about: 'A coloured dot on a button or header: something here needs attention.',
  control: 'notificationbadge',
  defaults: NOTIFICATION_BADGE_DEFAULTS,
  choices: { position: NOTIFICATION_BADGE_POSITION_OPTIONS, color: NOTIFICATION_BADGE_COLOR_OPTIONS },
  draw: () => '<button type="button" class="btn-secondary">Messages</button>',
});
