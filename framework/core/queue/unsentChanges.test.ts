/*
 * Checks that changes queued offline outlive a rebuild of the local database. Tests queue numbered
 * saves without a network, then interrupt the rebuild, damage the database or block the return of
 * a change, start the app again online, and compare what the model server has saved. The numbers
 * show both loss and wrong order.
 */
import { expect, test, vi } from 'vitest';
import { createDevice } from '../testing/device';
import { ModelServer, startApp } from '../testing/modelServer';

const save = (number: number, queueId: string) => ({
  urlResource: '/ServiceLine/Save',
  data: { PrimaryKey: `${queueId}-${number}`, user: '', queueId, number },
});

/** Sets aside and deletes; the next start builds the database anew. */
async function rebuild(): Promise<void> {
  const { unsentChanges } = await import('./unsentChanges');
  const { deleteDatabase } = await import('../database/database');
  // The changes have to be set aside before the database goes; `deleteDatabase` takes the result
  // of that step.
  await deleteDatabase(await unsentChanges.setAside());
}

test("a rebuild of the database keeps everyone's changes in order, wherever it is cut off", async () => {
  // Moves the cut one call further in each round, with a new device and server, until a rebuild
  // finishes before it is cut off.
  for (let calls = 1, isDone = false; !isDone; calls++) {
    const device = await createDevice();
    const server = new ModelServer();
    device.fetch = server.fetch;
    device.setConnection('none');
    const ben = await startApp(device, 'BEN');
    await ben.create(save(1, 'B'), 'B');
    const anna = await startApp(device);
    for (const number of [1, 2, 3]) await anna.create(save(number, 'A'), 'A');

    device.killAfter(calls);
    // Not awaited, since a rebuild that is cut off may never settle.
    void rebuild().then(() => {
      isDone = true;
    });
    await device.advance();
    if (isDone) {
      // After a finished rebuild the old app must refuse a change rather than accept one that
      // would be lost.
      await expect(anna.create(save(4, 'A'), 'A')).rejects.toThrow();
    }
    // The next start may be cut off as well.
    void startApp(device, 'ANNA', () => device.killAfter(calls));
    await device.advance();

    device.setConnection('wifi');
    await startApp(device);
    await device.advance(60_000);
    await startApp(device, 'BEN');
    await device.advance(60_000);
    // Ben's change was queued first but comes last, as only the queues of the signed-in user are
    // sent. The exact list also rules out that a cut makes a change go twice.
    expect(server.saves.map(({ PrimaryKey }) => PrimaryKey)).toEqual(['A-1', 'A-2', 'A-3', 'B-1']);
  }
});

type Started = Awaited<ReturnType<typeof startApp>>;
test.each<[string, (app: Started, restart: () => Promise<unknown>) => Promise<void>]>([
  [
    'has a damaged page',
    async (app, restart) => {
      const root = "SELECT rootpage FROM sqlite_schema WHERE name = 'Settings'";
      const zeros = 'SELECT CAST(zeroblob(page_size) AS BLOB) FROM pragma_page_size';
      // `sqlite_dbpage` gives access to raw pages. Only the root page of Settings is overwritten,
      // with zeros of the full page size, so the queue's own pages stay readable.
      await app.database().exec(`UPDATE sqlite_dbpage SET data = (${zeros}) WHERE pgno = (${root})`);
      await expect(restart()).rejects.toThrow('malformed');
    },
  ],
  [
    'no longer opens',
    async (app) => {
      const { DamagedDatabaseError } = await import('platform/sql/errors');
      // Each later `exec` on this open database fails, while the file itself stays whole.
      vi.spyOn(app.database(), 'exec').mockRejectedValue(new DamagedDatabaseError('malformed', 11));
    },
  ],
])('a database that %s loses no change that can still be read', async (_, damage) => {
  const device = await createDevice();
  const server = new ModelServer();
  device.fetch = server.fetch;
  device.setConnection('none');
  const app = await startApp(device);
  for (const number of [1, 2, 3]) await app.create(save(number, 'A'), 'A');
  await damage(app, () => startApp(device));
  await rebuild();

  device.setConnection('wifi');
  await startApp(device);
  await device.advance(60_000);
  expect(server.saves.map(({ number }) => number)).toEqual([1, 2, 3]);
});

test.each([100, 250, 400])(
  'of a page whose last %i bytes are lost, each whole change arrives',
  async (lost) => {
    const device = await createDevice();
    const server = new ModelServer();
    device.fetch = server.fetch;
    device.setConnection('none');
    const app = await startApp(device);
    // Each change has a queue of its own, so one that is lost cannot hold up the others.
    for (const number of [1, 2, 3]) await app.create(save(number, `A${number}`), `A${number}`);
    // Keeps the page's length: of 4096 bytes with 100 lost, 3996 stay and 100 zeros follow. The
    // cast is needed because `||` yields text.
    const blank = `CAST(substr(data, 1, length(data) - ${lost}) || zeroblob(${lost}) AS BLOB)`;
    const root = "SELECT rootpage FROM sqlite_schema WHERE name = 'QueueEvent'";
    await app.database().exec(`UPDATE sqlite_dbpage SET data = ${blank} WHERE pgno = (${root})`);
    // Whether this start notices the damage depends on what was lost, so both ways are accepted.
    await startApp(device, 'ANNA').catch(() => undefined);
    await rebuild();

    device.setConnection('wifi');
    const next = await startApp(device);
    await next.create(save(4, 'A4'), 'A4');
    await device.advance(60_000);
    const arrived = server.saves.map(({ number }) => number);
    // SQLite fills a page from its end, so change 1 lies in the lost bytes and 3 farthest from
    // them. Change 2 may go either way and is left open.
    expect(arrived).toEqual(expect.arrayContaining([3, 4]));
    expect(arrived).not.toContain(1);
  },
);

test('nothing new is sent while older changes lie aside, also when the clock was set back', async () => {
  const device = await createDevice();
  const server = new ModelServer();
  device.fetch = server.fetch;
  device.setConnection('none');
  await (await startApp(device)).create(save(1, 'A'), 'A');
  await rebuild();

  // One hour back, so change 2 is queued at an earlier time than change 1 and must still follow
  // it.
  device.now -= 3_600_000;
  device.setConnection('wifi');
  const app = await device.start(async () => {
    const { database } = await import('../database/database');
    // Keeps change 1 from returning to the queue, while `A-2` passes. The trigger is temporary and
    // belongs to this connection, so it is created after the database opens and before
    // `startQueues`.
    const refuse = `CREATE TEMP TRIGGER Full BEFORE INSERT ON main.QueueEvent WHEN new.postData LIKE '%A-1%'
      BEGIN SELECT RAISE(ABORT, 'The disk is full'); END`;
    await database().exec(refuse);
    (await import('../auth/authorization')).registerAuthorization(async (options) => options);
    await (await import('../auth/owner')).setOwner('ANNA', 'https://server.test/REST');
    await (await import('./queueManager')).startQueues();
    const { environment } = await import('../environment');
    return { database, environment, ...(await import('../write/write')) };
  });
  // While nobody can say where they stand, nothing gets a place.
  vi.spyOn(app.environment, 'openDatabase').mockRejectedValueOnce(new Error('The file is busy'));
  await expect(app.create(save(2, 'A'), 'A')).rejects.toThrow('busy');
  await app.create(save(2, 'A'), 'A');
  await device.advance(600_000);
  expect(server.requests).toEqual([]);
  await app.database().exec('DROP TRIGGER Full');
  await device.advance(600_000);
  expect(server.saves.map(({ number }) => number)).toEqual([1, 2]);
});
