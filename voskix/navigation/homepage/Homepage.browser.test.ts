/*
 * Runs the homepage in a real browser with small numbers that can be checked by hand: cells of 100
 * pixels and gutters of 20 on a page 380 wide. A shared helper builds the page and writes down its
 * card events as short strings, and the tests compare these strings and the measured positions.
 * Results of dragging and removing are polled for, because they need not be there when the action
 * returns.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../../css/index.css';
import '../../locale/english';
import { Homepage, type HomepageSettings, type HomepageState } from './Homepage';

/**
 * Labels the cards with their index, so the order stays readable after a move. `card` looks the
 * cards up afresh, so after a reordering `card(0)` is whichever card now comes first in the
 * document.
 */
function start(classes: string[], given: Partial<HomepageSettings> = {}) {
  const cards = classes.map(
    (each, index) => `<div class="widget ${each}"><p class="widget-header">${index}</p></div>`,
  );
  const element = $(`<div><div class="content">${cards.join('')}</div></div>`)
    .width(380)
    .height(400);
  const measures = { widgetWidth: 100, widgetHeight: 100, gutterSize: 20, animate: false };
  const page = new Homepage(element.appendTo('body'), { ...measures, ...given });
  const heard: string[] = [];
  element.on('removecard resizecard reordercard', (event, _card, { blocks }: HomepageState) => {
    // An entry names the event, then the label and width in columns of the cards: "resizecard 1:2
    // 0:1" means that card 1 comes first and spans two columns.
    heard.push(`${event.type} ${blocks.map(({ elem, w }) => `${elem.find('p').text()}:${w}`).join(' ')}`);
  });
  return { page, heard, card: (index: number) => page.cards[index] as HTMLElement };
}
afterEach(() => {
  // The controls are destroyed while their elements are still in the document. The direction is
  // reset because one case sets it to right-to-left.
  for (const page of $('.homepage')) $(page).data('homepage').destroy();
  $('.content').parent().remove();
  document.documentElement.dir = 'ltr';
});

test.each([
  ['ltr', 0],
  ['rtl', 240],
])('%s, cards are narrowed and packed, and packed again for a new width', (dir, left) => {
  document.documentElement.dir = dir;
  const { page, card } = start(['', 'sextuple-width']);
  // The wide card is cut to three columns and moved ahead, so it fills the first row and the small
  // card lands in the second. The height is 20 + 2 × 120 = 260.
  expect(page.state).toMatchObject({ rows: 2, cols: 3, containerHeight: 260 });
  // Three columns measure 3 × 100 + 2 × 20 = 340. From right to left, the small card's first
  // column is the rightmost one, at 2 × 120 = 240.
  expect([card(0).offsetLeft, card(0).offsetTop, card(1).offsetWidth]).toEqual([left, 120, 340]);
  page.element.width(340);
  $('body').triggerHandler('resize');
  // At 340 pixels two columns are left, although three cards with the gutters between them would
  // measure just that. The wide card is now 220.
  expect([card(1).className, card(1).offsetWidth]).toEqual(['widget sextuple-width to-double', 220]);
});

test.each([
  ['', 140],
  [90, 90],
])('in a box with the height "%s" the page is %i pixels high', (height, expected) => {
  const { page } = start(['']);
  // Clearing the height of 400 lets the page size itself: one row gives 20 + 120 = 140, unless the
  // box sets 90.
  page.element.height('').wrap($('<section>').height(height));
  expect(page.element.outerHeight()).toBe(expected);
  // The cleanup removes the page but not a box around it, so the box has to go here.
  page.element.unwrap();
});

test('in edit mode a card is dragged behind another, and widened by its handle', async () => {
  const { page, heard, card } = start(['', '', ''], { editing: true });
  await userEvent.dragAndDrop(card(0), card(1), {
    sourcePosition: { x: 20, y: 70 },
    targetPosition: { x: 20, y: 70 },
  });
  await expect.poll(() => heard).toEqual(['reordercard 1:1 0:1 2:1']);
  await userEvent.hover(card(0));
  // The first card is now the one labelled 1. The handle is dropped at 220, the right edge of the
  // second column.
  await userEvent.dragAndDrop(
    card(0).querySelector('.ui-resizable-e') as Element,
    page.element[0] as Element,
    {
      targetPosition: { x: 220, y: 300 },
    },
  );
  await expect.poll(() => heard.slice(1)).toEqual(['resizecard 1:2 0:1 2:1']);
  page.setEdit(false);
  expect(page.element.find('.card-remove, .ui-resizable-handle, [draggable="true"]')).toHaveLength(0);
});

test('a card whose dragging was given up stays where it is', async () => {
  const { heard, card } = start(['', '', ''], { editing: true });
  const send = (type: string, target: HTMLElement, dropEffect: 'none' | 'move' = 'move') => {
    const dataTransfer = new DataTransfer();
    const event = new DragEvent(type, { bubbles: true, cancelable: true, dataTransfer });
    // An own property hides the event's built-in `dataTransfer`, so the page reads the chosen
    // `dropEffect`.
    Object.defineProperty(event, 'dataTransfer', { value: { dropEffect } });
    target.dispatchEvent(event);
  };
  for (const dropEffect of ['none', 'move'] as const) {
    send('dragstart', card(0));
    send('dragenter', card(1));
    send('dragend', card(0), dropEffect);
  }
  // Two drags were made but one entry is expected, so the one that ended with "none" must not have
  // been reported.
  await expect.poll(() => heard).toEqual(['reordercard 1:1 0:1 2:1']);
});

test('a card is removed only when the hook allows it, and its own handlers hear of it', async () => {
  const onBeforeRemoveCard = vi.fn<() => unknown>(() => Promise.resolve());
  // The answers are used up in order: false, a rejection and a promise of false keep three cards,
  // and the default, which resolves to undefined, lets the fourth go. The card marked `no-remove`
  // is not among those removed.
  onBeforeRemoveCard
    .mockReturnValueOnce(false)
    .mockImplementationOnce(() => Promise.reject(new Error('No')))
    .mockImplementationOnce(() => Promise.resolve(false));
  const { page, heard, card } = start(['no-remove', '', '', '', ''], { editing: true, onBeforeRemoveCard });
  $(card(4)).on('removecard', () => void heard.push('own'));
  page.element.find('.card-remove').trigger('click');
  await expect.poll(() => heard).toEqual(['removecard 0:1 1:1 2:1 3:1', 'own']);
});
