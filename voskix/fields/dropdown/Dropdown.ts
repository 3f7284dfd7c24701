import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { keepFocus } from '../../core/keepFocus';
import { isForField } from '../../core/labelsOf';
import { equals } from '../../core/objects';
import type { Given } from '../../core/settings';
import type { VirtualScroll } from '../../motion/virtualscroll/VirtualScroll';
import type { Tooltip } from '../../overlays/tooltip/Tooltip';
import { ListFilter } from '../listfilter/ListFilter';
import type { TagList } from '../taglist/TagList';
import './Dropdown.css';
import * as display from './display';
import * as field from './field';
import * as highlight from './highlight';
import type { UndrawnRows } from './items';
import * as keys from './keys';
import * as list from './list';
import * as icons from './listIcons';
import * as opening from './opening';
import * as position from './position';
import * as rows from './rows';
import * as search from './search';
import * as selection from './selection';
import {
  completed,
  DROPDOWN_DEFAULTS,
  type DropdownSettings,
  type SourceEntry,
  withAttributes,
} from './settings';
import * as source from './source';
import * as tags from './tags';
import * as typeAhead from './typeAhead';

export { DROPDOWN_DEFAULTS, type DropdownSettings, moveSelectedOpts, reloadSourceStyles } from './settings';

/**
 * A field with a searchable list, in place of a `select`. The `select` stays in the page, hidden: it holds the
 * options and the value, and all events are raised on it.
 *
 *     select ◄── selection ◄── keys, clicks        field, display, tags: what shows while closed
 *        ▲  └──► list of rows ◄── search           opening, position:    the floating list
 *     source ◄─────────────────────┘
 */
@control('dropdown', DROPDOWN_DEFAULTS, { selector: 'select.dropdown:not(.multiselect)' })
export class Dropdown extends Control<DropdownSettings> {
  // ---- The field
  wrapper = $();
  /** Whether the wrapper stood in the markup. */
  isWrapped = false;
  /** The field that is seen and focused. */
  pseudoElem = $();
  trigger = $();
  icon = $();
  label = $();
  inlineLabel = $();
  inlineLabelText = $();
  isInlineLabel = false;
  /** Names the field in place of its label. */
  labelText?: string;
  isHidden = false;
  isInGrid = false;
  isShortField = false;
  /** The element that was pressed last. */
  dropdownParent?: JQuery;
  placeholder?: { text: string; elem: JQuery };
  tagListAPI?: TagList;
  tooltipApi?: Tooltip;
  listIcon: icons.ListIcons = { hasIcons: false, items: [], idx: -1 };
  /** The options that the closed field shows as chosen. */
  shownOptions: readonly HTMLOptionElement[] = [];
  /** The value that was chosen last. */
  previousActiveDescendant?: string;

  /** Hears what the page makes of the options without a word. */
  private readonly optionWrites = new MutationObserver(() => this.followOptions());

  // ---- The list, which exists only while it is open
  list?: JQuery;
  listUl?: JQuery;
  searchInput?: JQuery;
  virtualScrollElem?: JQuery;
  virtualScroller?: VirtualScroll;
  parentScrollableArea?: JQuery;
  /** The options of the list, without those that were moved to its top. */
  opts = $<HTMLOptionElement>();
  rows: rows.Row[] = [];
  undrawn?: UndrawnRows;
  highlighted?: rows.Row;
  hasTooltips = false;
  currentlyScrolledPos?: number;
  /** Where the field stood in the window when the list was placed. */
  placedAt?: DOMRect;
  /** Ends the wait for the field to go out of sight. */
  endWatch?: () => void;

  // ---- Typing
  listfilter = new ListFilter({ searchableTextCallback: (row: rows.Row) => row.text });
  filterTerm = '';
  /** The term that is marked in the rows. */
  markedTerm = '';
  filteredItems?: JQuery;
  /** Cancels the search or jump that waits for a pause in the typing. */
  timer?: () => void;
  /** Whether Space belongs to the search text. */
  searchKeyMode = false;
  /** Whether an arrow key has moved the highlight since the last typed character. */
  keydownFlag = false;
  isFiltering = false;
  /** The places of the options that a prefix has jumped to. */
  searchMatches = new Map<string, number[]>();

  // ---- The source
  dataset: readonly SourceEntry[] = [];
  hasSourceAnswered = false;
  isSourcePending = false;
  /** Whether the user or the page has chosen or cleared the value. Until then an entry counts that the source marks. */
  hasChosen = false;
  /** The option that is selected though nobody has chosen it: a browser takes the first one by itself. */
  standing?: HTMLOptionElement;
  /** A code that was set before its option was there, and the options that were selected and offered last. */
  awaited?: {
    readonly code: unknown;
    standing: readonly HTMLOptionElement[];
    offered: readonly HTMLOptionElement[];
  };

