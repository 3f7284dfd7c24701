/*
 * Tests both kinds of swipe on a row with a button at each side, without real scrolling or
 * fingers. `row` builds the control and returns functions that send touches and scroll positions,
 * and a list of the buttons pressed. The tests compare that list, since an action must run once
 * although a touch and a scroll can both ask for it.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { SwipeAction } from './SwipeAction';

function row(swipeType: string) {
  const area = (side: string) =>
    `<div class="swipe-action-${side}"><button class="btn-swipe-action-${side}">${side}</button></div>`;
  const element = $(`<div><div class="swipe-container">${area('left')}<p></p>${area('right')}</div></div>`);
  const swipe = new SwipeAction(element.appendTo('body'), { swipeType });
  // Gives the scroll handler a width to reckon with: at a client width of 0, a position of 199 is
  // 99.5 per cent of the way.
  Object.defineProperty(swipe.container[0], 'scrollWidth', { value: 200 });
  const pressed: string[] = [];
  element.on('click', ({ target }) => void pressed.push(target.textContent));
  const touch = (type: string, screenX: number, screenY = 0) =>
    element[0]?.dispatchEvent(Object.assign(new Event(type), { changedTouches: [{ screenX, screenY }] }));
  const scroll = (left: number) => swipe.container.scrollLeft(left).trigger('scroll');
  return { swipe, pressed, touch, scroll };
}

test('reveal hides the buttons, presses none itself, and returns to the content after one', () => {
  const { swipe, pressed, scroll } = row('anything');
  expect([swipe.swipeType, swipe.container.scrollLeft()]).toEqual(['reveal', 85]);
  expect(swipe.container.attr('tabindex')).toBe('-1'); // else each row of a list would be a tab stop
  scroll(200);
  expect(pressed).toEqual([]);
  swipe.element.find('button[aria-hidden="true"][tabindex="-1"]')[1]?.click();
  expect([pressed, swipe.container.scrollLeft()]).toEqual([['right'], 85]);
  expect(document.activeElement).toBe(swipe.element[0]);
});

test('continuous presses the action at each end of the way', () => {
  const { swipe, pressed, scroll } = row('continuous');
  expect(swipe.container.scrollLeft()).toBe(85);
  // 199 passes 98 per cent and presses the right action; 200 is less than one per cent further and
  // is ignored; 0 presses the left one.
  for (const left of [100, 199, 200, 100, 0]) scroll(left);
  expect(pressed).toEqual(['right', 'left']);
});

test('a finger presses the opposite action once, also when it scrolls to the end, and by a tap none', () => {
  const { pressed, touch, scroll } = row('continuous');
  // From 50, only 30 and 70 are 16 px or more away. At 30 the scroll presses the right action
  // first, and the lifted finger must not repeat it.
  for (const endX of [30, 35, 49, 50, 51, 65, 70]) {
    touch('touchstart', 50);
    if (endX === 30) scroll(200);
    touch('touchend', endX);
  }
  expect(pressed).toEqual(['right', 'left']);
});

test('a finger that scrolls the page presses nothing, though it drifts sideways', () => {
  const { pressed, touch } = row('continuous');
  touch('touchstart', 50, 300);
  // The finger moves 6 px across and 180 px up, so it is no swipe by either measure.
  touch('touchend', 44, 120);
  expect(pressed).toEqual([]);
});
