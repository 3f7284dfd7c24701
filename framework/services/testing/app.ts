/*
 * Starts the sending side of the app for tests and signs the demo technician in, either with Basic
 * credentials or with gateway tokens. `startApp` registers its handlers, initializes `zelk`, signs
 * in and lets the listener catch up; `signInAtGateway` then replaces the credentials of an app
 * that is already running.
 */
import { mara } from 'tavrin-server/data/people';
import type { DemoServer } from 'tavrin-server/server';
import { updateOptionsViaInterceptor } from '../../common/device/uploadContent';
import { CommonDispatcher } from '../../common/dispatch/CommonDispatcher';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { environment } from '../../core/environment';
import { zelk } from '../../core/zelk';
import { authorizeQueued } from '../executor/authorizeQueued';
import { POLL_SETTINGS, QmListenerService } from '../QmListenerService';
import { SettingsService } from '../SettingsService';

const ENDPOINT = 'https://server.test/REST';

/** The part of the app that sends changes and hears what becomes of them, with the demo technician signed in. */
export async function startApp(settings: Readonly<Record<string, number>> = {}) {
  const actions: string[] = [];
  CommonDispatcher.register(({ type }) => {
    actions.push(type);
    if (type === 'SIGN_OUT_REQUIRED') void SettingsService.setUserToSignOut();
  });
  zelk.uploadFileInterceptor.registerFunction(updateOptionsViaInterceptor);
  zelk.auth.registerAuthorization(authorizeQueued);
  QmListenerService.initialize();
  // Later spreads win, so a test can override the poll settings and even the endpoint.
  await zelk.init({ settings: { endpointUrl: ENDPOINT, ...POLL_SETTINGS, ...settings } });

  // Credentials, owner and last user are in place before authenticated requests are unlocked, so
  // none can leave without them. It is also returned, for tests that sign in again.
  const signIn = async (): Promise<void> => {
    await UserLocalStorage.authToken.set(`Basic ${btoa('mlind:demo')}`);
    await zelk.auth.setOwner(mara, ENDPOINT);
    await SettingsService.setLastUser('mlind');
    await zelk.authenticatedRequests.unlockAuthenticatedRequests();
  };
  await signIn();
  await QmListenerService.catchUp();
  return { zelk, UserLocalStorage, actions, signIn };
}

/** The same technician, signed in at the gateway. */
export async function signInAtGateway({ tokens }: DemoServer, lifeMs = 3_600_000): Promise<void> {
  const client = { clientId: 'vokaline-demo', redirectUrl: 'https://server.test/oauth.html' };
  const challenge = 'iMnq5o6zALKXGivsnlom_0F5_WYda32GHkxlV7mq7hQ'; // of 'verifier'
  const code = tokens.newCode({ ...client, userId: mara, challenge });
  const given = await tokens.exchange(code, { ...client, verifier: 'verifier' });
  await SettingsService.setIsORREXAPI(true);
  await SettingsService.setOrrexApiAuthorizationServer('https://server.test/gateway');
  await SettingsService.setOrrexApiConnectToken('/token');
  await SettingsService.setOrrexApiClientId(client.clientId);
  const [access = '', refresh = ''] = [given?.access_token, given?.refresh_token];
  // The expiry is a point in time on the app's own clock, so a test makes the token expire by
  // moving the device's time past `lifeMs`.
  await zelk.auth.oauth2.setTokens('Bearer', access, environment.now() + lifeMs, refresh, '');
  // Removes the Basic credentials that `signIn` stored, leaving the gateway tokens as the sign-in.
  await UserLocalStorage.authToken.set(null);
}
