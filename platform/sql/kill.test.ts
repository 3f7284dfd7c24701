/*
 * Checks on the in-memory device that a transaction cut off between two of its writes is rolled
 * back.
 */
import { expect, test } from 'vitest';
import { SqlDatabase } from './database';
import { MemoryDevice } from './memory';

test('a transaction that was killed leaves nothing, what was committed stays', async () => {
  const device = await MemoryDevice.create();
  const first = await SqlDatabase.open(device.start(), 'core');
  await first.exec('CREATE TABLE q(a)');
  await first.transaction((tx) => tx.run('INSERT INTO q VALUES(1)'));
  void first.transaction(async (tx) => {
    await tx.run('INSERT INTO q VALUES(2)');
    device.kill();
    await tx.run('INSERT INTO q VALUES(3)');
  });
  // The cut-off transaction never settles, because a killed app gets no answers; awaiting it would
  // hang.
  await new Promise((resolve) => setTimeout(resolve, 5));
  const second = await SqlDatabase.open(device.start(), 'core');
  expect((await second.exec('SELECT a FROM q')).rows).toEqual([{ a: 1 }]);
});
