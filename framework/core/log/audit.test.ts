import { expect, test } from 'vitest';
import { createDevice } from '../testing/device';

const load = async () => ({
  ...(await import('./audit')),
  ...(await import('./logger')),
  ...(await import('../database/database')),
});

test('log lines are kept in batches, for a month', async () => {
  const device = await createDevice();
  const { audit, logger, database } = await device.start(load);
  logger.setConsoleLevel('error');
  audit.start();
  logger.info('not kept');
  logger.warn('first');
  await device.advance(1_000);
  logger.warn('second');
  const texts = async (count: number) => (await audit.latest(count)).map(({ text }) => text);
  expect([await texts(9), await texts(1)]).toEqual([['first', 'second'], ['second']]);

  // Lines wait while nothing can be stored.
  await database().exec('PRAGMA query_only = 1');
  logger.warn('third');
  await device.advance(1_000);
  await database().exec('PRAGMA query_only = 0');
  expect(await texts(9)).toEqual(['first', 'second', 'third']);

  await device.advance(29 * 86_400_000);
  expect(await texts(9)).toHaveLength(3);
  logger.warn('new');
  await device.advance(2 * 86_400_000);
  expect(await texts(9)).toEqual(['new']);
});
