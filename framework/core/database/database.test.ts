/*
 * Exercises the core database through a simulated device: restarts, a kill in mid-transaction, a
 * newer schema, deletion, damage and low storage. Each start runs `load`, and a second start on
 * the same device shows what has lasted.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';

const load = async () => ({
  ...(await import('./database')),
  ...(await import('./diskSpace')),
  ...(await import('../settings')),
});

test('what was stored outlives the app, and only that', async () => {
  const device = await createDevice();
  const first = await device.start(load);
  await first.settings.set('appId', 'VOKL');
  first.settings.remember('offlineMode', 'TRUE');
  // The promise of the transaction is not awaited, since the kill comes before its COMMIT.
  device.killAfter(2); // BEGIN and the statement, no COMMIT
  void first.database().transaction((tx) => tx.run("UPDATE Settings SET value = 'lost'"));
  await device.advance();

  const { settings } = await device.start(load);
  // Defaults fill only what is not stored: `appId` stays "VOKL", while the missing flag becomes
  // "TRUE". What was merely remembered is gone after the restart.
  await settings.load({ appId: 'default', interactiveBasedataRetries: true });
  expect(await settings.get('appId')).toBe('VOKL');
  expect(await settings.get('interactiveBasedataRetries')).toBe('TRUE');
  expect(settings.peek('offlineMode')).toBeUndefined();
  await expect(settings.get('offlineMode')).rejects.toThrow('"offlineMode"');
});

test('a database of a newer app is refused and stays as it is', async () => {
  const device = await createDevice();
  const { database } = await device.start(load);
  // Any version above the number of migration steps is refused before a statement changes the
  // file.
  await database().exec('PRAGMA user_version = 99');
  await expect(device.start(load)).rejects.toThrow('newer version');
});

test('a deleted database is closed, and empty when it is opened again', async () => {
  const { database, deleteDatabase, openCoreDatabase, settings } = await (await createDevice()).start(load);
  await settings.set('appId', 'VOKL');
  await deleteDatabase();
  expect(database).toThrow('not open');
  await openCoreDatabase();
  expect((await database().exec('SELECT * FROM Settings')).rows).toEqual([]);
});

test('a damaged database is kept under another name, and the app begins anew', async () => {
  const device = await createDevice();
  const first = await device.start(load);
  await first.database().exec('PRAGMA writable_schema = ON');
  // The table now points to a page far beyond the file's end; RESET makes SQLite read the altered
  // schema again.
  await first.database().exec("UPDATE sqlite_schema SET rootpage = 9999 WHERE name = 'Settings'");
  await first.database().exec('PRAGMA writable_schema = RESET');
  await expect(first.settings.load()).rejects.toThrow('malformed');
  await first.deleteDatabase({ isDamaged: true });

  const { settings } = await device.start(load);
  await settings.set('appId', 'VOKL');
  const { environment } = await import('../environment');
  const kept = await environment.openDatabase('core~0');
  await expect(kept.exec('SELECT * FROM Settings')).rejects.toThrow('malformed');
});

test('when space runs low, the pages of deleted rows go back to the device', async () => {
  const device = await createDevice();
  const { database, settings, startDiskMonitor } = await device.start(load);
  const pragma = async (name: string) => Number((await database().exec(`PRAGMA ${name}`)).rows[0]?.[name]);
  // A million characters fill about 244 pages of 4096 bytes; overwriting them with an empty text
  // puts these on the free list.
  await settings.set('large', 'x'.repeat(1_000_000));
  await settings.set('large', '');
  expect(await pragma('freelist_count')).toBeGreaterThan(100);

  // The first check comes one interval after the start. With ample space it leaves the free pages
  // alone; at 1 MB, below the hard limit of 50 MB, the second one vacuums them.
  startDiskMonitor();
  await device.advance(300_000);
  expect(await pragma('freelist_count')).toBeGreaterThan(100);
  device.freeSpace = 1e6;
  await device.advance(300_000);
  expect(await pragma('freelist_count')).toBe(0);
});
