/*
 * Checks dragging in the browser: of single elements and their copies first, then of list items
 * that change places, also between lists. Most tests take a way of window coordinates, which drag
 * turns into pointer events, and then compare the order or position and the events heard. Real
 * mouse, keyboard and touch input comes in where the browser's own reaction matters. The fixed
 * numbers need the 800 by 600 window and a page that is emptied after each test.
 */
import $ from 'jquery';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import '../arrange/Arrange';
import type { ArrangeStatus } from '../arrange/Arrange';
import './Drag';
import type { DragPosition } from './Drag';

beforeAll(() => page.viewport(800, 600));
afterEach(() => {
  $('body').empty();
  $('html').removeAttr('dir');
});

const add = (markup: string) => $(markup).appendTo('body');
type Point = readonly [x: number, y: number];
const middleOf = (element: JQuery): Point => {
  const { left, top, width, height } = (element[0] as HTMLElement).getBoundingClientRect();
  return [left + width / 2, top + height / 2];
};
/** A pointer's way, as the browser reports it: each event to what lies under the pointer. */
function drag(way: readonly Point[], isReleased = true): void {
  // The target is looked up anew for each event, so a long move may reach something other than the
  // dragged element. Drag still hears it, since followPointer listens on the document. Where
  // nothing is found, the body takes the event.
  const send = (type: string, [clientX, clientY]: Point) =>
    (document.elementFromPoint(clientX, clientY) ?? document.body).dispatchEvent(
      new PointerEvent(type, { bubbles: true, cancelable: true, pointerId: 1, button: 0, clientX, clientY }),
    );
  const [first, last] = [way[0], way.at(-1)] as [Point, Point];
  send('pointerdown', first);
  for (const point of way.slice(1)) send('pointermove', point);
  if (isReleased) send('pointerup', last);
}

/**
 * Within the track at 100, 100 the handle spans 120 to 130 across and 105 to 115 down, so 125, 110
 * is its middle, where the tests press.
 */
const HANDLE = '<i style="position: absolute; left: 20px; top: 5px; width: 10px; height: 10px"></i>';
const track = () =>
  add('<div style="position: absolute; left: 100px; top: 100px; width: 200px; height: 20px">')
    .append(HANDLE)
    .children();

test('follows the pointer along its axis, as far as its parent goes', () => {
  const handle = track().drag({ axis: 'x', containment: 'parent' });
  const heard: unknown[] = [];
  handle
    .parent()
    .on('dragstart drag dragend', ({ type }, { left, top }: DragPosition) => heard.push([type, left, top]));
  // One pixel is less than the 3 that followPointer asks for, so no drag begins.
  drag([
    [125, 110],
    [126, 110],
  ]);
  expect(heard).toEqual([]);
  drag([
    [125, 110],
    [135, 140],
    [500, 110],
  ]);
  // The move by 10 turns 20 into 30, and the 30 pixels down are dropped by the axis. At 500 the
  // pointer is 375 away, but the handle's right edge may go only from 130 to 300, which is 170: 20
  // + 170 = 190.
  expect(heard).toEqual([
    ['dragstart', 20, 5],
    ['drag', 30, 5],
    ['drag', 190, 5],
    ['dragend', 190, 5],
  ]);
  expect(handle.position()).toEqual({ left: 190, top: 5 });

  handle.one('drag', () => false);
  drag([
    [295, 110],
    [200, 110],
  ]);
  expect(handle.position().left).toBe(190);
  handle.data('drag').destroy();
  drag([
    [295, 110],
    [200, 110],
  ]);
  expect(handle.position().left).toBe(190);
});

test('an element in the flow of the page moves from where it stands, and stays there', () => {
  const box = add('<div style="padding: 50px"><b>here</b></div>').children().drag();
  const [x, y] = middleOf(box);
  drag([
    [x, y],
    [x + 30, y + 10],
  ]);
  // Static before, the element was made relative, and its left and top count from 0 at its place
  // in the flow. Destroying must leave both, or it would jump back by 30 and 10.
  box.data('drag').destroy();
  expect(middleOf(box)).toEqual([x + 30, y + 10]);
});

