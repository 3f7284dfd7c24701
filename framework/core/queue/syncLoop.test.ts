/*
 * Drives the queue loop through a started app, with a fetch function in place of the server and a
 * clock that the test moves. A test queues saves with `update` or `create`, advances the time, and
 * compares which methods were requested and which outcomes reached the records. Hooks registered
 * on the app stand for what other parts would answer about obsolescence, order, arrival and
 * credentials. Flags such as `isDown` are read at each request, so changing one affects later
 * requests but not one that is already hanging.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';
import { startApp } from '../testing/modelServer';
import type { Outcome } from './hooks';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const SAVE = { urlResource: '/ServiceLine/Save', data: { PrimaryKey: 'L1' }, zelk: { cache: false } };

const status = (code: number) => Response.json({}, { status: code });
const taken = (body = '{}') => new Response(body, { headers: { 'TavrinCore-TransactionID': 'T1' } });

/** An app whose server gives `answer`; `requests` holds the methods but for probes, `outcomes` what the records were told. */
async function setUp(answer: (request: Request, count: number) => Response | Promise<Response>) {
  const device = await createDevice();
  const requests: string[] = [];
  const outcomes: string[] = [];
  // A probe gets 200 and is not recorded. `push` returns the new length, so `count` is 1 for the
  // first request that is no probe.
  device.fetch = async (request) =>
    request.method === 'HEAD' ? status(200) : answer(request, requests.push(request.method));
  const settleRecords = async ({ kind }: Outcome) => void outcomes.push(kind);
  const app = await startApp(device);
  app.queueHooks.register({ settleRecords });
  return { device, app, requests, outcomes, settleRecords };
}

// The GET keeps failing even after the post was taken. Such an answer must not use up one of the
// polls, or the event would time out and an outcome would appear.
test.each([429, 502, 503, 504])('%i is no answer to a post or a poll; pauses grow', async (code) => {
  let isDown = true;
  const { device, app, requests, outcomes } = await setUp(({ method }) => {
    if (method === 'POST') return isDown ? status(code) : taken();
    return status(code);
  });
  await app.update(SAVE, 'L1');
  await device.advance(HOUR_MS);
  // The lower bound shows that the loop does not give up, the upper one that its pauses grow: a
  // fixed pause of five seconds would give about 720 posts in this hour.
  expect(requests.length).toBeGreaterThan(10);
  expect(requests.length).toBeLessThan(20);
  isDown = false;
  await device.advance(HOUR_MS);
  expect([outcomes, requests.at(-1)]).toEqual([[], 'GET']);
});

test('a long pause ends when the network returns', async () => {
  let isDown = true;
  const { device, app, outcomes } = await setUp(() => status(isDown ? 503 : 200));
  await app.update(SAVE, 'L1');
  await device.advance(HOUR_MS);
  isDown = false;
  device.setConnection('4g');
  // No duration is passed: the change has to leave because its pause was ended, not because it ran
  // out.
  await device.advance();
  expect(outcomes).toEqual(['SENT']);
});

test.each([
  ['a question is asked again once that is back', 'GET', ['POST', 'GET', 'GET']],
  ['a change that may have arrived is not sent again before its time', 'POST', ['POST']],
])('of what hangs as the network goes, %s', async (_, hanging, expected) => {
  let hangs = true;
  const { device, app, requests } = await setUp(({ method }) => {
    // This promise never settles, and clearing `hangs` later does not revive it. Only the app
    // itself can give the request up.
    if (hangs && method === hanging) return new Promise(() => undefined);
    return method === 'POST' ? taken() : Response.json({ Status: 3 });
  });
  await app.update(SAVE, 'L1');
  await device.advance(1_000);
  hangs = false;
  device.setConnection('none');
  await device.advance(1_000);
  device.setConnection('wifi');
  await device.advance(10_000);
  expect(requests).toEqual(expected);
  // For the hanging POST, a GET at the end means that the post was repeated after its time, was
  // taken this time, and is now being polled.
  await device.advance(2 * MINUTE_MS);
  expect(requests.at(-1)).toBe('GET');
});

