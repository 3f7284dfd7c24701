/*
 * Exercises reads against a scripted server that is slow, silent or unreachable, and checks where
 * each answer came from and how long it took. `setUp` fills the device with answers saying 'old',
 * then swaps in a fetch that says 'new' after a set delay, so a body shows which of the two a read
 * brought. Time is the device's own and moves only when a test advances it; waits of minutes
 * therefore cost nothing, and the expected seconds are exact. Tests change `server` or
 * `device.fetch` midway to let the server fail or recover.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';
import type { ReadMode, RequestOptions } from '../types';

const NEVER = Number.POSITIVE_INFINITY;
/**
 * These ids have a kept answer after `setUp`; tests that need a read without one take 10 or 11.
 */
const ROW = [1, 2, 3, 4, 5, 6, 7, 8, 9];
const job = (id: number, mode?: ReadMode): RequestOptions => ({ urlResource: `/Job/${id}`, zelk: { mode } });

/** A device that has read the jobs 1 to 9 once. From then on its server answers 'new' after `server.delayMs`. */
async function setUp(delayMs: number) {
  const device = await createDevice();
  const app = await device.start(async () => ({
    ...(await import('../zelk')),
    ...(await import('../environment')),
    ...(await import('../net/connectivity')),
    ...(await import('./responseCache')),
  }));
  const { zelk, environment } = app;
  app.relayConnectivity();
  device.fetch = async () => Response.json({ is: 'old' });
  for (const id of ROW) await zelk.read(job(id));

  // The delays are read when a request comes in, so a later change leaves requests already under
  // way as they were. While `probeDelayMs` is undefined, probes (HEAD) take as long as reads.
  const server = { delayMs, probeDelayMs: undefined as number | undefined, asked: [] as string[] };
  device.fetch = ({ method, url }) => {
    server.asked.push(`${method} ${url}`);
    const delay = (method === 'HEAD' ? server.probeDelayMs : undefined) ?? server.delayMs;
    return new Promise((resolve) => {
      // With `NEVER` nothing is scheduled and the promise stays pending, as with a server that
      // accepts a request and says nothing.
      if (delay < NEVER) environment.schedule(() => resolve(Response.json({ is: 'new' })), delay);
    });
  };

  /** Reads one after the other, and gives what each read brought and the seconds that all of them took. */
  async function readRow(...requests: RequestOptions[]): Promise<[outcomes: string, seconds: number]> {
    const start = device.now;
    let end: number | undefined;
    const outcomes = new Set<string>();
    // Not awaited here: the reads wait for the clock, which only the loop below moves, so awaiting
    // them first would hang.
    void (async () => {
      for (const request of requests) {
        const result = await zelk.read<{ is: string }>(request).catch(() => undefined);
        // Equal outcomes merge, in the order they first occurred: nine kept answers and then a
        // failure give 'old KEPT,failed'.
        outcomes.add(result ? `${result.body.is} ${zelk.originOf(result.body)}` : 'failed');
      }
      end = device.now;
    })();
    for (await device.advance(); end === undefined; ) await device.advance(1_000);
    return [[...outcomes].join(), (end - start) / 1_000];
  }
  const kept = async (id: number) => (await app.readKept(`/Job/${id}`))?.body;
  return { ...app, device, server, readRow, kept };
}

// Each pair is the outcome and its seconds. With a kept answer the usual GET gives up waiting
// after 5 s; without one it fails at 6 s, when the server counts as silent. A later read then
// takes 0 s. Modes whose `endsOnSilence` is false wait out the limit of 100 s both times, except
// that WAIT_UNLESS_KEPT takes a kept answer as the usual GET does.
test.each<[ReadMode | undefined, string, number, [string, number], [string, number]]>([
  [undefined, 'kept', 1, ['old KEPT', 5], ['old KEPT', 0]],
  [undefined, 'not kept', 10, ['failed', 6], ['failed', 0]],
  ['ONLY_FROM_NETWORK', 'kept', 1, ['failed', 6], ['failed', 0]],
  ['WAIT_FOR_NETWORK', 'kept', 1, ['failed', 100], ['failed', 100]],
  ['WAIT_FOR_NETWORK_FALLBACK_TO_CACHE', 'kept', 1, ['old KEPT', 100], ['old KEPT', 100]],
  ['KEPT_FIRST', 'kept', 1, ['old KEPT', 0], ['old KEPT', 0]],
  ['KEPT_FIRST', 'not kept', 10, ['failed', 6], ['failed', 0]],
  ['WAIT_UNLESS_KEPT', 'kept', 1, ['old KEPT', 5], ['old KEPT', 0]],
  ['WAIT_UNLESS_KEPT', 'not kept', 10, ['failed', 100], ['failed', 100]],
])('mode %s, an answer %s: the first read and a later one', async (mode, _, id, first, later) => {
  const { device, readRow } = await setUp(NEVER);
  expect(await readRow(job(id, mode))).toEqual(first);
  await device.advance(1_000);
  expect(await readRow(job(id, mode))).toEqual(later);
});

