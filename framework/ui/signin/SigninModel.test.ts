/*
 * Tests `SigninModel` without drawing it, against a simulated device and server. `opened` starts
 * the app and a screen model, and its `signIn` gives either 'signed in' or the message of the
 * problem shown. Sign-ins that lead to a question are started without waiting, so that the test
 * can read the question and answer it before `during` finishes them. Calling `opened` twice with
 * one `place` stands for starting the app again on the same device.
 */
import type { Failure } from 'tavrin-server/failures/Failures';
import { expect, test } from 'vitest';
import { ENDPOINT, newDevice } from '../../actions/testing/newDevice';

/** The first screen of an app that has just been opened, by someone who signs in with name and password. */
async function opened(place: Awaited<ReturnType<typeof newDevice>>, url = ENDPOINT) {
  const { start, during, device } = place;
  const app = await start();
  const { SigninModel } = await import('./SigninModel');
  const { SettingsService } = await import('../../services/SettingsService');
  // The settings are written before the first model is made, so that it starts with the password
  // form and the given address.
  await SettingsService.setIsORREXAPI(false);
  await SettingsService.setEndpointUrl(url);
  // Makes a fresh screen on the running app and advances the clock by ten seconds, so that its
  // start-up check can end before anything is expected of it.
  const show = async () => {
    const shown = new SigninModel();
    shown.start();
    await device.advance(10_000);
    return shown;
  };
  const screen = await show();
  // Works on the screen made by `opened`, not on one made by a later `show`.
  const signIn = async (user = 'mlind', password = 'demo') => {
    await during(screen.signin(user, password));
    await device.advance();
    return app.SigninStore.isSignedIn() ? 'signed in' : screen.problem?.message;
  };
  return { ...app, show, screen, signIn, SettingsService };
}

const down: Failure = { kind: 'unreachable' };

test('each failure says what is the matter, and the form can be used again', async () => {
  const place = await newDevice();
  const { screen, signIn, SettingsService } = await opened(place);
  expect(screen).toMatchObject({ isChecking: false, usesGateway: false, problem: undefined, age: undefined });

  // A missing fourth entry means that the problem must not point to the settings. 'PERHAPS WRONG'
  // fits an address that is well formed but gets no answer, 'WRONG' one that is malformed or
  // empty.
  const failures: [url: string, Failure | undefined, message: RegExp, settings?: string][] = [
    [ENDPOINT, undefined, /username and\/or password/],
    [ENDPOINT, down, /server\.test cannot be reached/, 'PERHAPS WRONG'],
    [ENDPOINT, { kind: 'error', status: 503, text: 'Restarting' }, /error 503/],
    [ENDPOINT, { kind: 'error', status: 403, text: 'Blocked' }, /no access/],
    ['https://server.test/RST', undefined, /Incorrect URL/, 'WRONG'],
    ['server.test', undefined, /Incorrect URL/, 'WRONG'],
    ['', undefined, /No Server Url/, 'WRONG'],
  ];
  for (const [url, failure, message, settings] of failures) {
    await SettingsService.setEndpointUrl(url);
    if (failure) place.server.failures.order({ times: 'always', failure });
    // The password is wrong in every row, so the first one, without an ordered failure, shows the
    // server's ordinary refusal.
    expect(await signIn('mlind', 'wrong')).toMatch(message);
    expect([screen.isBusy, screen.problem?.settings]).toEqual([false, settings]);
    place.server.failures.clear();
  }
  await SettingsService.setEndpointUrl(ENDPOINT);
  place.device.setConnection('none');
  expect(await signIn()).toMatch(/No internet/);
  place.device.setConnection('wifi');
  // The trailing space counts in a password, while the next line shows that it is ignored in a
  // user name.
  expect(await signIn('mlind', 'demo ')).toMatch(/username and\/or password/);
  expect(await signIn('mlind ')).toBe('signed in'); // as a phone's keyboard suggests it
});

