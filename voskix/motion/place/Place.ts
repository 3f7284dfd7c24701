import { Control, control } from '../../core/Control';
import { isInViewport } from '../../core/measure';
import { setArrowPosition } from './arrow';
import * as bleeds from './bleeds';
import * as flips from './flip';
import { PlacementObject, type PlacementRequest, type Position } from './PlacementObject';
import { shrink } from './shrink';

/** The settings of the plugin. Callers often hand one record to it and to `place`; it reads only these keys. */
export interface PlaceSettings extends Omit<PlacementRequest, 'callback' | 'placement'> {
  /** Whether only the window's edges count, not the container's. */
  bleedFromContainer: boolean;
  callback: ((placement: PlacementObject) => PlacementObject) | null;
  /** The side that remains when no other has room. */
  placement: Position;
  /** The strategy that a placement reports when it has given up. */
  strategy?: string;
}
export const DEFAULT_PLACE_SETTINGS: PlaceSettings = {
  bleedFromContainer: false,
  callback: null,
  placement: 'bottom',
};

/**
 * Puts a floating element beside another one, or anywhere in the page, and keeps it on the screen.
 *
 *     measure ─► beside the parent ─► does it stick out? ─► nudge, flip or shrink ─► "afterplace"
 *                                          ▲                        │
 *                                          └── for each strategy ───┘
 */
@control('place', DEFAULT_PLACE_SETTINGS)
export class Place extends Control<PlaceSettings> {
  private ownSize = { width: '', height: '' };

  getContainer = bleeds.getContainer;
  getBounds = bleeds.getBounds;
  checkBleeds = bleeds.checkBleeds;
  nudge = bleeds.nudge;
  flip = flips.flip;
  giveup = flips.giveup;
  clockwise = flips.clockwise;
  shrink = shrink;
  accountForScrolling = bleeds.accountForScrolling;
  isParentElementinViewport = isInViewport;
  setArrowPosition = setArrowPosition;

  override build(): void {
    const { width = '', height = '' } = this.element[0]?.style ?? {};
    this.ownSize = { width, height };
    this.element.addClass('placeable');
    this.undo(() => {
      this.clearOldStyles();
      this.element.removeClass('placeable').trigger('afterteardown');
    });
  }
  override handleEvents(): void {
    this.on('place', (_event, x: number, y: number) => this.place({ x, y }));
  }

  /** Gives the placement with its outcome, or the old left and top when nothing was placed. */
  place(request: PlacementObject | PlacementRequest): PlacementObject | [string, string] {
    const { left = '', top = '' } = this.element[0]?.style ?? {};
    if (!this.raise('beforeplace', [left, top])) return [left, top];
    const placement = request instanceof PlacementObject ? request : new PlacementObject(request);
    if (placement.x === undefined && placement.y === undefined) return [left, top];
    this.clearOldStyles();
    const stands = this.leavePage();
    const placed = placement.parent ? this.placeWithParent(placement) : this.placeWithCoords(placement);
    if (stands) {
      stands();
      this.render(placed);
    }
    this.raise('afterplace', placed);
    return placed;
  }

  /**
   * Takes an absolute element out of the page while its place is sought: where it is drawn first it may make the page wider,
   * and a phone then scrolls elsewhere. Gives the way back.
   */
  private leavePage(): (() => void) | undefined {
    const { element } = this;
    if (element.css('position') !== 'absolute') return undefined;
    const { position = '', width: ownWidth = '' } = element[0]?.style ?? {};
    const start = { left: 0, top: 0 }; // where nothing squeezes it
    const width = element.css(start).outerWidth() ?? 0;
    element.css('position', 'fixed');
    const isSqueezed = element.outerWidth() !== width;
    if (isSqueezed) element.outerWidth(width);
    return () => void element.css({ position, ...start, ...(isSqueezed && { width: ownWidth }) });
  }

  placeWithCoords(request: PlacementObject): PlacementObject {
    this.render(request);
    let placement = this.handlePlacementCallback(request);
    placement = this.correct(placement, 'nudge');
    return this.correct(placement, 'shrink');
  }

  placeWithParent(request: PlacementObject): PlacementObject {
    const parent = request.parent?.[0]?.getBoundingClientRect();
    if (request.useParentWidth) request.width = parent?.width;
    if (request.useParentHeight) request.height = parent?.height;
    this.element.css({ left: 0, top: 0 }); // where nothing squeezes it
    this.resize(request);
    let placement = this.placeBeside(request);
    for (const strategy of placement.strategies) placement = this.correct(placement, strategy);
    placement.element = this.element;
    return placement;
  }

  /** Applies one strategy, if the element sticks out. */
  private correct(request: PlacementObject, strategy: string): PlacementObject {
    let placement = this.checkBleeds(request);
    if (!placement.bleeds) return placement;
    if (strategy === 'nudge') placement = this.nudge(placement);
    if (strategy === 'flip') {
      placement = this.flip(placement);
      placement.setCoordinate('x', placement.originalx);
      placement.setCoordinate('y', placement.originaly);
      placement = this.placeBeside(placement);
    }
    if (strategy === 'shrink') placement = this.shrink(placement);
    if (strategy === 'shrink-x') placement = this.shrink(placement, 'x');
    if (strategy === 'shrink-y') placement = this.shrink(placement, 'y');
    this.render(placement);
    return placement;
  }

  /** Turns the distances from the parent into a place in the page. */
  private placeBeside(placement: PlacementObject): PlacementObject {
    const [element] = this.element;
    const [parent] = placement.parent ?? [];
    if (!element || !parent) return placement;
    const { width, height } = element.getBoundingClientRect();
    const box = parent.getBoundingClientRect();
    const { x = 0, y = 0, placement: side, parentXAlignment, parentYAlignment } = placement;
    const along = {
      left: box.left - x,
      center: box.left + (box.width - width) / 2 + x,
      right: box.right - width + x,
    }[parentXAlignment];
    const across = {
      top: box.top - y,
      center: box.top + (box.height - height) / 2 + y,
      bottom: box.bottom - height + y,
    }[parentYAlignment];
    const [left, top] = {
      top: [along, box.top - height - y],
      bottom: [along, box.bottom + y],
      left: [box.left - width - x, across],
      right: [box.right + x, across],
      center: [along, across],
    }[side] as [number, number];
    placement.setCoordinate('x', left + scrollX);
    placement.setCoordinate('y', top + scrollY);
    this.render(placement);
    return this.handlePlacementCallback(placement);
  }

  handlePlacementCallback(placement: PlacementObject): PlacementObject {
    placement.element = this.element;
    const changed = (placement.callback ?? this.settings.callback)?.(placement) ?? placement;
    this.render(changed);
    return changed;
  }

  render(placement: PlacementObject): void {
    this.resize(placement);
    const width = this.element.outerWidth() ?? 0;
    this.element.offset({ left: placement.x ?? 0, top: placement.y ?? 0 });
    // Near the edge of what it stands in, its text would wrap and change all that was measured.
    if ((this.element.outerWidth() ?? 0) < width) this.element.outerWidth(width);
  }
  private resize({ width, height }: PlacementObject): void {
    if (typeof width === 'string') this.element.css({ width });
    else if (width) this.element.outerWidth(width);
    if (typeof height === 'string') this.element.css({ height });
    else if (height) this.element.outerHeight(height);
  }
  clearOldStyles(): void {
    this.element.css({ left: '', top: '', ...this.ownSize });
  }
}
