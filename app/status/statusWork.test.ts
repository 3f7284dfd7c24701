/*
 * Checks that ended() waits for all begun work, and that ids differing only in case collide.
 */
import { expect, test } from 'vitest';
import { statusWork } from './statusWork';

// The zero timeout loses to a promise that has already resolved.
test('what stands back for status changes goes on when the last of them has ended', async () => {
  await statusWork.ended();
  const [endFirst, endSecond] = [statusWork.begin('a'), statusWork.begin('b')];
  expect(statusWork.begin('A')).toBeUndefined();
  const waiting = statusWork.ended().then(() => 'goes on');

  endFirst?.();
  expect(await Promise.race([waiting, new Promise((end) => setTimeout(end, 0, 'waits'))])).toBe('waits');
  endSecond?.();
  expect(await waiting).toBe('goes on');
});
