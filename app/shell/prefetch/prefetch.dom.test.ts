import { newDevice } from 'tavrin-common/actions/testing/newDevice';
import { expect, test } from 'vitest';

const SILENT = { kind: 'slow', delayMs: 3_600_000 } as const;

async function firstDay() {
  const place = await newDevice();
  const start = async () => {
    const app = await place.start();
    const { prefetch, refresh } = await import('./prefetchChain');
    const { keptDay } = await import('./keptDay');
    const { NavigationStore } = await import('tavrin-common/stores/NavigationStore');
    const { IsFeatureEnabled } = await import('tavrin-common/common/facts/features');
    const { text } = await import('tavrin-common/ui/kit/text');
    return { ...app, prefetch, refresh, keptDay, NavigationStore, IsFeatureEnabled, text };
  };
  const app = await start();
  await app.signIn();
  const user = app.SigninStore.getCurrentUser()?.user;
  if (!user) throw new Error('Nobody is signed in');
  return { ...place, start, app, user };
}

test('the chain brings features, menu and data, and says how far it is', async () => {
  const { app, user, during } = await firstDay();
  const phases: string[] = [];
  await during(app.prefetch(user, (phase) => phases.push(phase)));
  expect(phases).toEqual(['configuration 1', 'configuration 2', 'data 1', 'data 2']);
  expect(app.NavigationStore.getStartMenu().length).toBeGreaterThan(3);
  expect(app.IsFeatureEnabled('EnhancedTimeReporting')).toBe(true);
  expect(await app.zelk.staticData.lastUpdate()).not.toBeNull();
});

test('without a menu nobody can work: the reason is told', async () => {
  const { app, user, server } = await firstDay();
  server.failures.order({ on: 'StartMenu', failure: { kind: 'otherAnswer', body: [] } });
  await expect(app.prefetch(user, () => undefined)).rejects.toThrow('No Start Menu found');
});

test('on later days a silent server holds up nobody', async () => {
  const { app, user, server, device, during, start } = await firstDay();
  await during(app.prefetch(user, () => undefined));
  server.failures.order({ on: '', times: 'always', failure: SILENT });

  // A sign-in that the server has just accepted: it gets some seconds, once.
  const before = device.now;
  await during(app.prefetch(user, () => undefined));
  expect(device.now - before).toBeLessThan(10_000);

  // The next morning everything is there without a single request.
  const next = await start();
  const morning = device.now;
  await next.keptDay.open();
  expect(device.now).toBe(morning);
  expect(next.NavigationStore.getStartMenu().length).toBeGreaterThan(3);
  expect(next.IsFeatureEnabled('EnhancedTimeReporting')).toBe(true);
});

test('on later days what has changed comes while the technician works', async () => {
  const { app, user, server, device, during, start } = await firstDay();
  const failure = { kind: 'otherAnswer', body: { deltaupdate: 'true' } } as const;
  server.failures.order({ on: '/OfflineRequest/Settings', times: 'always', failure });
  await during(app.prefetch(user, () => undefined));
  device.now += 12 * 3_600_000;
  const warehouses = server.store.table('Warehouse');
  const [warehouse] = warehouses.all();
  if (!warehouse) throw new Error('There is no warehouse');
  warehouses.save({ ...warehouse, Name: 'New name' });

  const next = await start();
  await next.verify();
  await next.keptDay.open();
  await during(next.refresh(user));
  const { BaseDataStore } = await import('tavrin-common/stores/BaseDataStore');
  expect(BaseDataStore.getWarehouse(warehouse.PrimaryKey)?.Name).toBe('New name');
});
