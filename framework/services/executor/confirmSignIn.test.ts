/*
 * These tests drive the whole path of a request against a simulated device and server: failures
 * are ordered on the server, a change is kept and sent, and the clock is advanced by hand. Then
 * they compare the record's state, what has arrived at the server and the actions dispatched to
 * the app. Between them they pin down when a refusal may end the sign-in, and when an answer
 * counts as the server's own. Services are imported inside the tests, after the simulated work has
 * started.
 */
import type { FailureRule } from 'tavrin-server/failures/Failures';
import { expect, test } from 'vitest';
import { HOUR_MS, LINE, startWork, withServiceLine } from '../testing/work';

const PROXY = { kind: 'page', status: 403, text: '<html>Forbidden</html>' } as const;
/**
 * Part of the address that `contextRequest` asks, so a rule on it hits the question about the user
 * and leaves other requests alone.
 */
const LOGIN = 'CreateUserContext';
const READ = { urlResource: '/Language/GetUserLanguage' };

const work = async () => withServiceLine(await startWork());

// A rule without `on` covers the question about the user as well. With only 'Language' refused,
// that question is still answered and the user stays signed in; with everything refused, it is
// refused too, and the sign-in ends.
test.each<[string, readonly FailureRule[], isOver: boolean]>([
  ['a proxy forbids everything', [{ times: 'always', failure: PROXY }], false],
  ['one address is refused', [{ on: 'Language', times: 'always', failure: { kind: 'refused' } }], false],
  ['the password has changed', [{ times: 'always', failure: { kind: 'refused' } }], true],
  [
    'the user is blocked',
    [
      { on: 'Language', times: 'always', failure: { kind: 'refused' } },
      { on: LOGIN, times: 'always', failure: { kind: 'error', status: 403, text: 'Blocked' } },
    ],
    true,
  ],
])('when %s, the sign-in is over only if the server refuses the user', async (_, rules, isOver) => {
  const { device, server, actions } = await work();
  const { WebAPIExecutor } = await import('../WebAPIExecutor');
  for (const rule of rules) server.failures.order(rule);
  // The catch is attached at once because the read may reject while the clock is being advanced,
  // when nobody awaits it yet.
  const read = WebAPIExecutor.getRequest(READ).catch(() => undefined);
  await device.advance(HOUR_MS);
  await read;
  expect(actions).toEqual(isOver ? ['SIGN_OUT_REQUIRED'] : []);
});

test.each([
  ['a proxy forbids', PROXY, 'Error 403'],
  ['the server answers with 401', { kind: 'refused' } as const, 'Error 401'],
])(
  'a change that %s says so on its record; others go on, and it arrives when it is resent',
  async (...row) => {
    // The first entry of the row only fills the title.
    const [, failure, text] = row;
    const { device, server, zelk, requests, actions, keep, send, stateOf, arrived } = await work();
    const { QmListenerService } = await import('../QmListenerService');
    // The rule names the line's address alone, so the question about the user gets through and
    // `actions` stays empty, even when the refusal is a 401.
    server.failures.order({ on: 'ServiceLine/', times: 'always', failure });
    await keep();
    await send();
    // Queued behind the failing change under another key, to show that one stopped change doesn't
    // hold up the rest.
    await zelk.update({ urlResource: '/ServiceAssignment/Update', data: {} }, 'OTHER');
    await device.advance(HOUR_MS);
    expect([await stateOf(LINE), actions]).toEqual([['QM_SYNC_STOPPED_SINCE_ERROR', text], []]);
    expect(requests.map(({ line }) => line)).toContain('POST /ServiceAssignment/Update');
    // The failure lasts until it is cleared, so a resend before this would only stop again.
    server.failures.clear();
    await QmListenerService.syncAllWithSyncStatusError();
    await device.advance(HOUR_MS);
    expect(arrived()).toBe(2);
  },
);

