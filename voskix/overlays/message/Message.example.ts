/*
 * Describes the message control for the examples, with a title, a question and two buttons. The
 * drawn paragraph is only a note, as the message lies above the page.
 */
import $ from 'jquery';
import { example } from '../../examples/Example';
import { MESSAGE_DEFAULTS, MESSAGE_STATUSES, Message } from './Message';

export default example({
  about: 'A short message or question in a dialog.',
  control: 'message',
  defaults: MESSAGE_DEFAULTS,
  choices: { status: ['', ...MESSAGE_STATUSES] },
  settings: (data) => ({
    title: data.markup('Complete the job'),
    message: data.markup('<b>Two time reports</b> are pending. Submit them and go on?'),
    status: 'alert',
    showCloseBtn: true,
    buttons: [
      { text: data.text('Not now'), cssClass: 'btn-cancel' },
      { text: data.text('Submit'), isDefault: true },
    ],
  }),
  opensAtOnce: true,
  draw: () => '<p>The message opens at once.</p>',
  // Passes over the host: on an element other than the body, the message would borrow that as its
  // content.
  create: (_host, settings) => new Message($('body'), settings),
});
