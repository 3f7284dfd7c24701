/*
 * Runs `MdmUtils` against a simulated device, with toasts and dialogs replaced by recorders. A
 * test calls `managed` to start an app without a server address, then `configure` to hand it a
 * managed configuration, which resolves to whether the app moved to that server. Moves that must
 * wait for an edit or for a button are left pending while the test advances the device's clock,
 * and are finished through `during`. The expectations read the settings, the sign-in state and the
 * recorded notices. The last test calls the parser of the credentials directly.
 */
import type { ReactElement } from 'react';
import { managedConfig } from 'tavrin-server/access/managedConfig';
import { beforeEach, expect, test, vi } from 'vitest';
import { ENDPOINT, newDevice } from '../../actions/testing/newDevice';
import type { MessageDialogProps } from '../kit/dialogs/dialogTypes';

/** What the user sees: notices by their text, dialogs until they are hidden. */
const toasts: string[] = [];
/**
 * A set keeps the order of insertion, which `pressButton` relies on to find the newest dialog.
 */
const dialogs = new Set<ReactElement<MessageDialogProps>>();
// Vitest hoists `vi.mock` above the constants, so the list is touched inside `displayToast` and
// not while the factory itself runs.
vi.mock('../kit/notices/ToastActionCreator', () => ({
  ToastActionCreator: { displayToast: (text: string) => toasts.push(text) },
}));
vi.mock('../kit/dialogs/DialogHost', () => ({
  showDialog(dialog: ReactElement<MessageDialogProps>) {
    dialogs.add(dialog);
    return () => dialogs.delete(dialog);
  },
}));
/**
 * Clicks the first button of the newest dialog. With no dialog open, or one without a button, the
 * optional chain does nothing, and a pending `configure` would stay pending.
 */
const pressButton = () => [...dialogs].at(-1)?.props.buttons[0]?.click();
beforeEach(() => {
  toasts.length = 0;
  dialogs.clear();
});

const gatewayOf = (host: string) => `https://${host}/gateway/demo/K8TVRCORE/REST`;

/**
 * Starts an app that has no server address yet. The modules are imported after `newDevice` and
 * `start`, and the empty address makes the first valid configuration count as needed.
 */
async function managed() {
  const place = await newDevice();
  const app = await place.start();
  const { PluginUtils } = await import('../../common/device/PluginUtils');
  const { SettingsService } = await import('../../services/SettingsService');
  const { MdmUtils } = await import('./MdmUtils');
  const { hasGateway } = await import('./gatewayCredentials');
  let configuration: Readonly<Record<string, string>> = {};
  // The mock reads the variable at each call, so `configure` changes what the app sees by
  // assigning it.
  vi.spyOn(PluginUtils, 'getEmmAppConfig').mockImplementation(() => configuration);
  await SettingsService.setEndpointUrl('');
  return {
    ...place,
    ...app,
    SettingsService,
    hasGateway,
    /** Gives whether the app has taken the server. */
    async configure(host: string | Readonly<Record<string, string>>) {
      configuration = typeof host === 'string' ? managedConfig(`https://${host}/`) : host;
      return MdmUtils.prepareParametersForFetch();
    },
  };
}

test('a managed server is taken once, and again only when it is another one', async () => {
  const { configure, SettingsService } = await managed();
  // The second call finds the same configuration as last seen and an address in place, so it
  // returns false before it looks at the server.
  expect([await configure('one.test'), await configure('one.test')]).toEqual([true, false]);
  expect(await SettingsService.getEndpointUrl()).toBe(gatewayOf('one.test'));
  expect(await configure('two.test')).toBe(true);
  expect(toasts).toEqual([
    'You can sign in now. Your administrator has set up the app.',
    'You can sign in now. Your administrator has set up the app anew.',
  ]);

  // An address that differs from the one last applied counts as the user's own choice, and a
  // managed server doesn't replace it.
  await SettingsService.setEndpointUrl(ENDPOINT);
  expect(await configure('three.test')).toBe(false);
  expect(await SettingsService.getEndpointUrl()).toBe(ENDPOINT);

  // The refused `three.test` was still remembered as seen. It is taken now because the gateway is
  // in use and has no address, which outweighs that the configuration isn't new.
  await SettingsService.setEndpointUrl(''); // the settings were lost
  expect(await configure('three.test')).toBe(true);
});

test('who takes off the tick of a managed gateway is told to set it again', async () => {
  const { configure, during } = await managed();
  await configure('one.test');
  const { SigninModel } = await import('./SigninModel');
  const screen = new SigninModel();
  await during(screen.chooseGateway(false));
  await during(screen.signin('mlind', 'demo'));
  expect(screen.problem?.advice).toContain('Single Sign On');
});

test('a configuration without a server is complained of once', async () => {
  const { configure } = await managed();
  // No server is ever stored here, so even the repeated 'red' gets as far as the parser. It stays
  // silent because it isn't new; the first 'red' and 'blue' are, which makes two dialogs.
  for (const colour of ['red', 'red', 'blue']) await configure({ colour });
  expect(dialogs.size).toBe(2);
});

