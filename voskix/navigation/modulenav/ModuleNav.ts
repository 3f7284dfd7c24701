/*
 * Turns the markup of a side navigation into one control that keeps an accordion, a switcher, a
 * settings menu and a search in step. A build finds the parts by class, starts children that are
 * not yet running, and writes the settings to the classes of the surrounding container. A resize
 * observer and the accordion's events lead back to the scroll marks. A change of mode is passed on
 * to the switcher and the settings menu; leaving the panel also clears the search and closes the
 * panes. A teardown spares the children when the control is merely started again.
 */
import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import type { SearchField } from '../../fields/searchfield/SearchField';
import '../accordion/Accordion';
import type { Accordion, AccordionSettings } from '../accordion/Accordion';
import { type FilterSettings, accordionSearchUtils as search } from '../accordionSearchUtils';
import { ModuleNavSettings } from '../modulenavsettings/ModuleNavSettings';
import { ModuleNavSwitcher } from '../modulenavswitcher/ModuleNavSwitcher';
import {
  configureNavItemTooltip,
  type DisplayMode,
  isValidDisplayMode,
  setDisplayMode,
} from './displayModes';
import * as scrollMarks from './scrollMarks';
import { bindSpecialHeaders, focusHeader } from './specialHeaders';
import './ModuleNav.css';

export { toggleScrollbar } from './scrollMarks';

export interface ModuleNavOptions extends FilterSettings {
  /** All the settings that the accordion has: its own defaults do not count. */
  accordionSettings: Partial<AccordionSettings>;
  displayMode: DisplayMode;
  /** Starts the switcher, the settings button and the accordion where the page has not. */
  initChildren: boolean;
  /** The sections scroll one by one, in place of the accordion as a whole. */
  pinSections: boolean;
  showDetailView: boolean;
}
export const MODULE_NAV_DEFAULTS: ModuleNavOptions = {
  accordionSettings: { expanderDisplay: 'classic' },
  displayMode: false,
  filterable: false,
  initChildren: true,
  pinSections: false,
  showDetailView: false,
};

export const separatorTemplate = (): string => '<div class="module-nav-separator">&nbsp;</div>';

/**
 * The build fills these fields and the teardown empties them. A part that the page lacks stays
 * undefined.
 */
const PARTS = [
  ['detailViewEl', '.module-nav-detail'],
  ['switcherEl', '.module-nav-switcher'],
  ['itemMenuEl', '.module-nav-main'],
  ['settingsEl', '.module-nav-settings'],
  ['footerEl', '.module-nav-footer'],
  ['accordionEl', '.accordion'],
  ['searchEl', '.searchfield'],
] as const;

/** The side navigation of a module: one accordion that is hidden, a strip of icons, or a panel, as the page says. */
@control('modulenav', MODULE_NAV_DEFAULTS, { selector: '.module-nav' })
export class ModuleNav extends Control<ModuleNavOptions> {
  detailViewEl: HTMLElement | undefined;
  switcherEl: HTMLElement | undefined;
  itemMenuEl: HTMLElement | undefined;
  settingsEl: HTMLElement | undefined;
  footerEl: HTMLElement | undefined;
  accordionEl: HTMLElement | undefined;
  searchEl: HTMLElement | undefined;
  ro: ResizeObserver | undefined;
  /** Configuring rebuilds the accordion, whose "rendered" must not start it again. */
  private isConfiguring = false;

  setScrollable = scrollMarks.setScrollable;
  setMainAccordionScrollable = scrollMarks.setMainAccordionScrollable;
  setAccordionSectionsScrollable = scrollMarks.setAccordionSectionsScrollable;
  handleSearchfieldInputEvent = (): void => search.handleSearchfieldInputEvent.call(this);

  /**
   * Looked up at each use, not stored: it is undefined until the accordion runs, and again once a
   * teardown has forgotten its element.
   */
  get accordionAPI(): Accordion | undefined {
    return controlOf(this.accordionEl, 'accordion');
  }
  get containerEl(): HTMLElement | undefined {
    return this.element.parent()[0];
  }
  get switcherAPI(): ModuleNavSwitcher | undefined {
    return controlOf(this.switcherEl, 'modulenavswitcher');
  }
  get searchAPI(): SearchField | undefined {
    return controlOf(this.searchEl, 'searchfield');
  }
  get settingsAPI(): ModuleNavSettings | undefined {
    return controlOf(this.settingsEl, 'modulenavsettings');
  }
  /**
   * Takes only headers directly in a section; those nested in panes get no tooltip.
   */
  private get topHeaders(): JQuery {
    return $(this.accordionEl ?? []).find('.accordion-section > .accordion-header');
  }

  /**
   * The order matters: the fields must be filled before the mode reaches the children, and the
   * container has its classes before the scroll marks are worked out.
   */
  override build(): this {
    const { displayMode, pinSections, showDetailView } = this.settings;
    this.renderChildComponents();
    this.setDisplayMode(displayMode);
    this.setPinSections(pinSections);
    this.setScrollable();
    this.setShowDetailView(showDetailView);
    this.configureResize();
    return this;
  }
  renderChildComponents(): void {
    for (const [field, selector] of PARTS) this[field] = this.element.find(selector)[0];
    this.renderSeparators();
    const { displayMode, initChildren, accordionSettings } = this.settings;
    if (initChildren) {
      if (this.switcherEl && !this.switcherAPI) new ModuleNavSwitcher(this.switcherEl, { displayMode });
      if (this.settingsEl && !this.settingsAPI) new ModuleNavSettings(this.settingsEl, { displayMode });
      if (this.accordionEl && !this.accordionAPI) $(this.accordionEl).accordion(accordionSettings);
    }
    this.configureAccordion();
    this.configureSearch();
  }
  renderSeparators(): void {
    // The links get a separator only if there is a switcher or a search as well.
    for (const part of [(this.switcherEl ?? this.searchEl) && this.itemMenuEl, this.footerEl])
      if (part) this.own($(separatorTemplate()).insertBefore(part));
  }
  override handleEvents(): this {
    const accordion = $(this.accordionEl ?? []);
    this.listen(accordion, 'rendered.accordion-events', () => this.configureAccordion());
    // Outside the panel the answer is false, and the pane stays shut.
    this.listen(accordion, 'beforeexpand.accordion-events', () => this.settings.displayMode === 'expanded');
    this.listen(accordion, 'afterexpand.accordion-events aftercollapse.accordion-events', () =>
      this.setScrollable(),
    );
    bindSpecialHeaders(this);
    return this;
  }

