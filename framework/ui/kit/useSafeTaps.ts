import { isValidElement, type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';

const MOMENT_MS = 300;

/** What has moved without a tap takes none for a moment: a finger that was on its way would hit what has come to lie under it. */
function holdTaps(moved: Element | null): void {
  moved?.animate?.({ pointerEvents: ['none', 'none'] }, MOMENT_MS);
}

/** Names drawn rows by their keys, from the top. */
export const orderOf = (rows: readonly ReactNode[]): string =>
  rows.map((row) => isValidElement(row) && row.key).join(' ');

/** Holds taps on what has another order now. That names what stands there, from the top; more at its end moves nothing. */
export function useSafeTaps(moved: RefObject<Element | null>, order: string): void {
  const last = useRef(order);
  useLayoutEffect(() => {
    if (!order.startsWith(last.current)) holdTaps(moved.current);
    last.current = order;
  }, [moved, order]);
}

/** Holds taps on what stands below a notice in its parent, as the notice comes and as it goes. */
export function useSafeTapsBelow(notice: RefObject<Element | null>): void {
  useLayoutEffect(() => {
    const own = notice.current;
    function holdBelow(): void {
      for (let next = own?.nextElementSibling; next; next = next.nextElementSibling) holdTaps(next);
    }
    holdBelow();
    return holdBelow;
  }, [notice]);
}
