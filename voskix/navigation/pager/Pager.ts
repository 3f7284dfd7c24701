import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { warnAboutDeprecation } from '../../core/deprecation';
import type { Given } from '../../core/settings';
import { UndoStack } from '../../core/UndoStack';
import { translate } from '../../locale/translate';
import * as buttons from './buttons';
import { bindBar, setTabStop, usableControls } from './handlers';
import { createPagerBar } from './placement';
import * as selectors from './selectors';
import { PAGER_DEFAULTS, type PagerSettings } from './settings';
import * as state from './state';
import './Pager.css';

export { PAGER_DEFAULTS, type PagerSettings } from './settings';
export type { PagerState, PagingInfo } from './state';

export const FOCUSABLE_SELECTOR = 'li > .btn-icon, .pager-count input, .pager-pagesize > button';

/** The bar that moves through the pages of a list. It loads no rows: its owner answers its events. */
@control('pager', PAGER_DEFAULTS, { refreshes: false })
export class Pager extends Control<PagerSettings> {
  pagerBar = $();
  /** The grid's container, or the list view. */
  mainContainer = $();
  readonly isTable = this.element.is('tbody');
  readonly isListView = this.element.hasClass('listview');

  activePage = 1;
  filteredActivePage: number | undefined;
  heldPage: state.HeldPage | undefined;
  // What the owner has reported.
  serverDatasetTotal: number | undefined;
  filteredTotal: number | undefined;
  grandTotal: number | undefined;
  isFilteredClientside = false;
  firstPage: boolean | undefined;
  lastPage: boolean | undefined;

  previousOperation: string | undefined;
  previousTrigger: string | undefined;
  knownPageCount: number | undefined;
  /** Makes the next `pageCount` count as if there were a source. */
  recountsOnce = false;
  /** Set while the bar is drawn: the page input then loses the focus without having been left. */
  isRendering = false;
  /** What the bar's present content was drawn from. */
  look: string | undefined;
  /** Ends the controls of the bar's present content. */
  readonly drawn = new UndoStack();
  /** Takes the bar out of the page. It outlives `teardown`. */
  readonly placed = new UndoStack();

  createPagerBar = createPagerBar;
  pageCount = state.pageCount;
  adjustPageCount = state.adjustPageCount;
  setActivePage = state.setActivePage;
  triggerPagingEvents = state.triggerPagingEvents;
  updatePagingInfo = state.updatePagingInfo;
  holdPage = state.holdPage;
  returnToHeldPage = state.returnToHeldPage;

  renderButtons = buttons.renderButtons;
  renderBar = buttons.renderBar;
  showButton = buttons.showButton;
  enableButton = buttons.enableButton;

  renderPageSelectorInput = selectors.renderPageSelectorInput;
  renderPageSizeSelectorButton = selectors.renderPageSizeSelectorButton;
  teardownPageSizeSelector = selectors.teardownPageSizeSelector;
  changePageSize = selectors.changePageSize;

  get state(): state.PagerState {
    return state.stateOf(this);
  }
  /** @deprecated Use `state`. */
  get pagingInfo(): state.PagerState {
    warnAboutDeprecation('state', 'pagingInfo');
    return this.state;
  }
  get focusableElements(): HTMLElement[] {
    return this.pagerBar.find(FOCUSABLE_SELECTOR).get();
  }
  get numberButtons(): HTMLElement[] {
    return this.isTable ? [] : this.pagerBar.children('.pager-no, .pager-count').get();
  }
  get pageSelectorInput(): HTMLInputElement | undefined {
    return this.isListView ? undefined : this.pagerBar.find<HTMLInputElement>('.pager-count input')[0];
  }
  get pageSizeSelectorButton(): HTMLElement | undefined {
    return this.settings.showPageSizeSelector ? this.pagerBar.find('.pager-pagesize > button')[0] : undefined;
  }
  get showSmallPageSizeSelector(): boolean {
    const isNarrow = this.isListView && this.element.parents('.list-detail').length > 0;
    return this.settings.showPageSizeSelector && (this.settings.smallPageSizeSelector || isNarrow);
  }

