import { expect, test } from 'vitest';
import { HOUR_MS, startWork, withServiceLine } from './testing/work';

const READ = { urlResource: '/Language/GetUserLanguage' };

async function setUp() {
  const work = await withServiceLine(await startWork());
  const { WebAPIExecutor } = await import('./WebAPIExecutor');
  const count = (part: string): number => work.requests.filter(({ line }) => line.includes(part)).length;
  return { ...work, WebAPIExecutor, count };
}

/** The same user, signed in at the gateway. */
async function setUpGateway() {
  const work = await setUp();
  const { signInAtGateway } = await import('./testing/app');
  await signInAtGateway(work.server);
  return work;
}

test.each([
  ['a token about to expire', 55 * 60_000, 0],
  ['a token that the server takes no longer', 0, 20],
])('%s is renewed once for 20 requests', async (_, age, refusals) => {
  const { device, server, requests, count, WebAPIExecutor, zelk } = await setUpGateway();
  const token = zelk.auth.oauth2.getAuthToken;
  const old = token();
  device.now += age;
  if (refusals) server.failures.order({ on: '/REST', times: refusals, failure: { kind: 'refused' } });
  const answers = Promise.all(Array.from({ length: 20 }, () => WebAPIExecutor.getRequest(READ)));
  await device.advance(1_000);
  expect(await answers).toHaveLength(20);
  expect(count('/gateway/token')).toBe(1);
  expect(requests.at(-1)?.authorization).toBe(token());
  expect(token()).not.toBe(old);
});

test('refused three times, the user has to sign in again; what is queued waits and is sent then', async () => {
  const { device, server, zelk, actions, signIn, keep, send, arrived, ...work } = await setUp();
  const { WebAPIExecutor, count } = work;
  server.failures.order({ times: 'always', failure: { kind: 'refused' } });
  await keep();
  await send();
  const reads = Promise.allSettled([READ, READ, READ].map(WebAPIExecutor.getRequest<unknown>));
  await device.advance(1_000);
  const refused = { status: 'rejected', reason: expect.objectContaining({ status: 401 }) };
  expect(await reads).toEqual([refused, refused, refused]);
  expect([count('GetUserLanguage'), actions]).toEqual([9, ['SIGN_OUT_REQUIRED']]);

  server.failures.clear();
  await device.advance(HOUR_MS);
  expect([arrived(), await zelk.queueManager.getQueueIdForAllNonEmptyQueues()]).toEqual([
    undefined,
    [expect.any(String)],
  ]);
  await signIn();
  await device.advance(HOUR_MS);
  expect(arrived()).toBe(2);
});

test.each([
  ['refuses to renew the sign-in, the user has to sign in again', 'OVER', ['SIGN_OUT_REQUIRED'], undefined],
  ['is silent for a while, changes go out afterwards', 'SILENT', [], 2],
])('when the gateway %s', async (_, state, expected, quantity) => {
  const { device, server, actions, send, arrived } = await setUpGateway();
  device.now += 2 * HOUR_MS;
  if (state === 'OVER') server.tokens.revokeAll();
  else server.failures.order({ on: '/gateway/token', times: 3, failure: { kind: 'unreachable' } });
  await send();
  await device.advance(HOUR_MS);
  expect([actions, arrived()]).toEqual([expected, quantity]);
});

test.each([
  [{ kind: 'error', status: 500, text: 'No space left' }, '500 - Internal Server Error : No space left', 500],
  [{ kind: 'unreachable' }, 'The server does not answer', undefined],
  [{ kind: 'refused' }, 'You have no access in this area', 401], // the user himself is still accepted
] as const)('a failed read says why in one line', async (failure, message, status) => {
  const { device, server, WebAPIExecutor } = await setUp();
  server.failures.order({ on: READ.urlResource, times: 'always', failure });
  const error = WebAPIExecutor.getRequest(READ).catch((cause: unknown) => cause);
  await device.advance(1_000);
  expect(await error).toMatchObject({ message, status });
});

test.each([
  [60_000, 'Recent token refresh detected.'],
  [5 * 60_000, 'No new refresh token detected. Logging out.'],
])('the wait for a renewal, %i ms after the last one, ends with "%s"', async (ageMs, end) => {
  const { device, WebAPIExecutor } = await setUpGateway();
  await WebAPIExecutor.refreshAuthToken(true, true);
  device.now += ageMs;
  const wait = WebAPIExecutor.pollForTokenRefresh().catch((error: Error) => error.message);
  await device.advance(5_000);
  expect(await wait).toBe(end);
});

test('a caller that was refused with 401 gets a new token, also for one that has not expired', async () => {
  const { server, count, WebAPIExecutor } = await setUpGateway();
  server.failures.order({ on: '/REST', failure: { kind: 'refused' } });
  const error = await WebAPIExecutor.getRawRequest(READ).catch((cause: unknown) => cause);
  expect(WebAPIExecutor.isRetryUnauthorized(error)).toBe(true);
  const before = count('/gateway/token');
  await WebAPIExecutor.getForceRequestAuthTokenCallback(READ)();
  expect(count('/gateway/token')).toBe(before + 1);
});

test('a kept answer serves while the server is silent, not when it refuses', async () => {
  const { server, WebAPIExecutor } = await setUp();
  const answer = await WebAPIExecutor.getRequest(READ);
  server.failures.order({ failure: { kind: 'unreachable' } });
  expect(await WebAPIExecutor.getRequest(READ)).toEqual(answer);
  server.failures.order({ failure: { kind: 'error', status: 403, text: 'No right' } });
  await expect(WebAPIExecutor.getRequest(READ)).rejects.toThrow('No right');
});

test('no credential lies in a queue, a setting or the log', async () => {
  const { device, server, zelk, send, WebAPIExecutor } = await setUpGateway();
  const token = String(zelk.auth.oauth2.getAuthToken());
  const secrets = [token.split(' ')[1], 'Basic '];
  server.failures.order({ times: 'always', failure: { kind: 'error', status: 500, text: 'Broken' } });
  await send();
  const failed = await WebAPIExecutor.getRequest({
    ...READ,
    headers: { Authorization: token },
  }).catch((error: Error) => error.message);
  await device.advance(HOUR_MS);
  const { environment } = await import('../core/environment');
  const core = await environment.openDatabase('core');
  const tables = await core.exec("SELECT name FROM sqlite_schema WHERE type = 'table'");
  const contents = [failed, JSON.stringify(await zelk.queue.getCurrentState())];
  for (const { name } of tables.rows)
    contents.push(JSON.stringify((await core.exec(`SELECT * FROM "${name}"`)).rows));
  for (const secret of secrets) expect(contents.join()).not.toContain(secret);
});

test.each([
  ['a token that the server takes no longer is renewed', 1, 0, [], 2],
  ['the third time it is this change that is refused, not its sender', 3, 0, [], undefined],
  ['a gateway in trouble signs nobody out', 5, 4, [], 2],
])('when a queued change is answered with 401, %s', async (_, refusals, troubles, expected, quantity) => {
  const { device, server, actions, send, arrived } = await setUpGateway();
  server.failures.order({ on: 'ServiceLine/', times: refusals, failure: { kind: 'refused' } });
  const trouble = { kind: 'error', status: 500, text: 'Broken' } as const;
  if (troubles) server.failures.order({ on: '/gateway/token', times: troubles, failure: trouble });
  await send();
  await device.advance(HOUR_MS);
  expect([actions, arrived()]).toEqual([expected, quantity]);
});
