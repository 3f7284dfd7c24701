/*
 * Runs the gateway's token store against a simulated device with its own clock and network. Each
 * test signs in first, then refreshes or moves the clock, and looks at the requests sent and the
 * token that holds afterwards. The last test covers how a queued request gets its credentials.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';

const load = async () => ({
  ...(await import('./oauth2')),
  ...(await import('./authorization')),
  ...(await import('../settings')),
});
const GATEWAY = {
  orrexApiAuthorizationServer: 'https://gate.test/',
  connectToken: 'connect/token',
  orrexApiClientId: 'client',
};

/**
 * The settings must be loaded before the tokens are set, since setTokens keeps the server, path
 * and client that they name at that moment. The 'ä' and the slash in 'r/1' show whether secret and
 * refresh token are encoded properly.
 */
async function signedIn(clientSecret = 'säcret') {
  const device = await createDevice();
  const app = await device.start(load);
  await app.settings.load(GATEWAY);
  await app.oauth2.setTokens('Bearer', 'old', device.now + 3_600_000, 'r/1', clientSecret);
  return { device, ...app };
}

test('all who ask at once share one refresh, and its tokens outlive the app', async () => {
  const { device, oauth2 } = await signedIn();
  const sent: string[] = [];
  device.fetch = async (request) => {
    sent.push(`${request.url} ${request.headers.get('Authorization')} ${await request.text()}`);
    return Response.json({
      access_token: 'new',
      token_type: 'Bearer',
      expires_in: 1200,
      refresh_token: 'r2',
    });
  };
  await Promise.all([oauth2.refreshAuthToken(), oauth2.refreshAuthToken()]);
  const basic = `Basic ${Buffer.from('client:säcret').toString('base64')}`;
  expect(sent).toEqual([
    `https://gate.test/connect/token ${basic} grant_type=refresh_token&refresh_token=r%2F1`,
  ]);

  const next = await device.start(load);
  expect(next.oauth2.getAuthToken()).toBe('Bearer new');
  expect(await next.oauth2.isCurrentAuthTokenInvalid()).toBe(false);
  // The token lasts 1200 s. It is due 10 minutes ahead, which is also half its life, so exactly
  // 600 s later it no longer counts.
  device.now += 600_000;
  expect(await next.oauth2.isCurrentAuthTokenInvalid()).toBe(true);
  await next.oauth2.refreshAuthToken();
  expect(sent[1]).toContain('refresh_token=r2');
});

test('a client without a secret gives its id in the form', async () => {
  const { device, oauth2 } = await signedIn('');
  device.fetch = async (request) => {
    expect(request.headers.get('Authorization')).toBeNull();
    expect(await request.text()).toBe('grant_type=refresh_token&refresh_token=r%2F1&client_id=client');
    // No token type is given, so 'Bearer' is assumed.
    return Response.json({ access_token: 'new' });
  };
  await oauth2.refreshAuthToken();
  expect(oauth2.getAuthToken()).toBe('Bearer new');
});

test('a token is renewed where it was given, whatever the settings name since', async () => {
  const { device, oauth2, settings } = await signedIn();
  // These changes come after the sign-in, so the grant kept with the token must win over them.
  await settings.set('orrexApiClientId', 'documents');
  await settings.set('orrexApiAuthorizationServer', 'https://documents.test');
  const sent: string[] = [];
  device.fetch = async ({ url, headers }) => {
    sent.push(`${url} ${headers.get('Authorization')}`);
    return Response.json({ access_token: 'new', expires_in: 1200 });
  };
  await oauth2.refreshAuthToken();
  expect(sent).toEqual([
    `https://gate.test/connect/token Basic ${Buffer.from('client:säcret').toString('base64')}`,
  ]);
});

// A token is due 10 minutes before its end or at half its life, whichever is later: 60 - 10 = 50,
// but 10 - 5 = 5.
test.each([
  [60, 50],
  [10, 5],
])('a token of %i minutes is renewed after %i', async (lifeMin, dueMin) => {
  const { device, oauth2 } = await signedIn();
  await oauth2.setTokens('Bearer', 'new', device.now + lifeMin * 60_000, 'r', '');
  device.now += dueMin * 60_000 - 1;
  expect(await oauth2.isCurrentAuthTokenInvalid()).toBe(false);
  device.now += 1;
  expect(await oauth2.isCurrentAuthTokenInvalid()).toBe(true);
});

test('a token of which the gateway does not say how long it lasts is used until it is refused', async () => {
  const { device, oauth2 } = await signedIn();
  device.fetch = async () => Response.json({ access_token: 'new' });
  await oauth2.refreshAuthToken();
  // Two hours go by, well past the hour of the old token, whose expiry must not linger.
  device.now += 7_200_000;
  expect(await oauth2.isCurrentAuthTokenInvalid()).toBe(false);
});

test('a refresh that ends after the sign-out brings no token back', async () => {
  const { device, oauth2 } = await signedIn();
  device.fetch = async () => {
    // Signs out while the request is under way. The stored refresh token then differs from the one
    // sent, so the answer is dropped before anything is stored.
    oauth2.clearAuthTokens();
    return Response.json({ access_token: 'late', refresh_token: 'late' });
  };
  await oauth2.refreshAuthToken();
  expect(oauth2.hasAuthToken()).toBe(false);
  // The settings still name server, path and client, so just the refresh token is lacking.
  await expect(oauth2.refreshAuthToken()).rejects.toThrow('lack: refresh token');
});

test('a queued request waits without a provider, and gets the token that holds when it is sent', async () => {
  const { authorize, registerAuthorization } = await signedIn();
  const options = { urlResource: '/api/items', zelk: { authType: 'OAUTH2' } } as const;
  expect(await authorize(options, null)).toBeNull();
  registerAuthorization(async (asked) => ({ ...asked, headers: { Accept: 'x' } }));
  // The gateway token is added to the headers that the provider has set and does not replace them.
  expect((await authorize(options, null))?.headers).toEqual({ Accept: 'x', Authorization: 'Bearer old' });
  registerAuthorization(() => Promise.reject(new Error('no')));
  // A provider that fails makes the request wait, as a missing one does; the error does not reach
  // the caller.
  expect(await authorize(options, null)).toBeNull();
});
