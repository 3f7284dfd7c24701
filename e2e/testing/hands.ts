import type { Page } from 'playwright';

export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

export const title = (page: Page) => page.getByRole('heading', { level: 1 }).innerText();

/** Opens an entry of the start menu. */
export async function goTo(page: Page, entry: string): Promise<void> {
  await press(page, 'Menu');
  await page.getByRole('navigation').getByRole('button', { name: entry, exact: true }).click();
}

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
