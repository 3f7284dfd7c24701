// Opening a job: how soon it stands, and what it leaves behind.
import type { CDPSession, Page } from 'playwright';
import { beforeAll, expect, test } from 'vitest';
import { compare } from '../tools/compare';
import build from './testing/build';
import { press } from './testing/hands';
import { expectHome } from './testing/signIn';
import { signedIn } from './testing/story';

const JOB = '0004000103 | 10';
const ANSWER_MS = 300;
const COLLECTIONS = 3;

beforeAll(build, 300_000);

/** Gives a function that ends once the page has had no request under way for a moment. */
function watchRequests(page: Page): () => Promise<void> {
  let [open, lastEnd] = [0, 0];
  const end = (): void => {
    open = Math.max(0, open - 1);
    lastEnd = Date.now();
  };
  page.on('request', () => open++);
  page.on('requestfinished', end).on('requestfailed', end);
  return async () => {
    lastEnd = Date.now();
    await expect.poll(() => !open && Date.now() - lastEnd > 400, { timeout: 60_000 }).toBe(true);
  };
}

/** Times the way from the tap on the job's card to the page having its title and its summary. */
const open = (page: Page): Promise<{ ms: number }> =>
  page.getByRole('button', { name: JOB, exact: true }).evaluate(
    (card: HTMLElement) =>
      new Promise((done) => {
        const textOf = (selector: string) => document.querySelector(selector)?.textContent ?? '';
        const watcher = new MutationObserver(() => {
          if (textOf('h1') !== 'Job' || !textOf('.record-summary').includes('Northgate Dairy')) return;
          watcher.disconnect();
          done({ ms: performance.now() - start });
        });
        watcher.observe(document.body, { subtree: true, childList: true, characterData: true });
        const start = performance.now();
        card.click();
      }),
  );

async function close(page: Page): Promise<void> {
  await page.getByRole('tabpanel', { name: 'Details' }).waitFor();
  await press(page, 'Back');
  await expectHome(page);
}

/** Counts the functions in all live sets and maps, where stores, models and emitters keep their listeners. */
async function heldFunctions(devTools: CDPSession): Promise<number> {
  const objectGroup = 'count';
  let count = 0;
  for (const expression of ['Set.prototype', 'Map.prototype']) {
    const { result: prototype } = await devTools.send('Runtime.evaluate', { expression, objectGroup });
    const prototypeObjectId = prototype.objectId ?? '';
    const { objects } = await devTools.send('Runtime.queryObjects', { prototypeObjectId, objectGroup });
    const { result } = await devTools.send('Runtime.callFunctionOn', {
      objectId: objects.objectId,
      returnByValue: true,
      functionDeclaration: `function () {
        const valuesOf = (one) => { try { return [...one.values()].flat(); } catch { return []; } };
        return this.flatMap(valuesOf).filter((value) => typeof value === 'function').length;
      }`,
    });
    count += result.value;
  }
  await devTools.send('Runtime.releaseObjectGroup', { objectGroup });
  return count;
}

/**
 * Counts what is alive after garbage collection. The nodes include those that have left the page and are still held.
 * The browser lets go of some only with its next drawing, so it draws and collects several times.
 */
async function alive(page: Page, devTools: CDPSession) {
  const storeListeners = await heldFunctions(devTools);
  for (let round = 0; round < COLLECTIONS; round++) {
    await page.screenshot();
    await devTools.send('HeapProfiler.collectGarbage');
  }
  const { nodes, jsEventListeners: pageListeners } = await devTools.send('Memory.getDOMCounters');
  const files = await page.locator('link').count(); // code that comes later leaves one each
  return { nodes: nodes - files, pageListeners, storeListeners };
}

test('header and summary of a job beside a server that answers at once', async () => {
  const { page, servers } = await signedIn({ screen: 'tablet', look: 'classic' });
  const quiet = watchRequests(page);
  const visit = (delayMs: number) => async () => {
    await quiet();
    if (delayMs) await servers.fail({ times: 'always', failure: { kind: 'slow', delayMs } });
    const time = await open(page);
    await quiet();
    await servers.recover();
    await close(page);
    return time;
  };
  await compare(`header and summary of a job with ${ANSWER_MS} ms for each answer`, {
    bare: visit(0),
    ours: visit(ANSWER_MS),
    beside: 'without',
    limit: 1.2,
  });
});

test('a job leaves nothing behind', async () => {
  const { page } = await signedIn({ screen: 'tablet', look: 'classic' });
  const quiet = watchRequests(page);
  const devTools = await page.context().newCDPSession(page);
  async function afterVisits(count: number) {
    for (let visit = 0; visit < count; visit++) {
      await open(page);
      await close(page);
    }
    await quiet();
    return alive(page, devTools);
  }
  const [early, late] = [await afterVisits(5), await afterVisits(45)];
  const said = ({ nodes, pageListeners, storeListeners }: typeof early): string =>
    `${nodes} nodes, ${pageListeners} listeners in the page, ${storeListeners} in stores`;
  console.log(`BENCH after opening a job 50 times: ${said(late)}; after 5 times: ${said(early)}`);
  for (const kind of ['nodes', 'pageListeners', 'storeListeners'] as const)
    expect.soft(late[kind], kind).toBeLessThanOrEqual(early[kind]);
});
