import type { AutocompleteSettings, ResultRecord, SourceFunction } from '../autocomplete/settings';
import type { SearchField } from './SearchField';

/** A field never collapses, or only on a phone, or whenever it loses the focus. */
export const SEARCHFIELD_COLLAPSE_MODES = [false, 'mobile', true] as const;
/** The least and the greatest width of an open field in a toolbar, in pixels. */
export const TOOLBARSEARCHFIELD_EXPAND_SIZE = 280;
export const MAX_TOOLBARSEARCHFIELD_EXPAND_SIZE = 450;

export type Category = string | { name?: string; id?: string; value?: string | number; checked?: boolean };

/** The settings of the autocomplete travel with those of the search field. */
export interface SearchFieldSettings extends Partial<AutocompleteSettings> {
  /** Answers a search, where there is no `source`. */
  resultsCallback?: SourceFunction | null;
  allResultsCallback?: ((record: ResultRecord) => unknown) | null;
  showAllResults: boolean;
  showGoButton: boolean;
  goButtonCopy?: string | null;
  /** Hears the go button, with the field's text and the chosen categories. */
  goButtonAction?: ((event: JQuery.TriggeredEvent, text: string, categories: JQuery) => unknown) | null;
  categories?: readonly Category[] | null;
  categoryMultiselect: boolean;
  showCategoryText: boolean;
  clearable: boolean;
  collapsible: (typeof SEARCHFIELD_COLLAPSE_MODES)[number];
  /** The width in pixels of a collapsed field that holds text. */
  collapseSize?: number | string | ((field: SearchField) => number) | null;
  /** Whether the Tab key reaches the clear button. */
  tabbable: boolean;
  autocompleteAttribute: string;
  /** A further button. Screen readers get its `text`. */
  button?: {
    icon: string;
    text?: string;
    click?: (event: JQuery.TriggeredEvent, text: string) => unknown;
  } | null;
  /** The field's text when it last lost the focus. */
  value?: string;
}

export const SEARCHFIELD_DEFAULTS: SearchFieldSettings = {
  resultsCallback: undefined,
  allResultsCallback: undefined,
  showAllResults: true,
  showGoButton: false,
  goButtonCopy: undefined,
  goButtonAction: undefined,
  categories: undefined,
  categoryMultiselect: false,
  showCategoryText: false,
  source: undefined,
  template: undefined,
  clearable: false,
  collapsible: false,
  collapseSize: undefined,
  tabbable: true,
  autocompleteAttribute: 'off',
};
