/*
 * Measures how long the app takes from opening its address to showing the sign-in form, and
 * compares that with a bare page that shows the same button. Both are built for production, served
 * locally and opened in one browser, whose profile lies in a temporary folder. The folder and the
 * browser are made before the test, and serve and open depend on them.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium } from 'playwright';
import { build, type PreviewServer, preview } from 'vite';
import { afterAll, beforeAll, test, vi } from 'vitest';
import { compare } from '../tools/compare';
import { chromiumPath } from '../tools/setup.mjs';

const pathOf = (name: string): string => new URL(name, import.meta.url).pathname;
const app = { configFile: pathOf('../app/vite.config.ts') };
/**
 * With configFile false, Vite does not look for a configuration file, so the bare page is built
 * from what stands here.
 */
const emptyPage = { configFile: false, root: pathOf('emptyPage'), worker: { format: 'es' } } as const;

let folder: string;
let device: BrowserContext;
const servers: PreviewServer[] = [];

async function serve(config: typeof app | typeof emptyPage, name: string): Promise<string> {
  // Build and preview share this object, so what is served is what was just written to this
  // folder.
  const quiet = { ...config, logLevel: 'error', build: { outDir: join(folder, name) } } as const;
  vi.stubEnv('NODE_ENV', 'production'); // else it would carry React's slower build for development
  await build(quiet);
  vi.unstubAllEnvs();
  const server = await preview({ ...quiet, preview: { port: 0 } });
  servers.push(server);
  return server.resolvedUrls?.local[0] ?? '';
}
/** Times the opening of an address, each time on an empty device. */
async function open(address: string): Promise<{ ms: number }> {
  const page = await device.newPage();
  await page.goto(address, { waitUntil: 'commit' });
  // Both pages must show this text in the first button inside #react, or the wait runs out.
  await page.waitForFunction(() => document.querySelector('#react button')?.textContent === 'Sign In');
  // The page's clock starts with its navigation, so the time taken to create the tab is not
  // counted.
  const ms = await page.evaluate(() => performance.now());
  const devTools = await device.newCDPSession(page);
  // The app is left before its storage is cleared, so that it cannot write anything back
  // afterwards.
  await page.goto('about:blank');
  await devTools.send('Storage.clearDataForOrigin', { origin: new URL(address).origin, storageTypes: 'all' });
  await page.close();
  return { ms };
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'start-'));
  // Not a private window, which writes files many times slower.
  device = await chromium.launchPersistentContext(join(folder, 'profile'), {
    executablePath: chromiumPath(),
    args: ['--no-sandbox'],
    serviceWorkers: 'block',
  });
});
afterAll(async () => {
  // The browser keeps its profile in the folder and so has to be closed before the folder is
  // removed.
  await device.close();
  for (const server of servers) await server.close();
  await rm(folder, { recursive: true, force: true });
});

test('the sign-in form beside an empty page', async () => {
  const bare = await serve(emptyPage, 'empty');
  const ours = await serve(app, 'app');
  await compare('from an empty page to the sign-in form', {
    bare: () => open(bare),
    ours: () => open(ours),
    limit: 2,
  });
});
