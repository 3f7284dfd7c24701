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
    void tx.run('INSERT INTO t VALUES(?)', [(() => 1) as unknown as SqlParam]);
  });
  await expect(failing).rejects.toThrow('could not be cloned');
  await db.transaction((tx) => tx.run('INSERT INTO t VALUES(2)'));
  expect((await db.exec('SELECT a FROM t')).rows).toEqual([{ a: 2 }]);
});

test('a database of any name is found again, and removed', async () => {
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
    const call = startSqlWorker({ waiting: () => resolve(call) });
    worker.terminate();
  });
  expect(heard).toBeTypeOf('function');
});
