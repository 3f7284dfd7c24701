/*
 * Holds the state and the set-up of a search input, while most of its behaviour comes from
 * functions of the neighbouring modules. They are assigned as fields and work on the instance
 * through this, so the flags and elements declared here are what they share. The constructor
 * adapts the settings to the toolbar, build creates the wrapper before the parts that go with it,
 * and setupEvents binds the handlers and does the first layout. From then on focus, blur and
 * breakpoint changes lead to expand, collapse or a new width.
 */
import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import type { Target } from '../../core/elementOf';
import type { Given } from '../../core/settings';
import { breakpoints } from '../../page/breakpoints';
import type { RenderLoopItem } from '../../page/renderLoop';
import type { Autocomplete } from '../autocomplete/Autocomplete';
import * as categories from './categories';
import * as collapse from './collapse';
import * as focus from './focus';
import * as parts from './parts';
import * as results from './results';
import './SearchField.css';
import { SEARCHFIELD_DEFAULTS, type SearchFieldSettings } from './settings';
import * as widths from './widths';

export * from './settings';

const toolbarOf = (field: Target): JQuery => $(field ?? []).closest('.toolbar, .flex-toolbar');

/** In a toolbar of the older kind, a field that gets any settings is clearable and collapses unless they object. */
function withToolbarDefaults(
  field: Target,
  given?: Given<SearchFieldSettings>,
): Given<SearchFieldSettings> | undefined {
  // Outside any toolbar the set is empty and is() gives false, so the settings come back as given.
  // Inside, {} becomes clearable and collapsible, while { collapsible: false } keeps its false,
  // since ?? replaces just null and undefined.
  if (!given || !toolbarOf(field).is(':not(.flex-toolbar)')) return given;
  return { ...given, clearable: given.clearable ?? true, collapsible: given.collapsible ?? true };
}

/**
 * A search input with results, categories and buttons. In a toolbar it can shrink to its icon.
 *
 *     collapsed ─► focus ─► expanding ─► expanded ─► the focus leaves all its parts ─► collapsing ─► collapsed
 */
@control('searchfield', SEARCHFIELD_DEFAULTS, {
  aliases: ['toolbarsearchfield'],
  selector: 'input.searchfield',
})
export class SearchField extends Control<SearchFieldSettings> {
  /** The namespace of the handlers. */
  readonly id = this.uid;
  /** The element around the field. It stays when the control is destroyed. */
  wrapper = $();
  autocomplete?: Autocomplete;
  categoryButton = $();
  /** The list of categories. */
  list = $();
  goButton = $();
  customButton = $();
  xButton = $();
  collapseButton = $();
  moreLink = $();
  noneLink = $();

  /** The toolbar that a full-width field has moved into, and the element after which it stood. */
  containmentParent?: JQuery;
  elemBeforeWrapper?: JQuery;
  /** The element that gets the focus back after such a move. */
  focusElem?: HTMLElement;
  hasText = false;
  /**
   * Becomes true when the transition is over, not when it starts; until then isExpanding is set.
   * Collapsing clears both at its start, so isCollapsing alone tells that the closing still runs.
   */
  isExpanded = false;
  isExpanding = false;
  isCollapsing = false;
  /** Whether the pointer is over the clear button, which Safari does not focus at a click. */
  closeButtonHover = false;
  /**
   * Set when a key press has collapsed the field, so that the click which the browser sends after
   * that key is dropped.
   */
  previouslyCollapsedByKey = false;
  blurTimer?: RenderLoopItem;
  openWidth?: string;

  makeClearable = parts.makeClearable;
  handleGoButtonClick = parts.handleGoButtonClick;
  addMoreLink = results.addMoreLink;
  addNoneLink = results.addNoneLink;

  setCategories = categories.setCategories;
  getSelectedCategories = categories.getSelectedCategories;
  setCategoryButtonText = categories.setCategoryButtonText;
  handleCategorySelected = categories.handleCategorySelected;
  handlePopupBeforeOpen = categories.handlePopupBeforeOpen;

  setAsActive = focus.setAsActive;
  /**
   * Focus on the input, the category button or the go button and a click all lead to the same
   * setAsActive, which returns early if the field is active already.
   */
  handleFocus = focus.handleFocus;
  handleClick = focus.handleFocus;
  handleCategoryFocus = focus.handleFocus;
  handleGoButtonFocus = focus.handleFocus;
  handleSafeBlur = focus.handleSafeBlur;
  handleBlur = focus.handleSafeBlur;
  handleKeydown = focus.handleKeydown;
  saveFocus = focus.saveFocus;
  restoreFocus = focus.restoreFocus;
  addDocumentDeactivationEvents = focus.addDocumentDeactivationEvents;
  removeDocumentDeactivationEvents = focus.removeDocumentDeactivationEvents;

  expand = collapse.expand;
  collapse = collapse.collapse;
  collapseResponsive = collapse.collapseResponsive;
  adjustOnBreakpoint = collapse.adjustOnBreakpoint;
  appendToParent = collapse.appendToParent;
  appendToButtonset = collapse.appendToButtonset;
  clearResponsiveState = collapse.clearResponsiveState;

