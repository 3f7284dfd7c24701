/*
 * Describes the toast for the examples, with settings that show a link in the message and a
 * container that can be dragged.
 */
import { example } from '../../examples/Example';
import { TOAST_DEFAULTS, TOAST_POSITIONS } from './Toast';

export default example({
  about: 'A short message in a corner of the page, which goes by itself.',
  control: 'toast',
  defaults: TOAST_DEFAULTS,
  choices: { position: TOAST_POSITIONS },
  settings: (data) => ({
    title: data.text('Signature uploaded'),
    message: data.markup('The report of <a href="#order">order 80001234</a> is complete.'),
    allowLink: true,
    position: 'bottom right' as const,
    draggable: true,
  }),
  events: 'settingschanged',
  draw: () => '<p>Hold a toast to keep it. Escape closes the oldest one.</p>',
  // `show` adds a toast to those that are there, and replaces none.
  open: (toast) => toast.show(),
});
