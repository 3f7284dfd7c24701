import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import type { Page } from 'playwright';
import { assignment, element } from 'tavrin-server/data/keys';
import { build, preview } from 'vite';
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { compare } from '../tools/compare';
import buildApp from './testing/build';
import type { DemoServers } from './testing/DemoServers';
import { Device } from './testing/Device';
import { press } from './testing/hands';
import { showJob } from './testing/onAgenda';
import { chooseServer, signIn } from './testing/signIn';
import { newDevice } from './testing/story';

type Look = 'classic' | 'modern';

const DAY_MS = 86_400_000;
const JOBS_A_DAY = 10;
const ROUNDS = 11;
const SCRIPT_LIMIT_KB = 345;
const STATUS_BUTTON = 'button.status';

/** Leaves the technician the demo's first 13 jobs, and gives her copies of the second, ten a day, up to `count`. */
async function allocate(servers: DemoServers, count: number): Promise<void> {
  const find = async (table: string, key: string) =>
    (await servers.records(table)).find(({ PrimaryKey }) => PrimaryKey === key);
  for (const n of [14, 15])
    await servers.save('ServiceAssignmentElement', { PrimaryKey: element(n), CRMUserID: null });
  const job = await find('ServiceAssignment', assignment(2));
  const ofJob = await find('ServiceAssignmentElement', element(2));
  for (let copy = 0; copy < count - 13; copy++) {
    const [n, laterMs] = [1000 + copy, (1 + Math.floor(copy / JOBS_A_DAY)) * DAY_MS];
    await servers.save('ServiceAssignment', {
      ...job,
      PrimaryKey: assignment(n),
      ServiceAssignmentNumber: String(n),
      AssignmentPlannedStartDATE: Number(job?.AssignmentPlannedStartDATE) + laterMs,
      AssignmentPlannedFinishDATE: Number(job?.AssignmentPlannedFinishDATE) + laterMs,
    });
    const keys = { PrimaryKey: element(n), ServiceAssignmentID: assignment(n) };
    await servers.save('ServiceAssignmentElement', { ...ofJob, ...keys });
  }
}

interface Place {
  readonly device: Device;
  readonly servers: DemoServers;
}

/** A device with a kept sign-in, on which the agenda has been open until all its jobs were read ahead. */
async function deviceWith(jobs: number, look: Look): Promise<Place> {
  const { page, device, servers } = await newDevice({ look });
  await allocate(servers, jobs);
  await chooseServer(page);
  await signIn(page);
  // One of the jobs is through, and leaves the agenda at the first load.
  const readAhead = () =>
    page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('entityData_')).length);
  await expect.poll(readAhead, { timeout: 200_000 }).toBe(jobs - 1);
  await page.evaluate(async () => void (await navigator.serviceWorker.ready));
  await page.close();
  return { device, servers };
}

/** A device for the least that an app like ours can do: React, and an open database. */
async function deviceWithEmptyPage(): Promise<Device> {
  const outDir = mkdtempSync(join(tmpdir(), 'empty-'));
  const root = new URL('emptyPage', import.meta.url).pathname;
  const config = { configFile: false, root, logLevel: 'error', worker: { format: 'es' } } as const;
  vi.stubEnv('NODE_ENV', 'production'); // else it would carry React's slower build for development
  await build({ ...config, build: { outDir } });
  vi.unstubAllEnvs();
  const server = await preview({ ...config, build: { outDir }, preview: { port: 0 } });
  onTestFinished(async () => {
    await server.close();
    rmSync(outDir, { recursive: true });
  });
  return Device.unpack(server.resolvedUrls?.local[0] ?? '');
}

/** Times the opening of the app until that element is laid out. */
async function open(device: Device, selector = STATUS_BUTTON): Promise<{ ms: number }> {
  const page = await device.openApp();
  const shownAt = await page.waitForFunction(
    (one) => document.querySelector(one)?.clientHeight && performance.now(),
    selector,
  );
  const ms = Number(await shownAt.jsonValue());
  await page.close();
  return { ms };
}

/** Starts or stops the travel to job 2 just after the app has opened. Times from OK to the button's new label. */
async function changeStatus(device: Device): Promise<{ ms: number }> {
  const page = await device.openApp();
  await showJob(page, 2);
  const card = `[data-key="${assignment(2)}"]`;
  const button = page.locator(`${card} ${STATUS_BUTTON}`);
  const before = await button.textContent();
  await button.click();
  await press(page, before === 'Travelling' ? 'Pause travel' : 'Start travel');
  const ms = await page
    .getByRole('dialog')
    .getByRole('button', { name: 'OK' })
    .evaluate(
      async (ok: HTMLElement, { selector, label }) => {
        const start = performance.now();
        ok.click();
        while ((document.querySelector(selector)?.textContent ?? label) === label)
          await new Promise(requestAnimationFrame);
        return performance.now() - start;
      },
      { selector: `${card} ${STATUS_BUTTON}`, label: before },
    );
  await page.close();
  return { ms };
}