test.each([
  ['an empty page', 200, ''],
  ['a sign-in page', 200, '<html>Hotel</html>'],
  ['a ban', 403, '<html>Forbidden</html>'],
  ['a "Not found" page', 404, '<html>Not found</html>'],
  ['data of its own', 200, '{"portal":"https://hotel.test"}'],
])('a change that a network answers with %s arrives once the server is back', async (_, status, text) => {
  const { device, server, keep, send, stateOf, arrived } = await work();
  // Here the page also answers the question about the user. Nothing proves that the 403 or 404 is
  // the server's, so the change stays in progress, where the test above has it stopped.
  server.failures.order({ times: 'always', failure: { kind: 'page', status, text } });
  await keep();
  await send();
  await device.advance(HOUR_MS);
  expect(await stateOf(LINE)).toEqual(['QM_SYNC_IN_PROGRESS', '']);
  server.failures.clear();
  await device.advance(HOUR_MS);
  expect([await stateOf(LINE), arrived()]).toEqual([['QM_SYNC_WITH_SUCCESS', ''], 2]);
});

test('a page that comes in place of an answer while nobody is signed in makes the server silent for nobody', async () => {
  const { device, server, zelk } = await startWork();
  const { WebAPIExecutor } = await import('../WebAPIExecutor');
  const { UserLocalStorage } = await import('../../common/storage/UserLocalStorage');
  await zelk.authenticatedRequests.lockAuthenticatedRequests();
  await UserLocalStorage.authToken.set(null);
  // Ordered only after the token is gone, so that the page meets a read made with nobody signed
  // in.
  server.failures.order({ failure: { kind: 'page', status: 200, text: '<html>Hotel</html>' } });
  const read = WebAPIExecutor.getRawRequest(READ).catch(() => undefined);
  await device.advance(HOUR_MS);
  await read;
  expect(zelk.isServerUsable()).toBe(true);
});

test('a change does not wait long for a word on the user that hung as the network went', async () => {
  const { device, server, keep, send, arrived } = await work();
  server.failures.order({ on: 'ServiceLine/', failure: { kind: 'page', status: 200, text: '' } });
  // The question that follows the page would hang for an hour. The change must arrive after 3 + 3
  // + 20 seconds, so it can't be waiting for that answer.
  server.failures.order({ on: LOGIN, failure: { kind: 'slow', delayMs: HOUR_MS } });
  await keep();
  await send();
  // The connection goes after three seconds and is back after six, while the question is still
  // open.
  for (const connection of ['none', 'wifi'] as const) {
    await device.advance(3_000);
    device.setConnection(connection);
  }
  await device.advance(20_000);
  expect(arrived()).toBe(2);
});

test.each([
  ['all the time', 'always', false],
  ['until just after it', 1, true],
] as const)('a deletion that a network answers with "Not found" %s is not called done', async (...row) => {
  const [, times, isGone] = row;
  const { device, server, keep, send, arrived } = await work();
  const { EntityService } = await import('../EntityService');
  await keep();
  await send();
  // The line must be at the server before it is removed; otherwise `arrived()` would be undefined
  // from the start and prove nothing.
  await device.advance(HOUR_MS);
  const page = { kind: 'page', status: 404, text: '<html>Not found</html>' } as const;
  // With a count of 1 the page answers only the first removal, and the repeat deletes the line
  // within the same hour. With 'always' the line must still be there after that hour, and goes
  // once the rule is cleared.
  server.failures.order({ on: times === 1 ? '/Remove' : '', times, failure: page });
  await EntityService.remove('ServiceLine', LINE);
  await device.advance(HOUR_MS);
  expect(arrived() === undefined).toBe(isGone);
  server.failures.clear();
  await device.advance(HOUR_MS);
  expect(arrived()).toBeUndefined();
});

