import { clamp } from '../../core/numbers';
import type { Box } from '../../motion/place/bleeds';

interface Size {
  readonly width: number;
  readonly height: number;
}
/** How much higher than its item a submenu starts. */
const RISE = 5;
/** The least room beside a submenu that has to lie over its menu, so that the menu is still seen. */
const PEEK = 40;
/** The room that a submenu leaves when it is higher than the window. */
const SPARE_HEIGHT = 32;

/** Where a submenu stands in the window: beside its item, on the other side if need be, and never outside. */
export function submenuBox(
  item: Box,
  size: Size,
  view: Size,
  { isRTL, bottomMargin }: { isRTL: boolean; bottomMargin: number },
): Size & { left: number; top: number } {
  const sides = [item.right, item.left - size.width];
  const beside = (isRTL ? sides.reverse() : sides).find(
    (left) => left >= 0 && left + size.width <= view.width,
  );
  const width = beside === undefined ? Math.min(size.width, view.width - PEEK) : size.width;
  const left = beside ?? (isRTL ? 0 : view.width - width);

  const height = size.height > view.height ? view.height - SPARE_HEIGHT : size.height;
  const top = clamp(item.top - RISE, 0, view.height - bottomMargin - height);
  return { left, top, width, height };
}