test.each([
  ['is sent again by itself, though its server never falls silent', false, { is: 'new' }, ['/Job/10']],
  ['is not sent again once the user has signed out', true, undefined, []],
])('a read that is lost once %s', async (_, hasLeft, answer, announced) => {
  const { zelk, device, kept } = await setUp(0);
  const { fetch } = device;
  const late: unknown[] = [];
  zelk.eventEmitter.on(zelk.events.reads.answeredLate, (key) => late.push(key));
  device.fetch = async (request) => {
    // Probes get through, so the server does not count as silent and only the read itself is lost.
    if (request.method === 'HEAD') return Response.json({});
    throw new TypeError('Failed to fetch');
  };
  await expect(zelk.read(job(10))).rejects.toThrow();
  device.fetch = fetch;
  if (hasLeft) await zelk.authenticatedRequests.lockAuthenticatedRequests();
  await device.advance(10_000);
  expect([await kept(10), late]).toEqual([answer, announced]);
});

test('what is taken from the device first is new the next time', async () => {
  const { device, readRow } = await setUp(2_000);
  expect(await readRow(job(1, 'KEPT_FIRST'))).toEqual(['old KEPT', 0]);
  await device.advance(2_000);
  expect(await readRow(job(1, 'KEPT_FIRST'))).toEqual(['new KEPT', 0]);
});

test('a request that may change something is waited for', async () => {
  const { readRow } = await setUp(30_000);
  expect(await readRow({ ...job(1), type: 'POST' })).toEqual(['new SERVER', 30]);
});

test('a row of reads waits once; the server is probed until it answers, and no other counts as silent', async () => {
  const { zelk, device, server, readRow } = await setUp(NEVER);
  const told: string[] = [];
  for (const name of ['SERVER_SILENT', 'SERVER_ANSWERS']) zelk.eventEmitter.on(name, () => told.push(name));
  // Nine separate waits of 5 s would make 45. The first read takes its kept answer at 5 s, silence
  // is established at 6 s, and the rest no longer wait.
  expect(await readRow(...ROW.map((id) => job(id)))).toEqual(['old KEPT', 6]);
  expect([zelk.isOnline(), zelk.isServerUsable()]).toEqual([true, false]);
  expect(zelk.isServerUsable('https://server.test/documents')).toBe(true);

  await device.advance(600_000);
  // Fewer than 50 requests in 600 s, the nine reads included, means probes come more than 12 s
  // apart on average.
  expect(server.asked.length).toBeLessThan(50);
  server.delayMs = 0;
  await device.advance(15_000);
  expect([zelk.isServerUsable(), told]).toEqual([true, ['SERVER_SILENT', 'SERVER_ANSWERS']]);
  server.asked.length = 0;
  await device.advance(600_000);
  expect(server.asked).toEqual([]);
});

test('a server that cannot be reached counts as silent a second after the first failure, until a probe gets through', async () => {
  const { zelk, device } = await setUp(0);
  const { fetch } = device;
  device.fetch = async () => {
    throw new TypeError('Failed to fetch');
  };
  await zelk.read(job(1));
  // The failed read gave its kept answer without the clock moving, so the second has not yet
  // passed.
  expect(zelk.isServerUsable()).toBe(true);
  await device.advance(1_000);
  expect(zelk.isServerUsable()).toBe(false);
  device.fetch = fetch;
  await device.advance(5_000);
  expect(zelk.isServerUsable()).toBe(true);
});

test('all data of a server that takes 8 s for each answer arrives', async () => {
  const { device, readRow, kept } = await setUp(8_000);
  const ids = [...ROW, 10];
  expect(await readRow(...ids.map((id) => job(id)))).toEqual(['old KEPT,failed', 6]);
  // The reads ended at 6 s, before any 8 s answer could arrive; the requests have to outlive them
  // for the new data to be kept.
  await device.advance(10_000);
  expect(await Promise.all(ids.map(kept))).toEqual(ids.map(() => ({ is: 'new' })));
});

test('a server that answers its probe is only slow, until it stops answering that too', async () => {
  const { server, readRow, environment } = await setUp(30_000);
  server.probeDelayMs = 900;
  expect(await readRow(job(10))).toEqual(['new SERVER', 30]);
  // Scheduled before the read because `readRow` moves the clock. Job 11 has no kept answer, yet it
  // survives the usual 6 s while probes are answered, and fails at 11 s instead of waiting 30 s
  // for its answer.
  environment.schedule(() => {
    server.probeDelayMs = NEVER;
  }, 7_000);
  expect(await readRow(job(11))).toEqual(['failed', 11]);
});

test('a late answer does not replace what was kept after it was asked for', async () => {
  const { device, readRow, keep, kept } = await setUp(8_000);
  await readRow(job(1));
  // Stamped at 5 s, when the read fell back to its kept answer. The server's answer comes at 8 s
  // but counts from its question at 0 s, so it is the older one and must not overwrite the edit.
  await keep('/Job/1', { is: 'edited' });
  await device.advance(10_000);
  expect(await kept(1)).toEqual({ is: 'edited' });
});

test.each(['the user works offline by choice', 'another user has signed in'])(
  'nothing is sent for earlier reads once %s',
  async (change) => {
    const { zelk, device, server, readRow } = await setUp(NEVER);
    await readRow(job(1), job(2), job(3));
    // Emptied so that only requests sent after the change are counted.
    server.asked.length = 0;
    if (change.includes('offline')) zelk.setOfflineMode(true);
    else {
      await zelk.auth.setOwner('berg', 'https://server.test/REST');
      await zelk.authenticatedRequests.unlockAuthenticatedRequests();
    }
    await device.advance(1_000);
    expect(server.asked).toEqual([]);
  },
);
