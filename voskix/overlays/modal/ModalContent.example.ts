/*
 * Supplies the settings for a dialog built from markup, with no trigger element.
 */
import { example } from '../../examples/Example';
import { MODAL_DEFAULTS } from './Modal';

export default example({
  about: 'A dialog that is built around given content, opens by itself and ends when it closes.',
  control: 'modal',
  defaults: MODAL_DEFAULTS,
  // The button has no `click` callback, so pressing it simply closes the dialog.
  settings: (data) => ({
    title: data.markup('Safety notes for <b>pump hall 2</b>'),
    content: data.markup(
      '<p>Lock out the main switch before you open the housing.</p><p>The floor may be oily.</p>',
    ),
    icon: 'alert',
    iconClass: 'alert',
    showCloseBtn: true,
    buttons: [{ text: data.text('Understood'), isDefault: true }],
  }),
  opensAtOnce: true,
  draw: () => '<p>The dialog opens at once.</p>',
  // The dialog is moved into the body, so removing the drawn paragraph would not remove it.
  end: (modal) => modal.destroy(),
  stays: ['.modal'],
});
