import type { Locator, Page } from 'playwright';
import { expect } from 'vitest';

/** Puts the focus on a control, which has to be able to have it, and presses Enter. */
async function pressEnter(control: Locator, times = 1): Promise<void> {
  const usable = control.and(control.page().locator(':enabled'));
  // What a dialog covers does not take the focus.
  await expect
    .poll(() =>
      usable.evaluate((element: HTMLElement) => {
        element.focus();
        return document.activeElement === element;
      }),
    )
    .toBe(true);
  for (let press = 0; press < times; press++) await control.page().keyboard.press('Enter');
}

/** From now on this story presses keys where others tap. */
export function workByKeyboard(page: Page): void {
  const hand = Object.getPrototypeOf(page.locator('body')) as Locator;
  hand.click = function (this: Locator) {
    return pressEnter(this);
  };
  hand.dblclick = function (this: Locator) {
    return pressEnter(this, 2);
  };
}
