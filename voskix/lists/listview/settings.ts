import type { AutomationAttributes } from '../../core/attributes';
import type { ListFilterSettings } from '../../fields/listfilter/ListFilter';
import type { PagerSettings, PagingInfo } from '../../navigation/pager/Pager';
import type { EmptyMessageSettings } from '../emptymessage/EmptyMessage';

/** A record of the list. Only the template knows its fields. */
export type ListRecord = object;
export type ListResponse = (records: ListRecord[], info?: PagingInfo | string) => void;

export interface ListViewSettings {
  /** The records, or the global name under which the page holds them. */
  dataset: ListRecord[] | string;
  /** A template with a section "dataset", the element that holds one, or that element's id. */
  template: string | JQuery | HTMLElement | null;
  /** The name of the list for screen readers. */
  description: string | null;
  paging: boolean;
  pagesize: number;
  searchable: boolean;
  /** Marks the search term in the rows. */
  highlight: boolean;
  /** In the mode "mixed" the box selects a row, and the rest of the row activates it. */
  selectable: false | 'false' | 'single' | 'multiple' | 'mixed';
  selectOnFocus: boolean;
  showCheckboxes: boolean;
  hoverable: boolean | 'false';
  emptyMessage: Partial<EmptyMessageSettings> | null;
  /** A function that answers with a page of records, the address of a JSON list, or the records. */
  source: ((info: PagingInfo, respond: ListResponse) => void) | string | ListRecord[] | null;
  forceToRenderOnEmptyDs: boolean;
  /** A click on the activated row leaves it activated. */
  disableItemDeactivation: boolean;
  allowDeselect: boolean;
  showPageSizeSelector: boolean;
  listFilterSettings: Partial<ListFilterSettings> | null;
  pagerSettings: Partial<PagerSettings>;
  searchTermMinSize: number;
  /** Starts the controls in the rows after each drawing. */
  initializeContents: boolean;
  attributes: AutomationAttributes;
  /** False keeps the automation attributes that an element has already. */
  attributesOverride: boolean | null;
}

export const LISTVIEW_DEFAULTS: ListViewSettings = {
  dataset: [],
  template: null,
  description: null,
  paging: false,
  pagesize: 10,
  searchable: false,
  highlight: true,
  selectable: 'single',
  selectOnFocus: true,
  showCheckboxes: true,
  hoverable: true,
  emptyMessage: null,
  source: null,
  forceToRenderOnEmptyDs: false,
  disableItemDeactivation: false,
  allowDeselect: true,
  showPageSizeSelector: false,
  listFilterSettings: null,
  pagerSettings: { showFirstButton: false, showLastButton: false },
  searchTermMinSize: 1,
  initializeContents: false,
  attributes: null,
  attributesOverride: null,
};
