/*
 * Plays whole sign-in stories, among them a refusal, a restart, an expiry, a change of user and a
 * sign-in at the gateway, against the server and device that `newDevice` gives. A further
 * `start()` stands for the next launch on the same device, so what an earlier app has stored is
 * there for the later one. Failures are ordered at the server or `device.fetch` is replaced before
 * the step they shall hit, and the device's clock is moved by hand to let delayed work come due.
 * Results are read from the event that a sign-in or `verify` ends with, from the list `heard`, and
 * from what has arrived at the server.
 */
import type { Failure } from 'tavrin-server/failures/Failures';
import { expect, test } from 'vitest';
import { LINE, withServiceLine } from '../services/testing/work';
import { ENDPOINT, newDevice } from './testing/newDevice';

const NIGHT_MS = 12 * 3_600_000;
/**
 * What `verifySignInStatus` ends with when no sign-in is kept but the expiry notice is still set.
 */
const EXPIRED = 'SIGNIN_FAILED: getCrmUserFromCache';
/**
 * The other end of `verifySignInStatus`: neither a kept sign-in nor a notice of an expired one.
 */
const NOBODY = 'USER_NOT_SIGNED_IN_CONFIRMED';
/**
 * Without `as const` the kind would widen to `string` and no longer fit the union `Failure`.
 */
const unreachable = { kind: 'unreachable' } as const;

/** Signed in, with the data that the day's work needs. */
async function atWork() {
  const place = await newDevice();
  const app = await place.start();
  expect(await app.signIn()).toBe('SIGNIN_DONE');
  // `keptSignIn` accepts a sign-in only after its first download is complete, so tests that start
  // the app again need this step.
  await app.loadBaseData();
  return { ...place, app };
}

// `newSignIn` asks for the user context and checks the edition before it calls `handOver`. A
// failure in either must therefore leave the owner and the data of the last user untouched.
test('a sign-in that fails says why and leaves everything as it was', async () => {
  const { server, app } = await atWork();
  const keyOfLastUser = app.zelk.auth.currentOwner();
  const failures: [on: string, Failure, RegExp][] = [
    ['', unreachable, /: The server does not answer\. Try again in a moment\.$/],
    ['', { kind: 'error', status: 404, text: 'No such page' }, /: 404 /],
    ['', { kind: 'error', status: 503, text: 'Restarting' }, /: 503 /],
    ['IsOnPrem', { kind: 'otherAnswer', body: true }, /: incompatibleServerAndApp$/],
  ];
  for (const [on, failure, text] of failures) {
    server.failures.order({ on, times: 'always', failure });
    expect(await app.signIn('jberg')).toMatch(text);
    // The failure was ordered for 'always' and would otherwise still be there for the next case
    // and the sign-ins after the loop.
    server.failures.clear();
  }
  expect(await app.signIn('jberg', 'wrong')).toMatch(/: 401\b/);
  expect(app.zelk.auth.currentOwner()).toBe(keyOfLastUser);
  // Data that is still there shows that `resetData` has not run for any of the failed attempts.
  expect(await app.zelk.staticData.lastUpdate()).not.toBeNull();

  // No answer about the edition counts as the right edition: `checkEdition` returns when the
  // result is not ok, so this sign-in succeeds.
  server.failures.order({ on: 'IsOnPrem', failure: unreachable });
  expect(await app.signIn('jberg')).toBe('SIGNIN_DONE');
});

test('a first sign-in is not taken for an expired one when a page answers on the way', async () => {
  const { server, start } = await newDevice();
  const app = await start();
  server.failures.order({ on: 'IsOnPrem', failure: { kind: 'page', status: 404, text: '<html>Not found' } });
  await app.signIn();
  expect(app.heard).toEqual(['SIGNIN_DONE']);
});

// The flag tells whether the answer ends the sign-in. Only a refusal of the user does; trouble on
// the way does not. The delay of 1e9 ms is far beyond the 60,000 ms that the test lets pass, so
// that answer never comes in time.
test.each<[string, Failure | 'offline', isOver: boolean]>([
  ['without a network', 'offline', false],
  ['while the server is down', unreachable, false],
  ['while the server has trouble', { kind: 'error', status: 500, text: 'Oops' }, false],
  ['while the server is silent', { kind: 'slow', delayMs: 1e9 }, false],
  ['when the server refuses the user', { kind: 'refused' }, true],
  ['when the user may no longer work', { kind: 'error', status: 403, text: 'Blocked' }, true],
])('started %s, the app waits for no answer', async (_, failure, isOver) => {
  const { device, server, start } = await atWork();
  if (failure === 'offline') device.setConnection('none');
  else server.failures.order({ times: 'always', failure });
  device.now += NIGHT_MS;
  const app = await start();
  const startedAt = device.now;
  await app.verify();
  // Measured on the device's clock: `verify` must go on from what is stored and not sit out a
  // silent server.
  expect(device.now - startedAt).toBeLessThan(2_000);
  // The server is asked only after the head start of 1,000 ms, so a refusal can show no earlier
  // than during this minute.
  await device.advance(60_000);
  expect(app.heard).toEqual(['SIGNIN_DONE', ...(isOver ? ['SIGN_OUT_REQUIRED', 'SIGNOUT_DONE'] : [])]);
  // Asked twice because `verify` must not use up the notice. It goes when the user has read it,
  // tries to sign in, or a kept sign-in goes on.
  if (isOver) expect([await app.verify(), await app.verify()]).toEqual([EXPIRED, EXPIRED]);
});

