import './placeBeside.css';
import { type CSSProperties, type RefObject, useLayoutEffect, useState } from 'react';

export type Side = 'left' | 'right';
const GAP_PX = 4;
const EDGE_PX = 8;

/**
 * Where a popup stands beside its button: under it, or above where it doesn't fit there and has more room. One that is
 * longer than that room moves over its button, so that all of it is seen; `100%` is its own height. Given as custom
 * properties, since on a phone it stands on the lower edge whatever they say.
 */
function placeBeside(anchor: Element, side: Side, heightPx = Number.POSITIVE_INFINITY): CSSProperties {
  const { top, bottom, left, right, width } = anchor.getBoundingClientRect();
  const above = top - GAP_PX;
  const below = innerHeight - bottom - GAP_PX;
  const isBelow = below >= Math.min(above, innerHeight / 2) || heightPx <= below - EDGE_PX;
  const px = (value: number): string => `${Math.round(value)}px`;
  return {
    '--top': isBelow
      ? `min(${px(bottom + GAP_PX)}, var(--lower-edge) - 100%)`
      : `max(${px(EDGE_PX)}, min(${px(above)}, var(--lower-edge)) - 100%)`,
    '--left': side === 'left' ? px(Math.max(EDGE_PX, left)) : 'auto',
    '--right': side === 'right' ? px(Math.max(EDGE_PX, innerWidth - right)) : 'auto',
    '--room': px((isBelow ? below : above) - EDGE_PX),
    '--anchor-width': px(width),
  } as CSSProperties;
}

/**
 * Follows the window: a tablet may be turned while the popup is open. One whose choices are still to come has no height yet,
 * and stays on its side when they do.
 */
export function usePlaceBeside(
  anchor: Element,
  side: Side,
  popup: RefObject<HTMLElement | null>,
): CSSProperties {
  const [place, setPlace] = useState(() => placeBeside(anchor, side));
  useLayoutEffect(() => {
    const follow = (): void => {
      const hasChoices = popup.current?.querySelector('button');
      setPlace(placeBeside(anchor, side, hasChoices ? popup.current?.offsetHeight : undefined));
    };
    follow();
    addEventListener('resize', follow);
    return () => removeEventListener('resize', follow);
  }, [anchor, side, popup]);
  return place;
}
