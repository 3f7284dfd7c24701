/*
 * Times how long built pages take to set a performance mark, and has `compare` hold one page
 * against a barer one. The pages are built once into a temporary folder and served from there. The
 * browser profile lies in the same folder and serves both tests, so what one page stores is found
 * by the next, unless `openOnNewDevice` clears it first.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { type BrowserContext, chromium } from 'playwright';
import { build, type PreviewServer, preview } from 'vite';
import { afterAll, beforeAll, test } from 'vitest';
import { compare } from '../tools/compare';
import { chromiumPath } from '../tools/setup.mjs';

const folder = mkdtempSync(`${tmpdir()}/vokaline-bench-`);
const root = new URL('bench/', import.meta.url).pathname;
const pages = { configFile: false, root, logLevel: 'error', worker: { format: 'es' } } as const;
let server: PreviewServer;
let context: BrowserContext;

beforeAll(async () => {
  const input = ['plainDatabase', 'bareDatabase', 'core'].map((name) => `${root}${name}.html`);
  const outDir = `${folder}/pages`;
  await build({ ...pages, build: { target: 'es2023', outDir, rolldownOptions: { input } } });
  server = await preview({ ...pages, build: { outDir }, preview: { port: 0 } });
  // A profile on disk: what is opened lies in real files.
  context = await chromium.launchPersistentContext(`${folder}/profile`, {
    executablePath: chromiumPath(),
    args: ['--no-sandbox', '--disable-background-networking'],
  });
}, 120_000);
afterAll(async () => {
  await context.close();
  await server.close();
  rmSync(folder, { recursive: true });
});

/** Measures the time from an empty page until the page has made its mark. */
async function open(name: string, mark = 'ready'): Promise<{ ms: number }> {
  const page = await context.newPage();
  await page.goto(`${server.resolvedUrls?.local[0]}${name}`);
  // The wait goes on while the mark is missing, as the result is then undefined. A mark's
  // `startTime` counts from the page's own navigation, so opening the tab is not in the figure.
  const made = await page.waitForFunction(
    (wanted) => performance.getEntriesByName(wanted)[0]?.startTime,
    mark,
  );
  const ms = Number(await made.jsonValue());
  await page.close();
  return { ms };
}
/** Measures the same on a device that has no files yet. */
async function openOnNewDevice(name: string): Promise<{ ms: number }> {
  const page = await context.newPage();
  const devTools = await context.newCDPSession(page);
  const origin = new URL(server.resolvedUrls?.local[0] ?? '').origin;
  // This empties the storage of the whole origin, the filled tables of the other test included.
  await devTools.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' });
  await page.close();
  return open(name);
}

test('the core is ready soon after its database is', async () => {
  // Done once, ahead of the timing: the page makes its tables with a plain CREATE TABLE, which
  // fails where they exist.
  await open('core.html?fill', 'filled');
  await compare('from an empty page to a ready core on 100,000 rows', {
    // Both pages open the database `core`, which by now holds 20 tables of 5,000 rows.
    bare: () => open('bareDatabase.html'),
    ours: () => open('core.html'),
    limit: 1.5,
  });
});

test('a new device has its first database soon after the engine alone would', async () => {
  await compare('the first database of a new device', {
    bare: () => openOnNewDevice('plainDatabase.html'),
    ours: () => openOnNewDevice('bareDatabase.html'),
    beside: "in the engine's own files",
    limit: 1.5,
  });
});
