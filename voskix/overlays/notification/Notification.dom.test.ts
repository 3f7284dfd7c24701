/*
 * Builds bars in a bare page and reads their texts in document order. A new bar goes directly
 * behind the header, or first into its host, so the newest message is read first.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../../locale/english';
import { notificationManager } from '../../page/notificationManager';
import { Notification } from './Notification';

const shown = (): string[] => Array.from($('.notification-text'), (text) => text.textContent);
afterEach(() => {
  // Closing comes before the emptying, since the manager's list would outlive the elements.
  notificationManager.closeAll();
  $('body').empty();
});

test('several bars stand under the header, and close one by one', () => {
  $('body').html('<div class="header"></div>');
  for (const id of ['a', 'b', 'c']) new Notification(document.body, { id, message: id });
  expect(shown()).toEqual(['c', 'b', 'a']);
  notificationManager.closeById('b');
  $('.notification-close').first().trigger('click');
  // Of c, b and a, the manager took b and the first close button c.
  expect([shown(), notificationManager.notifications.length]).toEqual([['a'], 1]);
});

test('in an action panel the bar is the first of the body', () => {
  $('body').html(
    '<div class="contextual-action-panel"><div class="modal-body-wrapper"><p></p><form></form></div></div>',
  );
  new Notification(document.body, { parent: 'form', message: 'Saved' });
  expect($('.modal-body-wrapper > :first-child').is('.notification')).toBe(true);
});

test('each call of the plugin brings a bar', () => {
  for (const message of ['a', 'b']) $('body').notification({ message });
  expect(shown()).toEqual(['b', 'a']);
});
