import axe from 'axe-core';
import $ from 'jquery';
import { beforeAll, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Locale } from '../locale/english';
import { theme } from '../themes/theme';
import { applyLook } from './page';

const examples = () =>
  $('.controls li a')
    .map((_i, link) => link.getAttribute('href') ?? '')
    .get();
const show = (address: string) => {
  location.hash = address;
  $(window).trigger('hashchange');
};

async function problems(part: string): Promise<string[]> {
  const { violations } = await axe.run(part, { resultTypes: ['violations'] });
  return violations.flatMap(({ id, nodes }) =>
    nodes.map((node) => `${id}: ${node.target} ${node.failureSummary}`),
  );
}

beforeAll(() => Locale.addCulture('he-IL', { language: 'he', direction: 'right-to-left', messages: {} }));

test.each(theme.themes().map(({ id }) => id))(
  'axe finds nothing in %s',
  async (id) => {
    await page.viewport(id.includes('classic') ? 390 : 1280, 900);
    await applyLook({ theme: id, culture: id.endsWith('dark') ? 'he-IL' : 'en-US' });
    expect(document.documentElement.dir).toBe(id.endsWith('dark') ? 'rtl' : 'ltr');
    expect(await problems('html')).toEqual([]);
    for (const address of examples()) {
      show(address);
      expect(await problems('main'), address).toEqual([]);
    }
  },
  60_000,
);

test('from the list to a control and its settings by keyboard', async () => {
  await page.viewport(1280, 900);
  await applyLook({ culture: 'en-US' });
  $('.controls input').trigger('focus');
  await userEvent.keyboard('expand{Tab}{Enter}');
  await expect.poll(() => $('h1').text()).toBe('Expandable Area');
  const area = $('.stage .expandable-area');
  await userEvent.keyboard('{Tab}{Enter}');
  expect(document.activeElement).toBe(area.find('.expandable-header')[0]);
  await expect.poll(() => $('.log').text()).toContain('afterexpand');
  await userEvent.keyboard('{Tab}{Tab} ');
  expect(area.hasClass('has-bottom-border')).toBe(true);
  expect($('code').text()).toBe('$(element).expandablearea({ bottomBorder: true });');
});
