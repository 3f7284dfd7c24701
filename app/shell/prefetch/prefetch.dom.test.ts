/*
 * Plays whole days of the prefetch against a simulated device and server: first days, later days,
 * new sign-ins, and servers that are silent, broken, refusing or empty. `firstDay` gives a
 * signed-in app; a test then orders failures, runs `prefetch`, `refresh` or `keptDay.open`, moves
 * the device's clock and looks at the stores. The order matters: failures ordered before the first
 * `prefetch` spoil the first day, those ordered after it meet a device that has data already.
 * `facts` and `FACTS` belong together, the one reading what the requests named in the other bring.
 */
import { newDevice } from 'tavrin-common/actions/testing/newDevice';
import { filterGroup } from 'tavrin-server/data/keys';
import { expect, test, vi } from 'vitest';

/**
 * One hour for an answer is longer than the ten minutes for which the tests below let such a
 * server be silent, so no answer slips in by mere waiting.
 */
const SILENT = { kind: 'slow', delayMs: 3_600_000 } as const;

/**
 * Starts the app on a new device and signs in, but leaves the prefetch to the test, so that
 * failures can be ordered before it. Calling the returned `start` again gives a later day on the
 * same device, with what the first day has stored.
 */
async function firstDay() {
  const place = await newDevice();
  // The modules are imported only after `place.start()`, and again at each start. A test that has
  // started a second time must therefore use what that start returned, `next` instead of `app`.
  const start = async () => {
    const app = await place.start();
    await import('../allStores');
    const { prefetch, refresh } = await import('./prefetchChain');
    const { keptDay } = await import('./keptDay');
    const { NavigationStore } = await import('tavrin-common/stores/NavigationStore');
    const { IsFeatureEnabled } = await import('tavrin-common/common/facts/features');
    const { text } = await import('tavrin-common/ui/kit/text');
    const { ScreenUtils } = await import('tavrin-common/common/device/ScreenUtils');
    vi.spyOn(ScreenUtils, 'isTablet').mockReturnValue(true);
    return { ...app, prefetch, refresh, keptDay, NavigationStore, IsFeatureEnabled, text };
  };
  const app = await start();
  await app.signIn();
  const user = app.SigninStore.getCurrentUser()?.user;
  if (!user) throw new Error('Nobody is signed in');
  return { ...place, start, app, user };
}

// A first day has to load everything, so all five phases appear. Where only differences are
// needed, `fetchAll` returns after 'data 2' and would not show 'complete'.
test('the chain brings features, menu and data, and says how far it is', async () => {
  const { app, user, during } = await firstDay();
  const phases: string[] = [];
  await during(app.prefetch(user, (phase) => phases.push(phase)));
  expect(phases).toEqual(['configuration 1', 'configuration 2', 'data 1', 'data 2', 'complete']);
  expect(app.NavigationStore.getStartMenu().length).toBeGreaterThan(3);
  expect(app.IsFeatureEnabled('EnhancedTimeReporting')).toBe(true);
  expect(await app.zelk.staticData.lastUpdate()).not.toBeNull();
});

// A first day has no earlier menu to fall back on, so an empty list ends the prefetch with an
// error. On a later day `renewStartMenu` takes the same answer as the server's word and keeps the
// menu that is shown.
test('without a menu nobody can work: the reason is told', async () => {
  const { app, user, server } = await firstDay();
  server.failures.order({ on: 'StartMenu', failure: { kind: 'otherAnswer', body: [] } });
  await expect(app.prefetch(user, () => undefined)).rejects.toThrow('No Start Menu found');
});

test('a record that the user may not create keeps nothing else away, and signs nobody out', async () => {
  const { app, user, server, during } = await firstDay();
  const failure = { kind: 'error', status: 403, text: 'No right' } as const;
  server.failures.order({ on: '/Opportunity/Create', times: 'always', failure });
  // Emptied in place and after the sign-in, so that what is heard from here on comes from the
  // prefetch alone.
  app.heard.length = 0;
  await during(app.prefetch(user, () => undefined));
  expect([await app.zelk.staticData.lastUpdate(), app.heard]).toEqual([expect.any(String), []]);
});

