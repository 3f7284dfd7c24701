/*
 * Runs the database class against an SQL engine in memory, so the queue in front of the engine and
 * SQLite's own behaviour are checked together. Each test begins with a table whose column a is
 * unique; repeating a value there is how a statement is made to fail. Checks read through the same
 * queue, so they see what was asked before them.
 */
import { beforeEach, expect, test } from 'vitest';
import { SqlDatabase } from './database';
import type { SqlCall, SqlParam, SqlValue } from './engine';
import { DamagedDatabaseError } from './errors';
import { startSqlInMemory } from './memory';

let call: SqlCall;
let db: SqlDatabase;
beforeEach(async () => {
  call = await startSqlInMemory();
  db = await SqlDatabase.open(call, 'core');
  await db.exec('CREATE TABLE t(a UNIQUE, b)');
});

const column = async (sql: string): Promise<SqlValue[]> =>
  (await db.exec(sql)).rows.map((row) => Object.values(row)[0] ?? null);

test('everything happens in the order asked, around a transaction that takes its time', async () => {
  await Promise.all([
    db.exec("INSERT INTO t VALUES(1, 'exec')"),
    db.transaction(async (tx) => {
      // max(a) + 1 turns the order of running into numbers: exec has 1, the slow statements get 2
      // and 3, the batch 4 and the last 5. A batch that slipped into the pause would take 3 and
      // stand between the slow ones.
      await tx.run("INSERT INTO t SELECT max(a) + 1, 'slow' FROM t");
      await new Promise((resolve) => setTimeout(resolve, 5));
      await tx.run("INSERT INTO t SELECT max(a) + 1, 'slow' FROM t");
    }),
    db.batch([{ sql: "INSERT INTO t SELECT max(a) + 1, 'batch' FROM t" }]),
    (await SqlDatabase.open(call, 'core')).transaction((tx) =>
      tx.run("INSERT INTO t SELECT max(a) + 1, 'last' FROM t"),
    ),
  ]);
  // The last transaction comes from a second `open`, which gives the same instance and so waits in
  // the same queue.
  expect(await column('SELECT b FROM t ORDER BY a')).toEqual(['exec', 'slow', 'slow', 'batch', 'last']);
});

test.each([
  ['a refused statement', (run: (sql: string) => Promise<unknown>) => run('INSERT INTO t VALUES(0, 0)')],
  [
    'a refused statement that the body caught',
    (run) => run('INSERT INTO t VALUES(0, 0)').catch(() => 'caught'),
  ],
  ['a refused statement that nobody awaits', async (run) => void run('INSERT INTO t VALUES(0, 0)')],
  ['a statement that ends the transaction itself', (run) => run('INSERT OR ROLLBACK INTO t VALUES(0, 0)')],
] as [string, (run: (sql: string) => Promise<unknown>) => Promise<unknown>][])(
  '%s rolls back all, also what was on its way, and the next transaction works',
  async (_, fail) => {
    await db.exec('INSERT INTO t VALUES(0, 0)');
    const failing = db.transaction(async (tx) => {
      void tx.run('INSERT INTO t VALUES(1, 1)');
      const failed = fail((sql) => tx.run(sql));
      // On its way before the refusal is known. INSERT OR ROLLBACK leaves no transaction open, so
      // this row would be committed alone if the connection did not refuse everything until the
      // ROLLBACK.
      void tx.run('INSERT INTO t VALUES(2, 2)');
      await failed;
    });
    const next = db.transaction((tx) => tx.run('INSERT INTO t VALUES(3, 3)'));
    await expect(failing).rejects.toThrow('UNIQUE');
    await next;
    expect(await column('SELECT a FROM t')).toEqual([0, 3]);
  },
);

test('a batch is done as a whole or not at all', async () => {
  const insert = {
    sql: 'INSERT INTO t VALUES(?, ?)',
    lists: [
      [1, 'a'],
      [2, 'b'],
    ],
  }; // prettier-ignore
  const [inserted, read, unchanged] = await db.batch([
    insert,
    { sql: 'SELECT a FROM t' },
    { sql: 'DELETE FROM t WHERE a = 9' },
  ]);
  expect(inserted?.changes).toBe(2);
  expect(read).toMatchObject({ rows: [{ a: 1 }, { a: 2 }], changes: 0 });
  expect(unchanged?.changes).toBe(0);
  // The first insert fits the emptied table; the second repeats a = 1 and fails, which must bring
  // back the deleted rows too.
  await expect(db.batch([{ sql: 'DELETE FROM t' }, insert, insert])).rejects.toThrow('UNIQUE');
  expect(await column('SELECT b FROM t')).toEqual(['a', 'b']);
});

