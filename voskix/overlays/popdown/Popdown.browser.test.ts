/*
 * Drives the popdown with real keys, clicks and window sizes, because its focus moves and its
 * layout need a true browser. popdownOf builds the page and the control, and opened brings the
 * panel to the state in which its closing listeners are bound. The tests then compare what is
 * open, which id has the focus, or where the boxes lie.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import '../message/Message';
import { Popdown, type PopdownSettings } from './Popdown';

/**
 * The panel needs no name, since setup() takes the .popdown that follows the trigger. The Next
 * button is where Tab leads out, and the paragraph is far enough below to be clicked beside the
 * open panel.
 */
function popdownOf(settings?: Given<PopdownSettings>) {
  $('body').append(`<main><button id="trigger">Meter</button>
    <div class="popdown"><input id="first"><input id="last"></div>
    <button id="next">Next</button><p style="margin-top: 300px">Elsewhere</p></main>`);
  return new Popdown($('#trigger'), settings);
}
/**
 * While isAnimating is true, open() and close() return without doing anything, so a key that comes
 * too early would be lost.
 */
const settled = (popdown: Popdown) => expect.poll(() => popdown.isAnimating).toBe(false);
/**
 * Enter on the focused button becomes a click, which toggles the panel. The second wait matters:
 * bindDismissal() runs just before isAnimating turns false, and without it neither Escape nor Tab
 * nor a click elsewhere is heard.
 */
async function opened(popdown: Popdown): Promise<void> {
  await settled(popdown);
  popdown.trigger[0]?.focus();
  await userEvent.keyboard('{Enter}');
  await settled(popdown);
}
const boxOf = (element: JQuery) => (element[0] as HTMLElement).getBoundingClientRect();
afterEach(() => void $('main').destroy().remove());

// The columns are name, settings, keys, whether the panel stays open, and the focused id. With
// autoFocus and the trap, the first Tab goes from first to last, and the second is caught there
// and goes on to next. In the last row the trap's end is #first and its callback is empty, so the
// focus stays.
test.each<[string, Given<PopdownSettings>, string, boolean, string]>([
  ['Escape in the panel', { autoFocus: true }, '{Escape}', false, 'trigger'],
  ['Escape on the trigger', {}, '{Escape}', false, 'trigger'],
  ['Tab inside', {}, '{Tab}{Tab}', true, 'last'],
  ['Tab out of the panel', {}, '{Tab}{Tab}{Tab}', false, 'next'],
  ['Tab at the trapped end', { autoFocus: true, firstLastTab: true }, '{Tab}{Tab}', false, 'next'],
  [
    'Shift+Tab at the trapped start',
    { autoFocus: true, firstLastTab: true },
    '{Shift>}{Tab}{/Shift}',
    false,
    'trigger',
  ],
  [
    'Tab at an end of the caller',
    { autoFocus: true, firstLastTab: { last: '#first', callback: () => {} } },
    '{Tab}',
    true,
    'first',
  ],
])('%s', async (_name, settings, keys, isOpen, focused) => {
  const popdown = popdownOf(settings);
  await opened(popdown);
  await userEvent.keyboard(keys);
  // Polled because the check after Tab waits for a timer, so that the focus has moved by then.
  await expect.poll(() => [popdown.isOpen(), document.activeElement?.id]).toEqual([isOpen, focused]);
});

test.each([false, true])('a click elsewhere, with keepOpen %s', async (keepOpen) => {
  const popdown = popdownOf({ keepOpen });
  await opened(popdown);
  await userEvent.click($('#last')[0] as HTMLElement);
  expect(popdown.isOpen()).toBe(true);
  await userEvent.click($('main p')[0] as HTMLElement);
  expect(popdown.trigger.attr('aria-expanded')).toBe(String(keepOpen));
});

test('at the edges it stays in the window, and its arrow points at the trigger or goes', async () => {
  await page.viewport(600, 500);
  const popdown = popdownOf();
  popdown.trigger.css({ position: 'fixed', top: 0, right: 20 });
  popdown.open();
  const middle = (element: JQuery) => (boxOf(element).left + boxOf(element).right) / 2;
  // 598 is the window's 600 less the margin of 2 at the right.
  expect(boxOf(popdown.popdown).right).toBeCloseTo(598, 0);
  expect(Math.abs(middle(popdown.arrow) - middle(popdown.trigger))).toBeLessThan(2);
  // Too little room is left below, so the panel moves up to end at 500 and covers its trigger,
  // where an arrow would point at nothing.
  popdown.trigger.css({ top: 460 });
  popdown.position();
  expect([boxOf(popdown.popdown).bottom, popdown.arrow.is(':visible')]).toEqual([500, false]);
});

test('one that is higher than its room leaves its trigger free, and scrolls as a whole', async () => {
  await page.viewport(390, 500);
  const popdown = popdownOf();
  popdown.popdown.find('input').css('height', 400);
  popdown.open();
  // position() clears the max-height while it measures, so it has to note the scroll offset before
  // and set it again after.
  popdown.popdown.scrollTop(200);
  popdown.position();
  const { top, bottom } = boxOf(popdown.popdown);
  expect([top > boxOf(popdown.trigger).bottom, bottom, popdown.popdown.scrollTop()]).toEqual([
    true,
    500,
    200,
  ]);
});

test('a question that was asked from it leaves it open, and gives the focus back', async () => {
  const popdown = popdownOf({ autoFocus: true });
  await opened(popdown);
  $('body').message({ buttons: [{ text: 'No' }, { text: 'Yes', id: 'yes', isDefault: true }] });
  await expect.poll(() => document.activeElement?.id).toBe('yes');
  // Each Tab makes the popdown check its focus. An element in a .modal that does not hold the
  // trigger counts as within reach.
  await userEvent.keyboard('{Tab}{Tab}');
  await userEvent.click($('#yes')[0] as HTMLElement);
  await expect.poll(() => [popdown.isOpen(), document.activeElement?.id]).toEqual([true, 'first']);
});
