import type { Call, Resources } from '../Demo';
import { gatewaySettings } from '../data/settings';
import { parameter, requiredParameter } from '../http/input';
import { Refusal } from '../http/Refusal';
import { gatewayPage } from './gatewayPage';
import { userWithPassword } from './signedIn';
import type { CodeGrant } from './Tokens';

export const gatewayClientId = 'vokaline-demo';
/** The client of the documents, where they have one of their own. */
export const documentClientId = 'vokaline-documents';
/** The path to which the gateway sends people back, below the origin that serves both the app and these servers. */
export const redirectPath = '/oauth.html';
const WRONG_PASSWORD = 'Incorrect user name or password. Try again, or ask your administrator.';

/** Reads what the app asked for when it opened the page. Nobody is sent to an address that is not the app's own. */
function codeRequest(c: Call): Omit<CodeGrant, 'userId'> {
  const redirectUrl = requiredParameter(c, 'redirect_uri');
  const clientId = requiredParameter(c, 'client_id');
  if (![gatewayClientId, documentClientId].includes(clientId)) throw new Refusal(400, 'Unknown client_id');
  if (redirectUrl !== new URL(redirectPath, c.req.url).href) throw new Refusal(400, 'Unknown redirect_uri');
  if (parameter(c, 'response_type') !== 'code') throw new Refusal(400, 'The response_type must be code');
  if (parameter(c, 'code_challenge_method') !== 'S256')
    throw new Refusal(400, 'The code_challenge_method must be S256');
  return { clientId, redirectUrl, challenge: requiredParameter(c, 'code_challenge') };
}

function backToApp(c: Call, redirectUrl: string, answer: Record<string, string>): Response {
  const address = new URL(redirectUrl);
  const state = parameter(c, 'state');
  for (const [name, value] of Object.entries({ ...answer, ...(state && { state }) }))
    address.searchParams.set(name, value);
  return c.redirect(address.href);
}

/** The client names itself by a header or in the form; it has no secret. */
function clientIdOf(c: Call, form: Record<string, unknown>): string {
  const [scheme, value = ''] = (c.req.header('Authorization') ?? '').split(' ');
  if (scheme !== 'Basic') return String(form.client_id ?? '');
  try {
    return decodeURIComponent(atob(value).split(':')[0] ?? '');
  } catch {
    return '';
  }
}

/** Sign-in page and tokens: the authorization-code grant with PKCE. */
export const gateway: Resources = (server, demo) => {
  server.get('/authorize', (c) => {
    codeRequest(c);
    return c.html(gatewayPage(''), 200, { 'Cache-Control': 'no-store' });
  });

  server.post('/authorize', async (c) => {
    const request = codeRequest(c);
    const form = await c.req.parseBody();
    if (form.cancel) return backToApp(c, request.redirectUrl, { error: 'access_denied' });
    const user = userWithPassword(demo, String(form.user), String(form.password));
    if (!user) return c.html(gatewayPage(WRONG_PASSWORD, String(form.user ?? '')));
    const code = demo.tokens.newCode({ ...request, userId: user.PrimaryKey });
    return backToApp(c, request.redirectUrl, { code });
  });

  server.post('/token', async (c) => {
    const form = await c.req.parseBody();
    const clientId = clientIdOf(c, form);
    const tokens =
      form.grant_type === 'refresh_token'
        ? demo.tokens.refresh(String(form.refresh_token), clientId)
        : await demo.tokens.exchange(String(form.code), {
            clientId,
            redirectUrl: String(form.redirect_uri),
            verifier: String(form.code_verifier),
          });
    if (!tokens) return c.json({ error: 'invalid_grant' }, 400);
    const user = demo.store.table('CRMUser').get(demo.tokens.userOf(tokens.access_token));
    const { userdomain } = demo.switchboard.settings(gatewaySettings);
    const loginName = [user?.LoginName, userdomain].filter(Boolean).join('@');
    return c.json({ ...tokens, login_name: loginName }, 200, { 'Cache-Control': 'no-store' });
  });
};
