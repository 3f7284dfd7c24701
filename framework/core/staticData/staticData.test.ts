/*
 * Runs the base-data functions on a simulated device against a small fake server. A test changes
 * what the server has by assigning `tables`, which `answer` reads at each request, and replaces
 * `device.fetch` to make requests hang, fail or answer wrongly. `start` stands for a start of the
 * app: calling it again on the same device finds what the database held before. What was requested
 * is checked by `asked`, what was announced by `heard`.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { createDevice, type Device } from '../testing/device';

type Table = { Columns: string[]; Rows: unknown[][]; Deleted?: string[]; Timestamp?: string };

/** The server's tables: id and name are the same but for the letter case. */
let tables: Record<string, Table>;
/**
 * Names of the requested tables in order, with the time added when changes were wanted, as in
 * `Code since 2026-01-05T07:55:00.000Z`. Requests for the list are not noted.
 */
let asked: string[];
let device: Device;

/**
 * Has no Timestamp and no Deleted; tests that need them add them.
 */
const code = (...rows: unknown[][]): Table => ({ Columns: ['PrimaryKey', 'Text'], Rows: rows });

/**
 * The list gives ids in capitals and names as written, so code that compares the two without
 * regard to case is put to the test.
 */
const answer = (url: URL): unknown => {
  if (url.pathname.endsWith('/AllBaseDataTable')) {
    return Object.keys(tables).map((name) => ({
      TableID: name.toUpperCase(),
      TableName: name,
      DeltaUpdate: 1,
    }));
  }
  const id = url.searchParams.get('TableID');
  const since = url.searchParams.get('Since');
  const name = Object.keys(tables).find((known) => known.toUpperCase() === id) ?? '';
  asked.push(since ? `${name} since ${since}` : name);
  return { TableName: name, ...tables[name] };
};

/**
 * The owner is set before anything is loaded, because `oneLoad` reads it when a load begins and
 * tables are kept by owner.
 */
const start = () =>
  device.start(async () => {
    const { registerAuthorization } = await import('../auth/authorization');
    const { setOwner } = await import('../auth/owner');
    const { database } = await import('../database/database');
    const { eventEmitter } = await import('../eventEmitter');
    const { events } = await import('../constants');
    const { setOfflineMode } = await import('../net/connectivity');
    const { lockAuthenticatedRequests } = await import('../auth/authenticatedRequests');
    const { staticData } = await import('./staticData');
    registerAuthorization(async (options) => options);
    await setOwner('ANNA', 'https://server.test/REST');
    const heard: string[] = [];
    // Listens to each base-data event and notes it without its prefix, followed by the table if
    // there is one: `FILE_DONE Code`, but plain `INITIALIZING`.
    for (const name of Object.values(events.staticData)) {
      eventEmitter.on(name, (info?: { TableName?: string }) => {
        heard.push([name.replace('STATICDATA_', ''), info?.TableName].filter(Boolean).join(' '));
      });
    }
    return { staticData, database, heard, setOwner, setOfflineMode, lockAuthenticatedRequests };
  });

// The stub looks up `tables` when a request comes, so tests may assign it anew after this.
beforeEach(async () => {
  asked = [];
  tables = { Code: code(['A', 'one'], ['B', 'two']), Unit: code(['U', 'piece']) };
  device = await createDevice();
  device.fetch = async (request) => Response.json(answer(new URL(request.url)));
});

it('loads all tables, tells how far it is, and replaces what was there', async () => {
  const { staticData, heard } = await start();
  expect(await staticData.lastUpdate()).toBeNull();
  await staticData.loadOrUpdate();
  // Both starts come before the first end, because the tables are requested side by side.
  expect(heard).toEqual([
    'INITIALIZING',
    'FILE_STARTED Code',
    'FILE_STARTED Unit',
    'FILE_DONE Code',
    'TABLE_DONE Code',
    'FILE_DONE Unit',
    'TABLE_DONE Unit',
  ]);
  expect(await staticData.lastUpdate()).toBe('2026-01-05T08:00:00.000Z');
  expect(await staticData.get('Code')).toEqual([
    { PrimaryKey: 'A', Text: 'one' },
    { PrimaryKey: 'B', Text: 'two' },
  ]);
  // Column and value match in any letter case, and a value that is not there, like `x`, adds no
  // row.
  expect(await staticData.get('Code', 'primaryKey', ['b', 'x'])).toEqual([{ PrimaryKey: 'B', Text: 'two' }]);
  expect(await staticData.get('Code', 'Text', 'ONE')).toHaveLength(1);

  // Unit is missing from the new list, so the full load has to take it out of use.
  tables = { Code: code(['C', 'three']) };
  await staticData.reload();
  expect(await staticData.get('Code')).toEqual([{ PrimaryKey: 'C', Text: 'three' }]);
  expect(await staticData.isTableExist('Unit')).toBe(false);
});

