import { type TouchEvent, useRef } from 'react';
import { PluginUtils } from '../../../common/device/PluginUtils';
import { ListCard, type ListCardProps } from '../cards/ListCard';

export interface SwipeWrapperProps extends ListCardProps {
  /** A finger must travel further than this many px. */
  maxDrag: number;
  onSwipeLeft: () => void;
  onSwipeRight: () => void;
}

const xOf = ({ touches }: TouchEvent): number => touches[0]?.clientX ?? 0;

/** A card that turns a sideways move over it into a swipe. Only Android and iOS have swipes. */
export function SwipeWrapper({ maxDrag, onSwipeLeft, onSwipeRight, ...card }: SwipeWrapperProps) {
  const touch = useRef({ start: 0, end: 0 });
  if (!PluginUtils.isAndroid() && !PluginUtils.isIos()) return <ListCard {...card} />;
  return (
    <ListCard
      {...card}
      onTouchStart={(event) => {
        touch.current = { start: xOf(event), end: xOf(event) };
      }}
      onTouchMove={(event) => {
        touch.current.end = xOf(event);
      }}
      onTouchEnd={() => {
        const moved = touch.current.end - touch.current.start;
        if (moved < -maxDrag) onSwipeLeft();
        else if (moved > maxDrag) onSwipeRight();
      }}
    />
  );
}
