import { useEffect, useEffectEvent, useRef } from 'react';

/** Calls `onChanged` with the earlier value after each drawing with another one, and never for the first. */
export function useChanged<T>(value: T, onChanged: (before: T) => void): void {
  const last = useRef(value);
  const report = useEffectEvent(onChanged);
  useEffect(() => {
    const before = last.current;
    last.current = value;
    if (!Object.is(before, value)) report(before);
  }, [value]);
}