test('on later days a silent server holds up nobody', async () => {
  const { app, user, server, device, during, start } = await firstDay();
  await during(app.prefetch(user, () => undefined));
  // Ordered only after a complete first prefetch: the device now holds a day that can be opened
  // without the server.
  server.failures.order({ on: '', times: 'always', failure: SILENT });

  // A sign-in that the server has just accepted: it gets some seconds, once.
  const before = device.now;
  await during(app.prefetch(user, () => undefined));
  // Each answer would take an hour, so staying below ten seconds shows that `prefetch` stopped
  // waiting and opened the kept day instead.
  expect(device.now - before).toBeLessThan(10_000);

  // The next morning everything is there without a single request.
  const next = await start();
  const { PrefetchStore } = await import('../../base/access/PrefetchStore');
  const { forgetLastVisit } = await import('./lastVisit');
  const morning = device.now;
  // Runs before `open`, to show that forgetting the last visit removes nothing that the kept day
  // needs.
  forgetLastVisit();
  await next.keptDay.open(user);
  // The clock has not moved by a millisecond, so `open` waited for no answer of the silent server.
  expect(device.now).toBe(morning);
  expect((await facts()).reporting).toEqual({ AllowParallelOperation: 0 });
  expect(PrefetchStore.entityPermissions?.length).toBeGreaterThan(0);
  expect(next.NavigationStore.getStartMenu().length).toBeGreaterThan(3);
  expect(next.IsFeatureEnabled('EnhancedTimeReporting')).toBe(true);
});

test('a job that was open when the app ended is open no more', async () => {
  const { LeftPanelLocalStorage } = await import('tavrin-common/common/storage/LeftPanelLocalStorage');
  const { forgetLastVisit } = await import('./lastVisit');
  LeftPanelLocalStorage.serviceAssignmentData.set({ serviceAssignmentID: 'A1' });
  forgetLastVisit();
  expect(LeftPanelLocalStorage.serviceAssignmentData.get()).toBeNull();
});

test('on later days what has changed comes while the technician works', async () => {
  const { app, user, server, device, during, start } = await firstDay();
  // With this answer the office offers differences, which makes `loadBaseData` fetch only what has
  // changed.
  const failure = { kind: 'otherAnswer', body: { deltaupdate: 'true' } } as const;
  server.failures.order({ on: '/OfflineRequest/Settings', times: 'always', failure });
  await during(app.prefetch(user, () => undefined));
  device.now += 12 * 3_600_000;
  const warehouses = server.store.table('Warehouse');
  const [warehouse] = warehouses.all();
  if (!warehouse) throw new Error('There is no warehouse');
  // Saved on the server after the first prefetch, so the device still holds the old name and only
  // a load of the differences can bring the new one.
  warehouses.save({ ...warehouse, Name: 'New name' });

  const next = await start();
  await next.verify();
  await next.keptDay.open(user);
  // `refresh` resolves only once its work has succeeded, so the new name can be checked right
  // after it.
  await during(next.refresh(user));
  const { BaseDataStore } = await import('tavrin-common/stores/BaseDataStore');
  expect(BaseDataStore.getWarehouse(warehouse.PrimaryKey)?.Name).toBe('New name');
});

test('after a new sign-in, changes that could not be fetched are fetched when the network is back', async () => {
  const { app, user, server, device, during } = await firstDay();
  const failure = { kind: 'otherAnswer', body: { deltaupdate: 'true' } } as const;
  server.failures.order({ on: '/OfflineRequest/Settings', times: 'always', failure });
  await during(app.prefetch(user, () => undefined));
  device.now += 3_600_000;
  const warehouses = server.store.table('Warehouse');
  const [warehouse] = warehouses.all();
  if (!warehouse) throw new Error('There is no warehouse');
  warehouses.save({ ...warehouse, Name: 'New name' });

  // Only the table data is out of reach. The sign-in and the other requests still work, so the
  // prefetch ends while the changes stay outstanding.
  server.failures.order({ on: '/TableData', times: 'always', failure: { kind: 'unreachable' } });
  await app.signIn();
  await during(app.prefetch(user, () => undefined));
  await device.advance(60_000);
  server.failures.clear();
  // `clear` has also removed the answer that offers differences, so it has to be ordered once more
  // before the retry.
  server.failures.order({ on: '/OfflineRequest/Settings', times: 'always', failure });
  // The connection goes and comes back, which is the moment at which the outstanding changes have
  // to be fetched without another call from the test.
  device.setConnection('none');
  device.setConnection('wifi');
  await device.advance(60_000);
  const { BaseDataStore } = await import('tavrin-common/stores/BaseDataStore');
  expect(BaseDataStore.getWarehouse(warehouse.PrimaryKey)?.Name).toBe('New name');
});

