import type { Page } from 'playwright';

export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

export const title = (page: Page) => page.getByRole('heading', { level: 1 }).innerText();

/** Opens an entry of the start menu. */
export async function goTo(page: Page, entry: string): Promise<void> {
  await press(page, 'Menu');
  await page.getByRole('navigation').getByRole('button', { name: entry, exact: true }).click();
}