test('who works at the old server finishes his edit, is told first, then signed out, and can sign in at the new one', async () => {
  const { configure, device, during, signinActionCreator, SigninStore, SettingsService, hasGateway } =
    await managed();
  await configure('server.test');
  await during(signinActionCreator.signin('mlind', 'demo', gatewayOf('server.test')));
  await SettingsService.setIsORREXAPI(true);

  const { DetailStore } = await import('../../stores/DetailStore');
  DetailStore.setIsEditMode(true);
  // Not awaited: the move waits for the edit to end, and awaiting it here would keep the test from
  // ending that edit.
  const configuring = configure('new.test');
  await device.advance(1_000);
  expect([SigninStore.isSignedIn(), dialogs.size]).toEqual([true, 0]);
  DetailStore.setIsEditMode(false);
  await device.advance(1_000);
  // The busy dialog shown while changes are sent is hidden again by now. The one left is the
  // message to the user, and until he presses its button he stays signed in at the old address.
  expect([SigninStore.isSignedIn(), dialogs.size]).toEqual([true, 1]);
  expect(await SettingsService.getEndpointUrl()).toBe(gatewayOf('server.test'));
  pressButton();
  expect(await during(configuring)).toBe(true);
  expect([SigninStore.isSignedIn(), dialogs.size]).toEqual([false, 0]);
  expect(await SettingsService.getEndpointUrl()).toBe(gatewayOf('new.test'));

  // A further sign-out must not take away the credentials stored by the move, or the user couldn't
  // sign in at the new gateway.
  await signinActionCreator.signOut();
  expect(await hasGateway()).toBe(true);
  expect(await SettingsService.getOrrexApiAuthorizationServer()).toBe('https://new.test/gateway');
});

test('who works without a network stays signed in at the old server, and moves at a start with one', async () => {
  const { configure, device, during, signinActionCreator, SigninStore, SettingsService } = await managed();
  await configure('server.test');
  await during(signinActionCreator.signin('mlind', 'demo', gatewayOf('server.test')));
  const { DetailStore } = await import('../../stores/DetailStore');
  DetailStore.setIsEditMode(true);
  const configuring = configure('new.test');
  await device.advance(1_000);
  device.setConnection('none'); // while he still types
  DetailStore.setIsEditMode(false);
  // The network is checked after the edit has ended, so the loss is noticed although the move
  // began online. The error thrown there becomes false, and the configuration isn't remembered as
  // seen.
  expect(await during(configuring)).toBe(false);
  expect([SigninStore.isSignedIn(), dialogs.size]).toEqual([true, 0]);
  expect(await SettingsService.getEndpointUrl()).toBe(gatewayOf('server.test'));

  device.setConnection('wifi');
  // The same configuration as before still counts as new, since the failed attempt didn't record
  // it.
  const moving = configure('new.test');
  await device.advance(1_000);
  pressButton();
  expect(await during(moving)).toBe(true);
  expect(SigninStore.isSignedIn()).toBe(false);
});

test('corrected credentials of the same gateway end no sign-in, and serve the next one', async () => {
  const { configure, during, signinActionCreator, SigninStore, SettingsService, hasGateway } =
    await managed();
  await configure('server.test');
  await during(signinActionCreator.signin('mlind', 'demo', gatewayOf('server.test')));
  const before = await SettingsService.getOrrexApiClientId();
  const record = JSON.parse(managedConfig('https://server.test/')['Managed Server'] ?? '') as object;
  // Only `ci` changes. The endpoint stays equal to the one last applied, so the record is stored
  // without a move.
  const corrected = { 'Managed Server': JSON.stringify({ ...record, ci: 'corrected' }) };
  expect(await configure(corrected)).toBe(false);
  expect([SigninStore.isSignedIn(), dialogs.size]).toEqual([true, 0]);
  // The corrected record is stored but not yet in force: the client id changes when `hasGateway`
  // is called, not under the running session.
  expect(await SettingsService.getOrrexApiClientId()).toBe(before);
  expect(await hasGateway()).toBe(true);
  expect(await SettingsService.getOrrexApiClientId()).toBe('corrected');

  // The configuration is new by its `colour`, but its server record is the one seen before.
  // Writing that record again would replace the scanned one.
  await SettingsService.setORREXApiClientSecret(JSON.stringify({ ...record, ci: 'scanned' }));
  await configure({ ...corrected, colour: 'blue' });
  await hasGateway();
  expect(await SettingsService.getOrrexApiClientId()).toBe('scanned');
});

test('credentials without a needed field are none, and no secret gets into the log', async () => {
  await managed();
  const { parseORREXAPISecret } = await import('./gatewayCredentials');
  const { LoggerUtils } = await import('../../common/device/LoggerUtils');
  const log = vi.spyOn(LoggerUtils, 'error');
  const record = JSON.parse(managedConfig('https://one.test/')['Managed Server'] ?? '') as object;
  // `JSON.stringify` drops a property that is undefined, so `{ ti: undefined }` tests a missing
  // field and `{ ti: '' }` an empty one.
  const parse = (changes: object) => parseORREXAPISecret(JSON.stringify({ ...record, ...changes }));
  expect(parse({ cs: 'secret' })).toMatchObject({ orrexApiClientSecret: 'secret', tenantID: 'demo' });
  expect(parse({ iu: 'https://one.test/gateway/' })?.endpointUrl).toBe(gatewayOf('one.test'));
  for (const changes of [{ ti: '' }, { ti: undefined }, { iu: 'gateway' }, { pu: 'javascript:1' }])
    expect(parse(changes)).toBeUndefined();
  // Not JSON at all. A parser's error message may quote its input, so logging that message would
  // carry the secret into the log.
  expect(parseORREXAPISecret('secret')).toBeUndefined();
  expect(log).toHaveBeenCalledOnce();
  expect(JSON.stringify(log.mock.calls)).not.toContain('secret');
});
