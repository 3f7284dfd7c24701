import $ from 'jquery';
import type { Place } from './Place';
import type { PlacementObject } from './PlacementObject';

/** Edges relative to the window. */
export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

export function getContainer(this: Place, placement: PlacementObject): JQuery {
  const modal = this.element.closest('.modal');
  return placement.container ?? (modal.length && !modal.is(this.element) ? modal : $(document.body));
}

/** The area that the element may fill: the visible part of its container, or the window if that is too small. */
export function getBounds(this: Place, placement: PlacementObject): Box {
  const { clientWidth, clientHeight } = document.documentElement; // without the page's scroll bars
  const view = { left: 0, top: 0, right: clientWidth || innerWidth, bottom: clientHeight || innerHeight };
  const [container] = this.getContainer(placement);
  const [element] = this.element;
  if (!container || !element || container === document.body || this.settings.bleedFromContainer) return view;
  const inside = container.getBoundingClientRect();
  const { width, height } = element.getBoundingClientRect();
  const [left, right] = [Math.max(0, inside.left), Math.min(view.right, inside.right)];
  const [top, bottom] = [Math.max(0, inside.top), Math.min(view.bottom, inside.bottom)];
  return {
    ...view,
    ...(right - left >= width && { left, right }),
    ...(bottom - top >= height && { top, bottom }),
  };
}

/** Tells whether the element moves when the page scrolls. */
export function accountForScrolling(this: Place, placement: PlacementObject): boolean {
  if (this.element.css('position') === 'fixed') return false;
  const isAbsolute = (_index: number, each: HTMLElement): boolean => $(each).css('position') === 'absolute';
  const container = placement.container ?? this.element.parents().filter(isAbsolute).first();
  if (!container.length) return true;
  const { position = '', overflow = '' } = container.css(['position', 'overflow']);
  return !container.is('body') && position !== 'fixed' && !(position === 'absolute' && overflow === 'hidden');
}

const LEAST_MARGIN = 20;

/** Notes how far the element sticks out on each side. One that is larger than the window is made to fit. */
export function checkBleeds(this: Place, placement: PlacementObject): PlacementObject {
  const [element] = this.element;
  if (!element) return placement;
  const bounds = this.getBounds(placement);
  const [width, height] = [bounds.right - bounds.left, bounds.bottom - bounds.top];
  const size = element.getBoundingClientRect();
  if (size.width > width) placement.width = width - LEAST_MARGIN;
  if (size.height > height) placement.height = height - LEAST_MARGIN;
  if (size.width > width || size.height > height) this.render(placement);

  const box = element.getBoundingClientRect();
  // Coordinates are whole pixels, sizes need not be.
  const beyond = (distance: number): number | null => (distance >= 1 ? distance : null);
  const bleeds = {
    top: beyond(bounds.top - box.top),
    left: beyond(bounds.left - box.left),
    right: beyond(box.right - bounds.right),
    bottom: beyond(box.bottom - bounds.bottom),
  };
  placement.bleeds = Object.values(bleeds).some((bleed) => bleed !== null) ? bleeds : undefined;
  return placement;
}

/** Moves the element back inside, as far as it sticks out. */
export function nudge(this: Place, placement: PlacementObject): PlacementObject {
  const { bleeds, containerOffsetX, containerOffsetY } = placement;
  if (!bleeds) return placement;
  const nudges = { x: 0, y: 0, ...placement.nudges };
  const move = (axis: 'x' | 'y', bleed: number | null, margin: number, direction: 1 | -1): void => {
    if (bleed === null) return;
    const distance = direction * Math.ceil(bleed + Math.abs(margin));
    placement.setCoordinate(axis, (placement[axis] ?? 0) + distance);
    nudges[axis] += distance;
  };
  move('x', bleeds.right, containerOffsetX, -1);
  move('x', bleeds.left, containerOffsetX, 1);
  move('y', bleeds.bottom, containerOffsetY, -1);
  move('y', bleeds.top, containerOffsetY, 1);
  placement.nudges = nudges;
  placement.wasNudged = true;
  placement.bleeds = undefined;
  return placement;
}
