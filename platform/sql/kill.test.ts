import { expect, test } from 'vitest';
import { type SqlCall, SqlDatabase } from './database';
import { SqlEngine } from './engine';

/** One device in memory: its files stay when the app on it is killed. */
async function device(...files: string[]): Promise<{ start(): SqlCall; kill(): void }> {
  const engine = await SqlEngine.create(false);
  let run = 0;
  return {
    start() {
      const own = ++run;
      return async (op, name, ...a) =>
        own === run
          ? (engine[op] as (...args: unknown[]) => unknown).call(engine, name, ...a)
          : new Promise(() => undefined); // a killed app hears nothing more
    },
    kill() {
      run++;
      for (const file of files) {
        try {
          engine.run(file, 'ROLLBACK');
        } catch {
          // no transaction was open
        }
      }
    },
  };
}

test('a transaction that was killed leaves nothing, what was committed stays', async () => {
  const { start, kill } = await device('core');
  const first = await SqlDatabase.open(start(), 'core');
  await first.exec('CREATE TABLE q(a)');
  await first.transaction((tx) => tx.run('INSERT INTO q VALUES(1)'));
  void first.transaction(async (tx) => {
    await tx.run('INSERT INTO q VALUES(2)');
    kill();
    await tx.run('INSERT INTO q VALUES(3)');
  });
  await new Promise((resolve) => setTimeout(resolve, 5));
  const second = await SqlDatabase.open(start(), 'core');
  expect((await second.exec('SELECT a FROM q')).rows).toEqual([{ a: 1 }]);
});
