import { controlOf } from '../../core/Control';
import { Locale } from '../../locale/Locale';
import { setArrowPosition } from '../../motion/place/arrow';
import { Place } from '../../motion/place/Place';
import { PlacementObject, type PlacementRequest } from '../../motion/place/PlacementObject';
import { ownerOf } from './popup';
import type { Tooltip } from './Tooltip';

/** The pixels between trigger and popup. */
const DISTANCE = { tooltip: 10, popover: 20 };

const isBeside = (side: unknown): boolean => side === 'left' || side === 'right';

/** Lines a popover up with its trigger's start, or with its end when the trigger is the wider one. */
function align(tip: Tooltip): void {
  const { placementOpts } = tip.settings;
  placementOpts.parent ??= tip.element;
  const isWider =
    (placementOpts.parent.width() ?? 0) > (tip.tooltip.children('.tooltip-content').width() ?? 0);
  placementOpts.parentXAlignment = isWider === Locale.isRTL() ? 'left' : 'right';
}

function requestOf(tip: Tooltip): PlacementRequest {
  const { offset, placement, placementOpts } = tip.settings;
  const request: PlacementRequest = {
    container: tip.scrollparent,
    containerOffsetX: offset.left,
    containerOffsetY: offset.top,
    parent: tip.activeElement,
    placement,
    strategies: ['flip', 'nudge'],
    ...placementOpts,
  };
  const distance = DISTANCE[tip.componentName];
  return isBeside(request.placement)
    ? { ...request, x: request.x || distance, y: 0 }
    : { ...request, x: 0, y: request.y || distance };
}

/** Places the popup beside its trigger. */
export function position(this: Tooltip): Tooltip {
  const { tooltip, settings } = this;
  // Beside a trigger that was drawn anew, an open popup stays where it is.
  if (ownerOf(tooltip) !== this || (this.showing && !this.element[0]?.isConnected)) return this;
  this.setTargetContainer();
  // A range picker reveals its popup itself, but a hidden one could not be measured.
  const staysHidden = settings.isRangeDatepicker && tooltip.hasClass('is-hidden');
  tooltip.removeClass('is-hidden');
  if (settings.maxWidth) tooltip.css('max-width', settings.maxWidth);
  if (this.isPopover) align(this);

  const request = requestOf(this);
  const { clientWidth, clientHeight } = document.documentElement;
  const fillsWindow = isBeside(request.placement)
    ? (tooltip.outerWidth() ?? 0) >= Math.max(clientWidth, innerWidth)
    : (tooltip.outerHeight() ?? 0) >= Math.max(clientHeight, innerHeight);
  tooltip.toggleClass('no-arrow', fillsWindow);

  const placed = (controlOf(tooltip, 'place') ?? new Place(tooltip)).place(request);
  if (placed instanceof PlacementObject) this.handleAfterPlace(undefined, placed);
  tooltip.toggleClass('is-hidden', staysHidden);
  return this;
}

export function handleAfterPlace(this: Tooltip, event: unknown, placement: PlacementObject): void {
  setArrowPosition(event, placement, this.tooltip);
  this.after(0, () => this.tooltip.triggerHandler('tooltipafterplace', [placement]));
}
