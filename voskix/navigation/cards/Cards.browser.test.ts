/*
 * Checks with real scrolling that a card shades what stands above its list while the list is
 * scrolled, and stops at the top.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../../css/index.css';
import '../../lists/listview/ListView';
import '../../locale/english';
import '../../page/findComponents';
import { Cards } from './Cards';

afterEach(() => void $('.card').destroy().remove());

// With a search field above the list, that field takes the shade in place of the header.
test.each([
  ['header', '', '.card-header.is-shadow-scrolling'],
  ['search field', '<div class="listview-search"><input></div>', '.listview-search.is-scrolling'],
])('a long list scrolls inside its card, and the %s is shaded meanwhile', async (_name, search, shaded) => {
  const card = $(`<div class="card" style="height: 200px">
    <div class="card-header">Parts</div>
    <div class="card-content">${search}<div class="listview"><div style="height: 900px"></div></div></div>
  </div>`).appendTo('body');
  new Cards(card);
  const allShaded = () => card.find('.is-shadow-scrolling, .is-scrolling').get();
  card.find('.listview').scrollTop(50);
  // A single true means that one element is shaded and that it is the expected one.
  await expect.poll(() => allShaded().map((each) => each.matches(shaded))).toEqual([true]);
  card.find('.listview').scrollTop(0);
  await expect.poll(allShaded).toEqual([]);
});