it('a table that was loaded apart stays through a full load of the same user, and is then outdated', async () => {
  const { staticData, setOwner } = await start();
  const { Unit, ...listed } = tables;
  tables = listed;
  await staticData.loadOrUpdate();
  // Offers Unit for the length of one partial load. Afterwards the server's list lacks it again,
  // as a full load will see it.
  const loadApart = async () => {
    tables = { ...listed, ...(Unit && { Unit }) };
    await staticData.reloadPartialAwaited(['UNIT']);
    tables = listed;
  };
  await loadApart();
  await staticData.reload();
  expect([await staticData.get('Unit'), await staticData.outdatedTableIds()]).toEqual([
    [{ PrimaryKey: 'U', Text: 'piece' }],
    ['UNIT'],
  ]);
  // Loading it apart once more makes it current, so its id leaves the outdated ones.
  await loadApart();
  expect(await staticData.outdatedTableIds()).toEqual([]);
  // The table belongs to the user who loaded it: the next full load, now for another owner,
  // removes it.
  await setOwner('BEN', 'https://server.test/REST');
  await staticData.reload();
  expect(await staticData.isTableExist('Unit')).toBe(false);
});

it('asks for six tables at a time', async () => {
  tables = Object.fromEntries([...'ABCDEFGH'].map((name) => [name, code()]));
  const { fetch } = device;
  // Calls the real stub first, so the request is noted in `asked`, and then leaves the answer
  // open. With no table finished, the seventh and eighth have to wait.
  device.fetch = async (request) => {
    const response = await fetch(request);
    return request.url.includes('TableData') ? new Promise<never>(() => undefined) : response;
  };
  // Not awaited, as this load does not end.
  void (await start()).staticData.loadOrUpdate();
  await device.advance();
  expect(asked.join('')).toBe('ABCDEF');
});

it('goes on where a closed app had stopped', async () => {
  const { fetch } = device;
  device.fetch = (request) =>
    request.url.includes('UNIT') ? new Promise<never>(() => undefined) : fetch(request);
  const first = await start();
  void first.staticData.loadOrUpdate();
  // `FILE_DONE` is emitted after the table was stored, so from here on Code is waiting in the
  // database.
  await vi.waitFor(() => expect(first.heard).toContain('FILE_DONE Code'));
  expect(await first.staticData.isTableExist('Code')).toBe(false);

  device.fetch = fetch;
  asked = [];
  const second = await start();
  await second.staticData.loadOrUpdate();
  // Code is taken from the waiting tables. Its events are sent all the same, so a progress display
  // still reaches the full count.
  expect(asked).toEqual(['Unit']);
  expect(second.heard).toContain('FILE_DONE Code');
  expect(await second.staticData.get('Code')).toHaveLength(2);
  expect(await second.staticData.get('Unit')).toHaveLength(1);
});

it('holds all old tables or all new ones, wherever a reload is cut off', async () => {
  await (await start()).staticData.loadOrUpdate();
  tables = { Code: code(['A', 'new']), Unit: code(['U', 'new']) };
  const seen = new Set<string>();
  // Ends the app one call later in each round, so the cut moves through the whole reload until one
  // round gets to its end.
  for (let calls = 1; !seen.has('new new'); calls++) {
    const { staticData } = await start();
    device.killAfter(calls);
    // Not awaited, since an app that was ended gives no result.
    void staticData.reload();
    await device.advance();
    // Reads after a new start, so what is seen is what the database kept.
    const { get } = (await start()).staticData;
    seen.add(
      [...(await get('Code', 'PrimaryKey', 'A')), ...(await get('Unit'))].map(({ Text }) => Text).join(' '),
    );
  }
  // A set keeps the order of first sight. A replacement cut in half would show up as a third
  // entry, such as `new piece`.
  expect([...seen]).toEqual(['one piece', 'new new']);
});

