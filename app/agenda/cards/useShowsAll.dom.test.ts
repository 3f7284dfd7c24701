/*
 * Plays a status change around the hook: its end lets the further cards in, and a second one,
 * begun while they stand, must not take them away.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { statusWork } from '../../status/statusWork';
import { useShowsAll } from './useShowsAll';

test('the further cards wait for a status change, and stay through the next one', () => {
  let end = statusWork.begin('a');
  const { result, unmount } = renderHook(useShowsAll);
  expect(result.current).toBe(false);

  act(() => end?.());
  expect(result.current).toBe(true);

  act(() => {
    end = statusWork.begin('a');
  });
  expect(result.current).toBe(true);
  unmount();
  end?.();
});
