import $ from 'jquery';
import { elementOf, type Target } from '../../core/elementOf';

export const LIST_DETAIL_EDGE_BLEED_BREAKPOINTS = ['phone', 'tablet'] as const;
export const LIST_DETAIL_SUPPORTED_LIST_TYPES = ['accordion', 'listview'] as const;
export type ListType = (typeof LIST_DETAIL_SUPPORTED_LIST_TYPES)[number];

/** An element, or a selector that is looked up in the whole page. */
type Reference = Target | string;

export interface ListDetailSettings {
  backElement: Reference;
  /** Lets the detail show at the edge of the list, and the back button lead to it. */
  edgeBleed: boolean;
  /** Below this breakpoint the list is disabled while the detail is shown. */
  edgeBleedBreakpoint: (typeof LIST_DETAIL_EDGE_BLEED_BREAKPOINTS)[number];
  /** The element of a list view or an accordion. */
  listElement: Reference;
  /** A click on this element shows the detail of the selected item. */
  listCloseElement: Reference;
  /** The button that hides and shows the sidebar. */
  toggleElement: Reference;
  detailElement: Reference;
}
export const LIST_DETAIL_DEFAULTS: ListDetailSettings = {
  backElement: undefined,
  edgeBleed: false,
  edgeBleedBreakpoint: 'phone',
  listElement: undefined,
  listCloseElement: undefined,
  toggleElement: undefined,
  detailElement: undefined,
};

export const findElement = (reference: Reference): HTMLElement | undefined =>
  elementOf(reference && typeof reference === 'string' ? $(document).find(reference) : reference);

/** The kind of list that an element holds; of two, the one that was made later. */
export function listTypeOf(element: HTMLElement | undefined): ListType | undefined {
  const isListType = (key: string): key is ListType =>
    LIST_DETAIL_SUPPORTED_LIST_TYPES.some((type) => type === key);
  return element && Object.keys($.data(element)).findLast(isListType);
}