test('a first day at a server that takes 8 s for each answer brings everything', async () => {
  const { app, user, device, server } = await firstDay();
  const { environment } = await import('tavrin-common/core/environment');
  device.fetch = async (request) => {
    await new Promise<void>((resolve) => environment.schedule(resolve, 8_000));
    return server.fetch(request);
  };
  // Kept and not awaited yet, so that the hour can pass while answers are under way. At 8 s each,
  // 3,600 s leave room for 450 answers one after another.
  const fetching = app.prefetch(user, () => undefined);
  await device.advance(3_600_000);
  await fetching;
  expect(app.NavigationStore.getStartMenu().length).toBeGreaterThan(3);
  expect(app.IsFeatureEnabled('EnhancedTimeReporting')).toBe(true);
  expect(await app.zelk.staticData.lastUpdate()).not.toBeNull();
});

const BROKEN = { kind: 'error', status: 500, text: 'Broken' } as const;

// The status tells two cases apart. A server that is gone, silent or overloaded (503) shows as
// offline, while a 500 for a single request means that the server is there but the sync has
// failed.
test.each([
  ['a server that is gone', '', { kind: 'unreachable' }, 'System offline'],
  ['a silent server', '', SILENT, 'System offline'],
  ['an overloaded server', '', { kind: 'error', status: 503, text: 'Later' }, 'System offline'],
  ['a failed load of the differences', '/TableData', BROKEN, 'Data sync failed'],
  ['a failed feature list', '/GetFeatureList', BROKEN, 'Data sync failed'],
] as const)(
  'after a start with %s the data is synced only when it has come',
  async (_, on, failure, status) => {
    const { app, user, server, device, during, start } = await firstDay();
    const differences = { kind: 'otherAnswer', body: { deltaupdate: 'true' } } as const;
    server.failures.order({ on: '/OfflineRequest/Settings', times: 'always', failure: differences });
    await during(app.prefetch(user, () => undefined));
    // The first day has gone well by now, so the failure meets only the second start, which opens
    // from the device.
    server.failures.order({ on, times: 'always', failure });

    const next = await start();
    await next.verify();
    await next.keptDay.open(user);
    const home = new (await import('../../home/HomeModel')).HomeModel();
    // Collects each status that the home screen announces. Looking only at the last one would miss
    // a 'Data synced' that was shown briefly and too early.
    const shown = new Set<string>();
    home.subscribe(() => shown.add(home.syncStatus));
    home.start();
    // Not awaited: `refresh` goes on trying until it succeeds, which it cannot do before the
    // failures are cleared.
    void next.refresh(user);
    await device.advance(600_000);
    expect([home.syncStatus, shown.has('Data synced')]).toEqual([status, false]);
    expect([next.SigninStore.isSignedIn(), next.IsFeatureEnabled('EnhancedTimeReporting')]).toEqual([
      true,
      true,
    ]);

    server.failures.clear();
    // Six minutes without failures must be enough for the next try, which nobody triggers by hand.
    await device.advance(360_000);
    expect(home.syncStatus).toBe('Data synced');
  },
);

/** What decides what may happen to records, as the gates ask for it. */
async function facts() {
  // Imported at each call, so that the stores are those of the start that is running and not of an
  // earlier one.
  const { IsFeatureEnabled } = await import('tavrin-common/common/facts/features');
  const { SettingsStore } = await import('tavrin-common/stores/SettingsStore');
  const { PrefetchStore } = await import('../../base/access/PrefetchStore');
  const { StatusFlowLocalStorage } = await import('../../base/state/StatusFlowLocalStorage');
  const { AsBuiltRemoveInstallStore } = await import('tavrin-common/stores/AsBuiltRemoveInstallStore');
  const { ReportingSettingsLocalStorage } = await import(
    'tavrin-common/common/storage/ReportingSettingsLocalStorage'
  );
  return {
    asBuiltTypes: AsBuiltRemoveInstallStore.getAsBuiltUpdTransTypeList(),
    reporting: ReportingSettingsLocalStorage.settings.get(),
    features: IsFeatureEnabled('EnhancedTimeReporting'),
    settings: SettingsStore.getSyncPointsStatus().status,
    rights: PrefetchStore.entityPermissions,
    flow: StatusFlowLocalStorage.retrieveStatusFlowStorage(),
    signatures: StatusFlowLocalStorage.retrieveCustomerSignatureMandatoryStorage(),
  };
}
/**
 * `/StatusFlow` has to stay last, because the test of first answers leaves it out with `slice(0,
 * 5)`. On a first day without a known status flow, `fetchAll` rejects when that fetch fails, so
 * the prefetch would not get to its end.
 */
