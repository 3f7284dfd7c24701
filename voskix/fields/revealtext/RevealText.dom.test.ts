/*
 * Drives one password field through its label and keyboard, reading type, class and label text
 * together after each event.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import '../../locale/english';
import './RevealText';

test('the label and Ctrl with Alt show and hide the text, AltGr does not', () => {
  const field = $('<input>').appendTo('body').revealText();
  const label = field.next('.input-hideshow-text');
  const state = () => `${field.attr('type')} ${field.attr('class')} ${label.text()}`;
  const [hidden, shown] = ['password input-hide-text Show', 'text input-show-text Hide'];
  // The steps build on each other, so their order matters: each starts from the state that the
  // last one left. AltGr also reports Ctrl as held, and only its key name tells it apart.
  const steps: [JQuery, string, object, string][] = [
    [field, 'keydown', { key: 'AltGraph', which: 18, ctrlKey: true }, hidden],
    [field, 'keydown', { key: 'Alt', ctrlKey: true }, shown],
    [label, 'click', {}, hidden],
    [label, 'keydown', { key: ' ' }, shown],
  ];
  for (const [target, type, keys, expected] of steps) {
    target.trigger($.Event(type, keys));
    expect(state()).toBe(expected);
  }
  expect($('<input type="password">').revealText({ initialState: 'show' }).attr('type')).toBe('text');
});