  getDataAttributes = field.getDataAttributes;
  setInitial = field.setInitial;
  setWidth = field.setWidth;
  enable = field.enable;
  disable = field.disable;
  readonly = field.readonly;

  setDisplayedValues = display.setDisplayedValues;
  getOptionText = display.getOptionText;
  setPlaceholder = display.setPlaceholder;
  renderPseudoElemLabel = display.renderPseudoElemLabel;
  setBadge = display.setBadge;
  toggleTooltip = display.toggleTooltip;

  renderTagList = tags.renderTagList;
  toTagData = tags.toTagData;
  scrollTagList = tags.scrollTagList;

  setListIcon = icons.setListIcon;
  setItemIcon = icons.setItemIcon;
  setItemIconOverColor = icons.setItemIconOverColor;
  updateItemIcon = icons.updateItemIcon;

  updateList = list.updateList;
  buildLiOption = rows.buildLiOption;
  buildLiHeader = rows.buildLiHeader;
  renderListItem = rows.renderListItem;

  open = opening.open;
  closeList = opening.closeList;
  activate = opening.activate;
  position = position.position;
  setListWidth = position.setListWidth;
  shrinkTop = position.shrinkTop;

  handleSearchEvents = search.handleSearchEvents;
  getSearchRegex = search.getSearchRegex;
  filterList = search.filterList;
  resetList = search.resetList;
  highlightSearchTerm = search.highlightSearchTerm;

  highlightOption = highlight.highlightOption;
  unhighlightOptions = highlight.unhighlightOptions;
  scrollToOption = highlight.scrollToOption;
  scrollLock = highlight.scrollLock;
  scrollRelease = highlight.scrollRelease;

  handlePseudoElemKeydown = keys.handlePseudoElemKeydown;
  handleKeyDown = keys.handleKeyDown;
  ignoreKeys = keys.ignoreKeys;
  isControl = keys.isControl;

  handleAutoComplete = typeAhead.handleAutoComplete;
  inputTimer = typeAhead.inputTimer;
  firstOptionStartingWith = typeAhead.firstOptionStartingWith;
  selectStartsWith = typeAhead.selectStartsWith;
  highlightStartsWith = typeAhead.highlightStartsWith;

  selectListItem = selection.selectListItem;
  correctValue = rows.correctValue;
  selectOption = selection.selectOption;
  selectAll = selection.selectAll;
  selectBlank = selection.selectBlank;
  select = selection.select;
  deselect = selection.deselect;
  deselectAll = selection.deselectAll;

  callSource = source.callSource;
  setCode = source.setCode;

  get options(): HTMLOptionElement[] {
    return [...(this.element[0]?.querySelectorAll('option') ?? [])];
  }
  get selectedOptions(): HTMLOptionElement[] {
    return [...(this.element[0]?.querySelectorAll<HTMLOptionElement>('option:checked') ?? [])];
  }
  get selectedValues(): string[] {
    return this.selectedOptions.map((option) => option.value);
  }
  /** Whether an option has a badge. */
  get badges(): boolean {
    return Boolean(this.element[0]?.querySelector('[data-badge]'));
  }
  get widthTargetEnabled(): boolean {
    return position.widthTargetOf(this).length > 0;
  }
  get isFocused(): boolean {
    return [this.wrapper[0], this.list?.[0]].some((part) => part?.contains(document.activeElement));
  }
  isOpen(): boolean {
    return this.pseudoElem.hasClass('is-open');
  }
  override get isInUse(): boolean {
    return this.isOpen();
  }
  isListClosable(): boolean {
    return this.isOpen();
  }
  isDisabled(): boolean {
    return this.element.is(':disabled');
  }
  isReadonly(): boolean {
    return this.pseudoElem.hasClass('is-readonly');
  }
  /** Whether a busy indicator blocks the `select`. A source that is slow does not lock the keys. */
  isLoading(): boolean {
    return this.element.is('.is-loading.is-blocked');
  }
  isMobile(): boolean {
    return Environment.devicespecs.isMobile;
  }
  toggle(): void {
    if (this.isOpen()) this.closeList('cancel');
    else this.open();
  }
  close(): void {
    this.closeList('cancel');
  }

  override settle(settings: DropdownSettings, given: Given<DropdownSettings>): DropdownSettings {
    const before: DropdownSettings | undefined = this.settings;
    if (before && given.source !== undefined && given.source !== before.source)
      this.hasSourceAnswered = false;
    // The source and its arguments belong to the caller: they are taken whole, not merged.
    const { source = settings.source, sourceArguments = before?.sourceArguments } = given;
    const merged = { ...settings, source } as DropdownSettings;
    if (sourceArguments) merged.sourceArguments = sourceArguments;
    return completed(before ? merged : withAttributes(merged, this.element), this.element);
  }