test.each([
  ['does not open', () => new Promise<never>(() => undefined)],
  [
    'is damaged',
    async () => {
      const { DamagedDatabaseError } = await import('platform/sql/errors');
      throw new DamagedDatabaseError('malformed', 11);
    },
  ],
])('a database that %s is built anew, and its user works on', async (_, openFirst) => {
  const { device, server, start, app } = await atWork();
  const address = 'https://office.test/REST';
  await app.zelk.settings.set('endpointUrl', address);
  // Offline, so that the change is still waiting on the device when the database is lost.
  device.setConnection('none');
  const { keep, send, arrived } = await withServiceLine({ server });
  await keep();
  await send();

  const next = await start(async () => {
    const { environment } = await import('../core/environment');
    const { openDatabase } = environment;
    environment.openDatabase = (name) => {
      if (name !== 'core') return openDatabase(name);
      // Puts the real function back before the first opening of 'core' goes wrong, so only that
      // one fails and the next attempt gets a working database.
      environment.openDatabase = openDatabase;
      return openFirst();
    };
  });
  expect(await next.zelk.staticData.lastUpdate()).toBeNull();
  // The data is gone, yet the sign-in holds: `keptSignIn` looks at a setting that tells of an
  // earlier download, not at the data itself.
  expect(await next.verify()).toBe('SIGNIN_DONE');
  expect(await next.zelk.settings.get('endpointUrl')).toBe(address);
  device.setConnection('wifi');
  await next.loadBaseData();
  expect([arrived(), await next.zelk.staticData.lastUpdate()]).toEqual([2, expect.any(String)]);
});

test('a change with neither event nor outcome waits again after the next start', async () => {
  const { server, start } = await atWork();
  const { LocalCache, keep } = await withServiceLine({ server });
  await keep();
  // Makes the state by hand: the upload is marked as under way with an event id, though this test
  // never calls `send`.
  await LocalCache.storeEntityUpload(LINE, { status: 'QM_SYNC_IN_PROGRESS', eventId: '1' });
  const next = await start();
  await next.verify();
  const { stateOf } = await withServiceLine({ server });
  expect(await stateOf(LINE)).toEqual(['CACHED', '']);
});

test("another user on the same device neither sends nor sees the first one's changes, and loses none", async () => {
  const { device, server, start, app } = await atWork();
  device.setConnection('none');
  const { keep, send, arrived, stateOf } = await withServiceLine({ server });
  await keep();
  await send();
  await app.signinActionCreator.signOut();
  device.setConnection('wifi');

  expect(await app.signIn('jberg')).toBe('SIGNIN_DONE');
  await device.advance(60_000);
  // The second user is online for a minute, and still nothing has arrived and the first user's
  // change cannot be seen.
  expect([arrived(), await stateOf(LINE)]).toEqual([undefined, null]);

  const next = await start();
  expect(await next.signIn('mlind')).toBe('SIGNIN_DONE');
  await device.advance(60_000);
  // Back under the first owner the change is found again and goes out, so the change of user has
  // set it aside and not deleted it.
  expect(arrived()).toBe(2);
});

test.each([200, 403])(
  "the last user's answer with status %d is late, and does not reach the next one",
  async (status) => {
    const { device, server, app } = await atWork();
    const { FeatureActionCreator } = await import('./FeatureActionCreator');
    const { CommonDispatcher } = await import('../common/dispatch/CommonDispatcher');
    let answer = (): void => undefined;
    const later = new Promise<void>((resolve) => {
      answer = resolve;
    });
    // Lets the server answer at once but holds the response back until `answer` is called, which
    // happens after the next user has signed in.
    device.fetch = async (request) => {
      const response = await server.fetch(request);
      await later;
      return status === 200 ? response : new Response('Blocked', { status });
    };
    const reading = FeatureActionCreator.getFeatureList();
    // The request must have left through the delaying `fetch` before the next line puts the direct
    // one back.
    await device.advance(1);
    device.fetch = server.fetch;
    await app.signinActionCreator.signOut();
    expect(await app.signIn('jberg')).toBe('SIGNIN_DONE');
    const heard: string[] = [];
    // Registered after the sign-in, so its own SIGNIN_DONE is not in the list and any event that
    // follows is one too many.
    CommonDispatcher.register(({ type }) => heard.push(type));
    answer();
    // The late answer ends as a failure without a status. With its 403 passed on, it could be
    // taken for a refusal of the user who is signed in now.
    expect(await reading).toMatchObject({ ok: false, error: { status: undefined } });
    await device.advance(60_000);
    expect(heard).toEqual([]);
    expect(app.SigninStore.isSignedIn()).toBe(true);
  },
);

