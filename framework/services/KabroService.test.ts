import { expect, test, vi } from 'vitest';
import { startWork } from './testing/work';

const ORIGIN = 'https://server.test';
const CALLBACK = `${ORIGIN}/oauth.html`;
const GATEWAY = {
  orrexApiUrl: `${ORIGIN}/gateway`,
  orrexApiClientId: 'vokaline-demo',
  orrexApiRedirectURL: CALLBACK,
  orrexApiAuthorizationServer: `${ORIGIN}/gateway`,
  connectAuthorize: 'authorize',
  connectToken: '/token',
  tenantID: 'demo',
};

/** What the user does on the gateway's page; gives the address it goes to. */
const page = vi.hoisted(() => ({
  // Rejects until `setUp` puts a sign-in here. It is hoisted because the factories of `vi.mock`
  // are moved above the ordinary constants and could not rely on those.
  open: (_url: string): Promise<string> => Promise.reject(new Error('No page')),
}));
/**
 * Maps a stored file's name to its content. Nothing empties it between tests, so a test that
 * counts files has to clear it first.
 */
const files = vi.hoisted(() => new Map<string, Blob>());
// Keeps the module's other exports, so `SignInWindowError` stays the class that the services
// themselves check against. `open` looks up `page.open` at each call, which lets a test swap the
// page after the services have loaded. The address is written out because the hoisted factory may
// run before `ORIGIN` has a value.
vi.mock('../common/device/SignInPage', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  SignInPage: { callbackUrl: () => 'https://server.test/oauth.html', open: (url: string) => page.open(url) },
}));
vi.mock('../common/device/DocumentFiles', () => ({
  DocumentFiles: {
    open: async () => undefined,
    write: async (name: string, content: Blob) => {
      files.set(name, content);
      return `device:/${name}`;
    },
  },
}));

/**
 * Starts the simulated work before it imports the services; keep that order. Setting `page.open`
 * here also undoes what an earlier test has put there.
 */
async function setUp() {
  const work = await startWork();
  const { KabroService } = await import('./KabroService');
  const { orrexAPIService } = await import('./orrexAPIService');
  const { SettingsService } = await import('./SettingsService');
  const { SignInWindowError } = await import('../common/device/SignInPage');
  // Plays the user: posts the form to the address of the sign-in page and gives the `Location` of
  // the answer, as if the browser had followed it. Without that header the result is the text
  // "null", not a rejection.
  const signInAs = (form: Record<string, string>) => async (url: string) => {
    const answer = await work.server.fetch(
      new Request(url, { method: 'POST', body: new URLSearchParams(form) }),
    );
    return String(answer.headers.get('Location'));
  };
  page.open = signInAs({ user: 'mlind', password: 'demo' });
  return { ...work, KabroService, orrexAPIService, SettingsService, SignInWindowError, signInAs };
}

/**
 * `key` is what the signature is later found by, as `guvIdentifierKey`. The quote in the work
 * order number makes the search prove that it escapes values, and the content "drawn" is compared
 * after the download.
 */
const signature = (key: string) => ({
  item: {
    entityName: 'VOKL_DOC',
    attrs: {
      attr: Object.entries({
        VOKL_DocType: 'Customer Signature',
        VOKL_Fieldtxt: key,
        VOKL_Status: '20',
        WO_Number: '4"7',
        WO_OpNum: '10',
      }).map(([name, value]) => ({ name, value })),
    },
    resrs: { res: [{ base64: btoa('drawn'), mimetype: 'image/png', filename: 'a.png' }] },
  },
});
/**
 * Number, operation and status repeat those of `signature`; if one differs, the search by work
 * order no longer finds it.
 */
const wanted = { workOrder: { workOrderNumber: '4"7', operationNumber: '10', status: '20' } };

