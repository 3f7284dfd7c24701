import { type RefObject, useLayoutEffect, useRef } from 'react';

const MOMENT_MS = 300;

/**
 * What has moved without a tap takes none for a moment: a finger that was on its way would hit what has come to lie under it.
 * `order` names what stands there, from the top; more at its end moves nothing.
 */
export function useSafeTaps(moved: RefObject<Element | null>, order: string): void {
  const last = useRef(order);
  useLayoutEffect(() => {
    if (!order.startsWith(last.current))
      moved.current?.animate?.({ pointerEvents: ['none', 'none'] }, MOMENT_MS);
    last.current = order;
  }, [moved, order]);
}
