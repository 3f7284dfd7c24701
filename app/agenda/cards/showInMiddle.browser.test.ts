/*
 * Lays out a small agenda in a real page and measures where showInMiddle scrolls it. The
 * stylesheets are loaded because the positions are read from rendered boxes.
 */
import 'voskix/css/index.css';
import '../AgendaContainer.css';
import './CalendarFilter.css';
import { expect, test } from 'vitest';
import { showInMiddle } from './showInMiddle';

const HEADING = 70;
const CARD = 106;
const HEADER = 56; // covers the top of the page

/** Three days with four cards each, under a strip that scrolls away with them. */
function showDays(): HTMLElement {
  const card = (key: string) => `<li data-key="${key}" style="height: ${CARD}px"></li>`;
  const day = (name: string) => `<section data-group="${name}"><header style="height: ${HEADING}px"></header>
    <ul style="margin: 0; padding: 0; list-style: none">${[1, 2, 3, 4].map((at) => card(name + at)).join('')}</ul></section>`;
  // The tall block at the end leaves room to scroll even the last card up to the middle.
  document.body.innerHTML = `<div style="height: ${2 * HEADER}px"></div>
    <main class="agenda-content"><div class="agenda">${['a', 'b', 'c'].map(day).join('')}</div></main>
    <div style="height: 2000px"></div>`;
  return document.querySelector('.agenda') as HTMLElement;
}

test.each([
  ['a card of the second day', 'b3'],
  ['the last card', 'c4'],
])('%s comes to the middle, with a whole card or heading at the top', (_, key) => {
  const list = showDays();
  const card = list.querySelector(`[data-key=${key}]`) as HTMLElement;
  showInMiddle(card);
  // Leaves out the first card of each day: with that one at the top, its heading would be hidden
  // under the page header.
  const tops = [...list.querySelectorAll('section, li + li')].map((each) => each.getBoundingClientRect().top);
  expect(tops.map(Math.round)).toContain(HEADER);
  const middle = card.getBoundingClientRect().top + CARD / 2;
  // Aligning a whole card or heading at the top moves the wanted card, so it may be off the middle
  // by up to one card's height.
  expect(Math.abs(middle - (innerHeight + HEADER) / 2)).toBeLessThanOrEqual(CARD);
});

test('a card that is in sight where the page begins leaves the strip above it there', () => {
  const list = showDays();
  showInMiddle(list.querySelector('[data-key=a1]') as HTMLElement);
  expect(document.documentElement.scrollTop).toBe(0);
});
