import type { Place } from './Place';
import type { PlacementObject, Position, Side } from './PlacementObject';

const OPPOSITE: Readonly<Record<Side, Side>> = { left: 'right', right: 'left', top: 'bottom', bottom: 'top' };
const MOST_FLIPS = 3;

/** Chooses another side of the parent when the element sticks out on its own: the opposite, then the other two. */
export function flip(this: Place, placement: PlacementObject): PlacementObject {
  const side = placement.placement;
  const [parent] = placement.parent ?? [];
  if (side === 'center' || !parent || !placement.bleeds?.[side]) return placement;
  placement.attemptedFlips.push(side);
  if (placement.attemptedFlips.length > MOST_FLIPS) return this.giveup(placement);

  const bounds = this.getBounds(placement);
  const box = parent.getBoundingClientRect();
  const room: Readonly<Record<Side, number>> = {
    left: box.left - bounds.left - placement.containerOffsetX,
    right: bounds.right - box.right - placement.containerOffsetX,
    top: box.top - bounds.top - placement.containerOffsetY,
    bottom: bounds.bottom - box.bottom - placement.containerOffsetY,
  };
  const wasTried = (each: Position): boolean => placement.attemptedFlips.includes(each);
  const opposite = OPPOSITE[side];
  if (!wasTried(opposite)) {
    if (room[side] >= room[opposite]) return placement;
    placement.placement = opposite;
    placement.wasFlipped = true;
    return placement;
  }
  // What was the distance from the parent is now the shift along it.
  [placement.originalx, placement.originaly] = [placement.originaly, placement.originalx];
  const first: Side = side === 'left' || side === 'right' ? 'top' : 'left';
  const second = OPPOSITE[first];
  if (!wasTried(first) && room[first] >= room[second]) placement.placement = first;
  else if (!wasTried(second)) placement.placement = second;
  return placement;
}

/** A strategy that callers name and that leaves everything as it is. */
export const clockwise = (placement: PlacementObject): PlacementObject => placement;

/** The side that the control's own settings name. */
export function giveup(this: Place, placement: PlacementObject): PlacementObject {
  placement.giveup = true;
  placement.strategy = this.settings.strategy;
  placement.placement = this.settings.placement;
  return placement;
}
