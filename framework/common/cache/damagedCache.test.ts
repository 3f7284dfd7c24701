/*
 * Checks that unsent changes survive a damaged cache file. Faults are injected by a callback that
 * sees each operation with the name of its database and may throw. A test stores changes, starts
 * again on the same device with the fault in place, and reads through LocalCache, which has to
 * carry out the rescue by itself.
 */
import { DamagedDatabaseError } from 'platform/sql/errors';
import { MemoryDevice } from 'platform/sql/memory';
import { expect, test, vi } from 'vitest';
import { environment } from '../../core/environment';
import { settings } from '../../core/settings';
import { start } from '../testing/cache';
import { LocalCache } from './LocalCache';

vi.spyOn(console, 'error').mockReturnValue(undefined); // what is refused here is logged

test('a damaged file gives its changes to a new one, also when the app is killed meanwhile', async () => {
  settings.remember('owner', 'ANN@DEMO');
  let outcome: string | undefined;
  // Each round uses a new device and allows one call more before the kill, until the read answers
  // first. The kill thus falls on one step of the rescue after another.
  for (let calls = 0; outcome !== 'L1'; calls++) {
    const device = await MemoryDevice.create();
    let isDamaged = false;
    // Reading and writing the cache fail until it is set aside, but salvaging it still works.
    // Other databases, such as the one in between, stay usable.
    const damage = (op: string, name: string): void => {
      if (name !== 'cache') return;
      if (isDamaged && (op === 'run' || op === 'batch')) throw new DamagedDatabaseError('malformed', 11);
      if (op === 'setAside') isDamaged = false;
    };
    void start(device);
    await LocalCache.storeEntityUpload('l1', { entityName: 'ServiceLine', childFilterParams: { P0: 'a1' } });

    isDamaged = true;
    const killed = start(device, calls, damage);
    const read = LocalCache.getServiceLines('a1').then(([line]) => line?.entityId);
    outcome = await Promise.race([killed, read]);
    // Starts once more without a kill. If the file was not yet set aside, it is still damaged and
    // the rescue begins again; otherwise the changes have to come from the file in between.
    void start(device, Number.POSITIVE_INFINITY, damage);
    expect(await LocalCache.getServiceLines('a1')).toMatchObject([
      { entityId: 'L1', entityName: 'ServiceLine' },
    ]);
  }
});

test('a record whose text is broken costs no others', async () => {
  settings.remember('owner', 'ANN@DEMO');
  const device = await MemoryDevice.create();
  void start(device);
  for (const id of ['L1', 'L2', 'L3', 'L4', 'L5'])
    await LocalCache.storeEntityUpload(id, {
      entityName: 'ServiceLine',
      childFilterParams: { P0: 'A1', P1: id },
    });
  const cache = await environment.openDatabase('cache');
  // Swaps the closing brace of the JSON that ends in L2 or L4 for a space. The length stays the
  // same, so nothing else on the page moves, but JSON.parse now fails on these two records.
  const broken = ['L2', 'L4'].reduce(
    (data, id) => `replace(${data}, hex('"${id}"}'), hex('"${id}" '))`,
    'hex(data)',
  );
  // Writes the raw pages of the file, past the table and its rules. They are blobs, hence the way
  // over hex and back.
  await cache.exec(`UPDATE sqlite_dbpage SET data = unhex(${broken})`);

  void start(device);
  expect(await LocalCache.getEntityUpload('L2')).toBeNull();
  expect((await LocalCache.getServiceLines('A1')).map(({ entityId }) => entityId)).toEqual([
    'L1',
    'L3',
    'L5',
  ]);
  // The new file must take further changes too, not just give back the old ones.
  await LocalCache.storeEntityUpload('L6', { entityName: 'ServiceLine' });
  expect(await LocalCache.getEntityUpload('L6')).toBeTruthy();
});

test('a damaged file is not set aside while its changes could not be read for another reason', async () => {
  settings.remember('owner', 'ANN@DEMO');
  const device = await MemoryDevice.create();
  void start(device);
  await LocalCache.storeEntityUpload('l1', { entityName: 'ServiceLine' });

  // The salvage fails for a reason other than damage. It comes before the file is set aside in
  // rescueChanges, so the error has to end the rescue there, with the file in its place.
  void start(device, Number.POSITIVE_INFINITY, (op, name) => {
    if (op === 'salvage') throw new Error('The database has stopped');
    if (name === 'cache' && op === 'run') throw new DamagedDatabaseError('malformed', 11);
  });
  await expect(LocalCache.getEntityUpload('l1')).rejects.toThrow();
  // Without the faults, the same device still has the change in its original file.
  void start(device);
  expect(await LocalCache.getEntityUpload('l1')).toMatchObject({ entityName: 'ServiceLine' });
});
