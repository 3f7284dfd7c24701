import type { AutomationAttributes } from '../../core/attributes';
import { Environment } from '../../core/Environment';
import type { FilterMode } from '../listfilter/ListFilter';
import type { Tag, TagSettings } from '../tag/Tag';

export const moveSelectedOpts = ['none', 'all', 'group'] as const;
export const reloadSourceStyles = ['none', 'open', 'typeahead'] as const;
type MoveSelected = (typeof moveSelectedOpts)[number];

export interface OptionRecord {
  value?: unknown;
  id?: unknown;
  /** The option's text; without it the value shows. */
  label?: unknown;
  selected?: boolean;
  disabled?: boolean;
  /** Makes the record a group of this name, which holds `options`. */
  group?: string;
  options?: readonly SourceEntry[];
}
export type SourceEntry = string | number | OptionRecord;
/** Takes a source's entries. With the flag they become the `dataset` only, and the options stay. */
export type SourceAnswer = (entries: readonly SourceEntry[], keepsOptions?: boolean) => void;
type SourceFunction = (answer: SourceAnswer, term: string, sourceArguments: never) => unknown;

export interface DropdownSettings {
  closeOnSelect: boolean;
  /** Further classes of the field and the list. */
  cssClass?: string | null;
  dropdownIcon: string;
  /** Puts a `div.dropdown-list-wrapper` around the listbox. */
  extraListWrapper: boolean;
  filterMode: FilterMode;
  /** Draws only the options in view: without headers, and one line each. */
  virtualScroll: boolean;
  maxSelected?: number | null;
  /** Where chosen options stand: in their place, first of all, or first in their group. True is "all". */
  moveSelected: MoveSelected | boolean;
  /** The older name of `moveSelected`. */
  moveSelectedToTop?: MoveSelected | boolean | null;
  multiple: boolean;
  /** Makes typed letters jump to an option instead of filtering. Phones and tablets always do that. */
  noSearch: boolean;
  showEmptyGroupHeaders: boolean;
  showSelectAll: boolean;
  showTags: boolean;
  /** Opens the list below the field instead of over it. */
  showSearchUnderSelected: boolean;
  /** Where the options come from: a function, the entries themselves, or an address that answers with JSON. */
  source?: SourceFunction | readonly SourceEntry[] | OptionRecord | string | null;
  sourceArguments: object;
  /** When the source is asked again: never, at each opening, or also at each search. */
  reload: (typeof reloadSourceStyles)[number];
  /** The older way to say `reload: 'open'`. */
  reloadSourceOnOpen?: boolean;
  /** Whether the dropdown may have nothing chosen. */
  empty: boolean;
  /** The milliseconds between the last typed key and the search or jump. */
  delay: number;
  maxWidth?: number | string | null;
  /** The open list's offset: `x` pixels to the left of the field. */
  placementOpts?: { x?: number } | null;
  /** Hears each key first; false drops it. */
  onKeyDown?: ((event: JQuery.TriggeredEvent) => unknown) | null;
  tagSettings: Partial<TagSettings>;
  /** The height in pixels from which the tags scroll. What is no number sets no limit. */
  tagListMaxHeight: number | string | null;
  allTextString?: string | null;
  selectedTextString?: string | null;
  selectAllFilterOnly: boolean;
  /** Selects the element that holds the open list. */
  appendTo: string;
  attributes?: AutomationAttributes;
  width?: number | string | null;
  /** Selects an element along which the list opens, and whose width it takes. */
  widthTarget?: string | null;
  dismissHandler?: (tag: Tag) => unknown;
  clickHandler?: (tag: Tag) => unknown;
}

export const DROPDOWN_DEFAULTS: DropdownSettings = {
  closeOnSelect: true,
  cssClass: null,
  dropdownIcon: 'dropdown',
  extraListWrapper: false,
  filterMode: 'contains',
  virtualScroll: false,
  maxSelected: undefined,
  moveSelected: 'none',
  moveSelectedToTop: undefined,
  multiple: false,
  noSearch: false,
  showEmptyGroupHeaders: false,
  showSelectAll: false,
  showTags: false,
  showSearchUnderSelected: false,
  source: undefined,
  sourceArguments: {},
  reload: 'none',
  empty: false,
  delay: 300,
  maxWidth: null,
  placementOpts: null,
  onKeyDown: null,
  tagSettings: {},
  tagListMaxHeight: 120,
  allTextString: null,
  selectedTextString: null,
  selectAllFilterOnly: true,
  appendTo: '[role="main"]',
  attributes: null,
  width: undefined,
  widthTarget: undefined,
};

/** The settings with what the attributes of the `select` say. They count once, when the dropdown starts. */
export function withAttributes(given: DropdownSettings, select: JQuery): DropdownSettings {
  const source = select.attr('data-source');
  const maxSelected = Number.parseInt(select.attr('data-maxselected') ?? '', 10);
  return {
    ...given,
    multiple: given.multiple || select.is('[multiple]'),
    source: source && source !== 'source' ? source : given.source,
    maxSelected: Number.isNaN(maxSelected) ? given.maxSelected : maxSelected,
    closeOnSelect: given.closeOnSelect || select.attr('data-close-on-select') === 'true',
    noSearch: given.noSearch || select.attr('data-no-search') === 'true',
  };
}

/** The settings with older names replaced, and with what follows from the device and from other settings. */
export function completed(
  { reloadSourceOnOpen, ...given }: DropdownSettings,
  select: JQuery,
): DropdownSettings {
  const move = String(select.attr('data-move-selected') ?? given.moveSelectedToTop ?? given.moveSelected);
  return {
    ...given,
    noSearch: given.noSearch || ['ios', 'android'].includes(Environment.os.name),
    showSearchUnderSelected: given.showSearchUnderSelected || given.showTags,
    moveSelected: move === 'true' ? 'all' : (moveSelectedOpts.find((each) => each === move) ?? 'none'),
    reload: reloadSourceOnOpen ? 'open' : given.reload,
  };
}