test('another user is asked first; the same one is not, whatever he calls himself, and keeps what he typed', async () => {
  const place = await newDevice();
  const { screen, signIn, loadBaseData, signinActionCreator, SigninStore } = await opened(place);
  expect(await signIn()).toBe('signed in');
  await loadBaseData();
  await signinActionCreator.signOut();

  const { LocalCache } = await import('../../common/cache/LocalCache');
  for (const isWanted of [false, true]) {
    const change = {
      entityId: 'L1',
      entityName: 'ServiceLine',
      entityMap: { ServiceLine: { PrimaryKey: 'L1' } },
    };
    // The change is stored in the second round only, so `hasOthersChanges` is false in the first
    // question and true in the second.
    if (isWanted) await LocalCache.upsertEntityAndMergeEntityMap({ ...change, status: 'CACHED_NEW' });
    // Not awaited, because the sign-in stays pending until the question is answered.
    const signingIn = screen.signin('jberg', 'demo');
    await place.device.advance();
    expect(screen.question).toMatchObject({ lastUser: 'mlind', hasOthersChanges: isWanted });
    screen.question?.answer(isWanted);
    await place.during(signingIn);
    // Declining frees the form again. After a successful sign-in the model stays busy, so the form
    // can't be sent a second time.
    expect([SigninStore.isSignedIn(), screen.isBusy, screen.question]).toEqual([
      isWanted,
      isWanted,
      undefined,
    ]);
  }
  await signinActionCreator.signOut();

  const { storedText } = await import('../../common/storage/LocalStore');
  const typed = storedText('typed');
  // Nothing has been typed before the first row, hence null. Each later row expects the words
  // stored at the end of the round before, which shows that the other spelling counts as the same
  // user.
  for (const [name, kept] of [
    ['MLind', null],
    ['mlind@example.com', 'words'],
    ['mlind', 'words'],
  ] as const) {
    expect(await signIn(name)).toBe('signed in');
    expect(typed.get()).toBe(kept);
    typed.set('words');
    await signinActionCreator.signOut();
  }
});

test.each(['in a queue', 'for the next sync point'])(
  'a change that waits %s is named before a sign-in at another address',
  async (where) => {
    const place = await newDevice();
    const { screen, signIn, zelk, signinActionCreator, SettingsService } = await opened(place);
    const { LocalCache } = await import('../../common/cache/LocalCache');
    await signIn();
    // Requests for service lines keep failing, so the queued change can't be sent and still waits
    // after the sign-out.
    place.server.failures.order({ on: '/ServiceLine/', times: 'always', failure: down });
    const line = { PrimaryKey: 'L1', Quantity: 2 };
    if (where === 'in a queue') await zelk.create({ urlResource: '/ServiceLine/Save', data: line }, 'L1');
    else {
      const change = { entityId: 'L1', entityName: 'ServiceLine', entityMap: { ServiceLine: line } };
      await LocalCache.upsertEntityAndMergeEntityMap({ ...change, status: 'CACHED_NEW' });
    }
    await signinActionCreator.signOut();

    await SettingsService.setEndpointUrl('https://server.test/gateway/demo/K8TVRCORE/REST');
    const signingIn = screen.signin('mlind', 'demo');
    await place.device.advance();
    // The question names the address where the change waits. It is the same user, so the question
    // holds no `lastUser`.
    expect(screen.question).toEqual({ otherAddresses: [ENDPOINT], answer: expect.any(Function) });
    screen.question?.answer(false);
    await place.during(signingIn);

    // A slash at the end doesn't make it another address, so the sign-in goes through without a
    // question.
    await SettingsService.setEndpointUrl(`${ENDPOINT}/`);
    expect(await signIn()).toBe('signed in');
  },
);

test('a sign-in that has expired over night asks for a new one and says that nothing is lost', async () => {
  const place = await newDevice();
  const evening = await opened(place);
  await evening.signIn();
  await evening.loadBaseData();
  // 49.5 hours are 2 days and 1.5 hours, which the screen gives as 2 days and 1 hour.
  place.device.now += 49.5 * 3_600_000;
  place.server.failures.order({ times: 'always', failure: { kind: 'refused' } });

  // `signIn` belongs to the screen made inside `opened`, while `screen` below is a second one from
  // `show`.
  const { show, signIn } = await opened(place);
  const screen = await show();
  expect(screen.problem).toMatchObject({ isNews: true, advice: 'All your changes are kept.' });
  expect(screen.isChecking).toBe(false);
  expect(screen.age).toMatchObject({ days: 2, hours: 1 });
  place.server.failures.clear();
  expect(await signIn()).toBe('signed in');
});

test('who has signed out while working offline by choice can sign in again', async () => {
  const place = await newDevice();
  const first = await opened(place);
  first.zelk.setOfflineMode(true);
  // Starting the screen ends the chosen offline mode. Otherwise the app would stay offline and the
  // user couldn't sign in.
  await first.show();
  expect(first.zelk.isOnline()).toBe(true);
});

test('each way of signing in has its own address', async () => {
  const { screen, SettingsService } = await opened(await newDevice());
  // Both addresses are stored beforehand, so `chooseGateway` has to bring back the right one in
  // each direction.
  await SettingsService.setEndpointUrlBasic(ENDPOINT);
  await SettingsService.setEndpointUrlORREXAPI('https://gateway.test');
  await screen.chooseGateway(true);
  expect(await SettingsService.getEndpointUrl()).toBe('https://gateway.test');
  await screen.chooseGateway(false);
  expect(await SettingsService.getEndpointUrl()).toBe(ENDPOINT);
});
