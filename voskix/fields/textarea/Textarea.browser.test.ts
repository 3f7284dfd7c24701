/*
 * Tests the field in a real browser, because its growth rests on measured heights. The counter and
 * the printed copy are read from the elements that the control adds after the field.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../../locale/english';
import './Textarea';

afterEach(() => void $('body').empty());

test('counts what is left, takes no more, and keeps the text for printing', async () => {
  const field = $('<textarea aria-describedby="hint">ab</textarea>')
    .appendTo('body')
    .textarea({ maxLength: 5 });
  const counter = $('.textarea-wordcount');
  expect([counter.text(), field.attr('aria-describedby')]).toEqual([
    'Characters left: 3',
    `hint ${counter.attr('id')}`,
  ]);
  await userEvent.fill(field[0] as HTMLElement, '<b>cdef');
  // Five of the seven characters fit, and the printed copy shows the tag among them as plain text.
  expect([counter.text(), $('.textarea-print').text()]).toEqual(['No more than 5 characters', '<b>cd']);
  // Without the printed copy, the counter is the only span beside the field. Five characters of
  // nine leave four.
  field.textarea({ maxLength: 9, charRemainingText: '{0} to go', printable: false });
  expect(field.siblings('span').text()).toBe('4 to go');
});

test('grows and shrinks with its text, between its start height and its greatest', () => {
  const field = $('<textarea rows="1" style="line-height: 20px; padding: 4px; border: 1px solid">').appendTo(
    'body',
  );
  field.data('autogrow-start-height', 45).textarea({ autoGrow: true, autoGrowMaxHeight: 120 });
  // A text of n lines needs 20n pixels and 10 more for padding and border: 30 is raised to 45, 90
  // and 70 stay, and 190 is cut to 120.
  const heights = [1, 4, 9, 3].map((lines) =>
    field
      .val('\n'.repeat(lines - 1))
      .trigger('input')
      .outerHeight(),
  );
  expect(heights).toEqual([45, 90, 120, 70]);
});

test('grows when its pane opens', async () => {
  const pane = $('<div hidden><textarea rows="2"></textarea></div>').appendTo('body');
  // The hidden field has no height to measure, so it can grow only once the pane is shown.
  const field = pane.children('textarea').val('\n'.repeat(11)).textarea({ autoGrow: true });
  const [area] = field as unknown as [HTMLElement];
  pane.prop('hidden', false);
  await expect.poll(() => area.scrollHeight - area.clientHeight).toBe(0);
});