test('a copy is dragged from the press that is under way, and gone at the end', () => {
  const handle = track().attr('id', 'handle');
  const seen = vi.fn();
  handle.on('drag', (_event, { left, top }: DragPosition, copy: JQuery) =>
    seen(left, top, copy.attr('id'), copy[0]?.getBoundingClientRect().width),
  );
  // The control is made only while the press is being handled. The module has noted that press
  // already, in the capture phase on the window, and the new control begins with it.
  handle.one(
    'pointerdown',
    () => void handle.drag({ clone: true, cloneAppendTo: $('body'), clonePosIsFixed: true }),
  );
  handle.on('dragend', () => handle.data('drag').destroy());
  drag([
    [125, 110],
    [400, 300],
  ]);
  // The handle's window position, 120 and 105, plus the way of 275 and 190. The copy has lost its
  // id but keeps the width of 10.
  expect(seen).toHaveBeenCalledExactlyOnceWith(395, 295, undefined, 10);
  expect($('body').children()).toHaveLength(1);
  expect(handle.position()).toEqual({ left: 20, top: 5 });
  expect(handle.data('drag')).toBeUndefined();
});

test('the click that follows a drag is not meant', async () => {
  const [handle, click] = [track().drag(), vi.fn()];
  handle.on('click', click);
  drag([
    [125, 110],
    [150, 120],
  ]);
  // Made-up pointer events bring no click of their own, so this stands for the one that a browser
  // reports on release.
  handle[0]?.click();
  await new Promise((done) => setTimeout(done));
  handle[0]?.click();
  expect(click).toHaveBeenCalledOnce();
});

/**
 * Makes one item for each character, 100 by 40 pixels, so neighbours begin 40 apart. The equals
 * sign has its own element, which can serve as a handle.
 */
const list = (markup = 'abcd', options = {}) => {
  const items = [...markup].map((text) => `<li style="width: 100px; height: 40px"><b>=</b>${text}</li>`);
  return add(`<ul style="margin: 0; padding: 0; width: 100px">${items.join('')}</ul>`).arrange(options);
};
const order = (element: JQuery) => element.children().text().replaceAll('=', '');
const itemsOf = (element: JQuery) =>
  element
    .children()
    .get()
    .map((each) => $(each));

test.each([
  [
    'down',
    0,
    [
      [50, 65],
      [50, 105],
    ],
    'bcad',
    0,
    2,
  ],
  [
    'up',
    3,
    [
      [50, 65],
      [50, 5],
    ],
    'dabc',
    3,
    0,
  ],
  [
    'down and back',
    1,
    [
      [50, 105],
      [50, 45],
    ],
    'abcd',
    undefined,
    undefined,
  ],
] as const)('an item moves %s', (_way, from, over, expected, startIndex, endIndex) => {
  const element = list();
  const update = vi.fn();
  element.on('arrangeupdate', (_event, { startIndex, endIndex }: ArrangeStatus) =>
    update(startIndex, endIndex),
  );
  drag([middleOf(element.children().eq(from)), ...over], false);
  expect(element.is('.has-arrange-placeholder')).toBe(true);
  document.dispatchEvent(new PointerEvent('pointerup', { pointerId: 1 }));
  expect(order(element)).toBe(expected);
  expect(update.mock.calls).toEqual(startIndex === undefined ? [] : [[startIndex, endIndex]]);
  expect(element.find('[style*="none"], .arrange-dragging, .arrange-copy')).toHaveLength(0);
});

test('an item moves down among items that overlap by a rounding error', () => {
  const element = list('abc', { useItemDimensions: true });
  element.children().css('margin-top', -0.02);
  const [x, y] = middleOf(element.children().eq(1));
  drag([middleOf(element.children().eq(0)), [x - 20, y + 15]]);
  expect(order(element)).toBe('bac');
});

test('only by its handle, not against a veto, never what is excluded', () => {
  const element = list('abcd', { handle: 'b', isVisualItems: true, useItemDimensions: true });
  const [a, b, c, d] = itemsOf(element) as [JQuery, JQuery, JQuery, JQuery];
  b.attr('data-arrange-exclude', 'true');
  // Drags an item by the given part to 15 pixels past the target's middle, on the far side, and
  // returns the new order. The points are measured before the press.
  const moves = (item: JQuery, part: JQuery) => {
    const target = item.is(d) ? a : d;
    drag([
      middleOf(part),
      middleOf(target),
      [middleOf(target)[0], middleOf(target)[1] + (item.is(d) ? -15 : 15)],
    ]);
    return order(element);
  };
  expect(moves(a, a)).toBe('abcd');
  expect(moves(b, b.find('b'))).toBe('abcd');
  // The word false in capitals counts as a veto too, not only the boolean.
  element.one('beforearrange', () => 'FALSE');
  expect(moves(a, a.find('b'))).toBe('abcd');
  const update = vi.fn();
  element.on('arrangeupdate', (_event, { startIndex, endIndex }: ArrangeStatus) =>
    update(startIndex, endIndex),
  );
  expect(moves(a, a.find('b'))).toBe('bcda');
  // Counted without the excluded b: among a, c and d the moved item goes from 0 to 2, though it
  // stands at 3 among all four.
  expect(update).toHaveBeenCalledExactlyOnceWith(0, 2);
  element.data('arrange').destroy();
  expect(moves(c, c.find('b'))).toBe('bcda');
});

