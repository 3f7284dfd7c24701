import { type DOMAttributes, useRef } from 'react';

type Point = { readonly clientX: number; readonly clientY: number };

/** Gives 1 for a swipe to the left, -1 for one to the right, and 0 for any other movement. */
export function swipeDirection(start: Point, end: Point): number {
  const across = start.clientX - end.clientX;
  const down = Math.abs(start.clientY - end.clientY);
  return Math.abs(across) > Math.max(down, 7) && down < 30 ? Math.sign(across) : 0;
}

/** Gives the handlers of an element that pages by swiping. A finger decides with its first move, a mouse when let go. */
export function useSwipe(onSwipe: (direction: number) => void): DOMAttributes<HTMLElement> {
  const start = useRef<Point>(undefined);
  function end(point: Point | undefined, element: HTMLElement): void {
    const direction = start.current && point ? swipeDirection(start.current, point) : 0;
    start.current = undefined;
    if (direction) onSwipe(element.closest('[dir="rtl"]') ? -direction : direction);
  }
  const begin = (point: Point | undefined): void => {
    start.current = point && { clientX: point.clientX, clientY: point.clientY };
  };
  return {
    onTouchStart: ({ touches }) => begin(touches[0]),
    onTouchMove: ({ touches, currentTarget }) => end(touches[0], currentTarget),
    onPointerDown: begin,
    onPointerUp: (event) => end(event, event.currentTarget),
  };
}
