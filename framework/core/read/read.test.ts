/*
 * Checks which answer a read gives, and which one stays kept, when the network, the clock, the
 * user or the stored data change around it. Each test creates its own device, sets its `fetch`,
 * time or connection, and works with the modules that `device.start(load)` hands over. Starting
 * the same device again finds what was stored before. Time passes by `device.now` or
 * `device.advance`, so pauses and ages need no real waiting.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';
import type { RequestOptions } from '../types';

/**
 * The imports stand inside the function so that the modules load when a device starts, not along
 * with the tests.
 */
const load = async () => ({
  ...(await import('./read')),
  ...(await import('./readLocks')),
  ...(await import('./responseCache')),
  ...(await import('../auth/owner')),
  ...(await import('../database/database')),
});
const JOB: RequestOptions = { urlResource: '/Job/Get', data: { JobID: 'J1' } };
const from = (mode: 'ONLY_FROM_CACHE' | 'ONLY_FROM_NETWORK', more = {}) => ({
  ...JOB,
  zelk: { mode, ...more },
});

test('without a network the kept answer stands in, with its time and the reason', async () => {
  const device = await createDevice();
  const { read } = await device.start(load);
  device.fetch = async () => Response.json({ title: 'Pump' });
  const fresh = await read(JOB);
  expect(fresh).toEqual({ body: { title: 'Pump' }, timestamp: '2026-01-05T08:00:00.000Z', isKept: false });

  // The clock moves on so that the unchanged `timestamp` below proves something: it tells when the
  // server was asked, not when the kept answer was read.
  device.now += 60_000;
  device.connection = 'none';
  expect(await read(JOB)).toEqual({
    ...fresh,
    isKept: true,
    serverError: expect.objectContaining({ data: expect.anything() }),
  });
  expect(await read(from('ONLY_FROM_CACHE'))).toEqual({ ...fresh, isKept: true });
  // In this mode the failure itself comes through, without the wrapper that holds a server and a
  // cache error.
  await expect(read(from('ONLY_FROM_NETWORK'))).rejects.toMatchObject({ data: { status: 0 } });
  // Another request to the same address is not the same question.
  await expect(read({ ...JOB, type: 'POST' })).rejects.toMatchObject({ serverError: expect.anything() });
});

test('with nothing kept, both failures are told', async () => {
  const device = await createDevice();
  const { read } = await device.start(load);
  device.fetch = async () => new Response('{}', { status: 500 });
  await expect(read(from('ONLY_FROM_CACHE'))).rejects.toThrow('Found no user data results');
  // The message of the combined error is the server's when there is one, so the cache failure
  // shows in its own field only.
  await expect(read(JOB)).rejects.toMatchObject({
    serverError: { data: { status: 500 } },
    cacheError: { message: 'Found no user data results' },
  });
});

test.each([
  ['persistInCache', { persistInCache: false }],
  ['cache', { cache: false }],
])('%s: false leaves no answer behind', async (_, zelk) => {
  const device = await createDevice();
  const { read, readKept } = await device.start(load);
  device.fetch = async () => Response.json(1);
  await read({ ...JOB, zelk });
  expect(await readKept('/Job/Get?JobID=J1')).toBeUndefined();
});

test('values left out of the key do not tell answers apart, only their first does count', async () => {
  const { cacheKey } = await (await createDevice()).start(load);
  const zelk = { omitUrlParameterValues: ['Today', 'FilterID', 'None'] };
  // `FilterID=1` in the address is the first of its name and loses its value; the 4 from `data` is
  // the second and stays. `NotToday` keeps its 3, since names are compared whole, and `None`,
  // which is not there, adds nothing.
  expect(
    cacheKey({ urlResource: '/F?FilterID=1&A=2&NotToday=3', data: { Today: 'x', FilterID: 4 }, zelk }),
  ).toBe('/F?FilterID=&A=2&NotToday=3&Today=&FilterID=4');
});

test('the kept answer of a record is found whatever the case of its key', async () => {
  const device = await createDevice();
  const { read } = await device.start(load);
  device.fetch = async () => Response.json('Pump P-7');
  const id = `${crypto.randomUUID()}_${crypto.randomUUID()}`; // the meters of a job are those of its machine
  const job = (JobID: string) => ({ ...JOB, urlResource: `/Job/Get?JobID=${JobID}` });
  await read(job(id));
  // `job` is spread last so that its address wins. It brings no `zelk`, so the mode from `from`
  // stays.
  const kept = await read({ ...from('ONLY_FROM_CACHE'), ...job(id.toUpperCase()) });
  expect(kept.body).toBe('Pump P-7');
});

test('nobody reads what another user has read', async () => {
  const device = await createDevice();
  const { read, setOwner } = await device.start(load);
  device.fetch = async () => Response.json('of Lind');
  await setOwner('lind', 'https://server.test/REST/');
  await read(JOB);
  await setOwner('berg', 'https://server.test/REST');
  await expect(read(from('ONLY_FROM_CACHE'))).rejects.toThrow('Found no');

  const next = await device.start(load);
  // Nobody has signed in since the restart: the owner comes from storage, with the name in
  // capitals and without a slash at the end.
  expect(next.currentOwner()).toBe('BERG@https://server.test/REST');
  await next.setOwner('LIND', 'https://SERVER.test/REST');
  expect((await next.read(from('ONLY_FROM_CACHE'))).body).toBe('of Lind');
});

