/*
 * Makes a change in a layout effect, as early as a mounted field can get one, and checks that the
 * owner hears of it exactly once.
 */
import { renderHook } from '@testing-library/react';
import { useLayoutEffect, useRef } from 'react';
import { expect, test, vi } from 'vitest';
import { flushChanges, useDelayedChange } from './useDelayedChange';

test.each([0, 300])('a key in a field that has just appeared is reported (delay %i)', (delayMs) => {
  const onChange = vi.fn();
  const { unmount } = renderHook(() => {
    const first = useRef(useDelayedChange<string>('', onChange, delayMs));
    useLayoutEffect(() => first.current.change('a'), []);
  });
  // With a delay of 0 nothing waits here any more; with 300 this call reports the key.
  flushChanges();
  expect(onChange.mock.calls).toEqual([['a']]);
  unmount();
});
