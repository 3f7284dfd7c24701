/*
 * Checks that Alt with the down arrow moves an item one place and raises one arrangeupdate,
 * whether two lists name each other, nothing, or only one the other.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../../page/findComponents';
import { Arrange } from './Arrange';

afterEach(() => void $('body').destroy().empty());

test.each([
  ['each other', '#b', '#a'],
  ['nothing', '', ''],
  ['only the other', '#b', ''],
])('a key moves an item one place, and is told once, where two lists name %s', (_name, ofFirst, ofSecond) => {
  const listOf = (id: string, other: string) =>
    `<ul id="${id}" ${other && `data-arrange-connectWith="${other}"`}><li>1<li>2<li>3</ul>`;
  $('body').html(listOf('a', ofFirst) + listOf('b', ofSecond));
  const heard: unknown[] = [];
  for (const list of $('ul')) {
    new Arrange(list);
    $(list).on('arrangeupdate', (_event, { endIndex }) => void heard.push(endIndex));
  }
  for (const item of $('li:first-child'))
    item.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', altKey: true, bubbles: true }));
  // Each list goes from 123 to 213, and each move is heard once, with the new index 1.
  expect([$('ul').text(), heard]).toEqual(['213213', [1, 1]]);
});