test('side by side, from right to left, and into a connected list', () => {
  $('html').attr('dir', 'rtl');
  const element = list('abc', { placeholder: '<li style="width: 100px; height: 40px">' }).css({
    display: 'flex',
    width: 300,
  });
  const [a, b] = itemsOf(element) as [JQuery, JQuery];
  const [x, y] = middleOf(b);
  drag([middleOf(a), [x - 20, y]]);
  expect(order(element)).toBe('bac');

  // The attribute comes after the control was made, so the event has to tell it. Only the
  // receiving list bears it, and still takes an item of the other.
  const other = list('z').attr({ 'data-arrange-connectWith': 'ul' }).trigger('updated');
  const [left, top] = middleOf(other.children());
  drag([middleOf(b), [left, top + 15]]);
  expect([order(element), order(other)]).toEqual(['ac', 'zb']);
});

test.each([
  ['without items, before what else stands there', '', 'd+', 15, 'm'],
  ['below its items, before what else stands there', 'yz', 'yzd+', 190, 'z'],
  ['between two of its items', 'yz', 'ydz+', 50, 'z'],
])('an item lands in the list under the pointer: %s', (_name, items, expected, y, neighbour) => {
  const lists = [list('abcd'), list('m'), list(`${items}+`)] as const;
  const [from, , to] = lists;
  to.children().last().attr('data-arrange-exclude', 'true');
  for (const [index, each] of lists.entries())
    each
      .attr('data-arrange-connectWith', 'ul')
      .css({ position: 'absolute', left: index * 150, top: 0, height: 250 })
      .trigger('updated');
  // Items now begin 60 apart: 50 falls into the gap between y, which ends at 40, and z, which
  // begins at 60, while 190 lies below the plus, which ends at 160. The item still lands before
  // the plus, which is excluded.
  to.children().css('margin-bottom', 20);
  const start = middleOf(from.children().last());
  const over: string[] = [];
  from.on('draggingarrange', (_event, status) => over.push(status.over.text().at(-1)));
  drag([start, [200, 30], [320, y]]);
  expect(lists.map(order)).toEqual(['abc', 'm', expected]);
  // A list whose only item is excluded offers no neighbour, so the last one named there is m, from
  // the list passed on the way.
  expect(over.at(-1)).toBe(neighbour);
});

test('a list that lies behind another one, as when it is scrolled aside, gets none of its items', () => {
  const lists = [list('ab'), list('yz')] as const;
  // This item spans 40 to 240 and so contains the end point at 200, yet the first list, 250 high
  // and in front, covers it there. Boxes alone would find the hidden item.
  lists[1].children().last().css('height', 200);
  for (const [index, each] of lists.entries())
    each
      .attr('data-arrange-connectWith', 'ul')
      .css({ position: 'absolute', left: 0, top: 0, height: 250, zIndex: -index })
      .trigger('updated');
  drag([middleOf(lists[0].children().first()), [50, 200]]);
  expect(lists.map(order)).toEqual(['ab', 'yz']);
});

test('a list that is drawn anew during a drag keeps its items as they are', () => {
  const [from, to] = [list('ab'), list('yz')];
  from.attr('data-arrange-connectWith', 'ul').trigger('updated');
  const update = vi.fn();
  from.on('arrangeupdate', update);
  drag([middleOf(from.children().first()), middleOf(to.children().last())], false);
  // The item under way is thrown out, and a new one with its text takes its place. Putting the old
  // one down now would show a twice.
  from.html('<li>a</li><li>b</li>');
  document.dispatchEvent(new PointerEvent('pointerup', { pointerId: 1 }));
  expect([order(from), order(to)]).toEqual(['ab', 'yz']);
  expect(update).not.toHaveBeenCalled();
});

