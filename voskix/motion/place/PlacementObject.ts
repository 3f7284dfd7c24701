export const PLACE_STRATEGIES = ['nudge', 'clockwise', 'flip', 'shrink', 'shrink-x', 'shrink-y'] as const;
export const PLACE_POSITIONS = ['top', 'left', 'right', 'bottom', 'center'] as const;
export const PLACE_X_ALIGNMENTS = ['left', 'center', 'right'] as const;
export const PLACE_Y_ALIGNMENTS = ['top', 'center', 'bottom'] as const;
/** The members of a request that a `PlacementObject` takes. */
export const PLACEMENT_OBJECT_SETTING_KEYS: readonly (keyof PlacementRequest)[] = [
  'x',
  'y',
  'container',
  'containerOffsetX',
  'containerOffsetY',
  'callback',
  'parent',
  'parentXAlignment',
  'parentYAlignment',
  'useParentWidth',
  'useParentHeight',
  'placement',
  'strategies',
];

export type Position = (typeof PLACE_POSITIONS)[number];
export type Side = Exclude<Position, 'center'>;
export type Bleeds = Readonly<Record<Side, number | null>>;
type Axis = 'x' | 'y';

/** A caller's request for a placement. Anything outside the lists counts as not given. */
export interface PlacementRequest {
  /** The distance from the parent, or without one the place in the page, in pixels. Both null leave the element be. */
  x?: number | string | null;
  y?: number | string | null;
  /** The container that the element should stay in. */
  container?: JQuery | null;
  containerOffsetX?: number | string | null;
  containerOffsetY?: number | string | null;
  /** Sees each computed position and may change it. */
  callback?: ((placement: PlacementObject) => PlacementObject) | null;
  /** The element beside which this one is placed. */
  parent?: JQuery | null;
  parentXAlignment?: string | null;
  parentYAlignment?: string | null;
  useParentWidth?: boolean | null;
  useParentHeight?: boolean | null;
  placement?: string | null;
  /** The strategies that are tried, in this order, while the element does not fit. */
  strategies?: readonly string[] | null;
}

const oneOf = <T extends string>(known: readonly T[], value: unknown, otherwise: T): T =>
  known.find((each) => each === value) ?? otherwise;
const filled = (collection: JQuery | null | undefined): JQuery | undefined =>
  collection?.jquery && collection.length ? collection : undefined;
const pixels = (value: unknown): number => Number.parseInt(String(value), 10) || 0;

/** One request, checked, which also carries the outcome. */
export class PlacementObject {
  x: number | undefined;
  y: number | undefined;
  /** The distances as first given: a flip begins from them again. */
  originalx: PlacementRequest['x'];
  originaly: PlacementRequest['y'];
  container: JQuery | undefined;
  containerOffsetX: number;
  containerOffsetY: number;
  callback: ((placement: PlacementObject) => PlacementObject) | undefined;
  parent: JQuery | undefined;
  parentXAlignment: (typeof PLACE_X_ALIGNMENTS)[number];
  parentYAlignment: (typeof PLACE_Y_ALIGNMENTS)[number];
  useParentWidth: boolean;
  useParentHeight: boolean;
  placement: Position;
  strategies: readonly string[];

  element?: JQuery;
  /** The size to give the element: pixels, or a text with "px" or "%". */
  width?: number | string;
  height?: number | string;
  bleeds?: Bleeds;
  nudges?: Record<Axis, number>;
  wasNudged = false;
  wasFlipped = false;
  attemptedFlips: Position[] = [];
  giveup = false;
  strategy?: string;

  constructor(request: PlacementRequest = {}) {
    const { x = 0, y = 0, callback, strategies } = request;
    this.originalx = x;
    this.originaly = y;
    if (x !== null) this.setCoordinate('x', x);
    if (y !== null) this.setCoordinate('y', y);
    this.container = filled(request.container);
    this.containerOffsetX = pixels(request.containerOffsetX);
    this.containerOffsetY = pixels(request.containerOffsetY);
    this.callback = typeof callback === 'function' ? callback : undefined;
    this.parent = filled(request.parent);
    this.parentXAlignment = oneOf(PLACE_X_ALIGNMENTS, request.parentXAlignment, 'center');
    this.parentYAlignment = oneOf(PLACE_Y_ALIGNMENTS, request.parentYAlignment, 'center');
    this.useParentWidth = request.useParentWidth === true;
    this.useParentHeight = request.useParentHeight === true;
    this.placement = oneOf(PLACE_POSITIONS, request.placement, 'bottom');
    this.strategies = Array.isArray(strategies) && strategies.length ? strategies : ['nudge'];
  }
  /** The nearest whole pixel; what is no number is 0. */
  setCoordinate(axis: Axis, value: unknown): void {
    this[axis] = Math.round(Number(value)) || 0;
  }
}
