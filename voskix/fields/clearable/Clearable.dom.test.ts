/*
 * Checks that the clear button empties its field by click and by keys, both as an icon and as a
 * real button, and that a read-only field keeps its text unless it has the class
 * `is-not-editable`.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import '../../locale/english';
import './Clearable';

test.each([
  [false, 'svg[tabindex="-1"]', $.Event('click')],
  [true, 'button[tabindex="0"]', $.Event('keydown', { key: 'Enter' })],
  [true, 'button.btn-icon', $.Event('keydown', { key: 'Backspace', altKey: true })],
])('tabbable %s: the %s empties the field, focuses it and says so', (tabbable, selector, event) => {
  const field = $('<input value="pump">').appendTo($('<div>').appendTo('body'));
  // The second call updates the control that the first one made, and the next line wants exactly
  // one button beside the field.
  const button = field.clearable().clearable({ tabbable }).xButton ?? $();
  expect(field.siblings().get()).toEqual(button.filter(`${selector}.close:not(.is-empty)`).get());
  const heard: string[] = [];
  field.on('change cleared contents-checked', ({ type }) => void heard.push(type));
  button.trigger(event);
  // The control has listened to `change` before the test does and checks the contents inside it,
  // so `contents-checked` is heard ahead of the `change` that caused it.
  expect(heard).toEqual(['contents-checked', 'change', 'cleared', 'contents-checked']);
  expect([field.val(), field.is(':focus'), button.hasClass('is-empty')]).toEqual(['', true, true]);
  field.val('v').trigger('keyup');
  expect(button.hasClass('is-empty')).toBe(false);
});

test.each([
  ['', 'pump'],
  ['is-not-editable', ''],
])('a read-only field of the class "%s" is left with "%s"', (name, text) => {
  const field = $('<input value="pump" readonly>').addClass(name).appendTo('body').clearable();
  field.xButton?.trigger('click');
  expect(field.val()).toBe(text);
});
