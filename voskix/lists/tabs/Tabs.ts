import $ from 'jquery';
import { Control, control } from '../../core/Control';
import '../../motion/arrange/Arrange';
import type { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import '../../overlays/tooltip/Tooltip';
import '../../page/findComponents';
import '../../page/listeners';
import * as activation from './activation';
import * as editing from './editing';
import * as enablement from './enablement';
import * as focus from './focus';
import * as helpers from './helpers';
import * as items from './items';
import * as keys from './keys';
import { adoptItems, findParts } from './markup';
import * as moreMenu from './moreMenu';
import * as overflow from './overflow';
import * as panels from './panels';
import * as pointer from './pointer';
import { TABS_DEFAULTS, type TabOptions, type TabsSettings } from './settings';
import { createSortable } from './sorting';
import './Tabs.css';

export { TABS_DEFAULTS, type TabOptions, type TabsSettings, tabContainerTypes } from './settings';

let setCount = 0;

/**
 * A list of tabs, of which one shows its panel.
 *
 *     "beforeactivated" ─► `beforeActivate` ─► old panel hidden ─► "activated" ─► 150 ms: "afteractivated"
 */
@control('tabs', TABS_DEFAULTS, { selector: '.tab-container', aliases: ['verticaltabs'] })
export class Tabs extends Control<TabsSettings> {
  tablist = $();
  /** The element in which the list scrolls. Module sets have none. */
  tablistContainer = $();
  /** The element that holds the panels. */
  container = $();
  panels = $();
  /** The anchors of all tabs, also of those in the menus of dropdown tabs. */
  anchors = $();
  /** The anchor whose panel shows. It outlives `updated`. */
  activeAnchor = $();
  /** The tab with which the set has begun. */
  firstAnchor: JQuery | undefined;
  /** The address of a chosen tab that is not active yet. The page's hash follows when it is. */
  awaitedHash: string | undefined;
  focusState = $();
  moreButton = $();
  addTabButton = $();
  moreActionsBtn = $();
  /** The more menu, while it is open. */
  popupmenu: PopupMenu | undefined;
  /** The items that `disable` has disabled. */
  disabledItems = $();
  disabledElems: enablement.DisabledElem[] = [];
  /** The number of the last tab that the add button has made. */
  idCounter: number | undefined;
  tabsIndex: number | undefined;
  /** The set's slot, while a `MultiTabs` manages it. */
  multitabsID: string | undefined;
  ro: ResizeObserver | undefined;

  getAnchor = items.getAnchor;
  getPanel = items.getPanel;
  getTab = items.getTab;
  doGetTab = items.getTab;
  getPreviousTab = items.getPreviousTab;
  isURL = items.isURL;

  activate = activation.activate;
  select = activation.select;
  activateAdjacentTab = activation.activateAdjacentTab;
  updateAria = activation.updateAria;
  changeHash = activation.changeHash;
  handleOutboundLink = activation.handleOutboundLink;
  renderVisiblePanel = activation.renderVisiblePanel;
  createTabPanel = panels.createTabPanel;
  callSource = panels.callSource;

  add = editing.add;
  remove = editing.remove;
  rename = editing.rename;
  handleAddButton = editing.handleAddButton;
  closeDismissibleTab = editing.closeDismissibleTab;
  closeDismissibleTabs = editing.closeDismissibleTabs;
  disable = enablement.disable;
  enable = enablement.enable;
  createSortable = createSortable;

  renderHelperMarkup = helpers.renderHelperMarkup;
  setupHelperMarkupEvents = helpers.setupHelperMarkupEvents;
  setOverflow = overflow.setOverflow;
  isTabOverflowed = overflow.isTabOverflowed;
  getOverflowTabs = overflow.getOverflowTabs;
  adjustModuleTabs = overflow.adjustModuleTabs;
  adjustSpilloverNumber = overflow.adjustSpilloverNumber;
  scrollTabList = overflow.scrollTabList;
  renderEdgeFading = overflow.renderEdgeFading;
  checkResponsive = overflow.checkResponsive;
  handleResize = overflow.handleResize;
  buildPopupMenu = moreMenu.buildPopupMenu;
  handleMoreButtonClick = moreMenu.handleMoreButtonClick;

  positionFocusState = focus.positionFocusState;
  handleAddFocusData = focus.handleAddFocusData;
  handleTabFocus = focus.handleTabFocus;
  handleMoreButtonFocus = focus.handleMoreButtonFocus;
  handleAddButtonFocus = focus.handleAddButtonFocus;
  findLastVisibleTab = focus.findLastVisibleTab;
  focusFirstVisibleTab = focus.focusFirstVisibleTab;
  handleTabClick = pointer.handleTabClick;
  handleTabKeyDown = keys.handleTabKeyDown;
  handleDismissibleTabKeydown = keys.handleDismissibleTabKeydown;
  handleAppMenuTabKeydown = keys.handleAppMenuTabKeydown;
  handleMoreButtonKeydown = keys.handleMoreButtonKeydown;
  handleAddButtonKeydown = keys.handleAddButtonKeydown;
  handleMoreActionsButtonKeydown = keys.handleMoreActionsButtonKeydown;
  handlePanelKeydown = keys.handlePanelKeydown;

  isDisabled = (): boolean => this.element.hasClass('is-disabled');
  isModuleTabs = (): boolean => this.element.hasClass('module-tabs');
  isVerticalTabs = (): boolean => this.element.hasClass('vertical');
  isHeaderTabs = (): boolean => this.element.hasClass('header-tabs');
  isScrollableTabs = (): boolean => !this.isModuleTabs() && !this.isVerticalTabs();
  isResponsiveVerticalTabs = (): boolean =>
    this.settings.verticalResponsive && this.element.is('.vertical, .is-in-responsive-mode');
  hasMoreButton = (): boolean => this.element.hasClass('has-more-button');
  hasMoreActions = (): boolean => this.moreActionsBtn.length > 0;
  getActiveTab = (): JQuery => this.activeAnchor;
  isActive = (href: string): boolean => this.getAnchor(href).is(this.activeAnchor);

  override build(): void {
    this.tabsIndex = setCount++;
    this.undo(() => helpers.removeHelperMarkup(this));
    findParts(this);
    adoptItems(this);
    this.checkResponsive();
    this.renderHelperMarkup();
    this.createSortable();
  }
  override handleEvents(): void {
    this.setupEvents();
    activation.selectInitial(this);
    this.positionFocusState();
  }

  setupEvents(): void {
    const isOwn = (event: JQuery.TriggeredEvent): boolean => event.target === event.currentTarget;
    pointer.bindPointer(this);
    focus.bindFocus(this);
    this.listen(this.tablist, 'keydown', '> li > a', (event) => this.handleTabKeyDown(event));
    this.setupHelperMarkupEvents();
    this.on('activated', (event) => event.stopPropagation());
    this.on('add', (event, id?: string, options?: TabOptions, index?: number) => {
      if (isOwn(event)) this.add(id, options, index);
    });
    this.on('remove', (event, id?: string) => {
      if (isOwn(event)) this.remove(id);
    });
    if (this.settings.changeTabOnHashChange)
      this.listen(window, 'hashchange', () => {
        // A link to "#" leads to the top of the page, and to no tab.
        const anchor = location.href.includes('#')
          ? activation.anchorOfHash(this)
          : this.anchors.filter(this.firstAnchor ?? '');
        if (anchor.not(this.activeAnchor).length) this.select(items.hrefOf(anchor), true);
      });

    const resizeSoon = this.debounced(0, () => this.handleResize());
    this.listen(document.body, `resize.tabs${this.tabsIndex}`, () => this.handleResize());
    // A field's message puts a sign on its tab, which so grows.
    this.listen(this.container, 'error valid', ':input', () => resizeSoon());
    if ('ResizeObserver' in window) {
      this.ro = this.own(new ResizeObserver(() => resizeSoon()));
      for (const part of this.element.add(this.tablist)) this.ro.observe(part);
    }
    this.handleResize(true);
  }
  removeHelperMarkupEvents(): void {
    this.off('.helper');
  }

  hideFocusState(): void {
    this.focusState.removeClass('is-visible');
  }
  /** Tells screen readers which way the list runs, which a responsive set changes with the width. */
  handleVerticalTabResize(): void {
    this.setAttr(this.tablist, { 'aria-orientation': this.isVerticalTabs() ? 'vertical' : null });
  }
  triggerEventAfterTabAdded(id: string): void {
    this.ask('aftertabadded', id);
  }

  override get isInUse(): boolean {
    return this.moreButton.add(this.tablist.children()).is('.is-open');
  }
  override startAgain(): void {
    const focused = this.element.find('.is-focused');
    const isFocusShown = this.focusState.is('.is-visible');
    const scrolled = this.tablistContainer.scrollLeft() ?? 0;
    super.startAgain();
    this.setClass(focused, 'is-focused');
    this.positionFocusState(undefined, isFocusShown);
    this.tablistContainer.scrollLeft(scrolled);
  }
  override teardown(): this {
    this.popupmenu?.destroy();
    super.teardown();
    this.tabsIndex = this.ro = undefined;
    return this;
  }
}
