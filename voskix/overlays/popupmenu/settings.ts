import type { AutomationAttributes } from '../../core/attributes';
import type { PlacementRequest } from '../../motion/place/PlacementObject';
import type { PopupMenu } from './PopupMenu';

/** What a menu reads of the event that opens it: the place of a mouse or a finger, and what lies there. */
export interface PointerPlace {
  readonly target?: unknown;
  readonly pageX?: number;
  readonly pageY?: number;
  readonly clientX?: number;
  readonly clientY?: number;
  readonly changedTouches?: ArrayLike<{ readonly pageX: number; readonly pageY: number }>;
}

interface SourceContext {
  /** The trigger. */
  element: JQuery;
  isSubmenu: boolean;
  /** The list to fill, when it is not the menu's own. */
  contextElement?: JQuery;
}
/** Fills a list before it opens. It answers with the items, now or later, or with false to keep the list closed. */
export type MenuSource = (
  respond: (content: string | JQuery | Element | false) => boolean,
  context: SourceContext,
) => void;

export interface PopupMenuSettings {
  /** The list, its wrapper, or its id. Without it, the one that follows the trigger. */
  menu: string | JQuery | HTMLElement | null;
  /** The list's id, which also becomes the control's. */
  menuId: string | null;
  /** The items that stay when the source refills the list. */
  predefined: JQuery | readonly HTMLElement[] | null;
  /** Whether a menu moved by `attachToBody` leaves a copy of its list for the next trigger. */
  duplicateMenu: boolean;
  attachToBody: boolean;
  attributes: AutomationAttributes;
  /** Makes the list a listbox of options. */
  ariaListbox: boolean;
  cssClass: string | null;
  /** Whether the menu has an arrow. Null gives one to menu buttons and to the buttons of toolbars. */
  showArrow: boolean | null;
  /** Makes the trigger as wide as the widest item. */
  stretchToWidestMenuItem: boolean;
  /** An "immediate" menu opens when it is made, and is destroyed when it closes. */
  trigger: 'click' | 'rightClick' | 'immediate';
  /** Hovering an item highlights it. */
  mouseFocus: boolean;
  /** Activating an item triggers "selected". */
  triggerSelect: boolean;
  placementOpts: PlacementRequest;
  /** The event at whose place an "immediate" menu opens. */
  eventObj: PointerPlace | null;
  offset: { x: number; y: number };
  beforeOpen: MenuSource | string | null;
  /** Highlights an item when the menu opens. */
  autoFocus: boolean;
  /** Gives the focus back at closing: to the trigger, or as a function decides. */
  returnFocus: boolean | ((menu: PopupMenu, parts: { triggerElement: JQuery; menuElement: JQuery }) => void);
  /** Takes the list out of the page at `destroy`. */
  removeOnDestroy: boolean;
}

export const POPUPMENU_DEFAULTS: PopupMenuSettings = {
  menu: null,
  menuId: null,
  predefined: null,
  duplicateMenu: false,
  attachToBody: false,
  attributes: null,
  ariaListbox: false,
  cssClass: null,
  showArrow: null,
  stretchToWidestMenuItem: false,
  trigger: 'click',
  mouseFocus: true,
  triggerSelect: true,
  placementOpts: { containerOffsetX: 10, containerOffsetY: 10 },
  eventObj: null,
  offset: { x: 0, y: 0 },
  beforeOpen: null,
  autoFocus: true,
  returnFocus: true,
  removeOnDestroy: false,
};