test('a sign-in that ends while somebody types ends with the edit, and until then what is kept is read', async () => {
  const { device, server, app, during } = await atWork();
  const { FeatureActionCreator } = await import('./FeatureActionCreator');
  const { DetailStore } = await import('../stores/DetailStore');
  const read = () => during(FeatureActionCreator.getFeatureList());
  const kept = await read();
  expect(kept.ok).toBe(true);
  DetailStore.setIsEditMode(true);
  server.failures.order({ times: 'always', failure: { kind: 'refused' } });
  app.heard.length = 0;
  expect([await read(), await read()]).toEqual([kept, kept]);
  await device.advance(10_000);
  // The sign-out waits for `editHasEnded`, so only the announcement is heard while the edit is
  // open. SIGNOUT_DONE follows once edit mode is off.
  expect(app.heard).toEqual(['SIGN_OUT_REQUIRED']);
  DetailStore.setIsEditMode(false);
  await device.advance(1_000);
  expect(app.heard).toEqual(['SIGN_OUT_REQUIRED', 'SIGNOUT_DONE']);
});

test('a sign-in that ends during work is told until somebody has read it, and the work goes out after the next one', async () => {
  const { device, server, app } = await atWork();
  const { keep, send, arrived } = await withServiceLine({ server });
  server.failures.order({ times: 'always', failure: { kind: 'refused' } });
  const { FeatureActionCreator } = await import('./FeatureActionCreator');
  app.heard.length = 0;
  await keep();
  await send();
  // Not awaited, so that several requests are under way when the refusals come. The lock on
  // requests must keep them to a single SIGN_OUT_REQUIRED.
  for (let asked = 0; asked < 5; asked++) void FeatureActionCreator.getFeatureList();
  await device.advance(10_000);
  expect(app.heard).toEqual(['SIGN_OUT_REQUIRED', 'SIGNOUT_DONE']);
  expect([await app.verify(), await app.verify()]).toEqual([EXPIRED, EXPIRED]);
  const { signinActionCreator } = await import('./signinActionCreator');
  // Clears the notice, after which the same `verify` finds nobody signed in instead of an expired
  // sign-in.
  signinActionCreator.expiryIsKnown();
  expect(await app.verify()).toBe(NOBODY);

  server.failures.clear();
  expect(await app.signIn()).toBe('SIGNIN_DONE');
  await device.advance(60_000);
  expect(arrived()).toBe(2);
});

test('a first load that was cut off goes on after the next sign-in', async () => {
  const { device, server, start } = await newDevice();
  const asked: string[] = [];
  // Once more than `mayAsk` tables have been asked for, every request hangs, also one without a
  // table. With 20, the 21st table is noted but gets no answer. `mayAsk` is declared below, which
  // works because no request is made before then.
  device.fetch = (request) => {
    const table = new URL(request.url).searchParams.get('TableID');
    if (table) asked.push(table);
    return asked.length > mayAsk ? new Promise(() => undefined) : server.fetch(request);
  };
  let mayAsk = 20;
  const app = await start();
  await app.signIn();
  // Not awaited: with its requests hanging, this load would never end.
  void app.loadBaseData();
  await device.advance(1_000);

  mayAsk = Number.POSITIVE_INFINITY;
  const next = await start();
  expect(await next.verify()).toBe(NOBODY);
  // Takes the names out and empties the same array, so that `asked` holds only the tables of the
  // second load from here on.
  const before = asked.splice(0);
  await next.signIn();
  await next.loadBaseData();
  expect(await next.verify()).toBe('SIGNIN_DONE');
  const again = asked.filter((table) => before.includes(table));
  // Counts the tables that were not loaded twice. With 25 before and 8 of them asked for again, 17
  // were spared.
  expect(before.length - again.length).toBeGreaterThan(10);
});

