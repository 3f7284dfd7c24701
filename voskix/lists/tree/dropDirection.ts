/** Where a dragged node would land: before a node, after it, or in it. */
export type DropDirection = 'up' | 'down' | 'over';

interface Place {
  readonly left: number;
  readonly top: number;
}
/** How far below a node's top edge a drop still goes into it. */
const OVER_BAND = 4;
const SLACK = 2;

/** The direction for a copy at a place over a node. Next to its own place, a drop that would not move it has none. */
export function dropDirection(
  copy: Place & { readonly width: number },
  node: Place & { readonly right: number },
  { isRightAfter, isRightBefore }: { isRightAfter: boolean; isRightBefore: boolean },
): DropDirection | null {
  const isInside = copy.left > node.left - SLACK - copy.width && copy.left < node.right + SLACK;
  if (copy.top < node.top && !isRightAfter) return 'up';
  if (!isInside) return isRightBefore ? null : 'down';
  return copy.top > node.top + OVER_BAND && !isRightBefore ? 'down' : 'over';
}
