import { clamp } from '../../core/numbers';
import type { Place } from './Place';
import type { PlacementObject, Position } from './PlacementObject';

/** The least size in pixels that still shows something to tap. Below it the element rather covers its parent. */
const LEAST_SIZE = 44;

/** Cuts the element down to the room that it has. Its edge at the parent stays where it is. */
export function shrink(this: Place, placement: PlacementObject, axis?: 'x' | 'y'): PlacementObject {
  const [element] = this.element;
  if (!element) return placement;
  const bounds = this.getBounds(placement);
  const box = element.getBoundingClientRect();
  const fitInto = (
    [start, end]: [number, number],
    [first, last]: [number, number],
    sides: readonly Position[],
  ): { shift: number; size: number } | undefined => {
    if (start >= first && end <= last) return undefined;
    let [from, to] = [Math.max(start, first), Math.min(end, last)];
    const isBeside = !!placement.parent && sides.includes(placement.placement);
    if (!isBeside || to - from < Math.min(LEAST_SIZE, end - start)) {
      from = clamp(start, first, last - (end - start));
      to = Math.min(last, from + end - start);
    }
    return { shift: from - start, size: Math.floor(to - from) };
  };

  const { containerOffsetX: marginX, containerOffsetY: marginY } = placement;
  if (axis !== 'y') {
    const range: [number, number] = [bounds.left + marginX, bounds.right - marginX];
    const fitted = fitInto([box.left, box.right], range, ['left', 'right']);
    if (fitted) {
      placement.width = fitted.size;
      placement.setCoordinate('x', (placement.x ?? 0) + fitted.shift);
    }
  }
  if (axis !== 'x') {
    const range: [number, number] = [bounds.top + marginY, bounds.bottom - marginY];
    const fitted = fitInto([box.top, box.bottom], range, ['top', 'bottom']);
    if (fitted) {
      placement.height = fitted.size;
      placement.setCoordinate('y', (placement.y ?? 0) + fitted.shift);
    }
  }
  return placement;
}
