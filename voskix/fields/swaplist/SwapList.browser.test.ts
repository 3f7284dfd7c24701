/*
 * Drives a swap list in a real browser through clicks, keys, mouse and touch, and checks where its
 * items end up. `start` builds three cards in a fresh frame and hands back helpers bound to that
 * control. Most outcomes are read as one string, the lists in order with a bar between them, so
 * "bc|a|" means b and c in the first, a in the second and nothing in the third. `lists` compares
 * the page with the records before it returns that string.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import type { Move } from './moving';
import { SwapList, type SwapListSettings } from './SwapList';
import { LIST_NAMES } from './settings';

const entries = (texts: string) => [...texts].map((text) => ({ text }));

async function start(given: Given<SwapListSettings> = {}, written = '') {
  await page.viewport(900, 700);
  const card = (kind: string, ways: string[], items = '') =>
    `<div class="card ${kind}">${ways.map((way) => `<button class="btn-moveto-${way}">${way}</button>`).join('')}
      <input class="searchfield"><div class="listview">${items}</div></div>`;
  // The buttons are pressed by their index in this markup: 0 leads from the first list to the
  // second, 1 back to the first, 2 on to the third, and 3 from the third to the second.
  const cards = [
    card('available', ['selected'], written),
    card('selected', ['left', 'right']),
    card('full-access', ['selected']),
  ];
  // With written markup no entries are given, so that the list has to take its records from the
  // markup.
  const swap = new SwapList($('<div class="frame">').html(cards.join('')).appendTo('body'), {
    available: written ? null : entries('abc'),
    ...given,
  });
  // The control readies its items in a step deferred past its build, so a test must not touch them
  // before.
  await expect.poll(() => swap.items.length).toBeGreaterThan(0);
  // Looked up anew at each call, by the exact text, since a move or a rebuild may replace the
  // element.
  const item = (text: string) =>
    swap.element.find('li').filter((_index, li) => $(li).find('p').text() === text)[0] as HTMLElement;
  // A list without records adds an empty part, as `join` writes undefined as nothing, so the two
  // bars stay.
  const records = () =>
    LIST_NAMES.map((name) => swap.dataset[name]?.map(({ text }) => text).join('')).join('|');
  /** The three lists, once the records and the items are known to agree. */
  const lists = () => {
    expect(LIST_NAMES.map((name) => swap.containerOf(name).find('li p').text()).join('|')).toBe(records());
    return records();
  };
  const move = (texts: string, button: number) => {
    for (const text of texts) item(text).click();
    swap.actionButtons[button]?.click();
    return lists();
  };
  return { swap, item, records, lists, move };
}
afterEach(() => void $('.frame').destroy().remove());

test('the buttons move the selected items, unless that is refused; a rebuild keeps them', async () => {
  const available = [{ text: 'a', id: 0 }, { text: 'b', id: '' }, { text: 'c' }];
  const { swap, move, lists } = await start({ available });
  // The ids are written into the very records that were given. Zero counts as an id and stays,
  // while an empty or absent one is replaced.
  expect(available.map(({ id }) => id)).toEqual([
    0,
    expect.stringMatching(/^sw\w+$/),
    expect.stringMatching(/^sw/),
  ]);
  const heard: unknown[] = [];
  swap.element.on('swapupdate', (_event, { items, from, to }: Move) => {
    heard.push([items.map(({ text }) => text).join(''), swap.nameOf(from), to && swap.nameOf(to)]);
  });
  // Clicked as c, then a, the items still move in the order of their list. The second call selects
  // nothing, so it changes nothing and raises no event.
  expect([move('ca', 0), move('', 0)]).toEqual(['b|ac|', 'b|ac|']);
  expect(heard).toEqual([['ac', 'available', 'selected']]);
  // Moved items go to the end: a returns from the third list behind c, giving "ca", and c then
  // lands behind b.
  expect([move('a', 2), move('a', 3), move('c', 1)]).toEqual(['b|c|a', 'b|ca|', 'bc|a|']);
  // The text "FALSE" refuses a move just once here, and the refused move still clears the
  // selection.
  swap.element.one('beforeswap', () => 'FALSE');
  expect(move('b', 0)).toBe('bc|a|');
  expect(swap.element.find('.is-selected')).toHaveLength(0);
  swap.updated();
  expect(lists()).toBe('bc|a|');
  // Entries given for one list empty the others, so b and c are gone and y arrives in an empty
  // list.
  swap.updateDataset({ selected: entries('xy') });
  expect(move('y', 1)).toBe('y|x|');
});

const WRITTEN = `<ul>${[...'abc'].map((text) => `<li><div class="swaplist-item-content"><p>${text}</p></div></li>`).join('')}</ul>`;
test.each([
  ['entries', ''],
  ['markup', WRITTEN],
])('a list of %s that keeps its items hands out copies, and takes none back', async (_kind, written) => {
  const { swap, move, lists } = await start({ keepInList: { available: true } }, written);
  expect(move('b', 0)).toBe('abc|b|');
  // By now b stands in two lists and `item` would find the first, so the copy is selected by its
  // index in its own list.
  swap.listOf('.selected')?.select(0);
  swap.moveElements('.selected', '.available');
  expect(lists()).toBe('abc||');
});