test('a change that a filter takes away is sent until the server itself has it, and at last shown as stopped', async () => {
  const { device, server, keep, send, stateOf, arrived } = await work();
  const { QmListenerService } = await import('../QmListenerService');
  // Answers for the line with status 200 although the server never gets the change. Other
  // addresses still reach the server, so it can be asked whether it is there.
  const swallow = (times: number | 'always'): void =>
    server.failures.order({ on: 'ServiceLine/', times, failure: { kind: 'page', status: 200, text: '' } });
  swallow('always');
  await keep();
  await send();
  await device.advance(HOUR_MS);
  expect([await stateOf(LINE), arrived()]).toEqual([
    ['QM_SYNC_STOPPED_SINCE_TIMEOUT', 'ZELK timeout'],
    undefined,
  ]);
  server.failures.clear();
  // One more loss after the resend shows that a single swallowed change is sent again without
  // help. The order matters: clearing afterwards would take this rule away, too.
  swallow(1);
  await QmListenerService.syncAllWithSyncStatusError();
  await device.advance(HOUR_MS);
  expect([await stateOf(LINE), arrived()]).toEqual([['QM_SYNC_WITH_SUCCESS', ''], 2]);
});

// The second row blanks only the search by which `proveServer` asks the document server for proof.
// Without that proof the upload may not count as done.
test.each([
  ['a network answers for its server', ''],
  ['the question for its server alone gets no answer', '/search'],
])('an upload waits while %s, and is filed once', async (_, on) => {
  const { device, server } = await work();
  const { KabroService } = await import('../KabroService');
  const { SettingsService } = await import('../SettingsService');
  await SettingsService.setGuvUrl('https://server.test/kabro');
  const documents = () => server.store.table('Document').all().length;
  const before = documents();
  // Taken before `device.fetch` is replaced, since the replacement passes requests on to it and
  // would otherwise call itself.
  const { fetch } = device;
  let isOpen = false;
  device.fetch = async (request) =>
    isOpen || !request.url.includes(`kabro/api/items${on}`) ? fetch(request) : new Response('');
  await KabroService.uploadToKabroUsingQM('PHOTO', { item: { entityName: 'VOKL_DOC' } });
  await device.advance(HOUR_MS);
  expect(documents()).toBe(before);
  isOpen = true;
  await device.advance(HOUR_MS);
  // An exact count: an upload filed twice would give `before + 2`.
  expect(documents()).toBe(before + 1);
});

test.each(['', 'OK'])('a document server that answers "%s" gets each upload once', async (text) => {
  const { device, requests } = await work();
  const { KabroService } = await import('../KabroService');
  const { SettingsService } = await import('../SettingsService');
  await SettingsService.setGuvUrl('https://server.test/kabro');
  const { fetch } = device;
  device.fetch = async (request) => {
    const isUpload = request.url.includes('checkout');
    // The real server handles the upload first, and only its answer is swapped. A resend would
    // therefore be a second upload, not a first one that got lost.
    const answer = await fetch(request);
    return isUpload ? new Response(text) : answer;
  };
  await KabroService.uploadToKabroUsingQM('PHOTO', { item: { entityName: 'VOKL_DOC' } });
  await device.advance(HOUR_MS);
  expect(requests.filter(({ line }) => line.includes('checkout'))).toHaveLength(1);
});

test('a gateway that serves documents only signs out nobody who has a password', async () => {
  const { device, server, actions } = await work();
  const { SettingsService } = await import('../SettingsService');
  const { renewToken } = await import('./tokenRefresh');
  await (await import('../testing/app')).signInAtGateway(server);
  const { UserLocalStorage } = await import('../../common/storage/UserLocalStorage');
  // Set after the gateway sign-in, so that the user holds a password sign-in beside the gateway's
  // token.
  await UserLocalStorage.authToken.set(`Basic ${btoa('mlind:demo')}`);
  await SettingsService.setIsORREXAPI(false);
  server.tokens.revokeAll();
  device.now += 2 * HOUR_MS;
  // Makes sure that the gateway has really refused the renewal; without this, the empty list of
  // actions below could mean that nothing was ever refused.
  expect(await renewToken()).toBe('REFUSED');
  await device.advance(HOUR_MS);
  expect(actions).toEqual([]);
});
