/*
 * Each failure is logged twice, once as it came and once as `toRequestError` turns it out, and
 * both must reach the same console level. A missing answer is a warning; a refusal or a fault of
 * the app is an error.
 */
import { expect, test, vi } from 'vitest';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { ServerAndCacheError, ServerError } from '../../core/errors';
import { noAnswer } from '../../core/net/http';
import { toRequestError } from './errorText';

const refusal = new ServerError('Refused', { status: 500, statusText: '', textStatus: 'error' });
const notKept = new Error('Nothing is kept');

test.each([
  ['no answer', 'warn', noAnswer('The device is offline')],
  ['no answer and none kept', 'warn', new ServerAndCacheError('', noAnswer('Silent'), notKept)],
  ['a refusal', 'error', refusal],
  ['a refusal and no kept answer', 'error', new ServerAndCacheError('', refusal, notKept)],
  ['a fault of the app', 'error', new TypeError('x is not a function')],
] as const)('%s is logged as "%s", also after a service has passed it on', (_, level, failure) => {
  const written = vi.spyOn(console, level).mockImplementation(() => undefined);
  for (const error of [failure, toRequestError(failure)]) LoggerUtils.logZelkError('[read]', error);
  const count = written.mock.calls.length;
  // Restored before the check, so that a failed expectation doesn't leave the console silenced.
  written.mockRestore();
  expect(count).toBe(2);
});