// Each of these counts as PENDING: the first although its body says 3, because a refused question
// is never read for a status; the second because the event has not timed out yet; the third
// because a missing status becomes NaN. With the default count of five, the fifth such poll stops
// the event as TIMED_OUT, and it is not posted again.
test.each([
  ['an error', () => Response.json({ Status: 3 }, { status: 500 })],
  ['an unknown transaction', () => status(404)],
  ['no status', () => status(200)],
])('a poll that is answered with %s never counts as completed', async (_, poll) => {
  const { device, app, requests, outcomes } = await setUp(({ method }) =>
    method === 'POST' ? taken() : poll(),
  );
  await app.update(SAVE, 'L1');
  await device.advance(HOUR_MS);
  expect([outcomes, requests.filter((method) => method === 'POST')]).toEqual([['TIMED_OUT'], ['POST']]);
});

test.each([
  ['has completed it meanwhile', () => Response.json({ Status: 3 }), ['GET']],
  ['does not know it', () => status(404), ['GET', 'POST']],
])('after a time-out the transaction is asked about first: the server %s', async (_, poll, expected) => {
  let hasTimedOut = false;
  const { device, app, requests, outcomes } = await setUp(({ method }) => {
    // Without the transaction header, the 200 completes the repeated post at once, so no further
    // GET follows it.
    if (method === 'POST') return hasTimedOut ? status(200) : taken();
    return hasTimedOut ? poll() : Response.json({ Status: 7 });
  });
  await app.update(SAVE, 'L1');
  await device.advance(HOUR_MS);
  hasTimedOut = true;
  // Emptied in place, because the fetch function of `setUp` pushes to this same array; `count`
  // starts at 1 again too.
  requests.length = 0;
  await app.queueManager.syncAllWithSyncStatusError();
  await device.advance(HOUR_MS);
  // Status 3 completes the event without a second post. The 404 makes it FORGOTTEN, as it comes
  // after a time-out; the transaction is dropped and the next step posts the change anew.
  expect([requests, outcomes]).toEqual([expected, ['TIMED_OUT', 'SENT']]);
});

test('a transaction header proves that the change was taken, whatever the body', async () => {
  const { device, app, requests, outcomes } = await setUp(({ method }) =>
    method === 'POST' ? taken('<html>OK</html>') : Response.json({ Status: 3 }),
  );
  await app.update(SAVE, 'L1');
  await device.advance(HOUR_MS);
  expect([requests, outcomes]).toEqual([['POST', 'GET'], ['SENT']]);
});

test('without that header, an answer to which the post was redirected proves nothing', async () => {
  // `redirected` is a read-only getter on the prototype of Response, so an own property has to
  // cover it.
  const redirected = Object.defineProperty(Response.json({}), 'redirected', { value: true });
  const { device, app, requests, outcomes } = await setUp((_, count) => (count > 1 ? taken() : redirected));
  await app.update(SAVE, 'L1');
  await device.advance(6_000);
  // The second POST shows that the first answer was not believed. The polls get the body `{}` too,
  // which leaves the transaction pending, and more than one may fit into six seconds; hence the
  // slice.
  expect([requests.slice(0, 3), outcomes]).toEqual([['POST', 'POST', 'GET'], []]);
});

test('a large upload gets the three minutes that it needs', async () => {
  let arrive = (): void => undefined;
  const { device, app, requests, outcomes } = await setUp(
    () =>
      new Promise((resolve) => {
        // Hands the answer to the test, which gives it after three minutes. Had the app given up
        // the upload before, a second POST would have been recorded.
        arrive = () => resolve(status(200));
      }),
  );
  await app.update({ ...SAVE, data: { base64: 'x'.repeat(1_000_000) } }, 'PHOTO');
  await device.advance(3 * MINUTE_MS);
  arrive();
  await device.advance();
  expect([requests, outcomes]).toEqual([['POST'], ['SENT']]);
});