it('leaves room for other work when the device is full', async () => {
  const { staticData, database, setOwner } = await start();
  await staticData.loadOrUpdate();
  const pages = Number((await database().exec('PRAGMA page_count')).rows[0]?.page_count);
  // Leaves 30 pages to grow by, too few for the 4,500 rows of at least 100 characters that follow.
  await database().exec(`PRAGMA max_page_count = ${pages + 30}`);
  const rows = (count: number) => Array.from({ length: count }, (_, row) => [row, 'x'.repeat(100)]);
  tables = { Code: code(...rows(1_500)), Unit: code(...rows(3_000)) };
  await expect(staticData.reload()).rejects.toThrow('full');
  expect(await staticData.get('Unit')).toHaveLength(1);
  // Storing an owner of this length takes much room as well. It succeeds because `oneLoad` drops
  // the waiting tables when the storage is full.
  await setOwner('B'.repeat(150_000), 'https://server.test/REST');
});

it("never goes on with another user's load", async () => {
  const { staticData, setOwner } = await start();
  const { fetch } = device;
  // Code arrives and waits for ANNA, while Unit fails and ends the load.
  device.fetch = (request) =>
    request.url.includes('UNIT') ? Promise.reject(new Error('lost')) : fetch(request);
  await expect(staticData.loadOrUpdate()).rejects.toThrow('did not reach the server');
  // Changes the user in the middle of a load. The load keeps the owner that it began with, so the
  // difference is noticed and the load fails.
  device.fetch = async (request) => {
    await setOwner('BERT', 'https://server.test/REST');
    return fetch(request);
  };
  await expect(staticData.loadOrUpdate()).rejects.toThrow('the user has changed');
  asked = [];
  await staticData.loadOrUpdate();
  // BERT's load asks for Code too, although a waiting one may be left from ANNA: `loadAll` counts
  // just the tables of its own owner.
  expect(asked).toEqual(['Code', 'Unit']);
});

// Each case gives the answer for Unit and the reason that the error must state. Rows are counted
// from 1 in the message, so the short second row is `row 2`.
it.each([
  ['nothing', null, 'the answer names no table'],
  ['another table', { ...code(), TableName: 'Code' }, 'the answer is the table Code'],
  [
    'columns that are SQL',
    { TableName: 'Unit', Columns: ['a); DROP TABLE Settings; --'], Rows: [] },
    'it has no proper columns',
  ],
  ['a short row', { ...code(['A', 'one'], ['B']), TableName: 'Unit' }, 'row 2 does not fit its 2 columns'],
  ['a record as a value', { ...code(['A', {}]), TableName: 'Unit' }, 'row 1 does not fit its 2 columns'],
])('a load that gets %s fails by name and leaves the old data', async (_, broken, reason) => {
  const { staticData } = await start();
  await staticData.loadOrUpdate();
  // Code comes back sound but with one row instead of two. Finding two rows afterwards shows that
  // it was not replaced on its own.
  tables.Code = code(['C', 'new']);
  const { fetch } = device;
  device.fetch = async (request) => (request.url.includes('UNIT') ? Response.json(broken) : fetch(request));
  await expect(staticData.reload()).rejects.toThrow(`The base-data table Unit cannot be used: ${reason}`);
  expect(await staticData.get('Code')).toHaveLength(2);
  expect(await staticData.get('Unit')).toHaveLength(1);
});

it('loads nothing when offline, locked or signed out', async () => {
  const { staticData, setOfflineMode, lockAuthenticatedRequests } = await start();
  setOfflineMode(true);
  // Being online is checked before the lock, so each state is set up alone to reach its own
  // message.
  await expect(staticData.reload()).rejects.toThrow('You are not online');
  setOfflineMode(false);
  await lockAuthenticatedRequests();
  await expect(staticData.loadOrUpdate()).rejects.toThrow(
    'Basedata loading has been prevented since authenticated requests are locked',
  );
  expect(asked).toEqual([]);
});

