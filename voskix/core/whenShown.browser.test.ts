/*
 * Builds the same control twice, in a visible tab and in a hidden one, then shows the hidden one
 * and expects both layouts to match. This covers controls that measure themselves, which gives no
 * sizes while their tab is hidden. Both tabs have the same fixed size, and positions are taken
 * relative to the host, so the numbers can be compared.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../css/index.css';
import '../locale/english';
import { CirclePager } from '../navigation/circlepager/CirclePager';
import { Homepage } from '../navigation/homepage/Homepage';
import { Splitter } from '../navigation/splitter/Splitter';
import { SwipeAction } from '../navigation/swipeaction/SwipeAction';

const panes = '<div class="a"></div><div class="bar"></div><div class="b"></div>';
const three = (markup: string): string => markup.repeat(3);
/**
 * Gives a builder for the table below. The id "bar" is also the key under which the test stores a
 * size.
 */
const splitter = (axis: 'x' | 'y') => (host: JQuery) =>
  new Splitter(host.html(panes).children('.bar'), {
    axis,
    side: 'right',
    uniqueId: 'bar',
    collapseButton: true,
  });

afterEach(() => {
  // `destroy` comes first, while the elements are still in the page. The stored size goes too, or
  // it would reach the next test.
  $('.tab').destroy().remove();
  localStorage.removeItem('bar');
});

test.each<[string, (host: JQuery) => unknown]>([
  ['a splitter', splitter('x')],
  ['a splitter of rows', splitter('y')],
  [
    'a homepage',
    (host) =>
      new Homepage(host.html(`<div class="content">${three('<div class="widget"></div>')}</div>`), {
        widgetWidth: 100,
        gutterSize: 20,
      }),
  ],
  [
    'a carousel',
    (host) =>
      new CirclePager(host.html(`<div class="slides">${three('<div class="slide">Step</div>')}</div>`), {
        slidesToShow: 2,
      }),
  ],
  [
    'a row with swipe actions',
    (host) =>
      new SwipeAction(
        host.html(`<div class="swipe-container"><div class="swipe-action-left"><button class="btn-swipe-action-left">Call
          </button></div><div>Job</div></div>`),
      ),
  ],
])('%s that is built out of sight stands like one that was built in sight', async (_name, build) => {
  localStorage.setItem('bar', '120');
  const tab = () =>
    $('<div class="tab">').css({ width: 400, height: 200, position: 'fixed', top: 0 }).appendTo('body');
  const host = (parent: JQuery) => $('<div class="host">').css('height', '100%').appendTo(parent);
  // The second tab is hidden before anything is built in it; hiding it later would let the control
  // measure itself first.
  const [shown, hidden] = [host(tab()), host(tab().hide())];
  for (const each of [shown, hidden]) build(each);
  /** Where everything stands, and what assistive technology hears of it. */
  const layoutOf = (frame: JQuery) => {
    const origin = frame[0]?.getBoundingClientRect();
    return frame
      .find('*')
      .get()
      .map((each) => {
        const { x, y, width, height } = each.getBoundingClientRect();
        // Whole pixels, so that fractions from the layout make no difference.
        const place = [x - (origin?.x ?? 0), y - (origin?.y ?? 0), width, height].map(Math.round);
        return [each.className, ...place, each.getAttribute('aria-valuenow'), each.ariaExpanded].join(' ');
      });
  };
  const expected = layoutOf(shown);
  hidden.parent().show();
  // Polls because the observer reports the new size after this code has run, and the control may
  // then wait a moment longer.
  await expect.poll(() => layoutOf(hidden)).toEqual(expected);
});