test.each(['direct', 'gateway'])(
  'a signature made offline arrives, is found, read and removed (%s)',
  async (way) => {
    const { device, KabroService, SettingsService, orrexAPIService } = await setUp();
    if (way === 'gateway') await orrexAPIService.saveORREXAPISettings(GATEWAY);
    else await SettingsService.setGuvUrl(`${ORIGIN}/kabro`);
    // The upload has to be accepted without a network and without settings, so it is queued before
    // the connection returns and before the settings are asked for.
    device.setConnection('none');
    await KabroService.uploadToKabroUsingQM('key', signature('KEY'));
    device.setConnection('wifi');
    const settings = await KabroService.getKabroConnectionSettings(); // opens the gateway's page, where there is one
    expect(settings.url).toBe(way === 'gateway' ? `${ORIGIN}/gateway/demo/KABRO` : `${ORIGIN}/kabro`);
    await device.advance(60_000);

    const found = await KabroService.getKABRODocuments(settings, wanted);
    // `searchCount` is a text, and "0" would count as true without `Number`. Groups without
    // documents are in the answer too, so they are filtered out here.
    const counts = Object.entries(found).filter(([, { items }]) => Number(items.searchCount));
    expect(counts.map(([group]) => group)).toEqual(['customerSignature']);
    const request = { guvIdentifierKey: 'KEY', status: '20', isCustomer: true };
    const [item] = (await KabroService.getSignatureFromKabro(settings, request)).items.item;
    const url = item?.resrs?.res[0]?.url ?? '';
    // The name is made fit for a file: " [" and "] " each become one underscore, and so does "+",
    // while the dot before the extension stays.
    expect(await KabroService.downloadFileFromKabro('My [new] file+1.png', url)).toBe(
      'device:/My_new_file_1.png',
    );
    expect(await files.get('My_new_file_1.png')?.text()).toBe('drawn');

    // The removal is queued as well, so the document is gone for a search once the clock has moved
    // on.
    await KabroService.deleteItemInKabro(item?.pid ?? '');
    await device.advance(60_000);
    expect((await KabroService.getSignatureFromKabro(settings, request)).items.item).toEqual([]);
  },
);

test('offline, the list of documents is there though the gateway token has expired', async () => {
  const { device, KabroService, orrexAPIService } = await setUp();
  await orrexAPIService.saveORREXAPISettings(GATEWAY);
  const list = async () =>
    KabroService.getKABRODocuments(await KabroService.getKabroConnectionSettings(), wanted);
  // This first call, made online, leaves the answers that the second one must live on. `list` asks
  // for the connection settings again each time, so these too must be given offline with an old
  // token.
  const found = await list();
  // Moves the clock on by 24 hours, in milliseconds.
  device.now += 86_400_000;
  device.setConnection('none');
  expect(await list()).toEqual(found);
});

test('one refused search costs no other group of documents', async () => {
  const { device, server, KabroService, SettingsService } = await setUp();
  await SettingsService.setGuvUrl(`${ORIGIN}/kabro`);
  await KabroService.uploadToKabroUsingQM('key', signature('KEY'));
  await device.advance(60_000);
  const settings = await KabroService.getKabroConnectionSettings();
  const search = (told: unknown[]) =>
    KabroService.getKABRODocuments(settings, wanted, (error) => told.push(String(error)));
  const failure = { kind: 'error', status: 403, text: 'No right' } as const;
  // Refuses the requests that contain "Captured", which hits the search for `captureImage` and
  // leaves the customer signature alone.
  server.failures.order({ on: 'Captured', times: 'always', failure });
  const told: unknown[] = [];
  const found = await search(told);
  // The refused group is missing altogether, rather than present and empty, so a caller can tell
  // "not known" from "none".
  expect([found.customerSignature?.items.item.length, 'captureImage' in found]).toEqual([1, false]);
  expect(told).toEqual([expect.stringContaining('No right')]);
  // Now no search gets an answer from the server. Groups whose query was empty give
  // `NOTHING_FOUND`, which does not count as a success, so the call rejects with the first reason.
  server.failures.order({ on: '/search', times: 'always', failure });
  await expect(search([])).rejects.toThrow('No right');
});