it('reloads some tables and leaves the others', async () => {
  const { staticData, heard } = await start();
  await staticData.loadOrUpdate();
  // Unit is now empty on the server, so the row that it still has at the end shows that it was
  // left alone. Late is new to the device, which a partial load may also bring.
  tables = { Code: code(['C', 'new']), Unit: code(), Late: code(['L', 'later']) };
  // Empties the same array that the listeners write to, so the first entry belongs to the partial
  // load.
  heard.length = 0;
  await staticData.reloadPartialAwaited(['code', 'LATE'].map((id) => id.toUpperCase()));
  expect(heard[0]).toBe('PARTIAL_RELOAD_STARTED');
  expect(await staticData.get('Code')).toEqual([{ PrimaryKey: 'C', Text: 'new' }]);
  expect(await staticData.get('Late')).toHaveLength(1);
  expect(await staticData.get('Unit')).toHaveLength(1);
});

it('applies changes since the earlier of the time asked for and the time of the table', async () => {
  // The table's own time, 07:55, lies before the 08:00 that is asked for below. Asking from 08:00
  // would miss changes made in those five minutes, so 07:55 is sent.
  tables.Code = { ...code(['A', 'one'], ['B', 'two']), Timestamp: '2026-01-05T07:55:00Z' };
  const { staticData, heard } = await start();
  await staticData.loadOrUpdate();
  await staticData.createIndexes('Code', [{ name: 'Code_Text', columns: ['Text'], caseInsensitive: true }]);
  device.now += 60_000;
  asked = [];
  // An answer with changes: B is overwritten, C is added and A is removed, which leaves B and C.
  tables.Code = {
    ...code(['B', 'changed'], ['C', 'new']),
    Deleted: ['A'],
    Timestamp: '2026-01-05T08:01:00Z',
  };
  tables.Late = code(['L', 'later']);
  // Late has not been stored yet, so there is nothing to apply changes to and it is requested
  // without a time.
  await staticData.reloadDelta({ CODE: '2026-01-05T08:00:00', LATE: '2026-01-05T08:00:00' });
  expect(asked).toEqual(['Code since 2026-01-05T07:55:00.000Z', 'Late']);
  expect(await staticData.get('Code')).toEqual([
    { PrimaryKey: 'B', Text: 'changed' },
    { PrimaryKey: 'C', Text: 'new' },
  ]);
  expect(await staticData.get('Late')).toHaveLength(1);
  expect(heard).toContain('TABLE_SYNCED Code');
  expect(await staticData.lastUpdate()).toBe('2026-01-05T08:01:00.000Z');

  asked = [];
  // The extra column does not fit the stored table, so the first answer cannot be applied and a
  // second request fetches all rows.
  tables.Code = { Columns: ['PrimaryKey', 'Text', 'Colour'], Rows: [['A', 'one', 'red']] };
  await staticData.reloadDelta({ CODE: '2026-01-05T08:01:00Z' });
  expect(asked, 'a table with other columns comes as a whole').toEqual([
    'Code since 2026-01-05T08:01:00.000Z',
    'Code',
  ]);
  expect(await staticData.get('Code')).toEqual([{ PrimaryKey: 'A', Text: 'one', Colour: 'red' }]);
});

it('gives tables the columns that were registered', async () => {
  const { staticData } = await start();
  // `text` differs from the server's `Text` in letter case alone, so it must not become a second
  // column; FlagField is added and stays null.
  staticData.setNewTableColumns({ Code: ['FlagField', 'text'] });
  await staticData.loadOrUpdate();
  expect(await staticData.get('Code', 'PrimaryKey', 'A')).toEqual([
    { PrimaryKey: 'A', Text: 'one', FlagField: null },
  ]);
  asked = [];
  await staticData.reloadDelta({ CODE: '2026-01-05T08:00:00Z' });
  // The answer lacks FlagField, yet counts as having the same columns. Otherwise a second request
  // for the whole table would follow.
  expect(asked).toHaveLength(1);
});

