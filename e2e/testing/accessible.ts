import axe from 'axe-core';
import type { Page } from 'playwright';
import { expect } from 'vitest';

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

/** The fields of the open dialog, or else of the page, that go by the same name as one before them. */
async function repeatedFields(page: Page): Promise<readonly string[]> {
  const shown = await page.locator('#react, dialog[open]').last().ariaSnapshot();
  const fields: readonly string[] = shown.match(/(textbox|combobox|searchbox|checkbox) "[^"]*"/g) ?? [];
  return fields.filter((field, place) => fields.indexOf(field) < place);
}

/** Fails when something on the screen keeps anyone from using it, or whoever works by keyboard has lost their place. */
export async function expectAccessible(page: Page): Promise<void> {
  await expect.poll(() => page.evaluate(() => document.activeElement?.tagName)).not.toBe('BODY');
  if (!(await page.evaluate(() => 'axe' in globalThis))) await page.evaluate(axe.source);
  let violations = await violationsOf(page);
  for (let look = 1; look < LOOKS && violations.length; look++) violations = await violationsOf(page);
  expect(violations).toEqual([]);
  expect(await repeatedFields(page)).toEqual([]);
}

/** Waits until that text is shown, and expects its screen to be accessible. */
export async function see(page: Page, text: string | RegExp): Promise<void> {
  await page.getByText(text).filter({ visible: true }).first().waitFor();
  await expectAccessible(page);
}
