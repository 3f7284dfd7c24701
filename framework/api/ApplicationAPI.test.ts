/*
 * Lets the core database hang or fail at a start and checks whether ApplicationAPI.init retries,
 * rebuilds or gives up, and what becomes of an unsent change. withUnsentChange runs one normal
 * start that queues the change, then a second one on the same device that is not yet initialised.
 * Each test replaces openDatabase in that second start before it calls init. The last test stands
 * apart and checks how the number of changes is shortened.
 */
import { expect, test, vi } from 'vitest';
import { createDevice } from '../core/testing/device';
import { CachedTransactionsCountAPI } from './CachedTransactionsCountAPI';

const ANN = ['ann', 'https://server.test/REST'] as const;
const application = { applicationId: 'VOKL', formFactor: '2' } as const;

/** A technician has a change in a queue; the core fails at its next start. */
async function withUnsentChange() {
  const device = await createDevice();
  device.setConnection('none');
  const start = () =>
    device.start(async () => {
      const { zelk } = await import('../core/zelk');
      const { environment } = await import('../core/environment');
      const { ApplicationAPI } = await import('./ApplicationAPI');
      return { zelk, environment, ApplicationAPI };
    });
  const { zelk, ApplicationAPI } = await start();
  await ApplicationAPI.init(application);
  await zelk.auth.setOwner(...ANN);
  await zelk.create({ urlResource: '/ServiceLine/Save', data: { Qty: 2 } }, 'line');
  // The modules of the second start are handed out, so a replaced openDatabase affects the init
  // that the test calls.
  return { device, ...(await start()) };
}

test('a core that does not start is built anew, with every unsent change, and no job counts as read', async () => {
  const { device, zelk, environment, ApplicationAPI } = await withUnsentChange();
  const { readAheadMarks } = await import('../common/storage/readAheadMarks');
  const { DownloadedSALocalStorage } = await import('../common/storage/DownloadedSALocalStorage');
  readAheadMarks.job('job').set('none');
  DownloadedSALocalStorage.add('job');
  const { openDatabase } = environment;
  environment.openDatabase = (database) => {
    if (database !== 'core') return openDatabase(database);
    // Only the first opening hangs; the original is put back at once so that the rescue and the
    // new database can open.
    environment.openDatabase = openDatabase;
    return new Promise(() => undefined);
  };
  const onRebuild = vi.fn();
  const started = ApplicationAPI.init(application, onRebuild);
  // The start is given 120 seconds, so 119 must not yet cause a rebuild and one more must.
  await device.advance(119_000);
  expect(onRebuild).not.toHaveBeenCalled();
  await device.advance(1_000);
  await started;
  expect(onRebuild).toHaveBeenCalledOnce();
  expect([readAheadMarks.job('job').get(), DownloadedSALocalStorage.get()]).toEqual([null, []]);
  await zelk.auth.setOwner(...ANN);
  expect(await zelk.queue.getEvents('line')).toMatchObject([{ postData: { Qty: 2 } }]);
});

test('a core that fails to open once is not built anew', async () => {
  const { environment, ApplicationAPI } = await withUnsentChange();
  const { openDatabase } = environment;
  environment.openDatabase = (database) => {
    if (database !== 'core') return openDatabase(database);
    // The second attempt inside initCore opens normally, so startCore never sees the error.
    environment.openDatabase = openDatabase;
    return Promise.reject(new Error('The file is busy'));
  };
  const onRebuild = vi.fn();
  await ApplicationAPI.init(application, onRebuild);
  expect(onRebuild).not.toHaveBeenCalled();
});

// A full storage is thrown on at once, with no rebuild announced. Any other error announces one,
// but the deletion then fails too, since the core database cannot be opened to save its changes.
test.each([
  ['StorageFullError', 0],
  ['Error', 1],
])('nothing is deleted when the start and the rescue fail (%s)', async (name, rebuilds) => {
  const { environment, ApplicationAPI, device } = await withUnsentChange();
  const { openDatabase } = environment;
  environment.openDatabase = (database) =>
    database === 'core'
      ? Promise.reject(Object.assign(new Error('No room'), { name }))
      : openDatabase(database);
  const onRebuild = vi.fn();
  await expect(ApplicationAPI.init(application, onRebuild)).rejects.toThrow('No room');
  expect(onRebuild).toHaveBeenCalledTimes(rebuilds);

  // A fresh start with a working openDatabase shows that the change is still stored.
  const { zelk } = await device.start(() => import('../core/zelk'));
  expect(await zelk.queue.getEvents('line')).toHaveLength(1);
});

test('from a thousand on the number of changes is short', () => {
  const shown = [0, 999, 1000, 1001, 12_000].map(CachedTransactionsCountAPI.convertCachedTransactionsCount);
  expect(shown).toEqual([0, 999, '1k', '1k+', '12k']);
});
