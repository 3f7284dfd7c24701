/*
 * Checks in a real browser what needs layout and focus: which entries of a trail fit, which move
 * into its menu, and how the keyboard reaches them. The helper sets the viewport and the text
 * direction, builds a trail from six places and collects the entries whose callbacks ran. The
 * tests then compare what stands in sight with what the menu offers.
 */
import $ from 'jquery';
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import { Breadcrumb } from './Breadcrumb';

const PLACES = [
  'Region North',
  'Harbour plant',
  'Pump hall 2',
  'Cooling circuit',
  'Circulation pump',
  'Shaft seal',
];

async function create(width: number, dir = 'ltr') {
  await page.viewport(width, 600);
  document.dir = dir;
  onTestFinished(() => {
    $('body').destroy().empty();
    document.dir = '';
  });
  const chosen: string[] = [];
  // Links and plain texts take turns.
  const breadcrumbs = PLACES.map((content, index) => ({
    content,
    href: index % 2 ? '#place' : undefined,
    // Gives undefined, so the entry prevents the click's default and the links leave the address
    // alone.
    callback: () => void chosen.push(content),
  }));
  return { chosen, trail: new Breadcrumb($('<nav>').appendTo('body').get(0), { breadcrumbs }) };
}
const textsOf = (elements: Iterable<Element>) => [...elements].map((each) => each.textContent);
const inSight = () =>
  textsOf(
    [...$('.breadcrumb-item')].filter((item) => {
      const { left, right } = item.getBoundingClientRect();
      return item.checkVisibility({ visibilityProperty: true }) && left >= 0 && right <= innerWidth + 0.5;
    }),
  );

test.each(['ltr', 'rtl'])('entries go into the menu and back, none lost or doubled, %s', async (dir) => {
  const { trail } = await create(1440, dir);
  const menu = $(trail.overflowBtn ?? []).data('popupmenu');
  const counts: number[] = [];
  for (const width of [1440, 600, 450, 320, 450, 600, 1440]) {
    await page.viewport(width, 600);
    await expect.poll(() => innerWidth).toBe(width);
    // The size is stored at the end of a refit, so equal widths show that the trail has been
    // fitted to this viewport.
    await expect
      .poll(() => trail.previousSize?.width === trail.list?.getBoundingClientRect().width)
      .toBe(true);
    const hasButton = $('.overflow-btn').is(':visible');
    if (hasButton) menu.open();
    // Entries leave from the start, so those of the menu followed by those in sight give the full
    // order.
    expect([...textsOf($('.popupmenu.is-open a')), ...inSight()], `${width} px`).toEqual(PLACES);
    expect(hasButton).toBe(inSight().length < PLACES.length);
    counts.push(inSight().length);
  }
  // The widths run down to 320 and back by the same steps, so the counts must read the same both
  // ways.
  expect(counts).toEqual(counts.toReversed());
  expect(counts[0]).toBe(PLACES.length);
  expect(counts[3]).toBeLessThan(3);
});

test('is worked by the keyboard alone', async () => {
  const { chosen } = await create(320);
  const focused = () => document.activeElement?.textContent;
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.poll(focused).toBe('Region North');
  await userEvent.keyboard('{Enter}');
  await expect.poll(focused).toBe('More Breadcrumbs');
  await userEvent.keyboard('{Enter}');
  await expect.poll(focused).toBe('Region North');
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await expect.poll(focused).toBe('More Breadcrumbs');
  const shown = inSight();
  // Overflowed entries have a tabindex of -1, so Tab goes from the button straight to those in
  // sight.
  for (const _entry of shown) await userEvent.keyboard('{Tab}{Enter}');
  expect(chosen).toEqual(['Region North', 'Harbour plant', ...shown]);
  expect(location.hash).not.toBe('#place');
});