const FACTS = [
  'GetFeatureList',
  'GetFieldServiceSetting',
  'EntityPermissions',
  '/ReportingSettings/Get',
  'GetAsBuiltUpdTransType',
  '/StatusFlow',
];

test.each([
  ['lost', { kind: 'unreachable' }],
  ['an error', BROKEN],
  ['empty', { kind: 'otherAnswer', body: {} }],
] as const)(
  'a sign-in at which the answers to the facts of the day are %s knows them as before',
  async (_, failure) => {
    const { app, user, server, device, during } = await firstDay();
    await during(app.prefetch(user, () => undefined));
    const known = await facts();
    // Makes sure that there was something to lose. Two empty states would be equal as well, and
    // the comparison at the end would prove little.
    expect(known.rights?.length).toBeGreaterThan(0);
    // The failures begin after the first prefetch and last through the new sign-in, so whatever is
    // known at the end was kept from before.
    for (const on of FACTS) server.failures.order({ on, times: 'always', failure });
    const { SettingsStore } = await import('tavrin-common/stores/SettingsStore');
    SettingsStore.initializeSettings(); // as the sign-in screen does
    await app.signIn();
    await during(app.prefetch(user, () => undefined));
    await device.advance(60_000);
    expect(await facts()).toEqual(known);
  },
);

test.each([
  ['lost', { kind: 'unreachable' }],
  ['an error', BROKEN],
  ['empty', { kind: 'otherAnswer', body: {} }],
] as const)('facts whose first answers are %s are asked for until they have come', async (_, failure) => {
  const { app, user, server, device, during } = await firstDay();
  for (const on of FACTS.slice(0, 5)) server.failures.order({ on, times: 3, failure });
  // No third argument is given, so `goesOnWithout` answers yes and the loop over the missing
  // settings ends. The facts then have to come from the tries that follow during the ten minutes
  // below.
  await during(app.prefetch(user, () => undefined));
  await device.advance(600_000);
  const found = await facts();
  expect(found).toMatchObject({
    features: true,
    signatures: true,
    rights: expect.arrayContaining([expect.anything()]),
    reporting: { AllowParallelOperation: 0 },
    asBuiltTypes: [expect.anything()],
  });
  expect(found.settings.length).toBeGreaterThan(0);
});

test('an office without settings of its own has answered: nobody is asked whether to go on without them', async () => {
  const { app, user, server, during } = await firstDay();
  const { DayFactsStore } = await import('tavrin-common/stores/DayFactsStore');
  const failure = { kind: 'otherAnswer', body: { FileData: '' } } as const;
  server.failures.order({ on: 'GetFieldServiceSetting', times: 'always', failure });
  await during(app.prefetch(user, () => undefined));
  // An answer without settings still counts as an answer. `lacksSettings` is false, so the loop in
  // `fetchAll` has no reason left to call `goesOnWithout`.
  expect([DayFactsStore.lacksSettings(), DayFactsStore.isAnswered('settings')]).toEqual([false, true]);
});

/**
 * Unlike the 500 of `BROKEN`, a 403 is a decision of the server: asking again would bring the
 * same, so the rows with it expect no later requests.
 */
