import type { Page } from 'playwright';

export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

export const title = (page: Page) => page.getByRole('heading', { level: 1 }).innerText();

/** Opens an entry of the start menu. */
export async function goTo(page: Page, entry: string): Promise<void> {
  await press(page, 'Menu');
  await page.getByRole('navigation').getByRole('button', { name: entry, exact: true }).click();
}

/** Chooses an entry of the header's menu. */
export async function more(page: Page, entry: string): Promise<void> {
  await press(page, 'More');
  await page.getByRole('menuitem', { name: entry }).click();
}

export const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();

/** Types into the first field of that name. */
export const enter = (page: Page, field: string, value: string) =>
  page.getByRole('textbox', { name: field }).first().fill(value);

export async function pick(page: Page, field: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: field }).click();
  await page.getByRole('option', { name: option }).click();
}

/** Takes the time that a picker offers, which is now. */
export const acceptTime = (page: Page, picker: string) =>
  page.getByRole('dialog', { name: picker }).getByRole('button', { name: 'OK' }).click();

/** Presses a button of the alert with that text. Toasts stand within an open dialog, and their "Close" is not meant. */
export const answer = (page: Page, question: string | RegExp, button: string) =>
  page
    .getByRole('alertdialog')
    .filter({ hasText: question })
    .getByRole('button', { name: button, exact: true })
    .filter({ hasText: button })
    .click();

/** Closes the toasts that stand. They are found and closed in one step, since each also leaves by itself. */
export const closeToasts = (page: Page) =>
  page
    .getByRole('status')
    .getByRole('button', { name: 'Close' })
    .evaluateAll((buttons: HTMLElement[]) => {
      for (const button of buttons) button.click();
    });

/** Closes the alert of a failed background load whenever it stands in the way: it comes at a moment of its own. */
export const closeLoadAlerts = (page: Page) =>
  page.addLocatorHandler(page.getByRole('alertdialog').filter({ hasText: 'You can go on' }), (alert) =>
    alert.getByRole('button', { name: 'Close' }).click(),
  );
