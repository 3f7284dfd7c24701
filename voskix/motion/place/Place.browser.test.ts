/*
 * Checks in the browser where a popup comes to stand: beside its parent, inside a container or at
 * coordinates. The tests build real boxes, let Place position the popup and mostly compare
 * measured rectangles, so scrolling, text direction and positioned ancestors have their true
 * effect. The expected numbers rest on the 800 by 600 window and on the style added before each
 * test; afterwards that style, the body's content and the scroll position are set back.
 */
import $ from 'jquery';
import { afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { controlOf } from '../../core/Control';
import { Place } from './Place';
import { PlacementObject, type PlacementRequest, type Position } from './PlacementObject';

const [WIDTH, HEIGHT] = [800, 600];
const GAP = 8;

beforeAll(() => page.viewport(WIDTH, HEIGHT));
/** The page shows no bars: one that comes and goes with a popup would move what is measured. */
const STYLE = '* { box-sizing: border-box } html { scrollbar-width: none } body { margin: 0 }';
beforeEach(() => $('head').append(`<style id="place">${STYLE}</style>`));
afterEach(() => {
  $('#place').remove();
  $('body').empty().removeAttr('style');
  $('html').removeAttr('dir');
  scrollTo(0, 0);
});

const boxOf = (element: JQuery): DOMRect => (element[0] as HTMLElement).getBoundingClientRect();
const placed = (popup: JQuery, request: PlacementRequest): PlacementObject => {
  const result = new Place(popup).place(request);
  if (!(result instanceof PlacementObject)) throw new Error('nothing was placed');
  return result;
};
const popupIn = (host: JQuery | string, style = ''): JQuery =>
  $('<div>', { style: `position: absolute; width: 200px; height: 100px; ${style}` }).appendTo(
    $(host as string),
  );

/** Where popups live: in the page, scrolled or not, in a scrolled box, in a dialog over a scrolled page. */
const SURROUNDINGS: Record<string, () => { parents: JQuery; popups: JQuery }> = {
  // Functions, because the surroundings must be built inside the test, after the direction is set;
  // the table's rows need only the names.
  page: () => ({ parents: $('body'), popups: $('body') }),
  'scrolled page': () => {
    $('body').css({ width: 3000, height: 3000 });
    scrollTo($('html').attr('dir') === 'rtl' ? -700 : 700, 900);
    return { parents: $('body'), popups: $('body') };
  },
  'scrolled box': () => {
    const box = $(
      '<div style="position: relative; width: 800px; height: 600px; overflow: auto; scrollbar-width: none">',
    );
    const content = $('<div style="width: 3000px; height: 3000px">').appendTo(box);
    box
      .appendTo('body')
      .scrollTop(500)
      .scrollLeft($('html').attr('dir') === 'rtl' ? -400 : 400);
    return { parents: content, popups: box };
  },
  'dialog over a scrolled page': () => {
    $('body').css({ height: 3000 });
    scrollTo(0, 900);
    // Fixed, so left and top in it count from the window; the page's 900 scrolled pixels must not
    // enter them.
    const modal = $('<div class="modal" style="position: fixed; inset: 0">').appendTo('body');
    return { parents: modal, popups: modal };
  },
};
const SIDES: Position[] = ['top', 'left', 'right', 'bottom'];
/**
 * Nine places: the corners, the middles of the edges and the centre. With a parent of 60 by 30,
 * 740 and 570 touch the right and bottom edges.
 */
const PLACES = [0, 370, 740].flatMap((left) => [0, 285, 570].map((top) => [left, top] as const));

test.each(
  Object.keys(SURROUNDINGS).flatMap(
    (name) =>
      [
        [name, 'ltr'],
        [name, 'rtl'],
      ] as const,
  ),
)('beside its parent and on the screen, at every edge: %s, %s', (name, direction) => {
  $('html').attr('dir', direction);
  const { parents, popups } = SURROUNDINGS[name]?.() ?? { parents: $(), popups: $() };
  const wrong: string[] = [];
  for (const [left, top] of PLACES)
    for (const side of SIDES) {
      const parent = $('<button>', { style: 'position: absolute; width: 60px; height: 30px' }).appendTo(
        parents,
      );
      // jQuery's offset counts from the page, so the scrolled pixels are added to reach the same
      // point of the window.
      parent.offset({ left: left + scrollX, top: top + scrollY });
      const popup = popupIn(popups);
      const isAcross = side === 'left' || side === 'right';
      // Above a parent at 0, 0 there is no room for 100 and the gap, so top must flip. Centred,
      // the popup would then begin at 30 - 100 = -70, so it must also be nudged.
      const result = placed(popup, {
        parent,
        placement: side,
        x: isAcross ? GAP : 0,
        y: isAcross ? 0 : GAP,
        strategies: ['flip', 'nudge'],
      });
      const [a, b] = [boxOf(parent), boxOf(popup)];
      const isOnScreen = b.left >= 0 && b.top >= 0 && b.right <= WIDTH && b.bottom <= HEIGHT;
      const distance = {
        top: a.top - b.bottom,
        bottom: b.top - a.bottom,
        left: a.left - b.right,
        right: b.left - a.right,
      };
      const touches = isAcross
        ? b.top <= a.bottom && b.bottom >= a.top
        : b.left <= a.right && b.right >= a.left;
      const gap = distance[result.placement as 'top'];
      if (!isOnScreen || !touches || Math.abs(gap - GAP) > 1 || b.width !== 200)
        wrong.push(`${side} of ${left}, ${top}: ${result.placement}, ${JSON.stringify(b)}`);
      popup.remove();
      parent.remove();
    }
  expect(wrong).toEqual([]);
});

// The parent spans 300 to 360 across and 200 to 230 down; the popup is 200 by 100 unless its style
// says otherwise. Centred, it begins at 330 - 100 = 230; over the parent, at 215 - 50 = 165 from
// the top. Unknown words fall back to below and centred. For a list of 500, 200 pixels remain
// above and 600 - 230 = 370 below.
test.each<[string, PlacementRequest, string, Partial<Record<keyof DOMRect, number>>]>([
  ['aligned at the start', { parentXAlignment: 'left' }, '', { left: 300, top: 230 }],
  ['aligned at the end, shifted', { parentXAlignment: 'right', x: 5, y: 4 }, '', { right: 365, top: 234 }],
  ['as wide as the parent', { useParentWidth: true }, '', { left: 300, width: 60 }],
  ['over the parent', { placement: 'center' }, '', { left: 230, top: 165 }],
  [
    'unknown side and alignment',
    { placement: 'middle', parentXAlignment: 'start' },
    '',
    { left: 230, top: 230 },
  ],
  [
    'a list shrinks above its parent',
    { placement: 'top', strategies: ['shrink-y'] },
    'height: 500px',
    { top: 0, bottom: 200 },
  ],
  [
    'a list shrinks below its parent',
    { strategies: ['flip', 'shrink-y'] },
    'height: 500px',
    { top: 230, bottom: 600 },
  ],
  [
    'no larger than the window',
    { strategies: ['nudge'] },
    'width: 900px; height: 700px',
    { width: 780, height: 580 },
  ],
  [
    'a margin at the edge',
    { placement: 'left', containerOffsetX: 10, strategies: ['nudge'] },
    'width: 350px',
    { left: 10 },
  ],
])('%s', (_name, request, style, expected) => {
  const parent = $(
    '<button style="position: absolute; left: 300px; top: 200px; width: 60px; height: 30px">',
  ).appendTo('body');
  const popup = popupIn('body', style);
  placed(popup, { parent, ...request });
  expect(boxOf(popup)).toMatchObject(expected);
});

test('a popup stays in its container where it fits, else only on the screen', () => {
  const container = $(
    '<div style="position: absolute; left: 100px; top: 100px; width: 250px; height: 250px">',
  ).appendTo('body');
  const parent = $(
    '<button style="position: absolute; right: 0; top: 0; width: 60px; height: 30px">',
  ).appendTo(container);
  const popup = popupIn('body');
  placed(popup, { parent, container });
  // Centred under the parent it would span 220 to 420, but the container ends at 350: 350 - 200 =
  // 150. With a width of 300 it cannot fit into 250, so it stays centred, at 320 - 150 = 170.
  expect(boxOf(popup)).toMatchObject({ left: 150, top: 130 });
  popup.data('place').destroy();
  popup.css('width', 300);
  placed(popup, { parent, container });
  expect(boxOf(popup)).toMatchObject({ left: 170, top: 130 });
});

test('while its place is sought, a popup makes the page no wider', () => {
  const parent = $(
    '<button style="position: absolute; left: 740px; top: 0; width: 60px; height: 30px">',
  ).appendTo('body');
  const popup = popupIn('body');
  const widths: number[] = [];
  const callback = (placement: PlacementObject): PlacementObject => {
    // Standing at the right of the parent, from 800 to 1000, the popup would widen the page while
    // it is measured. The one flip makes a second try, hence two widths.
    widths.push(document.documentElement.scrollWidth);
    return placement;
  };
  placed(popup, { parent, placement: 'right', strategies: ['flip'], callback });
  expect(widths).toEqual([WIDTH, WIDTH]);
  expect(popup.css('position')).toBe('absolute');
});

test('text does not wrap because the popup stands near the edge', () => {
  const parent = $(
    '<button style="position: absolute; left: 700px; top: 0; width: 90px; height: 30px">',
  ).appendTo('body');
  const popup = $('<div style="position: absolute">some words that stand on one line</div>').appendTo('body');
  const { width, height } = boxOf(popup);
  placed(popup, { parent });
  // The left edge is rounded down: a width of 196.4 would give 603, so the popup does not cross
  // the window's edge.
  expect(boxOf(popup)).toMatchObject({ width, height, left: Math.floor(800 - width) });
});

test('at coordinates, moved inside; nothing happens without them or against a veto', () => {
  const popup = popupIn('body', 'width: 10%').place();
  popup.trigger('place', [790.5, -20]);
  // 10 percent of the window are 80 pixels, so the left edge goes back from 790.5 to 720.
  expect(boxOf(popup)).toMatchObject({ right: 800, top: 0 });
  const place = controlOf(popup, 'place') as Place;
  expect(place.place({ x: null, y: null })).toEqual(['720px', '0px']);
  popup.one('beforeplace', () => false);
  expect(place.place({ x: 5, y: 5 })).toEqual(['720px', '0px']);
  let seen: PlacementObject | undefined;
  popup.one('afterplace', (_event, placement) => {
    seen = placement;
  });
  const callback = (placement: PlacementObject) => Object.assign(placement, { x: 50 });
  expect(place.place({ x: 5, y: 5, callback })).toBe(seen);
  expect(boxOf(popup)).toMatchObject({ left: 50, top: 5 });
  place.destroy();
  // Destroying takes back the coordinates, and the popup's own width is still a percentage, not a
  // number of pixels.
  expect(popup[0]?.style).toMatchObject({ left: '', top: '', width: '10%', height: '100px' });
});

test('a request that is placed again and again gives up flipping', () => {
  // Leaves 10 pixels above and to the right, none below or to the left, so a popup of 200 by 100
  // fits on no side and no flip can succeed. Giving up ends the attempts, and the popup is moved
  // to the top edge.
  const parent = $(
    '<button style="position: absolute; left: 0; bottom: 0; width: 790px; height: 590px">',
  ).appendTo('body');
  const request = new PlacementObject({ parent, strategies: ['flip', 'flip', 'flip', 'flip', 'nudge'] });
  const popup = popupIn('body').place({ placement: 'top', strategy: 'flip' });
  expect((controlOf(popup, 'place') as Place).place(request)).toMatchObject({
    giveup: true,
    placement: 'top',
    strategy: 'flip',
  });
  expect(boxOf(popup)).toMatchObject({ top: 0 });
});

test.each<[Position, string, string]>([
  ['bottom', 'margin-left', 'left: 100px'],
  ['left', 'margin-top', 'left: 400px'],
])('the arrow of a popup at the %s points at the icon of its parent', (side, margin, style) => {
  const parent = $(
    `<button class="btn-menu" style="position: absolute; top: 200px; width: 160px; height: 60px; padding: 0; ${style}">` +
      '<i class="icon" style="position: absolute; width: 10px; height: 10px; right: 10px; bottom: 5px"></i></button>',
  ).appendTo('body');
  const popup = popupIn('body').append(
    '<div class="arrow" style="position: absolute; left: 95px; top: 45px; width: 10px; height: 10px">',
  );
  const place = new Place(popup);
  // The arrow's place comes from the style sheet.
  $('#place').append('.arrow { position: absolute; width: 10px; height: 10px; left: 95px; top: 45px }');
  // The style sheet puts the arrow's middle at 100 of 200 across and 50 of 100 down, the popup's
  // own middle, so it would point at the parent's middle. The icon lies nearer to the parent's
  // end, and a margin makes up the difference.
  place.setArrowPosition(null, placed(popup, { parent, placement: side }), popup);
  const [arrow, icon] = [boxOf(popup.find('.arrow')), boxOf(parent.find('.icon'))];
  const middle = (box: DOMRect) => (side === 'left' ? box.top + box.height / 2 : box.left + box.width / 2);
  expect(middle(arrow)).toBe(middle(icon));
  // The whole attribute is compared: the inline style that the arrow came with is gone, and only
  // the margin stands there.
  expect(popup.find('.arrow').attr('style')).toMatch(new RegExp(`^${margin}: [\\d.]+px;$`));
  expect(popup.hasClass(side)).toBe(true);
});
