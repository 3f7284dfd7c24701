import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium } from 'playwright';
import { build, type PreviewServer, preview } from 'vite';
import { afterAll, beforeAll, test } from 'vitest';
import { compare } from '../tools/compare';
import { chromiumPath } from '../tools/setup.mjs';

const pathOf = (name: string): string => new URL(name, import.meta.url).pathname;
const app = { configFile: pathOf('../app/vite.config.ts') };
const emptyPage = { configFile: false, root: pathOf('emptyPage'), worker: { format: 'es' } } as const;

let folder: string;
let browser: Browser;
const servers: PreviewServer[] = [];

async function serve(config: typeof app | typeof emptyPage, name: string): Promise<string> {
  const quiet = { ...config, logLevel: 'error', build: { outDir: join(folder, name) } } as const;
  await build(quiet);
  const server = await preview({ ...quiet, preview: { port: 0 } });
  servers.push(server);
  return server.resolvedUrls?.local[0] ?? '';
}
/** On a device that has never seen the page. */
async function open(address: string): Promise<void> {
  const context = await browser.newContext({ serviceWorkers: 'block' });
  const page = await context.newPage();
  await page.goto(address, { waitUntil: 'commit' });
  await page.waitForFunction(() => document.querySelector('#react button')?.textContent === 'Sign In');
  await context.close();
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'start-'));
  browser = await chromium.launch({ executablePath: chromiumPath(), args: ['--no-sandbox'] });
});
afterAll(async () => {
  await browser.close();
  for (const server of servers) await server.close();
  await rm(folder, { recursive: true, force: true });
});

test('the sign-in form beside an empty page', async () => {
  const bare = await serve(emptyPage, 'empty');
  const ours = await serve(app, 'app');
  await compare('From an empty page to the sign-in form', {
    bare: () => open(bare),
    ours: () => open(ours),
    limit: 2,
  });
});
