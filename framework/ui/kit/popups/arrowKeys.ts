/*
 * Moves the focus among the entries of the element that hears the key; other keys keep their usual
 * effect.
 */
import type { KeyboardEvent } from 'react';

const STEPS: Readonly<Record<string, (at: number, count: number) => number>> = {
  ArrowDown: (at, count) => (at + 1) % count,
  // Without a focused entry `at` is -1 and counts as 0, so of 4 entries the last is next: (0 - 1 +
  // 4) % 4 = 3.
  ArrowUp: (at, count) => (Math.max(at, 0) - 1 + count) % count,
  Home: () => 0,
  End: (_, count) => count - 1,
};

/** Walks through the entries of a menu or list, in a circle. */
export function moveFocus(event: KeyboardEvent<HTMLElement>, entries = 'button, a[href], [tabindex]'): void {
  const all = [...event.currentTarget.querySelectorAll<HTMLElement>(entries)];
  const next = STEPS[event.key]?.(all.indexOf(document.activeElement as HTMLElement), all.length);
  if (next === undefined) return;
  event.preventDefault();
  all[next]?.focus();
}