test('with a real mouse, also by a link that the browser itself would drag', async () => {
  const element = list('abcd', { useItemDimensions: 'true' });
  const [first, , third] = element.children().get();
  const link = $('<a href="#there">link</a>').appendTo(first as HTMLElement);
  await userEvent.dragAndDrop(link[0] as HTMLElement, third as HTMLElement, {
    targetPosition: { x: 50, y: 35 },
  });
  expect(order(element)).toBe('bcalinkd');
  expect(location.hash).toBe('');
});

test('a list that scrolls follows the item that is dragged to its edge', async () => {
  const element = list('abcdefghij', { useItemDimensions: true }).css({ height: 200, overflow: 'auto' });
  const edge: Point = [50, (element[0]?.getBoundingClientRect().bottom as number) - 5];
  drag([middleOf(element.children().first()), edge, edge], false);
  await expect.poll(() => element.scrollTop()).toBeGreaterThan(0);
});

test('a row that scrolls does not run away under the item that is dragged to its end', async () => {
  const element = list('abcdefghij').css({ display: 'flex', width: 200, overflow: 'auto' });
  element.children().css({ flex: 'none', width: 60 });
  const start = middleOf(element.children().first());
  const end: Point = [start[0] + 150, start[1]];
  drag([start, end, end], false);
  for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame);
  expect(element.scrollLeft()).toBe(0);
});

test('by keyboard: Alt and an arrow key move the item that has the focus', async () => {
  const element = list('abc');
  const heard: unknown[] = [];
  element.on('arrangeupdate', (_event, { startIndex, endIndex }) => heard.push([startIndex, endIndex]));
  element.children().last().trigger('focus');
  // Two steps up take c from 2 to 0, the third finds no place above, and the right arrow goes one
  // on, to 1. The arrow without Alt moves nothing, so three updates are heard.
  await userEvent.keyboard('{Alt>}{ArrowUp}{ArrowUp}{ArrowUp}{ArrowRight}{/Alt}{ArrowDown}');
  expect(order(element)).toBe('acb');
  expect(document.activeElement?.textContent).toBe('=c');
  expect(heard).toEqual([
    [2, 1],
    [1, 0],
    [0, 1],
  ]);
  element.one('beforearrange', () => false);
  await userEvent.keyboard('{Alt>}{ArrowUp}{/Alt}');
  expect(order(element)).toBe('acb');

  element.data('arrange').destroy();
  expect(element.find('[tabindex]')).toHaveLength(0);
});

/** A real finger on a point of the test's page, which lies scaled in a frame. */
async function finger(type: 'touchStart' | 'touchMove' | 'touchEnd', point?: Point): Promise<void> {
  const { left = 0, top = 0, width = innerWidth } = frameElement?.getBoundingClientRect() ?? {};
  const scale = width / innerWidth;
  // A frame that shows 800 pixels in a width of 400 has a scale of 0.5, so a point at 50 lies 25
  // from the frame's left edge.
  const touchPoints = point ? [{ x: left + point[0] * scale, y: top + point[1] * scale }] : [];
  await cdp().send('Input.dispatchTouchEvent', { type, touchPoints });
}

test('without a handle a finger that rests drags, and one that moves on scrolls', async () => {
  const look = { height: 200, overflow: 'auto', scrollbarWidth: 'none' }; // five whole items
  const element = list('abcdefghij', { useItemDimensions: true }).css(look);
  const arrange = element.data('arrange');
  await finger('touchStart', [50, 20]);
  await vi.waitFor(
    () => expect(arrange.placeholderTouch?.is('#arrange-placeholder-touch.is-touch')).toBe(true),
    5000,
  );
  for (const y of [70, 150, 90]) await finger('touchMove', [50, y]);
  await vi.waitFor(() => expect(middleOf(arrange.placeholderTouch)[1]).toBeCloseTo(90, 0));
  await finger('touchEnd');
  await vi.waitFor(() => expect(order(element)).toBe('bcadefghij'));
  expect(element.scrollTop()).toBe(0);

  // The clock stands still, so that a busy machine does not make the finger rest.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  // With setTimeout faked the rest never elapses, so these moves of 40 pixels are left to the
  // browser, and the list scrolls without a change of order.
  await finger('touchStart', [50, 180]);
  for (const y of [140, 100, 60]) await finger('touchMove', [50, y]);
  await finger('touchEnd');
  vi.useRealTimers();
  await vi.waitFor(() => expect(element.scrollTop()).toBeGreaterThan(0));
  expect(order(element)).toBe('bcadefghij');
});
