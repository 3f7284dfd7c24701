import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import axe from 'axe-core';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { type PreviewServer, preview } from 'vite';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { chromiumPath } from '../tools/setup.mjs';

// From the icon to the home screen, each story on a device and with a server of its own.

let folder: string;
let device: BrowserContext;
let server: PreviewServer;
let address: string;

async function startServer(port = 0): Promise<void> {
  server = await preview({
    configFile: new URL('../app/vite.config.ts', import.meta.url).pathname,
    preview: { port, strictPort: port > 0 },
    logLevel: 'error',
  });
  address = server.resolvedUrls?.local[0] ?? '';
}
async function openBrowser(): Promise<void> {
  device = await chromium.launchPersistentContext(join(folder, 'profile'), {
    executablePath: chromiumPath(),
    args: ['--no-sandbox'],
    viewport: { width: 390, height: 844 },
    screen: { width: 390, height: 844 },
  });
  device.setDefaultTimeout(15_000);
}
async function openApp(): Promise<Page> {
  const page = await device.newPage();
  await page.goto(address);
  return page;
}
/** What the back office or the network does to the next requests. */
const order = (rule: object) =>
  fetch(`${address}_test/failures`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(rule),
  });

/** So that there is a download to be seen. */
const SLOW_TABLES = { on: '/TableData', times: 'always', failure: { kind: 'slow', delayMs: 50 } };

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'start-'));
  await startServer();
  await openBrowser();
});
afterEach(async () => {
  await device.close();
  await server.close();
  await rm(folder, { recursive: true, force: true });
});

