/*
 * Checks on a detached element that ScrollAction follows the direction of scrolling.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { ScrollAction } from './ScrollAction';

test('marks the targets only while the position grows, and until the end', () => {
  const target = $('<p class="js-scroll-target">').appendTo('body');
  const action = new ScrollAction($('<div>'));
  const isMarkedAt = (top: number) => {
    action.element.scrollTop(top).trigger('scroll');
    return target.hasClass('scrolled-down');
  };
  // The start is 0: 40 grows, a second 40 does not, 60 grows, 10 falls, and 20 grows again.
  expect([40, 40, 60, 10, 20].map(isMarkedAt)).toEqual([true, false, true, false, true]);
  action.destroy();
  expect(isMarkedAt(90)).toBe(false);
});
