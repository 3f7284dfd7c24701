/*
 * Runs the SQL engine in a real browser worker, through the path an app's page takes. The tests
 * share one worker, which holds the lock on the databases, and their order matters: the third
 * needs that lock still held, and the last makes the worker give it up.
 */
import { expect, test, vi } from 'vitest';
import { startSqlWorker } from './browser';
import { SqlDatabase } from './database';
import type { SqlParam } from './engine';

const call = startSqlWorker();

test('a value that cannot travel to the worker fails alone', async () => {
  const db = await SqlDatabase.open(call, 'core');
  await db.exec('CREATE TABLE t(a)');
  const failing = db.transaction(async (tx) => {
    void tx.run('INSERT INTO t VALUES(1)');
    // A function cannot be cloned into a message; the cast only gets it past the type check.
    void tx.run('INSERT INTO t VALUES(?)', [(() => 1) as unknown as SqlParam]);
  });
  await expect(failing).rejects.toThrow('could not be cloned');
  await db.transaction((tx) => tx.run('INSERT INTO t VALUES(2)'));
  // The row 1 is gone with its failed transaction, and the database still takes writes.
  expect((await db.exec('SELECT a FROM t')).rows).toEqual([{ a: 2 }]);
});

test('a database of any name is found again, and removed', async () => {
  // Blank, question mark and percent sign each change when the pool's path is encoded, so the name
  // must survive the way there and back.
  const db = await SqlDatabase.open(call, 'my jobs? 50%');
  await db.exec('CREATE TABLE t(a)');
  await db.remove();
  const { rows } = await (await SqlDatabase.open(call, 'my jobs? 50%')).exec('SELECT * FROM sqlite_schema');
  expect(rows).toEqual([]);
});

test('what a worker has said before the app took it over is heard all the same', async () => {
  const worker = new Worker(new URL('./sql.worker.ts', import.meta.url), { type: 'module' });
  const events: Event[] = [];
  worker.onmessage = (event) => events.push(event);
  globalThis.earlySqlWorker = { worker, events };
  await vi.waitUntil(() => events.length > 0); // the databases are held by the worker above
  const heard = await new Promise((resolve) => {
    // The callback uses `call`, so the notice may only arrive after `startSqlWorker` has returned.
    const call = startSqlWorker({ waiting: () => resolve(call) });
    worker.terminate();
  });
  expect(heard).toBeTypeOf('function');
});

test('a page that is kept for the back button frees the databases, with all that was being written', async () => {
  const db = await SqlDatabase.open(call, 'left');
  await db.exec('CREATE TABLE t(a)');
  void db.exec(
    'WITH RECURSIVE n(a) AS (SELECT 1 UNION ALL SELECT a + 1 FROM n LIMIT 20000) INSERT INTO t SELECT a FROM n',
  );
  await new Promise((resolve) => setTimeout(resolve)); // it is on its way
  dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true }));
  const next = await SqlDatabase.open(startSqlWorker(), 'left');
  // One statement writes all rows or none, so the full count shows that it was finished before the
  // lock passed on.
  expect((await next.exec('SELECT count(*) AS rows FROM t')).rows).toEqual([{ rows: 20_000 }]);
});
