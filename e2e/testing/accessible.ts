import axe from 'axe-core';
import type { Page } from 'playwright';
import { expect } from 'vitest';

type AxeInPage = typeof axe & { commons: { text: { accessibleText(element: Element): string } } };

/** A toast that begins to come or go during a look is see-through in it. A real fault is there at every look. */
const LOOKS = 4;

async function violationsOf(page: Page): Promise<string[]> {
  // What is still coming in is see-through; rings turn for ever.
  await page.evaluate(() => {
    const ending = document.getAnimations().filter((one) => one.effect?.getTiming().iterations === 1);
    return Promise.all(ending.map((one) => one.finished.catch(() => undefined)));
  });
  return page.evaluate(async () => {
    const found = await (globalThis as unknown as { axe: typeof axe }).axe.run({
      resultTypes: ['violations'],
    });
    return found.violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`);
  });
}

/** The names that several fields of the open dialog, or else of the page, have in common. */
const repeatedNames = (page: Page): Promise<readonly string[]> =>
  page.evaluate(() => {
    const { commons } = (globalThis as unknown as { axe: AxeInPage }).axe;
    const layer = [...document.querySelectorAll('dialog[open]')].at(-1) ?? document;
    const fields = layer.querySelectorAll<HTMLElement>('input:not([type=radio]), textarea, [role=combobox]');
    const names = [...fields]
      .filter((field) => field.getClientRects().length)
      .map((field) => commons.text.accessibleText(field));
    return names.filter((name, place) => names.indexOf(name) < place);
  });

/** Fails when something on the screen keeps anyone from using it, or whoever works by keyboard has lost their place. */
export async function expectAccessible(page: Page): Promise<void> {
  await expect.poll(() => page.evaluate(() => document.activeElement?.tagName)).not.toBe('BODY');
  if (!(await page.evaluate(() => 'axe' in globalThis))) await page.evaluate(axe.source);
  let violations = await violationsOf(page);
  for (let look = 1; look < LOOKS && violations.length; look++) violations = await violationsOf(page);
  expect(violations).toEqual([]);
  expect(await repeatedNames(page)).toEqual([]);
}

/** Waits until that text is shown, and expects its screen to be accessible. */
export async function see(page: Page, text: string | RegExp): Promise<void> {
  await page.getByText(text).filter({ visible: true }).first().waitFor();
  await expectAccessible(page);
}
