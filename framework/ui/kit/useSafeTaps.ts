import { isValidElement, type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef } from 'react';

const MOMENT_MS = 300;

/** What has moved without a tap takes none for a moment: a finger that was on its way would hit what has come to lie under it. */
function holdTaps(moved: Element | null): void {
  moved?.animate?.({ pointerEvents: ['none', 'none'] }, MOMENT_MS);
}
/** Holds taps on all that an element has pushed: what stands below it within that ancestor. */
function holdBelow(own: Element, ancestor: Element | null): void {
  for (let at: Element | null = own; at && at !== ancestor; at = at.parentElement)
    for (let next = at.nextElementSibling; next; next = next.nextElementSibling) holdTaps(next);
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

/** Holds taps below a notice as it comes and as it goes. */
export function useSafeTapsBelowNotice(notice: RefObject<Element | null>): void {
  useLayoutEffect(() => {
    const own = notice.current;
    const hold = () => own && holdBelow(own, own.parentElement);
    hold();
    return () => void hold();
  }, [notice]);
}

/** Holds taps below what grows and shrinks, such as a card that gets another line. `list` selects the ancestor that is pushed. */
export function useSafeTapsBelow(growing: RefObject<Element | null>, list: string): void {
  useEffect(() => {
    const own = growing.current;
    if (!own || !globalThis.ResizeObserver) return; // a page without layout pushes nothing
    let last: number | undefined;
    const observer = new ResizeObserver(() => {
      const { height, bottom } = own.getBoundingClientRect();
      // What grows above the visible part of a page leaves that part where it is, in most browsers.
      if (last !== undefined && height !== last && bottom > 0) holdBelow(own, own.closest(list));
      last = height;
    });
    observer.observe(own);
    return () => observer.disconnect();
  }, [growing, list]);
}