// A button is disabled when its own list is switched off or no list is left for it to lead to.
// Without the middle list, button 0 leads past it, and a lands in the third.
test.each([
  [{ available: false }, [true, true, false, false], 'abc||'],
  [{ additional: false }, [false, false, true, true], 'bc|a|'],
  [{ selected: false }, [false, true, true, false], 'bc||a'],
  [{ selected: false, additional: false }, [true, true, true, true], 'abc||'],
])('draggable %o disables the buttons %o', async (draggable, disabled, after) => {
  const { swap, move } = await start({ draggable });
  expect(swap.actionButtons.get().map((button) => button.matches(':disabled'))).toEqual(disabled);
  expect(move('a', 0)).toBe(after);
  expect(swap.element.find('.is-not-droppable')).toHaveLength(Object.keys(draggable).length);
});

test('what was selected before a search moves too, and is told with where it came from', async () => {
  const { swap, item, lists } = await start({ searchable: true });
  const heard: unknown[] = [];
  swap.element.on('swapupdate', (_event, { items, from }: Move) => {
    heard.push([items.map(({ text }) => text).join(''), swap.nameOf(from)]);
  });
  item('a').click();
  const field = swap.element.find('.searchfield').first();
  // Setting the value by program raises no event, so the search has to be told by a triggered
  // "input".
  field.val('c').trigger('input');
  item('c').click();
  swap.actionButtons[0]?.click();
  field.val('').trigger('input');
  expect([lists(), heard]).toEqual(['b|ac|', [['ac', 'available']]]);
});

test('the next entries are searched for what still stands in the search field', async () => {
  const { swap } = await start({ searchable: true });
  swap.element.find('.searchfield').first().val('x').trigger('input');
  swap.updated({ available: entries('wxy') });
  // Here the page shows fewer items than there are records, so `lists` would fail; the two are
  // checked apart.
  await expect.poll(() => swap.containerOf('available').find('li p').text()).toBe('x');
  expect(swap.dataset.available).toHaveLength(3);
});

test('what was entered in an item moves with it', async () => {
  const template = '<ul>{{#dataset}}<li><p>{{text}}</p><input></li>{{/dataset}}</ul>';
  const { item, move } = await start({ template });
  const amount = () => $(item('b')).find('input');
  await userEvent.fill(amount()[0] as HTMLElement, '5');
  // The index doubles as the button: 0 takes b over, 1 brings it back to the end. The 5 was typed
  // into the page and is in no record given.
  for (const [button, after] of ['ac|b|', 'acb||'].entries())
    expect([move('b', button), amount().val()]).toEqual([after, '5']);
});

test('keys move items, and a search loses none of those that it hides', async () => {
  // Every id contains an x, even "xxxy", so finding three items shows that the search does not go
  // by ids.
  const available = ['x1', 'y', 'x2', 'x3'].map((text) => ({ text, id: 'x'.repeat(3) + text }));
  const { swap, item, records, lists } = await start({ available, searchable: true });
  const search = (term: string) => swap.element.find('.searchfield').first().val(term).trigger('input');
  search('x');
  expect(swap.items).toHaveLength(3);
  item('x1').focus();
  await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}');
  // The hidden y keeps its second place while x1 and x2 change places around it.
  expect(records()).toBe('x2yx1x3||');
  await userEvent.keyboard(' {ArrowDown} {Alt>}{ArrowRight}{ArrowRight}{/Alt}');
  search('');
  // Of the two selected items, x1 has gone two lists on and x3 one, and the hidden y has stayed.
  expect(lists()).toBe('x2y|x3|x1');
  expect(document.activeElement).toBe(item('x1'));
});

test('a mouse and a finger drag items to a place in their own list or another', async () => {
  const { swap, item, lists } = await start({ selected: entries('xy') });
  const handle = (text: string) => item(text).querySelector('.handle') as HTMLElement;
  const top = { targetPosition: { x: 100, y: 5 } };
  await userEvent.dragAndDrop(handle('c'), item('a'), top);
  // Polling also tries again while `lists` throws because page and records do not agree yet.
  await expect.poll(lists).toBe('cab|xy|');
  for (const text of 'cb') item(text).click();
  // Dragging b takes the selected c along, and a drop near the top edge of y puts both before it.
  await userEvent.dragAndDrop(handle('b'), item('y'), top);
  await expect.poll(lists).toBe('a|xcby|');

  const target = handle('x');
  const { left, top: y } = item('a').getBoundingClientRect();
  // A touch event keeps the element it began on as its target, so only these coordinates tell that
  // the finger is over a.
  const changedTouches = [new Touch({ identifier: 1, target, clientX: left + 100, clientY: y + 5 })];
  for (const type of ['touchstart', 'touchmove', 'touchend'])
    target.dispatchEvent(new TouchEvent(type, { changedTouches, bubbles: true, cancelable: true }));
  expect(lists()).toBe('xa|cby|');
  expect(swap.element.find('[id^="sl-"], .over')).toHaveLength(0);
});

test('the lists stand side by side, and in a narrow box of a wide window one below the other', async () => {
  const { swap } = await start();
  const rows = () => new Set(LIST_NAMES.map((name) => swap.containerOf(name).offset()?.top)).size;
  expect(rows()).toBe(1);
  // The window stays 900 pixels wide, so the layout has to follow the width of the box.
  swap.element.width(480);
  expect(rows()).toBe(3);
});
