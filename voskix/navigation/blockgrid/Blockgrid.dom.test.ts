/*
 * Drives real grids in the document and checks what they draw, mostly through the block titles.
 * The cases cover the move of old settings, the shared record list, the page kept across updates
 * and a selection that spans pages. Several rely on changing the caller's array between two starts
 * of the same grid.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import '../../locale/english';
import { Blockgrid } from './Blockgrid';

const parts = () => ['Seal', 'Gasket', 'Bearing'].map((title) => ({ title }));
const host = () => $('<div>').appendTo('body');
const titles = ({ element }: Blockgrid, selector = '.block') =>
  [...element.find(selector)].map((each) => each.textContent);

test('page sizes at the top level move into the pager settings, with a warning each', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { settings } = new Blockgrid(host(), { pagesize: 10 });
  expect(settings.pagerSettings).toMatchObject({ pagesize: 10, pagesizes: [10, 25, 50, 75] });
  expect(settings).not.toHaveProperty('pagesize');
  // Exactly one warning: `pagesizes` was not given, so it is skipped.
  expect(warn.mock.calls).toEqual([[expect.stringContaining('`pagerSettings.pagesize` setting')]]);
  warn.mockRestore();
});

test("the grid holds the caller's own list", () => {
  const dataset = parts();
  const grid = new Blockgrid(host(), { dataset });
  dataset.shift();
  // Starting the control again without settings redraws from the same array, now one record
  // shorter.
  grid.element.blockgrid();
  expect(titles(grid)).toEqual(['Gasket', 'Bearing']);
});

test('a new setting leaves the user on his page, or on the last one that is left', () => {
  const dataset = parts();
  const grid = new Blockgrid(host(), { dataset, paging: true, pagerSettings: { pagesize: 1 } });
  grid.pagerAPI?.setActivePage(3);
  expect(titles(grid.updated({ withImage: false }))).toEqual(['Bearing']);
  // Two records at one per page leave two pages, so active page 3 falls back to min(3, 2) = 2,
  // which shows the gasket.
  dataset.pop();
  expect(titles(grid.updated())).toEqual(['Gasket']);
});

// Each row gives the mode, the titles selected at the end, and those still marked after returning
// to page one. In single mode the second click replaces the first.
test.each([
  ['single', ['Bearing'], []],
  ['multiple', ['Seal', 'Bearing'], ['Seal']],
] as const)('a %s selection holds across pages', (selectable, selected, onFirstPage) => {
  const grid = new Blockgrid(host(), {
    dataset: parts(),
    selectable,
    paging: true,
    pagerSettings: { pagesize: 2 },
  });
  const click = (selector: string) => grid.element.find(selector)[0]?.click();
  click('.block');
  click('.pager-next .btn-icon');
  expect(titles(grid)).toEqual(['Bearing']);
  click('.block');
  click('.pager-prev .btn-icon');
  expect(grid.selectedRows.map(({ title }) => title)).toEqual(selected);
  // Matches only blocks where the class and the checked input agree.
  expect(titles(grid, '.is-selected:has(:checked)')).toEqual(onFirstPage);
  grid.destroy();
});
