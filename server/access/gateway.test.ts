/*
 * Plays the app's part against the demo server's gateway: it posts the sign-in form, takes the
 * code from the redirect, swaps it for tokens and uses these on a core resource. Most of the path
 * lies in signIn, which the tests call with the right verifier or a wrong one. Tests create a
 * server of their own, so tokens revoked in one do not touch another. The last two groups check
 * which requests for a code are refused, and where a password is accepted.
 */
import { describe, expect, it } from 'vitest';
import { createServer } from '../server';
import { ask } from '../testing/ask';

/**
 * Belongs to the code_challenge below, which is the SHA-256 hash of this text in URL-safe Base64.
 * Change one and the other has to follow, or the exchange answers 400.
 */
const verifier = 'dBjftJeZ4CVP-mB92K27uhbUJU1p1r_wW1gFWFOEjXk';
const asked = {
  response_type: 'code',
  client_id: 'vokaline-demo',
  redirect_uri: 'http://localhost/oauth.html',
  state: 'a b',
  code_challenge: 'E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM',
  code_challenge_method: 'S256',
};
const form = { 'Content-Type': 'application/x-www-form-urlencoded', Authorization: '' };
/**
 * The change is spread last, so a test can spoil one parameter and leave the rest of a good
 * request in place.
 */
const authorize = (change: Partial<typeof asked> = {}) =>
  `/gateway/authorize?${new URLSearchParams({ ...asked, ...change })}`;
const text = (fields: Record<string, string>) => new URLSearchParams(fields).toString();

/**
 * Returns the answer of the token endpoint without judging it, so that a test can also expect a
 * refusal.
 */
async function signIn(server: ReturnType<typeof createServer>, codeVerifier = verifier) {
  const page = await ask(server, `POST ${authorize()}`, form, text({ user: 'mlind', password: 'demo' }));
  const back = new URL(page.headers.get('Location') ?? '');
  // The space in the state shows that it survives being encoded into the address twice, on the way
  // in and on the way back.
  expect(back.searchParams.get('state')).toBe('a b');
  const { client_id, redirect_uri } = asked;
  const code = back.searchParams.get('code') ?? '';
  return ask(
    server,
    'POST /gateway/token',
    form,
    text({ grant_type: 'authorization_code', code, client_id, redirect_uri, code_verifier: codeVerifier }),
  );
}
interface TokenBody {
  access_token: string;
  refresh_token: string;
}

describe('gateway', () => {
  it('signs in, serves the core server and refreshes for two requests at once', async () => {
    const server = createServer();
    const first = (await signIn(server)).body as TokenBody;
    expect(first).toMatchObject({ token_type: 'Bearer', expires_in: 3600, login_name: 'mlind' });
    const refresh = () =>
      ask(
        server,
        'POST /gateway/token',
        { ...form, Authorization: `Basic ${btoa('vokaline-demo:')}` },
        text({ grant_type: 'refresh_token', refresh_token: first.refresh_token }),
      );
    // Both calls send the same refresh token. The first shortens its life to a minute instead of
    // deleting it, so the second still gets tokens.
    const answers = [await refresh(), await refresh()];
    expect(answers.map(({ status }) => status)).toEqual([200, 200]);
    // Refreshing leaves earlier access tokens alone, so the first one has to work beside the two
    // new ones.
    for (const { access_token } of [first, ...answers.map(({ body }) => body as TokenBody)]) {
      const path = '/gateway/demo/K8TVRCORE/REST/CRMUser/CreateUserContextFromLoginName?LoginName=mlind';
      const context = await ask(server, `POST ${path}`, { Authorization: `Bearer ${access_token}` });
      expect(context.body).toMatchObject({ LoginName: 'mlind' });
    }
    server.tokens.revokeAll();
    expect((await refresh()).status).toBe(400);
  });

  it('gives no tokens without the right verifier and asks again after a wrong password', async () => {
    const server = createServer();
    expect((await signIn(server, 'another')).status).toBe(400);
    // A wrong password is no error of the protocol: the page comes again with status 200 and a
    // message.
    const page = await ask(server, `POST ${authorize()}`, form, text({ user: 'mlind', password: '<b>' }));
    expect(page).toMatchObject({
      status: 200,
      text: expect.stringContaining('Incorrect user name or password'),
    });
  });

  // The first address merely begins with the right one; it is refused because the whole address is
  // compared.
  it.each([
    { redirect_uri: 'http://localhost/oauth.html.evil.example' },
    { client_id: 'other' },
    { code_challenge: '' },
    { code_challenge_method: 'plain' },
  ])('refuses the page for %j', async (change) => {
    expect((await ask(createServer(), `GET ${authorize(change)}`)).status).toBe(400);
  });
});
it.each([
  ['/kabro', 200],
  ['/gateway/demo/KABRO', 401],
])('answers a password at %s with %i', async (address, status) => {
  expect((await ask(createServer(), `GET ${address}/api/connection/login`)).status).toBe(status);
});