test('a search without its values finds nothing, not everything', async () => {
  const { KabroService, SettingsService, requests } = await setUp();
  await SettingsService.setGuvUrl(`${ORIGIN}/kabro`);
  const settings = await KabroService.getKabroConnectionSettings();
  const { items } = await KabroService.getSignatureFromKabro(settings, {
    guvIdentifierKey: '',
    status: '20',
  });
  // No request was recorded: without a query the search returns its empty answer before it turns
  // to the server.
  expect([items.item, requests]).toEqual([[], []]);
});

test('a refused download leaves no file, a stopped one neither', async () => {
  const { KabroService } = await setUp();
  files.clear();
  const url = `${ORIGIN}/kabro/content/old`;
  await expect(KabroService.downloadFileFromKabro('a', url)).rejects.toThrow('Error fetching');
  // The signal is aborted beforehand, and the rejection is its reason itself, not an error around
  // it; hence `toBe` instead of `toThrow`.
  await expect(KabroService.downloadFileFromKabro('a', url, AbortSignal.abort('enough'))).rejects.toBe(
    'enough',
  );
  expect(files.size).toBe(0);
});

test("a network's sign-in page is no document, a document that is a page is one", async () => {
  const { device, server, KabroService, SettingsService } = await setUp();
  files.clear();
  await SettingsService.setGuvUrl(`${ORIGIN}/kabro`);
  const { fetch } = device;
  // The content is a page of HTML in both downloads, so its look cannot decide. Other requests
  // still reach the server, whose answers differ between the two: first the hotel's page, then the
  // usual ones.
  device.fetch = async (request) =>
    request.url.includes('/content/') ? new Response('\n<html>Plan</html>') : fetch(request);
  const download = () => KabroService.downloadFileFromKabro('plan.html', `${ORIGIN}/kabro/content/1`);
  server.failures.order({
    times: 'always',
    failure: { kind: 'page', status: 200, text: '<html>Hotel</html>' },
  });
  await expect(download()).rejects.toThrow('The network has answered');
  server.failures.clear();
  await download();
  // One file for two downloads shows that the rejected one stored nothing.
  expect(files.size).toBe(1);
});

test('whoever is not signed in at the document server reads why', async () => {
  const { device, KabroService, orrexAPIService, SignInWindowError } = await setUp();
  // Gives the text a user would read, or an empty one when the settings were obtained after all.
  const failure = () =>
    KabroService.getKabroConnectionSettings().then(() => '', KabroService.getDisplayTextFromError);
  const notSignedIn = 'User is not signed in to the KABRO server.';
  expect(await failure()).toBe(notSignedIn);
  await orrexAPIService.saveORREXAPISettings(GATEWAY);
  page.open = () => Promise.reject(new SignInWindowError('closed', ''));
  expect(await failure()).toBe(notSignedIn);
  page.open = () => Promise.reject(new SignInWindowError('unreachable', ''));
  expect(await failure()).toBe('Error connecting to KABRO server.');
  device.setConnection('none');
  // The page would still report "unreachable", yet offline the text is the one for a missing
  // sign-in, with its suffix joined on without a space.
  expect(await failure()).toBe(`${notSignedIn}(Offline)`);
  expect(await KabroService.getKabroIsLogIn()).toBe(false);
});