test("whoever signs in after a developer is not taken for the developer's user", async () => {
  const { start, during } = await newDevice();
  const { signinActionCreator, signIn, SigninStore } = await start();
  await during(signinActionCreator.signinDeveloperSts('jberg@example.com', ENDPOINT));
  expect(SigninStore.getCurrentUser()?.user.LoginName).toBe('jberg');
  expect(await signIn('mlind')).toBe('SIGNIN_DONE');
  expect(SigninStore.getCurrentUser()?.user.LoginName).toBe('mlind');
  const { runAsHeader } = await import('../services/executor/prepareRequest');
  // `newSignIn` switches impersonation off when its credentials name no `runAs`, so no header of
  // the developer's sign-in is left.
  expect(runAsHeader()).toEqual({});
});

test('a sign-in at the gateway of another server leads to its documents, and lasts until the gateway takes it back', async () => {
  const { device, server, start, during } = await newDevice();
  const gateway = 'https://server.test/gateway';
  const verifier = 'a-verifier';
  // The server gets the SHA-256 digest of the verifier in base64url as the challenge, and the
  // exchange of the code then has to bring the verifier itself.
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier));
  const grant = { clientId: 'vokaline-demo', redirectUrl: 'https://server.test/oauth.html' };
  const code = server.tokens.newCode({
    ...grant,
    userId: server.store.table('CRMUser').where({ LoginName: 'mlind' })[0]?.PrimaryKey ?? '',
    challenge: Buffer.from(digest).toString('base64url'),
  });
  const tokens = await server.tokens.exchange(code, { ...grant, verifier });

  // Leaves the address of another server on the device, so that the gateway sign-in takes the path
  // in `handOver` where the server changes.
  const app = await start();
  await app.signIn();
  await app.signinActionCreator.signOut();
  app.heard.length = 0;
  const { orrexAPIService } = await import('../services/orrexAPIService');
  await orrexAPIService.saveORREXAPISettings({
    orrexApiUrl: gateway,
    orrexApiClientId: grant.clientId,
    orrexApiRedirectURL: grant.redirectUrl,
    orrexApiAuthorizationServer: gateway,
    connectAuthorize: '/authorize',
    connectToken: '/token',
    tenantID: 'demo',
  });
  await during(
    app.signinActionCreator.signinORREXAPI(
      {
        tokenType: 'Bearer',
        accessToken: tokens?.access_token ?? '',
        expiryTime: device.now + 3_600_000,
        refreshToken: tokens?.refresh_token ?? '',
        clientSecret: '',
        loginName: 'mlind@gateway.example',
      },
      `${gateway}/demo/K8TVRCORE/REST`,
    ),
  );
  expect(app.heard).toEqual(['SIGNIN_DONE']);
  const { documentServer } = await import('../services/kabro/connection');
  // `handOver` empties the address of the document server on a change of server, except for a
  // sign-in by the gateway, whose settings were saved just before.
  expect(await documentServer()).toEqual({ url: `${gateway}/demo/KABRO`, isOAuth2: true });
  // The gateway's name had a domain. What is kept is the `LoginName` from the server's user
  // context.
  expect(await app.zelk.settings.get('lastLoginUserName')).toBe('mlind');
  await app.loadBaseData();

  // The access token was good for one hour and the night takes twelve, so the next day begins with
  // one that has run out.
  device.now += NIGHT_MS;
  const nextDay = await start();
  expect(await nextDay.verify()).toBe('SIGNIN_DONE');
  await nextDay.loadBaseData();
  server.tokens.revokeAll();
  device.now += NIGHT_MS;
  const dayAfter = await start();
  // The result is not checked here: the start does not wait for the gateway, and the refusal shows
  // only in the minute that follows.
  await dayAfter.verify();
  await device.advance(60_000);
  expect(await dayAfter.verify()).toBe(EXPIRED);
});

test('a sign-in by password takes the language from the record of the user, and fails without that record', async () => {
  const { device, server, start } = await newDevice();
  const app = await start();
  server.failures.order({ on: '/CRMUser/Get?', failure: { kind: 'error', status: 500, text: 'Oops' } });
  // By now `handOver` is done, but `readUser` fails before `isLoggedIn` becomes '1', so nobody
  // counts as signed in. The server's 500 is replaced by this text for a password sign-in.
  expect(await app.signIn()).toBe('SIGNIN_FAILED: Login failed.');

  const [user] = server.store.table('CRMUser').where({ LoginName: 'mlind' });
  server.failures.order({
    on: '/CRMUser/Get?',
    failure: { kind: 'otherAnswer', body: { ...user, LanguageID: 'SV' } },
  });
  const addresses: string[] = [];
  device.fetch = (request) => {
    addresses.push(request.url);
    return server.fetch(request);
  };
  expect(await app.signIn()).toBe('SIGNIN_DONE');
  // The texts are asked for only while there are none, which still holds because the first attempt
  // failed before that step. SV comes from the user's record, as it does for each sign-in without
  // gateway tokens.
  expect(addresses).toContain(`${ENDPOINT}/StringTable/GetList?LanguageID=SV&Application=9`);
});
