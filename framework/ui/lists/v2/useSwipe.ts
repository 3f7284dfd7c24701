import { type ComponentProps, type TouchEvent, useRef } from 'react';
import { PluginUtils } from '../../../common/device/PluginUtils';

export interface Swipe {
  /** A finger must travel further than this many px. */
  maxDrag: number;
  onSwipeLeft: () => void;
  onSwipeRight: () => void;
}

/** Gives the touch handlers that turn a sideways move over a row into a swipe. Only Android and iOS have them. */
export function useSwipe({
  maxDrag,
  onSwipeLeft,
  onSwipeRight,
}: Swipe): Pick<ComponentProps<'li'>, 'onTouchStart' | 'onTouchMove' | 'onTouchEnd'> {
  const touch = useRef({ start: 0, end: 0 });
  if (!PluginUtils.isAndroid() && !PluginUtils.isIos()) return {};
  const xOf = ({ touches }: TouchEvent): number => touches[0]?.clientX ?? 0;
  return {
    onTouchStart(event) {
      touch.current = { start: xOf(event), end: xOf(event) };
    },
    onTouchMove(event) {
      touch.current.end = xOf(event);
    },
    onTouchEnd() {
      const moved = touch.current.end - touch.current.start;
      if (moved < -maxDrag) onSwipeLeft();
      else if (moved > maxDrag) onSwipeRight();
    },
  };
}