  override build(): void {
    field.buildField(this);
    this.undo(() => opening.removeList(this));
    this.undo(() => source.dropRequest(this));
    this.drawFromSelect();
    this.setInitial();
    this.setWidth();
    this.after(0, () => this.toggleTooltip());
    this.ask('rendered');
  }
  private drawFromSelect(): void {
    this.optionWrites.takeRecords();
    source.takeAwaitedCode(this);
    field.applySettings(this);
    selection.noteStanding(this);
    this.listfilter.updated({ filterMode: this.settings.filterMode });
    this.setListIcon();
    this.setDisplayedValues();
  }

  override handleEvents(): void {
    const { pseudoElem } = this;
    // A tag that was dismissed has left the field when its event arrives here.
    const isOnTag = ({ target }: JQuery.TriggeredEvent): boolean =>
      $(target).closest('.tag').length > 0 || !pseudoElem[0]?.contains(target);
    this.on('activated', () => void this.label.trigger('click'));
    this.on('updated', (event) => event.stopPropagation());
    // The page may have chosen, as from a record. A word that is being typed was not meant for that one.
    this.on('input change', () => {
      if (!this.isOpen()) this.closeList();
      selection.noteStanding(this);
      if (equals(this.selectedOptions, this.shownOptions)) return;
      selection.drawChoice(this);
      this.toggleTooltip();
    });
    this.on('openlist', () => this.toggle());
    this.whenLocked(this.element, () => field.followState(this));
    for (const select of this.element)
      this.own(this.optionWrites).observe(select, { characterData: true, childList: true, subtree: true });
    this.restoreAtReset(this.selectedValues, (first) => {
      this.hasChosen = false;
      this.standing = this.awaited = undefined;
      // The browser takes what stood there at the source's answer for the first choice.
      if (this.hasSourceAnswered)
        for (const option of this.options) option.defaultSelected = first.includes(option.value);
      const { multiple, source } = this.settings;
      if (source && !multiple && !first.length) selection.stayUnchosen(this);
      this.after(0, () => void this.ask('updated'));
    });
    this.listen(this.label.add(this.inlineLabel), 'click', (event) => {
      if (!this.isDisabled() && isForField(event)) pseudoElem.trigger('focus');
    });

    this.listen(pseudoElem, 'keydown', (event) => isOnTag(event) || this.handlePseudoElemKeydown(event));
    this.listen(pseudoElem, 'click touchstart', (event) => {
      if (!(event.ctrlKey && event.shiftKey)) event.stopPropagation();
      this.dropdownParent = $(event.target);
      // A finger that lands on the field may only want to scroll: a tap opens by its click.
      if (event.type === 'touchstart' || isOnTag(event)) return;
      event.preventDefault(); // a label around the field would take the focus back
      this.toggle();
    });
    this.listen(pseudoElem, 'mouseup touchend', (event) => {
      if (event.button === 2) event.stopPropagation();
    });
    this.listen(pseudoElem, 'focusout', () => {
      this.scrollTagList();
      if (this.isOpen()) return;
      if (!this.isInGrid) {
        keys.chooseByWord(this);
        this.closeList();
      }
      // The field may show another record next, in which the same letters mean the same option.
      this.searchMatches = new Map();
    });
  }

  /** Takes over what the page has made of the options without a word. A list that the user has open stays open. */
  private followOptions(): void {
    if (this.settings.source) return; // its answer is drawn as it comes
    const former = this.highlighted?.option;
    const returnFocus = keepFocus();
    this.drawFromSelect();
    returnFocus(); // the tags are new
    this.toggleTooltip();
    if (!this.list) return;
    const scroller = highlight.scrollerOf(this);
    const scrollTop = scroller?.scrollTop;
    this.updateList(this.filterTerm);
    // The page may have written the same options anew.
    const same = this.options.find((each) =>
      former?.isConnected ? each === former : each.value === former?.value,
    );
    if (same) this.highlightOption($(same));
    if (!scroller || !scrollTop) return;
    this.undrawn?.draw();
    scroller.scrollTop = scrollTop;
  }

  /** Reads the `select` again. The field stays the same element: it keeps the focus and what a validator put on it. */
  override updated(given?: Given<DropdownSettings>): this {
    if (!this.isStartedAgain) this.closeList('cancel');
    const sourceBefore = this.settings.source;
    this.merge(given);
    if (!equals(sourceBefore, this.settings.source)) source.forgetSource(this);
    this.drawFromSelect();
    this.toggleTooltip();
    this.raise('has-updated');
    return this;
  }
  /** Leaves the `select` and its label without any handler, and the `select` without its style attribute. */
  override destroy(): void {
    this.closeList('cancel');
    super.destroy();
    this.placeholder = undefined;
    this.listfilter.destroy();
    this.element.removeAttr('style').add(this.label).off();
  }
}