  collapseAccordionHeaders(): void {
    for (const header of this.element.find('.accordion-pane').prev('.accordion-header'))
      this.accordionAPI?.collapse(header, true);
  }
  /**
   * Hands the accordion the very object that holds this control's settings for it, with the focus
   * callback put in, and rebuilds it. The flag stops the "rendered" event of that rebuild from
   * running this method again; it is reset even after an error, as it would otherwise block later
   * calls.
   */
  configureAccordion(): void {
    const { accordionAPI: accordion, settings } = this;
    if (!accordion || this.isConfiguring) return;
    const record = settings.accordionSettings as AccordionSettings;
    record.accordionFocusCallback = (header, focus) => focusHeader(this, header, focus);
    accordion.settings = record;
    this.isConfiguring = true;
    try {
      accordion.updated();
    } finally {
      this.isConfiguring = false;
    }
    // The update may have put another object in place; its values are merged into the record, so
    // that both controls share one again.
    accordion.settings = Object.assign(record, accordion.settings);

    for (const header of this.topHeaders) {
      // The header's whole text would also hold the name of its expander, or all roles of the switcher.
      const [label] = $(header).children('a').add($(header).find('.module-btn button'));
      configureNavItemTooltip(header, settings.displayMode, label);
    }
  }
  configureResize(): void {
    if (!Environment.features.resizeObserver) return;
    const [header] = $(this.containerEl ?? []).prevAll('.header');
    // One observer serves until the teardown. It also reports once when an element is first
    // observed, so the header height is set without any change of size.
    this.ro ??= new ResizeObserver(() => {
      // The rows of a header come and go. The style sheet keeps the navigation below them.
      if (header) this.setStyle(this.element, { '--header-height': `${header.offsetHeight}px` });
      this.setPinSections(this.settings.pinSections);
      this.setScrollable();
    });
    for (const each of [header, this.accordionEl]) if (each) this.ro.observe(each);
  }
  configureSearch(): void {
    if (!this.searchEl) return;
    const input = $(this.searchEl);
    if (this.settings.filterable) {
      search.attachFilter.call(this, 'modulenav');
      search.attachFilterEvents.call(this, 'modulenav');
    } else input.searchfield();
    input.addClass('module-nav-search').closest('.accordion-section').addClass('module-nav-search-container');
  }

  setDisplayMode(mode: unknown): void {
    // An unknown mode changes nothing at all.
    if (!isValidDisplayMode(mode)) return;
    this.settings.displayMode = mode;
    const { containerEl } = this;
    // Only a real change of the classes leads to an event: setting the same mode twice tells the
    // page once.
    const former = containerEl?.className;
    setDisplayMode(mode, containerEl);
    // The page beside it hears of that. Not at once: while it starts, its handlers would ask for what is not there yet.
    if (containerEl?.className !== former) setTimeout(() => $(document.body).triggerHandler('resize'));
    this.switcherAPI?.setDisplayMode(mode);
    this.settingsAPI?.setDisplayMode(mode);
    // A restart skips what follows, so a search survives it.
    if (mode === 'expanded' || this.isStartedAgain) return;
    // The search goes out of sight, and what it has hidden could not be brought back.
    const search = $(this.searchEl ?? []).filter((_index, field) => $(field).val() !== '');
    // An empty field is filtered out before, so without a search there is neither a change event
    // nor an unfilter.
    if (search.val('').trigger('change').length) this.accordionAPI?.unfilter(undefined, true);
    this.collapseAccordionHeaders();
  }
  setPinSections(isPinned: boolean): void {
    // Kept in the settings too, so that the next build repeats it.
    this.settings.pinSections = isPinned;
    this.containerEl?.classList.toggle('pinned-optional', isPinned);
  }
  setShowDetailView(isShown: boolean): void {
    this.settings.showDetailView = isShown;
    this.containerEl?.classList.toggle('show-detail', isShown);
    this.detailViewEl?.classList.toggle('visible', isShown);
  }

  /**
   * The fields are emptied last, because the child getters and `topHeaders` read them. On a
   * restart the children live on, and the next build finds them running.
   */
  override teardown(): this {
    super.teardown();
    this.teardownResize();
    search.teardownFilter.call(this, 'modulenav');
    for (const header of this.topHeaders) configureNavItemTooltip(header, false);
    if (!this.isStartedAgain)
      for (const child of [this.switcherAPI, this.settingsAPI, this.accordionAPI]) child?.destroy();
    for (const [field] of PARTS) this[field] = undefined;
    return this;
  }
  teardownEvents(): void {
    this.off('updated .accordion-events');
  }
  /**
   * The observer is dropped as well as disconnected: its callback holds the header found at the
   * time, and the next build must look for it afresh.
   */
  teardownResize(): void {
    this.ro?.disconnect();
    this.ro = undefined;
  }
}