test('the gateway gives tokens for the code that its page came back with', async () => {
  const { orrexAPIService, zelk, device, actions, signInAs, SignInWindowError } = await setUp();
  await orrexAPIService.saveORREXAPISettings(GATEWAY);
  expect(await orrexAPIService.getOauthAccessToken()).toMatchObject({
    tokenType: 'Bearer',
    accessToken: expect.stringMatching(/./),
    refreshToken: expect.stringMatching(/./),
    loginName: 'mlind',
  });
  expect(zelk.auth.oauth2.hasAuthToken()).toBe(false); // the sign-in decides what becomes of them

  // A real code, but issued for a challenge that the service did not make. The service must not
  // get tokens for it.
  const stolen = await page.open(
    `${ORIGIN}/gateway/authorize?${new URLSearchParams({
      response_type: 'code',
      client_id: GATEWAY.orrexApiClientId,
      redirect_uri: CALLBACK,
      code_challenge: 'of-somebody-else',
      code_challenge_method: 'S256',
    })}`,
  );
  // Pairs what the page does with the code of the resulting error. The bare callback address
  // stands for a return that carries no code.
  const pages: [() => Promise<string>, string][] = [
    [async () => stolen, 'ERROR_AUTHORIZATION_ERROR'],
    [async () => CALLBACK, 'ERROR_NO_CODE_RETRIEVED'],
    [() => Promise.reject(new SignInWindowError('closed', '')), 'ERROR_SIGNED_IN_SKIPPED'],
    [() => Promise.reject(new SignInWindowError('unreachable', '')), 'ERROR_CONNECTION_ERROR'],
  ];
  for (const [open, code] of pages) {
    page.open = open;
    await expect(orrexAPIService.getOauthAccessToken()).rejects.toThrow(code);
  }
  // These come from the last pair, the unreachable page: loading is toggled, then an alert is
  // shown.
  expect(actions.slice(-2)).toEqual(['SIGNIN_TOGGLE_LOADING', 'SIGNIN_HAS_ALERT_MESSAGE']);
  // Cancelling on the page is told apart from closing its window, which gave
  // `ERROR_SIGNED_IN_SKIPPED` above.
  page.open = signInAs({ cancel: '1' });
  await expect(orrexAPIService.getOauthAccessToken()).rejects.toThrow('ERROR_USER_NOT_SIGNED_IN');
  // This redirect address is not the one that `callbackUrl` gives. The page would still cancel, so
  // the different code shows that the address decides here.
  await orrexAPIService.saveORREXAPISettings({ ...GATEWAY, orrexApiRedirectURL: 'https://other.test/' });
  await expect(orrexAPIService.getOauthAccessToken()).rejects.toThrow('ERROR_AUTHORIZATION_ERROR');
  device.setConnection('none');
  await expect(orrexAPIService.getOauthAccessToken()).rejects.toThrow('ERROR_OFFLINE');
});

test('documents that no longer come through the gateway take nothing from a sign-in there', async () => {
  const { orrexAPIService, SettingsService } = await setUp();
  await orrexAPIService.saveORREXAPISettings(GATEWAY);
  await SettingsService.setIsORREXAPI(true);
  await orrexAPIService.setToEmptyORREXAPISettings();
  // While the app itself signs in through the gateway, emptying clears the connection type and
  // leaves the gateway's settings. Once that is switched off, the same call removes the client id
  // too.
  expect(await orrexAPIService.getORREXAPISettings()).toMatchObject({ ...GATEWAY, connectionType: '' });
  await SettingsService.setIsORREXAPI(false);
  await orrexAPIService.setToEmptyORREXAPISettings();
  expect(await SettingsService.getOrrexApiClientId()).toBe('');
});