test('values come back as they went in', async () => {
  const sent: [SqlParam, SqlValue][] = [
    ['', ''],
    ['\uFEFFa\0b “ü” 🔧', '\uFEFFa\0b “ü” 🔧'],
    [-0.5, -0.5],
    [2 ** 31, 2 ** 31],
    [Number.MIN_SAFE_INTEGER, Number.MIN_SAFE_INTEGER],
    [2n ** 63n - 1n, 2n ** 63n - 1n],
    [1e300, 1e300],
    [true, 1],
    [undefined, null],
    [new Uint8Array([0, 255]), new Uint8Array([0, 255])],
    [new Uint8Array(), new Uint8Array()],
  ];
  const sql = `SELECT ${sent.map((_, i) => `? AS v${i}`).join(', ')}`;
  const { rows } = await db.exec(
    sql,
    sent.map(([value]) => value),
  ); // prettier-ignore
  expect(Object.values(rows[0] ?? {})).toEqual(sent.map(([, value]) => value));
});

test.each([
  ['a date', 'SELECT ?', [new Date()], 'SQL has none'],
  ['a number that does not fit', 'SELECT ?', [2n ** 63n], 'too large'],
  ['a missing value', 'SELECT ?, ?', [1], 'takes 2 values, not 1'],
  ['a second statement', 'DELETE FROM t; DELETE FROM t', [], 'One statement at a time'],
  ['no statement', ' -- nothing', [], 'One statement at a time'],
])('%s is refused', async (_, sql, params, message) => {
  await expect(db.exec(sql, params as SqlParam[])).rejects.toThrow(message);
});

test('a kept statement sees a column that came later', async () => {
  await db.exec('INSERT INTO t VALUES(1, 2)');
  await db.exec('SELECT * FROM t');
  await db.exec('ALTER TABLE t ADD c DEFAULT 3');
  // The connection keeps statements by their exact text. The comment at the end makes this a new
  // one, prepared after the ALTER, while the line below runs the one prepared when the table had
  // two columns.
  expect((await db.exec('SELECT * FROM t; -- all')).rows).toEqual([{ a: 1, b: 2, c: 3 }]);
  expect((await db.exec('SELECT * FROM t')).rows).toEqual([{ a: 1, b: 2, c: 3 }]);
});

test('an incremental vacuum gives back all free pages', async () => {
  // On a database that already has tables, this mode takes effect only with the VACUUM that
  // follows.
  await db.exec('PRAGMA auto_vacuum = INCREMENTAL');
  await db.exec('VACUUM');
  await db.exec('INSERT INTO t VALUES(1, zeroblob(1000000))');
  await db.exec('DELETE FROM t');
  await db.exec('PRAGMA incremental_vacuum');
  expect(await column('PRAGMA freelist_count')).toEqual([0]);
});

/** The table's first page lists the others: the entry in the middle leads nowhere afterwards. */
async function loseMiddlePage(of: SqlDatabase, table: string): Promise<void> {
  const root = 'SELECT rootpage FROM sqlite_schema WHERE name = ?';
  const { rows } = await of.exec(`SELECT data FROM sqlite_dbpage WHERE pgno = (${root})`, [table]);
  const page = rows[0]?.data as Uint8Array;
  const view = new DataView(page.buffer);
  const middle = view.getUint16(3) >> 1;
  // In an inner page of a table's tree, two-byte cell offsets follow the 12-byte header, and a
  // cell starts with the number of its child page. With 50 cells the middle is 25, whose offset is
  // read at byte 62. The table must be big enough for its root to be such a page.
  view.setUint32(view.getUint16(12 + 2 * middle), 0xffffff);
  await of.exec(`UPDATE sqlite_dbpage SET data = ? WHERE pgno = (${root})`, [page, table]);
}

test('a damaged database is recognised, set aside and read as far as possible', async () => {
  const lists = Array.from({ length: 2000 }, (_, a) => [a, 'x'.repeat(100)]);
  await db.exec('CREATE TABLE "my jobs"(a, b)');
  await db.batch([{ sql: 'INSERT INTO "my jobs" VALUES(?, ?)', lists }]);
  await loseMiddlePage(db, 'my jobs');
  await expect(db.exec('SELECT * FROM "my jobs"')).rejects.toBeInstanceOf(DamagedDatabaseError);

  const old = await SqlDatabase.setAside(call, 'core');
  await db.exec('CREATE TABLE t(a)'); // the database in use is a new one
  const jobs = await (await SqlDatabase.open(call, old)).salvage('my jobs');
  // Salvage reads forward to the damage, then from the end back to it, so only rows behind the
  // broken entry are missing, and both the first and the last row are there.
  expect(jobs.length).toBeGreaterThan(1800);
  expect(jobs.length).toBeLessThan(2000);
  expect([jobs[0]?.a, jobs.at(-1)?.a]).toEqual([0, 1999]);

  await db.remove();
  // The result is not needed: `db` is still the one instance for this name.
  await SqlDatabase.open(call, 'core');
  expect(await column('SELECT name FROM sqlite_schema')).toEqual([]); // and not the old one again
});
