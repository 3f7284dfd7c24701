/*
 * Runs the start menu actions on a fresh device against a test server and checks what reaches the
 * stores, the settings and the menu itself. The tests begin with signedIn, which signs a user in,
 * collects the store's two menu events in heard and reads the entry names as the store gives them.
 * Failures are ordered on the server before the fetch that they are meant to hit.
 */
import { expect, test } from 'vitest';
import { newDevice } from './testing/newDevice';

async function signedIn() {
  const place = await newDevice();
  const app = await place.start();
  await app.signIn();
  const { NavigationActionCreator } = await import('./NavigationActionCreator');
  const { NavigationStore } = await import('../stores/NavigationStore');
  const { SettingsStore } = await import('../stores/SettingsStore');
  const { SettingsService } = await import('../services/SettingsService');
  // Starts empty after the sign-in, so it holds nothing that the sign-in itself may have set off.
  const heard: unknown[] = [];
  NavigationStore.addListener('START_MENU_DATA_RECEIVED', (error: unknown) =>
    heard.push(['RECEIVED', error]),
  );
  NavigationStore.addListener('START_MENU_DATA_FAILED', (error: unknown) => heard.push(['FAILED', error]));
  const fetchMenu = () => place.during(NavigationActionCreator.fetchStartMenu('2'));
  const names = () => NavigationStore.getStartMenu().map((entry) => entry['@attributes'].name);
  return {
    ...place,
    ...app,
    NavigationActionCreator,
    SettingsStore,
    SettingsService,
    heard,
    fetchMenu,
    names,
  };
}

test("the menu comes with the server's settings, and without its documents too", async () => {
  const { server, heard, fetchMenu, names, SettingsStore, SettingsService } = await signedIn();
  await fetchMenu();
  expect(heard).toEqual([['RECEIVED', undefined]]);
  expect(names().length).toBeGreaterThan(3);
  expect(SettingsStore.getUseHourForTimeReporting()).toBe(true);
  expect(await SettingsService.getTechnicianSignatureMandatory()).toBe('true');
  expect(await SettingsService.getConnectionType()).toBe('Basic');

  // Failed settings do not fail the menu: the outcome stays ok and RECEIVED comes again, this time
  // with the error's text as its argument.
  server.failures.order({ on: '/kabro/', failure: { kind: 'unreachable' } });
  expect(await fetchMenu()).toMatchObject({ ok: true, result: { settingsError: expect.any(String) } });
  expect(heard.at(-1)).toEqual(['RECEIVED', 'KABRO_ERROR_CONNECTION_ERROR']);

  // The server does answer here, but with an empty list. readMenu refuses a length of 0, so the
  // store reports FAILED.
  server.failures.order({ on: 'StartMenu', failure: { kind: 'otherAnswer', body: [] } });
  expect(await fetchMenu()).toMatchObject({ ok: false, error: expect.any(Error) });
  expect(heard.at(-1)).toEqual(['FAILED', 'No Start Menu found. Please check your role.']);
});

test.each(['GUVSettings', 'FieldService'])('without the settings of %s the others count', async (refused) => {
  const { server, fetchMenu, SettingsStore, SettingsService } = await signedIn();
  server.failures.order({
    on: refused,
    times: 'always',
    failure: { kind: 'error', status: 404, text: 'None' },
  });
  expect(await fetchMenu()).toMatchObject({ ok: true, result: { settingsError: expect.any(String) } });
  // Each document supplies one of the two values. With GUVSettings refused the hour setting is
  // still true; with FieldService refused the connection type is still 'Basic'.
  const found = [SettingsStore.getUseHourForTimeReporting(), await SettingsService.getConnectionType()];
  expect(found).toEqual(refused === 'GUVSettings' ? [true, ''] : [false, 'Basic']);
});

test("a technician's own entries outlive the next download, and another user's day", async () => {
  const { NavigationActionCreator, fetchMenu, names, signIn } = await signedIn();
  const own = ['Weather', 'Rail map'];
  for (const name of own)
    NavigationActionCreator.addNewShortcutMenu({ name, path: `https://${name[0]}.test` });
  await fetchMenu();
  // showMenu puts the user's own entries behind those from the server, so they are the last two,
  // in the order they were added.
  expect(names().slice(-2)).toEqual(own);

  await signIn('jberg');
  await fetchMenu();
  // Own entries are kept per user: they are absent for jberg and back once mlind signs in again.
  expect(names()).not.toContain('Weather');
  await signIn('mlind');
  await fetchMenu();
  expect(names().slice(-2)).toEqual(own);
});