/** Lets the office change a job, and refreshes the agenda. Times from the tap until the card shows the change. */
async function refresh({ device, servers }: Place): Promise<{ ms: number }> {
  const page = await device.openApp();
  await page.locator(STATUS_BUTTON).first().waitFor();
  await page.waitForTimeout(3_000); // the start has asked the server by itself by then
  const Description = `Changed at ${Date.now()}`;
  await servers.save('ServiceAssignment', { PrimaryKey: assignment(2), Description });
  await press(page, 'More');
  const ms = await page.getByRole('menuitem', { name: 'Refresh' }).evaluate(
    async (entry: HTMLElement, { card, text }) => {
      const start = performance.now();
      entry.click();
      while (!document.querySelector(card)?.textContent?.includes(text))
        await new Promise(requestAnimationFrame);
      return performance.now() - start;
    },
    { card: `[data-key="${assignment(2)}"]`, text: Description },
  );
  await page.close();
  return { ms };
}

/** Gives the addresses of the scripts that a page and its workers have loaded. */
async function scriptsOf(page: Page): Promise<string[]> {
  const read = () => [location.href, ...performance.getEntriesByType('resource').map(({ name }) => name)];
  const loaded = await Promise.all([page.evaluate(read), ...page.workers().map((one) => one.evaluate(read))]);
  return [...new Set(loaded.flat())].filter((address) => address.endsWith('.js'));
}

beforeAll(buildApp, 120_000);

test('the script of the first load', async () => {
  const { page } = await newDevice({ look: 'classic' });
  await page.getByLabel('Use Single Sign On.').waitFor();
  let bytes = 0;
  for (const address of await scriptsOf(page))
    bytes += gzipSync(await (await fetch(address)).arrayBuffer()).length;
  const kb = Math.round(bytes / 1000);
  console.log(
    `BENCH script of the first load, with its workers (gzip): ${kb} KB (at most ${SCRIPT_LIMIT_KB})`,
  );
  expect(kb).toBeLessThanOrEqual(SCRIPT_LIMIT_KB);
});

/** Says how many requests something took, and fails when they are too many. */
function keepsRequests(name: string, count: number, limit: number): void {
  console.log(`BENCH ${name}: ${count} requests (fewer than ${limit})`);
  expect.soft(count).toBeLessThan(limit);
}

test('the requests of an agenda with 300 jobs', async () => {
  const { page, servers } = await newDevice({ look: 'classic' });
  await allocate(servers, 300);
  let requests = 0;
  // The jobs after the coming days are read at once behind them, until the test has seen that those are ready.
  const later = Array.from({ length: 300 }, (_, copy) => assignment(1000 + 6 * JOBS_A_DAY + copy));
  page.on('request', (request) => {
    const { pathname, search } = new URL(request.url());
    if (pathname.startsWith('/REST') && !later.some((job) => search.includes(job))) requests++;
  });
  await chooseServer(page);
  await signIn(page);
  const areMarked = (mark: string, ...jobs: readonly number[]) =>
    page.evaluate(
      (keys) => keys.every((key) => localStorage.getItem(key)),
      jobs.map((job) => mark + assignment(job)),
    );
  const areRead = (...jobs: readonly number[]) => areMarked('entityData_', ...jobs);
  const comingDays = Array.from({ length: 6 * JOBS_A_DAY }, (_, copy) => 1000 + copy);
  const patient = { timeout: 200_000, interval: 100 };
  await expect.poll(() => areMarked('entryLists_', 2, ...comingDays), patient).toBe(true);
  expect(await areRead(2, ...comingDays)).toBe(true);
  keepsRequests('from the sign-in until the coming seven days are ready', requests, 1000);
  await expect.poll(() => areRead(1000 + 286), patient).toBe(true);

  await page
    .locator(`[data-key="${assignment(2)}"]`)
    .getByRole('heading')
    .getByRole('button')
    .first()
    .click();
  await page.locator('.entity-card').first().waitFor();
  await page.waitForTimeout(5_000);
  requests = 0;
  await press(page, 'Back');
  await page.locator(STATUS_BUTTON).first().waitFor();
  await page.waitForTimeout(5_000);
  keepsRequests('the return to the agenda', requests, 20);
}, 900_000);

// One test for each look, since its three figures share the device with 13 jobs.
test.each<Look>(['classic', 'modern'])(
  'the %s look',
  async (look) => {
    const keeps = (name: string, ways: Omit<Parameters<typeof compare>[1], 'limit'>, limit = 2) =>
      expect.soft(compare(`${name}, ${look}`, { rounds: ROUNDS, ...ways, limit })).resolves.toBeUndefined();

    const [empty, few] = await Promise.all([deviceWithEmptyPage(), deviceWith(13, look)]);
    const start = { bare: () => open(empty, '#react button'), ours: () => open(few.device), rounds: 21 };
    await keeps('from a kept sign-in to the first cards', start);
    empty.slowdown = few.device.slowdown = 4;
    await keeps('the same with the processor slowed four times', start, 3);
    few.device.slowdown = 1;
    await empty.switchOff();

    const many = await deviceWith(300, look);
    for (const [name, run, limit] of [
      ['the first cards', ({ device }: Place) => open(device)],
      ['a status change', ({ device }: Place) => changeStatus(device), 2.5],
      ...(look === 'classic' ? [['Refresh', refresh, 5] as const] : []),
    ] as const)
      await keeps(
        `${name} with 300 jobs`,
        {
          bare: () => run(few),
          ours: () => run(many),
          beside: 'with 13',
        },
        limit,
      );
  },
  900_000,
);
