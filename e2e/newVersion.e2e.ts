import { cp, mkdtemp, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import { officeView } from './testing/atTheOffice';
import { buildApp } from './testing/build';
import { acceptTime, goTo, openTab, press } from './testing/hands';
import { beginReport, describeRepair, readMeter, save } from './testing/inJob';
import { downloadTheDay, expectStatus, leaveJob, openJob, takeStep } from './testing/onAgenda';
import { expectHome } from './testing/signIn';
import { firstSignIn, killAndReopen, newDevice } from './testing/story';

const NOTES = 'Typed while the new version came.';
/** The new version has all its scripts and styles here, so it shares no address with the old one. */
const NEW_ASSETS = 'next';

/** Gives a folder to serve the app from, and what puts another version in its place. Nothing of the old one stays. */
async function twoVersions(): Promise<{ folder: string; release: () => Promise<void> }> {
  const both = await mkdtemp(join(tmpdir(), 'vokaline-versions-'));
  onTestFinished(() => rm(both, { recursive: true, force: true }));
  const [folder, next] = [join(both, 'served'), join(both, 'next')];
  await cp(String(process.env.BUILD_DIR), folder, { recursive: true });
  await buildApp(next, '--assetsDir', NEW_ASSETS);
  async function release(): Promise<void> {
    await rename(folder, join(both, 'old'));
    await rename(next, folder);
  }
  return { folder, release };
}

const newScript = (page: Page) => page.locator(`script[src^="/${NEW_ASSETS}/"]`);

/** The browser looks for a new version at moments of its own. This is one, and lasts until the version is on the device. */
async function fetchNewVersion(page: Page): Promise<void> {
  await page.evaluate(async () => void (await (await navigator.serviceWorker.ready).update()));
  const waits = () => page.evaluate(async () => Boolean((await navigator.serviceWorker.ready).waiting));
  await expect.poll(waits, { timeout: 120_000 }).toBe(true);
}

const shows = (page: Page, text: string) => page.getByText(text).filter({ visible: true }).first().waitFor();

/** Opens a screen of each part of the app that is loaded when it is first needed. It begins and ends on the agenda. */
async function openEveryScreen(page: Page): Promise<void> {
  await openJob(page, 2);
  await openTab(page, 'Service report');
  await expect.poll(() => page.getByLabel('Repair notes').textContent()).toBe(NOTES);
  await openTab(page, 'Meters');
  await shows(page, 'Reading 5300');
  await leaveJob(page);
  for (const [entry, text] of [
    ['Customers', 'Bright Foods'],
    ['Van Inventory', 'BEARING-9'],
    ['Equipment', 'CR-2001'],
    ['Time Log', 'Travel, hours'],
    ['Sent to the office', 'Start travel'],
    ['My Agenda', 'Pump P-7 leaks at the shaft'],
  ] as const) {
    await goTo(page, entry);
    await shows(page, text);
  }
}

/** The screens above cannot be all: this asks for each script and style that the running version has. */
async function expectAllFilesAtHand(page: Page, files: readonly string[]): Promise<void> {
  const isAtHand = async (file: string) => (await fetch(file).catch(() => undefined))?.ok;
  const missing: string[] = [];
  for (const file of files) if (!(await page.evaluate(isAtHand, file))) missing.push(file);
  expect(files.length).toBeGreaterThan(20);
  expect(missing).toEqual([]);
}

test('an installation that a network answers with its own page is refused, and the next start makes up for it', async () => {
  const both = await mkdtemp(join(tmpdir(), 'vokaline-portal-'));
  onTestFinished(() => rm(both, { recursive: true, force: true }));
  const folder = join(both, 'served');
  await cp(String(process.env.BUILD_DIR), folder, { recursive: true });
  const file = join(folder, 'oauth.html'); // the page that is open does without it
  const rightContent = await readFile(file);
  await writeFile(file, '<html>Hotel Astoria</html>');
  const { device, page } = await newDevice({ folder });
  await page.waitForEvent('console', (line) => /oauth\.html did not come as it was built/.test(line.text()));
  await page.close();

  await writeFile(file, rightContent);
  const next = await device.openApp();
  await next.evaluate(async () => void (await navigator.serviceWorker.ready));
  await next.close();
  await device.setOffline(true);
  const offline = await device.openApp();
  await shows(offline, 'Sign in');
}, 300_000);

test('a new version arrives while changes are unsent and a form is open', async () => {
  const { folder, release } = await twoVersions();
  const filesIn = async (assets: string) =>
    (await readdir(join(folder, assets)))
      .filter((name) => !name.endsWith('.woff'))
      .map((name) => `/${assets}/${name}`);
  const oldFiles = await filesIn('assets');
  const story = await firstSignIn({ screen: 'tablet', isWatched: true, folder });
  const { device, servers, page } = story;
  await downloadTheDay(page);
  await takeStep(page, 2, 'Start travel');
  await acceptTime(page, 'Start travel');
  await expectStatus(page, 2, 'Travelling');
  await openJob(page, 2);
  await servers.fail({ on: 'POST /REST', times: 'always', failure: { kind: 'unreachable' } });
  await readMeter(page, '5300');
  await beginReport(page);
  await describeRepair(page, NOTES);

  await release();
  await fetchNewVersion(page);
  // A second window has nothing open, but must not bring the new version over the first.
  const second = await device.openApp();
  await shows(second, 'The app is open in another window.');
  await second.close();
  // Nor does a page that asks for it, as earlier versions do in the midst of each start.
  await page.evaluate(async () =>
    (await navigator.serviceWorker.ready).waiting?.postMessage({ type: 'SKIP_WAITING' }),
  );

  // The old version goes on, though the server has none of its files any more.
  await device.setOffline(true);
  await save(page);
  await page.reload();
  await expectHome(page);
  await openEveryScreen(page);
  await expectAllFilesAtHand(page, oldFiles);
  expect(await newScript(page).count()).toBe(0);

  // The next start brings the new one, without a network.
  await killAndReopen(story);
  await newScript(story.page).waitFor({ state: 'attached' });
  await expectStatus(story.page, 2, 'Travelling');
  await openEveryScreen(story.page);
  await expectAllFilesAtHand(story.page, await filesIn(NEW_ASSETS));
  expect(await officeView(servers, 2)).toMatchObject({ statuses: [], readings: [], report: { notes: [] } });

  await servers.recover();
  await device.setOffline(false);
  await openJob(story.page, 2);
  await press(story.page, 'Send');
  await expect
    .poll(() => officeView(servers, 2), { timeout: 120_000 })
    .toMatchObject({ statuses: [141], readings: [5300], report: { symptom: 'Leak', notes: [NOTES] } });
  expect(device.faults).toEqual([]);
}, 900_000);
