/*
 * Checks that the lock on queued requests survives a restart of the app, and that unlocking works
 * and is announced even when it cannot be stored.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';

const load = async () => ({
  ...(await import('./authenticatedRequests')),
  ...(await import('../database/database')),
  ...(await import('../eventEmitter')),
});

test('the lock lasts until the next sign-in, which a full disk does not prevent', async () => {
  const device = await createDevice();
  await (await device.start(load)).lockAuthenticatedRequests();

  const app = await device.start(load);
  expect(app.areAuthenticatedRequestsLocked()).toBe(true);
  let isAnnounced = false;
  app.eventEmitter.on('AUTHENTICATED_REQUESTS_UNLOCKED', () => {
    isAnnounced = !app.areAuthenticatedRequestsLocked();
  });
  // Makes SQLite refuse writes, so storing fails and the unlock holds in memory only.
  await app.database().exec('PRAGMA query_only = 1');
  await app.unlockAuthenticatedRequests();
  expect(isAnnounced).toBe(true);
});
