import type { Page } from 'playwright';
import { closeToasts, press } from './hands';

/** Turns a new device, which has single sign-on from its administrator, to signing in by name. */
export async function chooseServer(page: Page, url = new URL('/REST', page.url()).href): Promise<void> {
  const singleSignOn = page.getByLabel('Use Single Sign On.');
  await singleSignOn.waitFor();
  await closeToasts(page);
  await singleSignOn.setChecked(false);
  await press(page, 'Connection Settings');
  await page.getByRole('textbox', { name: 'Server URL' }).fill(url);
  await press(page, 'Save');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

export async function signIn(page: Page, user = 'mlind', password = 'demo'): Promise<void> {
  await page.getByLabel('Username').fill(user);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await press(page, 'Sign In');
}

/** Waits for the alert that a failed load behind the home screen raises, and closes it. */
export const closeLoadAlert = (page: Page) =>
  page
    .getByRole('alertdialog')
    .filter({ hasText: 'You can go on with the data that is on this device.' })
    .getByRole('button', { name: 'Close', exact: true })
    .click();

export const expectHome = (page: Page) => page.getByRole('heading', { name: 'My Agenda' }).waitFor();
