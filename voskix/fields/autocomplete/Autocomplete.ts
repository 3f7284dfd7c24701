import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { hasNoFocus } from '../../core/focus';
import type { Given } from '../../core/settings';
import { ListFilter } from '../listfilter/ListFilter';
import './Autocomplete.css';
import * as choosing from './choosing';
import * as list from './list';
import { AUTOCOMPLETE_DEFAULTS, type AutocompleteSettings, type Candidate } from './settings';
import { dropRequests, getDataFromSource } from './source';

export * from './settings';

/** Creates or updates. A text that stands in the element's data in place of the control is the source. */
function plugin(element: HTMLElement, given?: Given<AutocompleteSettings>): void {
  const stored: unknown = $.data(element, 'autocomplete');
  if (stored instanceof Autocomplete) stored.updated(given);
  else if (typeof stored === 'string' && stored && stored !== 'source')
    new Autocomplete(element, { ...given, source: stored });
  else new Autocomplete(element, given);
}

/**
 * A text field that offers the matches of what is typed.
 *
 *     input ─► pause ─► "requeststart" ─► source ─► "requestend" ─► filter ─► "populated", "listopen" ─► "selected"
 */
@control('autocomplete', AUTOCOMPLETE_DEFAULTS, {
  plugin,
  selector: 'input.autocomplete:not(.searchfield), input[data-autocomplete]:not(.searchfield)',
})
export class Autocomplete extends Control<AutocompleteSettings> {
  /** The list of results, from the first opening until it closes. */
  list?: JQuery;
  readonly listFilter = new ListFilter();
  currentDataSet: readonly Candidate[] = [];
  /** The term whose answer is awaited or shown. */
  lastTerm?: string;
  /** What was typed, while the field shows a result in its place; and that result. */
  typed = '';
  shown?: string;
  /** The result that was written into the field last, until the browser tells of it. */
  untold?: string;
  /** True between "requeststart" and "requestend". */
  isAsking = false;
  /** Cancels the request that waits for a pause in the typing. */
  loadingTimeout?: () => void;
  tmpl = '';
  /** Keeps the next focus from selecting the field's text. */
  noSelect = false;
  previouslyOpened = false;
  /** The width of the items, where they are wider than the field. */
  maxWidth?: number;

  getDataFromSource = getDataFromSource;
  openList = list.openList;
  handleListResults = list.handleListResults;
  handleAfterListOpen = list.handleAfterListOpen;
  closeList = list.closeList;
  handleAutocompleteKeydown = choosing.handleAutocompleteKeydown;
  highlight = choosing.highlight;
  select = choosing.select;

  /** The menu that shows the list. */
  get popupmenu(): VoskControls['popupmenu'] | undefined {
    return controlOf(this.element, 'popupmenu');
  }
  get isFocused(): boolean {
    const around = this.element.data('clearable') ? this.element.parent() : this.element;
    return [around[0], this.list?.[0]].some((part) => part?.contains(document.activeElement));
  }
  /** Whether the page has blocked the field. Its own request doesn't keep anybody from typing on. */
  isLoading(): boolean {
    return !this.isAsking && this.element.is('.is-loading.is-blocked');
  }
  listIsOpen(): boolean {
    return Boolean(this.list?.hasClass('is-open'));
  }
  enable(): void {
    this.element.prop('disabled', false);
  }
  disable(): void {
    this.element.prop('disabled', true);
  }

  override settle(settings: AutocompleteSettings, given: Given<AutocompleteSettings>): AutocompleteSettings {
    // The source and its arguments belong to the caller: they are taken whole, not merged.
    const { source = settings.source, sourceArguments = settings.sourceArguments } = given;
    return { ...settings, source, sourceArguments } as AutocompleteSettings;
  }

  override build(): void {
    const address = this.element.attr('data-autocomplete');
    if (address && address !== 'source') {
      this.settings.source = address;
      this.element.removeAttr('data-autocomplete');
    }
    const { filterMode, caseSensitive, searchableTextCallback } = this.settings;
    this.listFilter.updated({ filterMode, caseSensitive, searchableTextCallback });
    this.addMarkup();
    this.undo(() => list.removeList(this));
    this.undo(() => dropRequests(this));
  }
  addMarkup(): void {
    this.setClass(this.element, 'autocomplete');
    this.setAttr(this.element, {
      role: 'combobox',
      autocomplete: 'off',
      'aria-autocomplete': 'list',
      'aria-expanded': false,
    });
    this.mark(this.element);
  }

  override handleEvents(): void {
    this.on('keydown', (event) => this.handleAutocompleteKeydown(event));
    this.on('input', (event) => this.handleAutocompleteInput(event));
    this.on('focus', () => this.handleAutocompleteFocus());
    this.on('change', ({ originalEvent }) => {
      if (originalEvent) this.untold = undefined;
    });
    this.on('focusout', () => {
      choosing.tellResult(this);
      this.checkActiveElement();
    });
    this.on('listopen', () => void this.handleAfterListOpen());
    this.on('resetfilter', () => this.resetFilters());
  }
  handleAutocompleteInput(event?: Pick<JQuery.Event, 'preventDefault'>): false | undefined {
    const outcome = this.getDataFromSource();
    if (!outcome) {
      event?.preventDefault();
      return false;
    }
    this.shown = undefined;
    // Enter must take what is typed now, not the result that was current before.
    if (this.list) choosing.markItem(this, $());
    outcome.done((term, found) => {
      const items = found as Candidate[];
      this.currentDataSet = items;
      // A late answer must not pull the focus back.
      if (this.element.is(':focus') || this.list?.has(document.activeElement as Element).length)
        this.openList(String(term), items);
    });
    // Results of an earlier term are none of this one's.
    outcome.fail((term) => {
      if (term === this.lastTerm) this.closeList();
    });
    return undefined;
  }
  handleAutocompleteFocus(): void {
    const [field] = this.element;
    if (!this.noSelect && field instanceof HTMLInputElement) field.select();
    this.noSelect = false;
  }
  checkActiveElement(): void {
    this.after(0, () => {
      const focused = $(document.activeElement ?? []);
      if (focused.closest(this.element.add(this.list ?? [])).length) return;
      // A tablet that puts its keyboard away takes the focus from the field. Its results are still to be tapped.
      const isKeyboardAway = Environment.features.touch && hasNoFocus();
      if (this.listIsOpen() && !isKeyboardAway) this.closeList();
      dropRequests(this);
      this.raise('safe-blur');
    });
  }
  resetFilters(): void {
    this.openList('', this.currentDataSet);
  }
}
