/*
 * Checks what a technician with an expired gateway token experiences while the token endpoint is
 * silent or answers with an error. Reads should fall back to the answer kept from an earlier read,
 * and only a status of 400 may sign the user out. Hanging requests and retries are played through
 * by advancing the device clock.
 */
import { expect, test } from 'vitest';
import { HOUR_MS, startWork } from './testing/work';

const READ = { urlResource: '/Language/GetUserLanguage' };

/** A technician who has read something once, and whose gateway token has expired since. */
async function withExpiredToken() {
  const work = await startWork();
  const { WebAPIExecutor } = await import('./WebAPIExecutor');
  await (await import('./testing/app')).signInAtGateway(work.server);
  const answer = await WebAPIExecutor.getRequest(READ);
  // Two hours exceed the one-hour default life of the token from `signInAtGateway`, so the next
  // request needs a new one.
  work.device.now += 2 * HOUR_MS;
  return { ...work, WebAPIExecutor, answer };
}

test.each([
  ['all servers are', ''],
  ['only the token endpoint is', '/gateway/token'],
])('when %s silent, a row of reads waits once', async (_, silentPath) => {
  const { device, zelk, actions, WebAPIExecutor, answer } = await withExpiredToken();
  const { fetch } = device;
  device.fetch = (request) =>
    request.url.includes(silentPath) ? new Promise(() => undefined) : fetch(request);
  const answers: unknown[] = [];
  void (async () => {
    while (answers.length < 9) answers.push(await WebAPIExecutor.getRequest(READ));
  })();
  // The nine reads run one after another, so they finish within six seconds only if they don't
  // each wait out the silence.
  await device.advance(6_000);
  expect(answers).toEqual(Array(9).fill(answer));
  expect(zelk.isServerUsable()).toBe(false);

  device.fetch = fetch;
  await device.advance(HOUR_MS);
  expect([zelk.isServerUsable(), actions]).toEqual([true, []]);
});

test.each([
  [500, []],
  [503, []],
  [429, []],
  [404, []],
  [400, ['SIGN_OUT_REQUIRED']],
])('a token endpoint that answers %i leads to %j', async (status, expected) => {
  const { device, server, zelk, actions, WebAPIExecutor, answer } = await withExpiredToken();
  const { BaseDataService } = await import('./basedata/BaseDataService');
  const failure = { kind: 'error', status, text: 'Not now' } as const;
  server.failures.order({ on: '/gateway/token', times: 'always', failure });
  await zelk.create({ urlResource: '/ServiceLine/Save', data: { PrimaryKey: 'L1' } }, 'L1');
  // The promises are not awaited before the clock moves, since their outcome may depend on time
  // that passes only through `advance`.
  const outcomes = Promise.allSettled([
    WebAPIExecutor.getRequest(READ),
    BaseDataService.fetchBaseData('mlind'),
  ]);
  await device.advance(HOUR_MS);
  const [read, download] = await outcomes;
  const isSignedIn = !expected.length;
  expect(actions.filter((type) => type.startsWith('SIGN'))).toEqual(expected);
  expect(zelk.auth.oauth2.hasAuthToken()).toBe(isSignedIn);
  expect(read).toMatchObject(isSignedIn ? { value: answer } : { reason: { status: 401 } });
  expect(download.status).toBe('rejected');
});
