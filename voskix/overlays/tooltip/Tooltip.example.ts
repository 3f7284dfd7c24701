/*
 * Describes a tooltip example as data: its defaults, choices and events, the button to draw, and
 * the call that opens it.
 */
import { example } from '../../examples/Example';
import { TOOLTIP_DEFAULTS, TOOLTIP_TRIGGER_METHODS } from './Tooltip';

export default example({
  about: 'A short explanation beside a control, on hover, keyboard focus or a long press.',
  control: 'tooltip',
  defaults: TOOLTIP_DEFAULTS,
  choices: { placement: ['top', 'right', 'bottom', 'left'], trigger: TOOLTIP_TRIGGER_METHODS },
  settings: (data) => ({
    content: data.markup('Sends <b>3 reports</b> that wait on this device'),
    placement: 'bottom' as const,
  }),
  events: 'beforeshow show aftershow hide',
  // The button carries no title attribute, because the tooltip would take that title as its
  // content instead of the markup above.
  draw: () => '<button type="button" class="btn-secondary">Send now</button>',
  open: (tooltip) => tooltip.show(),
});