const REFUSED = { kind: 'error', status: 403, text: 'No right' } as const;
const answers = (body: unknown) => ({ kind: 'otherAnswer', body }) as const;
/** How often the office may still be asked when two minutes have passed: never, or ever more rarely. */
const [NEVER, RARELY] = [0, 5];
// 'first' runs `prefetch` on a new device, 'second' runs `refresh` after a complete day. Refusals
// are final, and so is the empty menu, as `renewStartMenu` accepts it. The other empty answers
// pass through `mayHaveNone`, whose pauses grow, and so are asked for a few more times.
test.each([
  ['a list of the job that it refuses', 'first', filterGroup(4), REFUSED, NEVER],
  ['a menu that this role no longer has', 'second', '/StartMenu', answers([]), NEVER],
  ['tables for later that it refuses', 'first', '/DeferredTableID', REFUSED, NEVER],
  ['tables for later that it does not have', 'first', '/DeferredTableID', answers({}), RARELY],
  ['an empty list of tables for later', 'first', '/DeferredTableID', answers([]), RARELY],
  ['settings that it does not have', 'first', '/OfflineRequest/Settings', answers({}), RARELY],
  ['empty records that it refuses', 'first', '/Opportunity/Create', REFUSED, NEVER],
])('the office is not asked all day for %s', async (_, day, on, failure, times) => {
  const { app, user, server, device, during } = await firstDay();
  if (day === 'second') await during(app.prefetch(user, () => undefined));
  server.failures.order({ on, times: 'always', failure });
  const { fetch } = device;
  const asked: number[] = [];
  // Put in place only after the earlier day has been fetched, so the list holds the requests of
  // the run under test alone. Each request is still passed on to the former `fetch`.
  device.fetch = (request) => {
    if (request.url.includes(on)) asked.push(device.now);
    return fetch(request);
  };
  const start = device.now;
  await during(day === 'first' ? app.prefetch(user, () => undefined) : app.refresh(user));
  for (let minute = 0; minute < 60; minute++) {
    await device.advance(60_000);
    // These 20 ms are not taken from the device's clock. They give work that does not depend on it
    // a chance to finish before the next minute begins.
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  // Guards the rows that expect no later requests: a path that matches nothing would otherwise
  // pass them.
  expect(asked.length).toBeGreaterThan(0);
  // Requests within the first two minutes are not counted, and those of the same moment count
  // once. With `RARELY`, five different moments remain in the 58 minutes after that.
  expect(new Set(asked.filter((time) => time > start + 120_000)).size).toBe(times);
});

test('what the office has said of later tables and of differences holds while its answers are empty', async () => {
  const { app, user, server, device, during } = await firstDay();
  const { BaseDataService } = await import('tavrin-common/services/basedata/BaseDataService');
  const { needsOnlyDifferences } = await import('./loadBaseData');
  const known = async () => [
    await BaseDataService.fetchDeferredTableId('VOKL'),
    await needsOnlyDifferences(user),
  ];
  server.failures.order({ on: '/OfflineRequest/Settings', failure: answers({ deltaupdate: 'true' }) });
  await during(app.prefetch(user, () => undefined));
  const before = await known();
  // Checks the starting point: there is a later table, `Product`, and differences are enough. Only
  // then does equality at the end show that the empty answers have overwritten neither.
  expect(before).toEqual([expect.objectContaining({ Product: expect.anything() }), true]);
  for (const on of ['/OfflineRequest/Settings', '/DeferredTableID'])
    server.failures.order({ on, times: 'always', failure: answers({}) });
  await device.advance(600_000);
  await during(app.prefetch(user, () => undefined));
  expect(await known()).toEqual(before);
});

test('empty records that the server could not make are asked for until new work can be done offline', async () => {
  const { app, user, server, device, during } = await firstDay();
  // Twenty failed requests have to be used up first, so the empty records can only come from
  // repeated asking after the prefetch has ended.
  server.failures.order({ on: '/ServiceLine/CreateMultiple', times: 20, failure: BROKEN });
  await during(app.prefetch(user, () => undefined));
  await device.advance(600_000);
  // Without a connection `create` cannot turn to the server and has to use the empty record that
  // was fetched before.
  device.setConnection('none');
  const { MultipleEntityService } = await import('tavrin-common/services/MultipleEntityService');
  await expect(MultipleEntityService.create('ServiceLine', { LineType: 13 })).resolves.toBeDefined();
});

test.each([{ kind: 'unreachable' }, BROKEN] as const)(
  'a document server of which the first day begins without a word is found later',
  async (failure) => {
    const { app, user, server, device, during } = await firstDay();
    const { documentServer } = await import('tavrin-common/services/kabro/connection');
    server.failures.order({ on: '/GUVSettings', times: 3, failure });
    await during(app.prefetch(user, () => undefined));
    // Shows that the prefetch really ended without the address, so that its presence ten minutes
    // later is the work of a later try.
    expect((await documentServer()).url).toBe('');
    await device.advance(600_000);
    expect((await documentServer()).url).not.toBe('');
  },
);

test('items that the network has cut off at the end of the first load come later', async () => {
  const { app, user, server, device, during } = await firstDay();
  const { BaseDataService } = await import('tavrin-common/services/basedata/BaseDataService');
  // Takes the first entry of the app's own list: its key names the table to look for, its value is
  // the text by which the failure finds the requests for it.
  const [table = '', id = ''] = Object.entries(await BaseDataService.fetchDeferredTableId('VOKL'))[0] ?? [];
  server.failures.order({ on: id, times: 3, failure: { kind: 'unreachable' } });
  await during(app.prefetch(user, () => undefined));
  await device.advance(60_000);
  expect(await app.zelk.staticData.isTableExist(table)).toBe(true);
});
