import type { AutomationAttributes } from '../../core/attributes';
import { type Entry, HANDLE, ITEM_ATTRIBUTES } from '../listbuilder/entries';

export const LIST_NAMES = ['available', 'selected', 'additional'] as const;
export type ListName = (typeof LIST_NAMES)[number];

export interface SwapEntry extends Entry {
  /** Unique within the swap list. An entry without one is given one. */
  id?: string | number;
}

/** Each list has its entries under its name; without them, the items in its markup serve. */
export interface SwapListSettings extends Record<ListName, SwapEntry[] | null> {
  /** Makes each list searchable whose container holds a search field. */
  searchable: boolean | 'true';
  availableClass: string;
  selectedClass: string;
  additionalClass: string;
  availableBtn: string;
  selectedBtnLeft: string;
  selectedBtnRight: string;
  additionalBtn: string;
  /** The lists that take part in moves. */
  draggable: Record<ListName, boolean>;
  /** The lists that keep their items, of which copies move out. */
  keepInList: Record<ListName, boolean>;
  attributes: AutomationAttributes;
  /** False keeps the automation attributes that an element has already. */
  attributesOverride: boolean;
  template: string;
  /** The last three are written at the start. The template shows how many items are dragged. */
  numOfSelectionsClass?: string;
  itemContentClass?: string;
  itemContentTempl?: JQuery;
}

export const CONTENT_CLASS = 'swaplist-item-content';
export const SWAPLIST_DEFAULTS: SwapListSettings = {
  searchable: false,
  available: null,
  selected: null,
  additional: null,
  availableClass: '.available',
  selectedClass: '.selected',
  additionalClass: '.full-access',
  availableBtn: '.btn-moveto-selected',
  selectedBtnLeft: '.btn-moveto-left',
  selectedBtnRight: '.btn-moveto-right',
  additionalBtn: '.btn-moveto-selected',
  draggable: { available: true, selected: true, additional: true },
  keepInList: { available: false, selected: false, additional: false },
  attributes: null,
  attributesOverride: true,
  template:
    `<ul data-swap-handle=".handle">{{#dataset}}{{#text}}<li data-id="{{id}}"${ITEM_ATTRIBUTES}>` +
    `${HANDLE}<div class="${CONTENT_CLASS}"><p>{{text}}</p></div></li>{{/text}}{{/dataset}}</ul>`,
};
