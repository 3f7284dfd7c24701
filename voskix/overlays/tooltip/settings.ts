import type { AutomationAttributes } from '../../core/attributes';
import type { PlacementRequest, Side } from '../../motion/place/PlacementObject';
import type { Tooltip } from './Tooltip';

export const TOOLTIP_TRIGGER_METHODS = ['hover', 'immediate', 'click', 'focus'] as const;

/** Markup, the key of a text, "#" and an element's id, a function that gives markup, or the elements of a popover. */
export type TooltipContent = string | JQuery | ((this: HTMLElement) => unknown);
/** Is asked before each showing. It answers with the content, with true for the present one, or false for none. */
export type BeforeShow = (respond: (answer: boolean | string | JQuery) => void, trigger: JQuery) => void;

export interface TooltipSettings {
  content: TooltipContent | null;
  /** The margins that the popup keeps from its container's edges when it is nudged back inside. */
  offset: { top: number; left: number };
  placement: Side;
  /** One of `TOOLTIP_TRIGGER_METHODS`. With any other, only `show` shows the popup. */
  trigger: (typeof TOOLTIP_TRIGGER_METHODS)[number] | (string & {});
  showOnKeyboardFocus: boolean;
  /** A tooltip's content, or the markup of a popover's title bar. */
  title: string | null;
  beforeShow: BeforeShow | string | null;
  popover: boolean | null;
  closebutton: boolean | null;
  /** The tooltip shows a field's error: it stays until a key or a click on it. */
  isError: boolean;
  isErrorColor: boolean;
  /** "#" and the id of the popup to use in place of the shared one. */
  tooltipElement: string | null;
  /** The element that the popup points at, and with `attachToBody` stands in. */
  parentElement: JQuery | null;
  /** Whether the popup stays open until a forced `hide`. */
  keepOpen: boolean;
  /** The popup is placed but stays hidden, until the caller reveals it. */
  isRangeDatepicker: boolean;
  extraClass: string | null;
  placementOpts: PlacementRequest;
  maxWidth: number | string | null;
  /** Starts the controls that stand in a popover's content. */
  initializeContent: boolean;
  headerClass: string | null;
  /** The wait before hover or focus show the popup, in tenths of a frame; and before it can be dismissed, in ms. */
  delay: number;
  onHidden: ((hidden: { api: Tooltip; elem: JQuery }) => void) | null;
  /** False puts the popup right after the trigger. */
  attachToBody: boolean;
  attributes: AutomationAttributes;
}

export const TOOLTIP_DEFAULTS: TooltipSettings = {
  content: null,
  offset: { top: 10, left: 10 },
  placement: 'top',
  trigger: 'hover',
  showOnKeyboardFocus: true,
  title: null,
  beforeShow: null,
  popover: null,
  closebutton: null,
  isError: false,
  isErrorColor: false,
  tooltipElement: null,
  parentElement: null,
  keepOpen: false,
  isRangeDatepicker: false,
  extraClass: null,
  placementOpts: {},
  maxWidth: null,
  initializeContent: true,
  headerClass: null,
  delay: 500,
  onHidden: null,
  attachToBody: true,
  attributes: null,
};