  override settle({ attachPageSizeMenuToBody: attachToBody, ...settings }: PagerSettings): PagerSettings {
    if (!settings.pagesizes.length) settings.pagesizes = this.settings?.pagesizes ?? [];
    if (attachToBody === undefined) return settings;
    warnAboutDeprecation('pageSizeMenuSettings.attachToBody (setting)', 'attachPageSizeMenuToBody (setting)');
    return { ...settings, pageSizeMenuSettings: { ...settings.pageSizeMenuSettings, attachToBody } };
  }
  handleDeprecatedSettings(): void {
    this.settings = this.settle(this.settings);
  }

  override build(): void {
    this.setup();
    this.createPagerBar();
    this.setActivePage(this.settings.activePage, true);
    // The owner binds its handlers after this. One that is started again shows the page already.
    if (!this.isStartedAgain) this.after(0, () => this.triggerPagingEvents(this.settings.activePage));
  }
  override handleEvents(): void {
    bindBar(this);
    this.listen(document.documentElement, 'culturechanged', () => {
      this.pagerBar.parent().attr('aria-label', translate('Pagination'));
      this.render();
    });
  }
  setup(): void {
    const { element, settings } = this;
    settings.pagesize = Number(element.attr('data-pagesize')) || settings.pagesize;
    element.removeAttr('data-pagesize');
    if (!settings.pagesizes.includes(settings.pagesize))
      settings.pagesizes = [...settings.pagesizes, settings.pagesize].sort((a, b) => a - b);
    if (this.isTable) {
      settings.type = 'table';
      this.mainContainer = element.closest('.datagrid-container');
      settings.componentAPI ??= controlOf(this.mainContainer, 'datagrid');
      this.setClass(element.closest('.card, .widget'), 'has-datagrid');
    } else if (this.isListView) {
      this.mainContainer = element;
      settings.componentAPI ??= controlOf(element, 'listview');
    }
  }

  /** Draws the bar anew. A focus that was in it goes to the control that takes the place of its own. */
  render(): void {
    const menu = controlOf(this.pageSizeSelectorButton, 'popupmenu');
    const focused = menu?.isFocused ? menu.element.parent() : this.pagerBar.children().has(':focus');
    const kind = focused.hasClass('pager-no') ? 'selected' : focused[0]?.classList[0];
    const isByKey = document.activeElement?.matches(':focus-visible');
    this.isRendering = true;
    this.pageCount(state.shownPage(this.state).pages);
    this.renderButtons();
    this.renderPageSelectorInput();
    this.renderPageSizeSelectorButton();
    this.renderBar();
    this.isRendering = false;
    if (!kind) return;
    const usable = usableControls(this);
    const heir =
      usable.find((each) => each.closest(`li.${kind}`)) ??
      // Enter may be pressed once more, which would open the page sizes, and then choose one.
      (isByKey ? usable.find((each) => each.closest('.pager-count, .selected')) : undefined) ??
      usable.at(/next|last/.test(kind) ? -1 : 0);
    setTabStop(this, heir);
    heir?.focus();
  }
  initTabIndexes(): void {
    setTabStop(this, usableControls(this)[0]);
  }
  showPageSizeSelector(value: unknown): void {
    this.settings.showPageSizeSelector = buttons.readsTrue(value);
    this.recountsOnce ||= this.settings.showPageSizeSelector;
  }
  hidePagerBar(info?: state.PagingInfo): boolean {
    return info?.firstPage === true && info.lastPage === true && !!info.hideDisabledPagers;
  }

  reset(operation?: string, trigger?: string): void {
    this.activePage = this.settings.activePage;
    this.previousOperation = operation;
    this.previousTrigger = trigger;
    this.teardown().init();
  }
  /** Takes settings over, and goes back to the page that they name without an event. */
  override updated(given?: Given<PagerSettings>): this {
    this.merge(given);
    this.look = undefined;
    const { activePage, indeterminate, pagesize } = this.settings;
    this.activePage = activePage;
    this.updatePagingInfo({ activePage, indeterminate, pagesize });
    return this;
  }
  override teardown(): this {
    super.teardown();
    this.drawn.unwind();
    this.look = undefined;
    this.pagerBar.empty();
    this.firstPage = this.lastPage = undefined;
    return this;
  }
  override destroy(): void {
    super.destroy();
    this.placed.unwind();
    this.pagerBar = $();
  }
}
