/*
 * Drives the queue in iframes against one model server that outlives them, so each new frame has
 * to go on with what the removed one left behind. Several rounds save under random troubles; a
 * last frame without troubles then empties the queues. The server's list of saves is finally held
 * against the changes whose `save` had resolved.
 */
import { expect, test } from 'vitest';
import { type Fate, ModelServer, type Save } from '../testing/modelServer';
import type { OpenApp } from '../testing/page';
import { randomFrom } from '../testing/random';

const QUEUES = ['Q1', 'Q2', 'Q3'];
const TROUBLES: readonly Fate[] = ['refused', 'unreachable', 'unheard', 'failing', 'unauthorized'];
const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

async function openFrame(server: ModelServer) {
  const frame = document.createElement('iframe');
  const source = new URL('../testing/page.ts', import.meta.url);
  frame.srcdoc = `<script type="module" src="${source}"></script>`;
  document.body.append(frame);
  // The load event waits for the module script, so `openApp` is there afterwards.
  await new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
  const { openApp } = frame.contentWindow as unknown as { openApp: OpenApp };
  return { frame, app: openApp(server.fetch) };
}

/** What happens follows from the seed; how far the browser has come by then does not. */
test.each([1, 2, 3, 4])('a page that is closed at any moment loses no change: seed %i', async (seed) => {
  const random = randomFrom(seed);
  const pick = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)] as T;
  let troubles = 0.2;
  const server = new ModelServer(() => (random() < troubles ? pick(TROUBLES) : 'ok'), random);
  const confirmed: Save[] = [];
  let number = 0;
  for (let round = 0; round < 4; round++) {
    const { frame, app } = await openFrame(server);
    // Lets 1 to 20 more saves through: with 7 confirmed and a draw of 0.5, the frame goes once 18
    // are.
    const closesAfter = confirmed.length + 1 + Math.floor(random() * 20);
    const work = async (): Promise<void> => {
      const { save, resend } = await app;
      for (;;) {
        const change: Save = { PrimaryKey: String(++number), user: 'ANNA', queueId: pick(QUEUES), number };
        await save(change);
        // A save cut off by the closing is not counted, since it may or may not have been stored.
        confirmed.push(change);
        if (random() < 0.1) await resend();
      }
    };
    void work();
    await expect.poll(() => confirmed.length, { interval: 1 }).toBeGreaterThanOrEqual(closesAfter);
    await sleep(random() * 10);
    frame.remove();
  }

  // The server's callback reads this variable at each call, so the same server now answers 'ok'.
  troubles = 0;
  const { frame, app } = await openFrame(server);
  const { resend, unsent } = await app;
  await expect.poll(() => resend().then(unsent)).toEqual([]);
  frame.remove();
  const arrived = new Set(server.saves.map(({ PrimaryKey }) => PrimaryKey));
  expect(confirmed.filter(({ PrimaryKey }) => !arrived.has(PrimaryKey))).toEqual([]);
  for (const queue of QUEUES) {
    const order = server.saves.filter(({ queueId }) => queueId === queue).map((save) => save.number);
    // Gaps and equal neighbours pass: 4, 4, 6 is in order, 6, 4 is not.
    expect(order).toEqual(order.toSorted((a, b) => a - b));
  }
});
