/*
 * Describes the action sheet for the examples: its defaults, choices and events, three actions
 * with icons, and a tray with its own marked-up text.
 */
import { example } from '../../examples/Example';
import { ACTION_SHEET_DEFAULTS, DISPLAY_AS_ACTION_SHEET_OPTIONS } from './ActionSheet';

export default example({
  about: 'A few actions for a button: a sheet from below on a phone, a popup menu on wider screens.',
  control: 'actionsheet',
  defaults: ACTION_SHEET_DEFAULTS,
  choices: { displayAsActionSheet: DISPLAY_AS_ACTION_SHEET_OPTIONS },
  settings: ({ text, markup }) => ({
    actions: [
      { icon: 'phone', text: text('Call the customer') },
      { icon: 'mail', text: text('Send the arrival time') },
      { icon: 'map-pin', text: text('Show the route') },
    ],
    tray: true,
    trayOpts: { icon: 'map-pin', text: markup('Harbour plant, <b>gate 2</b>') },
  }),
  events: 'selected close cancelled',
  // Clicks the trigger, as its click handler also raises the tray, which `open()` alone does not
  // do.
  open: (_sheet, host) => host[0]?.click(),
  draw: () => '<button type="button" class="btn-secondary"><span>Contact</span></button>',
});
