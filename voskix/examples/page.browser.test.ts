/*
 * Tries the example page as a whole: axe in every theme, an example that fails to load, and a way
 * through the page by keyboard. Importing `./page` builds the page into the body once, so the
 * tests share it, and each goes on from the look and address the one before has left.
 */
import axe from 'axe-core';
import $ from 'jquery';
import { beforeAll, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { loadCulture } from '../testing/cultures';
import { theme } from '../themes/theme';
import { catalogue } from './catalogue';
import { applyLook } from './page';

beforeAll(() => loadCulture('he-IL'));

test.each(theme.themes().map(({ id }) => id))('axe finds nothing in %s', async (id) => {
  // One run per theme covers both widths and both directions: "classic" themes get 390 pixels, and
  // those ending in "dark" get Hebrew, which must turn the page to rtl.
  await page.viewport(id.includes('classic') ? 390 : 1280, 900);
  location.hash = 'ExpandableArea';
  await applyLook({ theme: id, culture: id.endsWith('dark') ? 'he-IL' : 'en-US' });
  expect(document.documentElement.dir).toBe(id.endsWith('dark') ? 'rtl' : 'ltr');
  const { violations } = await axe.run('html', { resultTypes: ['violations'] });
  expect(violations.flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.target}`))).toEqual([]);
});

test('an example that cannot be loaded says so, and the page goes on', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  // The name has to be in the catalogue, since the page ignores a hash that is not.
  (catalogue as Map<string, unknown>).set('Broken', () => Promise.reject(new Error('half written')));
  location.hash = 'Broken';
  await expect.poll(() => $('[role="alert"]').text()).toContain('half written');
  location.hash = 'Styles';
  await expect.poll(() => $('.stage').text()).toContain('Next step');
});

test('from the list to a control and its settings by keyboard', async () => {
  await page.viewport(1280, 900);
  await applyLook({ culture: 'en-US' });
  $('.demo-controls input').trigger('focus');
  await userEvent.keyboard('expandable area{Tab}{Enter}');
  await expect.poll(() => $('h1').text()).toBe('Expandable Area');
  const area = $('.stage .expandable-area');
  await userEvent.keyboard('{Tab}{Enter}');
  expect(document.activeElement).toBe(area.find('.expandable-header')[0]);
  await expect.poll(() => $('.demo-log').text()).toContain('afterexpand');
  // The space switches the checkbox that the third Tab reaches, and the code shown then names that
  // one setting.
  await userEvent.keyboard('{Tab}{Tab}{Tab} ');
  expect(area.hasClass('has-bottom-border')).toBe(true);
  expect($('code').text()).toBe('$(element).expandablearea({ bottomBorder: true });');
});