test('an answer on its way does not replace a change made meanwhile', async () => {
  const device = await createDevice();
  const { read, readLocks, keep } = await device.start(load);
  device.fetch = async () => {
    // By now the read has passed its first look at the locks. It is the second look, after the
    // answer, that finds the change, and the lock also keeps 'old' from being stored over it.
    readLocks.add('event', '/Job/Get?JobID=J1');
    await keep('/Job/Get?JobID=J1', 'changed');
    return Response.json('old');
  };
  expect((await read(JOB)).body).toBe('changed');
  // This read finds the lock before it asks, and so gives the kept answer without a request.
  expect((await read(JOB)).body).toBe('changed');
  readLocks.release('event');
  device.fetch = async () => Response.json('new');
  expect((await read(JOB)).body).toBe('new');
});

test('a malformed answer is not kept, and a malformed kept one is not served', async () => {
  const device = await createDevice();
  const { read } = await device.start(load);
  const list = { ...JOB, zelk: { isWellFormed: Array.isArray } };
  device.fetch = async () => Response.json({ not: 'a list' });
  // Without `isWellFormed` the object is kept. The next read therefore has a malformed answer on
  // both sides and has to fail.
  await read(JOB);
  await expect(read(list)).rejects.toThrow('/Job/Get is malformed');

  device.fetch = async () => Response.json([1]);
  await read(list);
  device.fetch = async () => Response.json('broken');
  expect(await read(list)).toMatchObject({ body: [1], isKept: true });
  // No check is made here, so getting `[1]` shows that 'broken' was never stored.
  expect((await read(from('ONLY_FROM_CACHE'))).body).toEqual([1]);
});

test('a database that takes nothing more does not stop a read', async () => {
  const device = await createDevice();
  const { read, database } = await device.start(load);
  // From here on SQLite refuses writes on this connection, so keeping the answer fails; the read
  // logs that and goes on.
  await database().exec('PRAGMA query_only = 1');
  device.fetch = async () => Response.json(1);
  expect((await read(JOB)).body).toBe(1);
});

test('of two answers the one that was asked for later is kept, whichever comes first', async () => {
  const device = await createDevice();
  const { read, readKept } = await device.start(load);
  const answers: ((title: string) => void)[] = [];
  // Requests stay open until their entry in `answers` is called, which lets the second be answered
  // before the first.
  device.fetch = () => new Promise((resolve) => answers.push((title) => resolve(Response.json({ title }))));
  const older = read(JOB);
  // The second between the two reads gives them different send times, and those decide which
  // answer stays kept.
  await device.advance(1_000);
  const newer = read(JOB);
  await device.advance();
  answers[1]?.('new');
  await newer;
  answers[0]?.('old');
  // The older read still hands its caller what the server told it, though that answer is not
  // stored.
  expect(await older).toMatchObject({ body: { title: 'old' } });
  expect((await readKept('/Job/Get?JobID=J1'))?.body).toEqual({ title: 'new' });
});

test('what is taken along is sent again when its answer is lost, and not asked for again within minutes', async () => {
  const device = await createDevice();
  const { read } = await device.start(load);
  let asked = 0;
  device.fetch = async ({ method }) => {
    // The first four GETs fail as a lost connection does, and the fifth is answered with 5.
    // Requests of other methods are answered without being counted.
    if (method === 'GET' && ++asked < 5) throw new TypeError('Failed to fetch');
    return Response.json({ asked });
  };
  const takeAlong = () => read({ ...JOB, zelk: { mode: 'TAKE_ALONG' } });
  const first = takeAlong();
  await device.advance(10_000);
  expect((await first).body).toEqual({ asked: 5 });
  expect((await takeAlong()).body).toEqual({ asked: 5 });
  // After these five minutes the kept answer no longer counts as recent, so a sixth GET goes out.
  await device.advance(300_000);
  expect((await takeAlong()).body).toEqual({ asked: 6 });
});

test('what was taken along just now does not wait behind reads that hang', async () => {
  const device = await createDevice();
  const { read } = await device.start(load);
  const takeAlong = (JobID: string) => read({ ...JOB, data: { JobID }, zelk: { mode: 'TAKE_ALONG' } });
  device.fetch = async () => Response.json('known');
  await takeAlong('J1');
  device.fetch = () => new Promise(() => undefined);
  // These reads never settle and hold on to their turns. J1 must find its recent answer before it
  // queues for one.
  for (const id of ['J2', 'J3', 'J4', 'J5']) void takeAlong(id).catch(() => undefined);
  // If J1 had to wait, `advance` would win the race and the check below would fail at once, not
  // hang.
  const known = await Promise.race([takeAlong('J1'), device.advance(1_000)]);
  expect(known).toMatchObject({ body: 'known' });
});
