/*
 * Finds out from the Authorization header who sends a request, and stops it with 401 if that is no
 * known user. Basic carries a name and password, Bearer either a developer's token or an access
 * token. The user found is stored in the context, where later handlers read it as c.var.user.
 */
import { createMiddleware } from 'hono/factory';
import type { Call, Demo, Env } from '../Demo';
import { Refusal } from '../http/Refusal';
import type { Store } from '../store/Store';
import type { StoredRecord } from '../store/Table';

/** The name may come with a domain. */
function findUser(store: Store, loginName: string): StoredRecord | undefined {
  // "MLind@demo" becomes "mlind". The stored LoginName is compared as it is, so it has to be in
  // lower case.
  const [name] = loginName.toLowerCase().split('@');
  return store
    .table('CRMUser')
    .all()
    .find((user) => user.LoginName === name);
}

export function userWithPassword(demo: Demo, loginName: string, password: string): StoredRecord | undefined {
  return password === demo.password ? findUser(demo.store, loginName) : undefined;
}

/** The text whose UTF-8 bytes the client has encoded. */
function fromBase64(text: string): string {
  try {
    return new TextDecoder().decode(Uint8Array.from(atob(text), (byte) => byte.charCodeAt(0)));
  } catch {
    return '';
  }
}

function signerOf(c: Call, demo: Demo): StoredRecord | undefined {
  const [scheme = '', value = ''] = (c.req.header('Authorization') ?? '').split(' ');
  if (scheme.toLowerCase() === 'basic') {
    // Only the first colon separates: "mlind:a:b" gives the name mlind and the password a:b.
    const [loginName = '', ...password] = fromBase64(value).split(':');
    return userWithPassword(demo, loginName, password.join(':'));
  }
  if (scheme.toLowerCase() !== 'bearer') return undefined;
  // This has to come before the lookup of access tokens, since a developer's token belongs to no
  // user and the header names one.
  if (demo.tokens.isDeveloperToken(value))
    return findUser(demo.store, c.req.header('X-Vorra-runas-user') ?? '');
  return demo.store.table('CRMUser').get(demo.tokens.userOf(value));
}

/** Lets only requests pass that a known user has signed. */
export const signedIn = (demo: Demo) =>
  createMiddleware<Env>(async (c, next) => {
    const user = signerOf(c, demo);
    if (!user) throw new Refusal(401, 'Not signed in');
    c.set('user', user);
    await next();
  });