test('requests have the form that the document server wants', async () => {
  const { device, server, requests, KabroService, SettingsService, UserLocalStorage } = await setUp();
  const { WebAPIExecutor } = await import('./WebAPIExecutor');
  await SettingsService.setGuvUrl(`${ORIGIN}/kabro`);
  const settings = await KabroService.getKabroConnectionSettings();
  // Answers each document request with an empty list, since this test looks at what is sent, not
  // at what comes back.
  server.failures.order({
    on: '/api/',
    times: 'always',
    failure: { kind: 'otherAnswer', body: { items: { item: [] } } },
  });
  UserLocalStorage.setShouldImpersonateUser(true);
  UserLocalStorage.setImpersonatedUser('mlind');
  await KabroService.searchItem(settings, 'a"b');
  await KabroService.searchItemInKabro('a');
  await WebAPIExecutor.getRequest(
    KabroService.getKabroOptions(settings, '/VOKL_DOC[@ITEMID = "a+b"]', false),
  );
  await KabroService.deleteItemInKabro('p');
  // Lets the removal leave before the upload is queued, which keeps the order of the recorded
  // requests fixed.
  await device.advance(1_000);
  await KabroService.uploadToKabroUsingQM('key', {});
  await device.advance(1_000);

  // Turns each request into its line without the common path, three headers and its body; a header
  // that was not sent shows as null.
  const sent = requests.map(async ({ line, copy }) => [
    line.replace('/kabro/api/items', ''),
    ...['Content-Type', 'Accept', 'X-Vorra-runas-user'].map((name) => copy.headers.get(name)),
    await copy.text(),
  ]);
  const [json, range] = ['application/json', '%24offset=0&%24limit=50&%24includeCount=true'];
  const search = 'GET /search?%24query=%2FVOKL_DOC%5B%40ITEMID+%3D+%220%22%5D&%24offset=0&%24limit=1';
  const isThere = [search, 'text/plain', json, 'mlind', '']; // asked before and after each change
  // The quote in `a"b` is doubled inside the query. A search goes as GET with the query in the
  // address, or as POST with it in the body when the third argument of `getKabroOptions` is false.
  // The upload carries no impersonated user, unlike the requests around it.
  expect(await Promise.all(sent)).toEqual([
    ['POST /search/item', 'text/plain; charset=utf-8', json, 'mlind', '/VOKL_DOC[@ITEMID ="a""b"]'],
    [`GET /search?%24query=%2FVOKL_DOC%5B%40ITEMID+%3D+%22a%22%5D&${range}`, json, json, 'mlind', ''],
    [`POST /search?${range}`, 'text/plain', json, 'mlind', '/VOKL_DOC[@ITEMID = "a+b"]'],
    isThere,
    ['DELETE /p', json, null, 'mlind', ''],
    isThere,
    isThere,
    ['POST ?%24checkout=false', `${json}; charset=utf-8`, json, null, '{}'],
    isThere,
  ]);

  await UserLocalStorage.authToken.set(null);
  // A queued removal also needs the app's own token: without one it rejects at once instead of
  // waiting in the queue.
  await expect(KabroService.deleteItemInKabro('p')).rejects.toThrow('Authentication token not found');
});

test('login, logout and searches are tried again with a new token after a 401, a removal is not', async () => {
  const { device, server, requests, KabroService, orrexAPIService, zelk } = await setUp();
  await orrexAPIService.saveORREXAPISettings(GATEWAY);
  const settings = await KabroService.getKabroConnectionSettings();
  // Counts requests to the document server alone, so those that fetch a new token do not disturb
  // the number of attempts.
  const tokens = () =>
    requests.filter(({ line }) => line.includes('/api/')).map(({ authorization }) => authorization);
  const search = () =>
    KabroService.getEquipmentImageFromKabro(settings, { item: { itemNumber: 1, status: 20 } });
  for (const ask of [
    () => KabroService.loginKabro(settings),
    () => KabroService.logoutKabro(settings),
    search,
  ]) {
    requests.length = 0;
    server.failures.order({ on: '/api/', failure: { kind: 'refused' } });
    // Not awaited yet: the second attempt waits for the device's clock, which moves only in the
    // loop below, so awaiting here would hang.
    const asked = ask();
    await vi.waitFor(async () => {
      await device.advance(100); // the pause before the next attempt
      expect(tokens()).toHaveLength(2);
    });
    await asked;
    // Two attempts with two different tokens: a repeat with the refused one would leave a single
    // entry in the set.
    expect(new Set(tokens()).size).toBe(2);
  }
  server.failures.order({ on: '/api/', failure: { kind: 'refused' } });
  // `deleteItem` sends its request once, so the 401 reaches the caller.
  await expect(KabroService.deleteItem(settings, 'p')).rejects.toThrow('401');

  const before = zelk.auth.oauth2.getAuthToken();
  await KabroService.getNewAuthTokenByRefresh();
  expect(zelk.auth.oauth2.getAuthToken()).not.toBe(before);
  // A missing value fails this check as well, since `Number` makes 0 of null and NaN of undefined.
  expect(Number(await zelk.settings.get('orrexApiExpiresInToken'))).toBeGreaterThan(0);
});
