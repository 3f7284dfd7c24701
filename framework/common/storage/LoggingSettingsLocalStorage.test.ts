/*
 * Checks that the chosen log level and retention act on the audit log and can be read back from
 * the settings, with the defaults before any choice.
 */
import { expect, test } from 'vitest';
import { createDevice } from '../../core/testing/device';

const load = async () => ({
  ...(await import('../../core/log/audit')),
  ...(await import('../../core/log/logger')),
  ...(await import('./LoggingSettingsLocalStorage')),
});

test('the log keeps what was chosen: from which level on, and for how many days', async () => {
  const device = await createDevice();
  const { audit, logger, LoggingSettingsLocalStorage: log } = await device.start(load);
  logger.setConsoleLevel('error');
  audit.start();
  expect([await log.isTraceLogLevelFromDB(), await log.getLogRetentionFromDB()]).toEqual([false, '30']);

  const isOldKept = async () => (await audit.latest(99)).some(({ text }) => text === 'old');
  await log.setLogLevel('trace');
  logger.trace('old');
  // Three days in milliseconds: the line is now older than the 2 days chosen below, but within the
  // default of 30.
  await device.advance(3 * 86_400_000);
  // Each comes with `clearNow` set, so the old line also shows that a refused period clears
  // nothing.
  for (const refused of [0, 31, '', 'NULL', undefined]) await log.setLogRetention(refused, true);
  expect(await isOldKept()).toBe(true);

  await log.setLogRetention('2', true);
  expect(await isOldKept()).toBe(false);
  expect([await log.isTraceLogLevelFromDB(), await log.getLogRetentionFromDB()]).toEqual([true, '2']);
});