test.each([
  ['renewed credentials are tried at once', 2, true, 'REFUSED', ['renew', 'SENT']],
  ['the third refusal leads to the question about the user', 99, true, 'REFUSED', ['renew', 'renew', 'ask']],
  [
    'a user who is accepted sees the change refused',
    99,
    true,
    'ACCEPTED',
    ['renew', 'renew', 'ask', 'REFUSED'],
  ],
  ['credentials that cannot be renewed just now lead to no question', 99, false, 'REFUSED', ['renew']],
] as const)('after a 401 %s', async (_, goodFrom, canRenew, word, expected) => {
  // `goodFrom` is the number of the first request that is answered with 200. With 2, one renewal
  // is enough; with 99, refusals go on: the first two lead to `renew`, the third to `ask`.
  const { device, app, outcomes } = await setUp((_request, count) => status(count < goodFrom ? 401 : 200));
  app.queueHooks.register({
    // `push` returns a length above 0, so this notes the call and then gives `canRenew`.
    renewCredentials: async () => outcomes.push('renew') > 0 && canRenew,
    confirmSignIn: async () => {
      outcomes.push('ask');
      return word;
    },
  });
  await app.update(SAVE, 'L1');
  await device.advance(1_000);
  expect(outcomes).toEqual(expected);
  await device.advance(HOUR_MS);
  // A renewal that fails sets the count of refusals back to 0, so even an hour of them never
  // reaches the third one that would ask about the user.
  expect(outcomes.includes('ask')).toBe(goodFrom === 99 && canRenew);
});

test('a creation whose answer was lost is looked for until the server says; only that event is completed', async () => {
  const { device, app, requests, outcomes } = await setUp((_, count) =>
    count === 1 ? Promise.reject(new TypeError('Failed to fetch')) : status(200),
  );
  let checks = 0;
  // The first two checks reject and the third says that the creation has arrived.
  app.queueHooks.register({ hasArrived: async () => ++checks > 2 || Promise.reject(new Error('no answer')) });
  await app.create(SAVE, 'L1');
  await app.create(SAVE, 'L1'); // a correction
  await device.advance(HOUR_MS);
  // The second POST is the correction's: the creation is completed by the third check without
  // being posted again. The correction was never posted before, so nothing has to be looked for
  // and `checks` stays at 3.
  expect([checks, requests, outcomes]).toEqual([3, ['POST', 'POST'], ['SENT', 'SENT']]);
});

test('an outcome is kept until its records have it: over a failure, a kill, a rebuild and another user', async () => {
  const { device, app, outcomes, settleRecords } = await setUp(() => status(200));
  // Replaces the hook from `setUp`, so the server has the change while its outcome cannot be
  // delivered.
  app.queueHooks.register({ settleRecords: () => Promise.reject(new Error('The disk is full')) });
  await app.update(SAVE, 'L1');
  await device.advance(HOUR_MS);
  const { unsentChanges } = await import('./unsentChanges');
  await (await import('../database/database')).deleteDatabase(await unsentChanges.setAside());

  const next = await startApp(device, 'BEN');
  next.queueHooks.register({ settleRecords });
  // `outcomes` is never emptied, so the second row for ANNA shows that signing in again does not
  // tell the records twice.
  for (const [user, expected] of [
    ['BEN', []],
    ['ANNA', ['SENT']],
    ['ANNA', ['SENT']],
  ] as const) {
    await next.signIn(user);
    await device.advance();
    expect(outcomes).toEqual(expected);
  }
});

test.each([
  ['takes its time', 1_500, 1, 20],
  ['takes longer than the app waits for a probe', 6_000, 1, 100],
  ['lets every second probe through', 0, 2, 100],
])('pauses grow also where each post is lost on a line that %s', async (_, delayMs, nth, most) => {
  const { device, app, requests } = await setUp(() => Promise.reject(new TypeError('Failed to fetch')));
  const { fetch } = device;
  let probes = 0;
  device.fetch = async (request) => {
    if (request.method === 'HEAD') {
      // With `nth` 1 the remainder is always 0 and each probe passes; with 2, probes 1, 3, 5 fail
      // and 2, 4, 6 pass. A probe that gets through must not set the pauses of the lost posts back
      // to short ones.
      if (++probes % nth) throw new TypeError('Failed to fetch');
      await device.wait(delayMs);
    }
    return fetch(request);
  };
  await app.update(SAVE, 'L1');
  await device.advance(HOUR_MS);
  expect(requests.length).toBeLessThan(most);
});