  getFillSize = widths.getFillSize;
  calculateOpenWidth = widths.calculateOpenWidth;
  setOpenWidth = widths.setOpenWidth;
  calculateSearchfieldWidth = widths.calculateSearchfieldWidth;
  simpleAdjustOnBreakpoint = widths.calculateSearchfieldWidth;
  setInitalWidth = widths.setInitalWidth;

  constructor(element: Target, given?: Given<SearchFieldSettings>) {
    super(element, withToolbarDefaults(element, given));
  }

  override get isInUse(): boolean {
    return this.isFocused;
  }
  /** The categories with their present ticks. */
  override present(): Partial<SearchFieldSettings> {
    // The ticks live as classes on the list items, not in the settings. Without a list nothing is
    // reported, so the settings keep their categories.
    return this.list.length ? { categories: categories.currentCategories(this) } : {};
  }

  get input(): HTMLElement | undefined {
    return this.element[0];
  }
  get text(): string {
    return String(this.element.val() ?? '');
  }
  /**
   * Looked up anew at each call. It finds the same toolbar whether the field stands in the button
   * set or, opened on a phone, directly in the toolbar.
   */
  get toolbarParent(): HTMLElement | undefined {
    return toolbarOf(this.element)[0];
  }
  get buttonsetElem(): HTMLElement | undefined {
    return toolbarOf(this.element).children('.buttonset')[0];
  }
  get isContainedByFlexToolbar(): boolean {
    return toolbarOf(this.element).is('.flex-toolbar');
  }
  get toolbarFlexItem(): VoskControls['toolbarflexitem'] | undefined {
    return controlOf(this.element, 'toolbarflexitem');
  }
  get isContextSearch(): boolean {
    return this.wrapper.hasClass('context');
  }
  get isCollapsible(): boolean {
    return Boolean(this.settings.collapsible);
  }
  /**
   * With "mobile" a field is collapsible at any width by isCollapsible, but by this getter only
   * below the breakpoint. With true both agree everywhere.
   */
  get isCurrentlyCollapsible(): boolean {
    return this.settings.collapsible === 'mobile' ? this.shouldBeFullWidth() : this.isCollapsible;
  }
  /**
   * The two lists are checked by themselves, since they need not lie inside the wrapper. A pointer
   * over the clear button counts as focus too, or the field would close before the click arrives.
   */
  get isFocused(): boolean {
    const places = [this.wrapper[0], this.autocomplete?.list?.[0], this.list[0]];
    return this.closeButtonHover || places.some((place) => place?.contains(document.activeElement));
  }
  shouldBeFullWidth(): boolean {
    return this.isCollapsible && breakpoints.isBelow('phone-to-tablet');
  }
  hasCategories(): boolean {
    return Boolean(this.settings.categories?.length);
  }
  hasGoButton(): boolean {
    return this.settings.showGoButton;
  }
  hasCustomButton(): boolean {
    return Boolean(this.settings.button);
  }
  checkContents(): void {
    this.hasText = this.text !== '';
    this.setClass(this.wrapper, 'has-text', this.hasText);
  }

  /**
   * Collapsible wins over a given tabbable: true. The result is a copy, so the object passed in
   * stays as it was.
   */
  override settle(settings: SearchFieldSettings): SearchFieldSettings {
    return settings.collapsible ? { ...settings, tabbable: false } : settings;
  }

  override build(): void {
    parts.buildWrapper(this);
    results.buildAutocomplete(this);
    this.setAttr(this.element, { autocomplete: this.settings.autocompleteAttribute });
    this.mark(this.element);
    if (this.hasCategories()) categories.buildCategories(this);
    if (this.settings.clearable) this.makeClearable();
    parts.buildButtons(this);
    this.checkContents();
    this.undo(() => collapse.rest(this));
  }
  override handleEvents(): void {
    this.setupEvents();
  }
  setupEvents(): this {
    focus.bindFocus(this);
    results.bindResults(this);
    this.on('input change', () => this.checkContents());
    this.listen(this.wrapper, 'mouseenter mouseleave', ({ type }) =>
      this.setClass(this.wrapper, 'is-hovered', type === 'mouseenter'),
    );

    const toolbar = toolbarOf(this.element);
    this.listen(toolbar, 'navigate', () => {
      if (!this.isFocused && this.isCurrentlyCollapsible) void this.collapse();
    });
    this.listen(
      toolbar,
      'rendered',
      () => void this.element.add(this.wrapper).removeClass('no-transition no-animation'),
    );
    this.listen(
      this.wrapper,
      'reanimate',
      () => void this.element.add(this.wrapper).removeClass('no-transition no-animation'),
    );

    const adjust = (): void =>
      this.isCollapsible ? this.adjustOnBreakpoint() : this.simpleAdjustOnBreakpoint();
    this.listen(document.body, 'breakpoint-change', adjust);
    // No event announces the first layout, so it is done here.
    adjust();
    // The input may have had the focus before the handlers were bound, and then no focus event
    // comes. The call is forced because the wrapper outlives the control and may still carry the
    // class "active".
    if (this.isFocused) this.setAsActive(true);
    return this;
  }
}
