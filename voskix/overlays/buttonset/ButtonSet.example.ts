/*
 * Describes an example of a button set that starts from an empty div and makes its row from a list
 * mixing styles, types, icons and a disabled button. Entries without a style take the button's
 * default.
 */
import { example } from '../../examples/Example';
import { BUTTONSET_DEFAULTS, BUTTONSET_STYLES } from './ButtonSet';

export default example({
  about: 'A row of buttons, made from a list of their settings.',
  control: 'buttonset',
  defaults: BUTTONSET_DEFAULTS,
  choices: { style: BUTTONSET_STYLES },
  settings: (data) => ({
    buttons: [
      { text: data.text('Start work'), style: 'btn-primary' },
      { text: data.text('Defer') },
      { text: data.text('Reject'), style: 'btn-destructive' },
      { text: data.text('Close job'), disabled: true },
      { text: data.text('Add a note'), style: 'btn-tertiary', icon: 'icon-notes' },
      { text: data.text('Warehouse'), type: 'btn-menu' },
      {
        text: data.text('Billable'),
        type: 'btn-toggle',
        toggleOnIcon: 'icon-check',
        toggleOffIcon: 'icon-close',
      },
      { text: data.text('Favourite'), type: 'icon-favorite', audible: true },
      { text: data.text('Call'), type: 'btn-icon', icon: 'icon-phone' },
      { type: 'btn-actions' },
    ],
  }),
  draw: () => '<div></div>',
  // Index 6, counted from zero, is the "Billable" toggle, so it is the one that gets flipped to
  // pressed.
  open: (set) => set.at(6)?.toggle(),
});