test('a try that is lost while the server comes back for good is soon followed by the next, also after a comeback in vain', async () => {
  let isBack = false;
  let hearsProbes = false;
  const silence = () => new Promise<Response>(() => undefined);
  const { device, app, requests, outcomes } = await setUp(() => (isBack ? status(200) : silence()));
  const { fetch } = device;
  device.fetch = (request) => (request.method === 'HEAD' && !hearsProbes ? silence() : fetch(request));
  await app.update(SAVE, 'L1');
  // Ten silent minutes, one in which only probes are answered, and ten silent ones again: the
  // comeback in vain.
  for (const minutes of [10, 1, 10]) {
    hearsProbes = minutes === 1;
    await device.advance(minutes * MINUTE_MS);
  }
  const before = requests.length;
  // Goes on by seconds until a post has just left. That one hangs for good although the server
  // returns now, so the change can arrive in time only by another try.
  while (requests.length === before) await device.advance(1_000);
  isBack = hearsProbes = true;
  await device.advance(2 * MINUTE_MS);
  expect(outcomes).toEqual(['SENT']);
});

test('a change leaves also where a slow line never lets the server say whether it is obsolete', async () => {
  const { device, app, outcomes } = await setUp(() => status(200));
  const { read } = await import('../read/read');
  const { fetch } = device;
  device.fetch = async (request) => {
    if (request.url.includes('/Whose')) throw new TypeError('Failed to fetch');
    if (request.method === 'HEAD') await device.wait(6_000);
    return fetch(request);
  };
  // A read that fails becomes UNANSWERED. The loop asks again after a pause, but at the seventh
  // time in a row that the server was there it sends without the word.
  const ask = () => read({ urlResource: '/Whose' }).then(Boolean, () => 'UNANSWERED' as const);
  app.queueHooks.register({ isObsolete: ask });
  await app.update(SAVE, 'L1');
  await device.advance(HOUR_MS);
  expect(outcomes).toEqual(['SENT']);
});

test('a change that had to follow others leaves soon after them, though nobody says whether it is obsolete', async () => {
  const { device, app, outcomes } = await setUp(() => status(200));
  let mustFollow = true;
  app.queueHooks.register({
    isObsolete: async () => 'UNANSWERED',
    // While this gives null the change stays queued. The count of unanswered questions is kept
    // meanwhile, so once it may leave, the change need not go through seven of them again.
    asItLeaves: async ({ ajaxOptions }) => (mustFollow ? null : ajaxOptions),
  });
  await app.update(SAVE, 'L1');
  await device.advance(HOUR_MS);
  mustFollow = false;
  await device.advance(6 * MINUTE_MS);
  expect(outcomes).toEqual(['SENT']);
});

test.each([
  ['at once when the last of them has arrived, however long that has taken', false, 0],
  ['after a pause when nothing ends that could wake it', true, 5 * MINUTE_MS],
])('a change that follows others leaves %s', async (_, isDown, pauseMs) => {
  let hasFirst = false;
  const { device, app, outcomes } = await setUp(() => status(hasFirst ? 200 : 503));
  let mustFollow = true;
  app.queueHooks.register({
    mustFollow: async ({ queueId }) => queueId === 'PRINT' && mustFollow && !outcomes.length,
  });
  await app.update(SAVE, 'L1');
  await app.update(SAVE, 'PRINT');
  await device.advance(HOUR_MS);
  hasFirst = true;
  // Here no pause is ended, so five minutes have to be enough. Otherwise the new connection ends
  // the pause of L1, and its outcome is what lets PRINT go: the hook looks at `outcomes`, and the
  // loop wakes followers after a step that is done.
  if (isDown) mustFollow = false;
  else device.setConnection('4g');
  await device.advance(pauseMs + 1_000);
  expect(outcomes).toEqual(['SENT', 'SENT']);
});

test('a change follows also what is queued while the server is asked whether it is obsolete', async () => {
  const { device, app, outcomes } = await setUp(() => status(200));
  let isCancelled = false;
  const isObsolete = async () => {
    // Stands for a change queued during the question. The loop must ask `mustFollow` after
    // `isObsolete`; the other way round it would see false and send.
    isCancelled = true;
    return false;
  };
  app.queueHooks.register({ isObsolete, mustFollow: async () => isCancelled });
  await app.update(SAVE, 'L1');
  await device.advance(MINUTE_MS);
  expect(outcomes).toEqual([]);
});