it('never takes a long table for whole that was cut off while it was stored', async () => {
  tables = {
    Code: code(...Array.from({ length: 12_000 }, (_, row) => [`KEY${row}`, 'text'])),
    Unit: { Columns: [], Rows: [] },
  };
  const { staticData, database } = await start();
  await expect(staticData.loadOrUpdate()).rejects.toThrow('proper columns'); // by now the codes wait, and are whole
  const store = database().batch;
  // Counts the batches that write rows of the waiting Code. The second one fails, so the table is
  // left with just its first piece.
  let pieces = 0;
  vi.spyOn(database(), 'batch').mockImplementation((steps) =>
    steps.some(({ sql }) => sql.includes('INTO "TempBasedata_Code"')) && ++pieces === 2
      ? Promise.reject(new Error('The app was ended'))
      : store.call(database(), steps),
  );
  // Writes over the waiting Code that the failed full load had left whole, and stops halfway.
  await expect(staticData.reloadPartialAwaited(['CODE'])).rejects.toThrow('ended');
  tables.Unit = code(['U', 'piece']);
  // This load goes on from what waits. If it took the piece of Code for the whole table, fewer
  // than 12,000 rows would come into use.
  await staticData.loadOrUpdate();
  expect(await staticData.get('Code')).toHaveLength(12_000);
});

it('finds rows of a long table by an index, also after the table was replaced', async () => {
  // 2,000 rows are above the 1,000 from which `provideSearchIndex` creates an index.
  const long = (text: string) =>
    code(...Array.from({ length: 2_000 }, (_, row) => [`KEY${row}`, text + row]));
  const { staticData, database } = await start();
  const statements = vi.spyOn(database(), 'exec');
  // The second round matters: the replaced table took its indexes with it, so they must be made
  // again and not be remembered as provided.
  for (const text of ['one', 'two']) {
    tables.Code = long(text);
    await staticData.reload();
    for (const column of ['PrimaryKey', 'Text']) {
      const wanted = { PrimaryKey: 'KEY1999', Text: `${text}1999` };
      expect(await staticData.get('Code', column, Object(wanted)[column].toLowerCase())).toEqual([wanted]);
      // Fetched before the next `exec`, which would itself become the last call.
      const [sql, values] = statements.mock.lastCall ?? [''];
      const plan = await database().exec(`EXPLAIN QUERY PLAN ${sql}`, values);
      // SQLite's plan says SEARCH when it goes through an index and SCAN when it reads the whole
      // table.
      expect(plan.rows.map(({ detail }) => detail)).toContainEqual(
        expect.stringMatching(/^SEARCH NewBasedata_Code USING INDEX/),
      );
    }
  }
});

it('creates and drops indexes of base data only', async () => {
  const { staticData, database } = await start();
  await staticData.loadOrUpdate();
  const index = {
    name: 'Code_Text',
    columns: ['Text'],
    unique: true,
    caseInsensitive: true,
    reverseOrder: true,
  };
  await staticData.createIndexes('Code', [index]);
  await staticData.createIndexes('Code', [index]);
  // The indexes that SQLite makes itself for primary keys have no SQL text and are left out of the
  // count.
  const indexes = async () =>
    (await database().exec("SELECT name FROM sqlite_schema WHERE type = 'index' AND sql IS NOT NULL")).rows
      .length;
  const before = await indexes();
  // The first name gets the base-data prefix like any other, so it means no index of the core, and
  // the count falls by one.
  await staticData.dropIndexes(['QueueEvent_queue', 'Code_Text']);
  expect(await indexes()).toBe(before - 1);
  await expect(staticData.createIndexes('', [index])).rejects.toThrow('must supply a table name');
  await expect(staticData.createIndexes('Code', [])).rejects.toThrow(
    'basedata index: invalid index specification',
  );
  await expect(staticData.dropIndexes([])).rejects.toThrow('basedata index: invalid index specification');
});

it('loads a damaged table anew, when it is read or when its changes come', async () => {
  await (await start()).staticData.loadOrUpdate();
  const damage = () => device.damage('core', ['NewBasedata_Code'], ([first]) => first);
  await damage();
  let { staticData } = await start();
  // The read that meets the damage still fails; it merely sets off the new load in the background.
  await expect(staticData.get('Code')).rejects.toThrow('malformed');
  await device.advance(1_000);
  // Both rows of Code are back, and the sound table Unit has kept its row.
  expect([(await staticData.get('Code')).length, (await staticData.get('Unit')).length]).toEqual([2, 1]);

  await damage();
  ({ staticData } = await start());
  // Here no read comes first: fetching the changes meets the damage itself and has to end with the
  // whole table.
  await staticData.reloadDelta({ CODE: '2026-01-01' });
  expect(await staticData.get('Code')).toHaveLength(2);
});
