/*
 * Checks that form cells mirror the focus and state of their inputs as classes, at build and after
 * later changes, and that they can show a message in place.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import '../../locale/english';
import '../../validation/plugins';
import { FormCompact } from './FormCompact';

test('cells show the focus and the state of their inputs, also when that changes', async () => {
  const host = $(`<div><form>
    <div class="column"><input></div><div class="columns"><input readonly></div>
    <div class="column"><input type="checkbox" disabled></div>
  </form></div>`)
    .appendTo('body')
    .formcompact();
  // Strips "column" or "columns" from the class, so just the state classes remain: "columns
  // is-readonly" becomes "is-readonly".
  const cells = () =>
    host
      .find('form > div')
      .map((_index, cell) => cell.className.replace(/columns? ?/, ''))
      .get();
  const [first, second] = host.find('input');
  first?.focus();
  expect(cells()).toEqual(['is-focused', 'is-readonly', '']);
  second?.focus();
  first?.setAttribute('disabled', '');
  second?.removeAttribute('readonly');
  // A MutationObserver reports after the current script has run, so the new classes have to be
  // waited for.
  await vi.waitFor(() => expect(cells()).toEqual(['is-disabled', 'is-focused', '']));
  // A jQuery collection is not an element.
  expect(() => new FormCompact(host)).toThrow('must be an instance of HTMLElement');
});

test('a cell shows what is wrong with its input', () => {
  const host = $(
    '<div><form><div class="columns"><label for="from">From</label><input id="from"></div></form></div>',
  );
  host.appendTo('body').formcompact().find('input').addMessage({ message: 'Required', inline: true });
  expect(host.find('.error-message').text()).toContain('Required');
});