/** Nothing on the screen keeps anyone from using it. */
async function expectAccessible(page: Page): Promise<void> {
  // What is still coming in is see-through; rings turn for ever.
  await page.evaluate(() => {
    const ending = document.getAnimations().filter((one) => one.effect?.getTiming().iterations === 1);
    return Promise.all(ending.map((one) => one.finished.catch(() => undefined)));
  });
  await page.evaluate(axe.source);
  const violations = await page.evaluate(async () => {
    const found = await (globalThis as unknown as { axe: typeof axe }).axe.run();
    return found.violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`);
  });
  expect(violations).toEqual([]);
}
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const title = (page: Page) => page.getByRole('heading', { level: 1 }).innerText();

/** A new device has single sign-on from its administrator; here somebody wants to sign in by name. */
async function chooseServer(page: Page, url = `${address}REST`): Promise<void> {
  const notice = page.getByRole('status').getByRole('button', { name: 'Close' });
  if (await notice.isVisible()) await notice.click();
  await page.getByLabel('Use Single Sign On.').setChecked(false);
  await press(page, 'Connection Settings');
  await page.getByRole('textbox', { name: 'Server URL' }).fill(url);
  await press(page, 'Save');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}
async function signIn(page: Page, user = 'mlind', password = 'demo'): Promise<void> {
  await page.getByLabel('Username').fill(user);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await press(page, 'Sign In');
}
const expectHome = (page: Page) => page.getByRole('heading', { name: 'My Agenda' }).waitFor();

test('the first day: in by name, around the menu, offline by choice, another look, out, and in again at the gateway', async () => {
  const page = await openApp();
  await page.getByText("Your company's sign-in page opens next.").waitFor();
  await page.getByText('Server URL has been saved by system administrator').waitFor();
  await expectAccessible(page);
  await chooseServer(page);
  await expectAccessible(page);
  await order(SLOW_TABLES);
  await signIn(page);
  await page.getByRole('progressbar').waitFor();
  await expectAccessible(page);
  await expectHome(page);
  await expectAccessible(page);

  await press(page, 'Menu');
  await page.getByText('Mara Lind').waitFor();
  await page.getByText('Data synced').waitFor();
  await expectAccessible(page);
  const rows = await page.getByRole('navigation').getByRole('listitem').allInnerTexts();
  const entries = rows.filter((text) => !text.startsWith('Shortcuts')); // a folder, not a screen
  expect(entries).toEqual([
    'My Agenda',
    'Time Log',
    'Customers',
    'Equipment',
    'Van Inventory',
    'Receiving',
    'Transaction Manager',
  ]);
  for (const entry of entries) {
    await press(page, entry);
    await expect.poll(() => title(page)).toBe(entry);
    await expectAccessible(page);
    await press(page, 'Menu');
  }

  await page.getByLabel('Offline Mode').click();
  await page.getByText('Offline. Your changes are kept and sent later.').waitFor();
  await page.getByText('System offline').waitFor();
  await expectAccessible(page);
  await page.getByLabel('Offline Mode').click();
  await page.getByText('Data synced').waitFor();

  const look = () => page.locator('html').getAttribute('data-look');
  expect(await look()).toBe('classic');
  await press(page, 'Settings');
  await expectAccessible(page);
  await page.getByLabel('Use classic view').click();
  await press(page, 'Save');
  await expect.poll(look).toBe('modern');
  await expectAccessible(page);

  await press(page, 'Sign out');
  await page.getByText('Unsent changes stay on this device.').waitFor();
  await expectAccessible(page);
  await page.getByRole('alertdialog').getByRole('button', { name: 'Sign out' }).click();
  await page.getByLabel('Use Single Sign On.').setChecked(true);
  const [gateway] = await Promise.all([page.waitForEvent('popup'), press(page, 'Sign In')]);
  await gateway.getByLabel('User name').fill('mlind');
  await gateway.getByLabel('Password').fill('demo');
  await gateway.getByRole('button', { name: 'Sign in' }).click();
  await expectHome(page);
  expect(await look()).toBe('modern');
});

test('without its server the app starts, the user is still signed in, and the home screen stands', async () => {
  let page = await openApp();
  await chooseServer(page);
  await signIn(page);
  await expectHome(page);
  await page.evaluate(() => navigator.serviceWorker.ready);
  await device.close();
  await server.close();

  await openBrowser();
  page = await openApp();
  await expectHome(page);
  await press(page, 'Menu');
  await page.getByText('Mara Lind').waitFor();
  expect(await page.getByRole('navigation').getByRole('listitem').count()).toBe(8);
});

test('a first download that was cut off goes on where it was', async () => {
  let page = await openApp();
  const tables = () => {
    const asked: string[] = [];
    page.on('request', (request) => {
      const { pathname, searchParams } = new URL(request.url());
      if (pathname.endsWith('/TableData')) asked.push(searchParams.get('TableID') ?? '');
    });
    return asked;
  };
  const first = tables();
  await order(SLOW_TABLES);
  await chooseServer(page);
  await signIn(page);
  await page.getByRole('progressbar').waitFor();
  await expect.poll(() => first.length, { interval: 10 }).toBeGreaterThan(15);
  await device.close();

  await openBrowser();
  page = await openApp();
  const second = tables();
  await order({ on: '/REST/Navigation', times: 'always', failure: { kind: 'unreachable' } });
  await signIn(page);
  await page.getByText('The server does not answer').waitFor();
  await expectAccessible(page);
  await fetch(`${address}_test/reset`, { method: 'POST' });
  await press(page, 'Try again');
  await expectHome(page);
  expect(second).not.toContain(first[0]);
  expect(second.length).toBeGreaterThan(10);
});

test('whatever keeps somebody from signing in is said in one sentence, with a way on', async () => {
  const page = await openApp();
  const expectSaid = async (sentence: string, wayOn: string): Promise<void> => {
    const dialog = page.getByRole('alertdialog');
    await dialog.getByText(sentence).waitFor();
    await expectAccessible(page);
    await dialog.locator('.modal-buttonset').getByRole('button', { name: wayOn }).click();
  };
  await chooseServer(page, 'http://nobody.invalid/REST');
  await signIn(page);
  await expectSaid('The server nobody.invalid cannot be reached.', 'Connection Settings');
  await page.getByRole('textbox', { name: 'Server URL' }).fill(`${address}REST`);
  await press(page, 'Save');
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  await signIn(page, 'mlind', 'wrong');
  await expectSaid('Invalid username and/or password', 'Close');
  await order({
    on: '/REST/',
    times: 'always',
    failure: { kind: 'error', status: 503, text: 'Closed for the night' },
  });
  await signIn(page);
  await expectSaid('The server answered with error 503', 'Close');
  await fetch(`${address}_test/reset`, { method: 'POST' });
  await signIn(page);
  await expectHome(page);

  const second = await openApp();
  await second.getByText('The app is open in another window.').waitFor();
  await expectAccessible(second);
  await second.close();

  // Overnight the server has forgotten who this is.
  await order({ on: '/REST/', times: 'always', failure: { kind: 'refused' } });
  await page.reload();
  await expectSaid('User Session is expired, please relogin.', 'Close');
  await fetch(`${address}_test/reset`, { method: 'POST' });

  await signIn(page, 'jberg');
  await expectSaid('mlind worked on this device last.', 'Sign In');
  await expectHome(page);
  await press(page, 'Menu');
  await page.getByText('Jonas Berg').waitFor();
});
