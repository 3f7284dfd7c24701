import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { hasNoFocus } from '../../core/focus';
import type { SearchField } from '../../fields/searchfield/SearchField';
import { breakpoints } from '../../page/breakpoints';
import '../accordion/Accordion';
import type { Accordion } from '../accordion/Accordion';
import { PANE } from '../accordion/outline';
import { accordionSearchUtils as search } from '../accordionSearchUtils';
import * as resizer from './resizer';
import { APPLICATIONMENU_DEFAULTS, type ApplicationMenuSettings, MENU } from './settings';
import * as sliding from './sliding';
import * as switcher from './switcher';
import * as triggers from './triggers';
import './ApplicationMenu.css';

export { APPLICATIONMENU_DEFAULTS, type ApplicationMenuSettings } from './settings';

/** How long after its start a menu that opens by itself shows without sliding. */
const LOAD_MS = 800;

/** The page's side navigation: an accordion of links that slides in from the edge. */
@control('applicationmenu', APPLICATIONMENU_DEFAULTS, { selector: MENU })
export class ApplicationMenu extends Control<ApplicationMenuSettings> {
  readonly menu: JQuery = this.element;
  triggers = $();
  accordion = $();
  accordionAPI: Accordion | undefined;
  searchfield = $();
  /** The bar above the menu, whose height the menu leaves free. */
  scrollTarget = $();
  switcherTrigger: JQuery | undefined;
  switcherPanel: JQuery | undefined;
  isAnimating = false;
  /** What the user opened stays open on a small viewport, and what they closed stays closed on a large one. */
  userOpened = false;
  userClosed = false;
  /** Cancels the timer that ends a slide whose transition never does. */
  timeout: (() => void) | undefined;
  /** Tab was pressed while the switcher opened, so the focus is left where the user put it. */
  keyboardChangedFocus = false;
  resizeFrame: resizer.ResizeFrame | undefined;

  openMenu = sliding.openMenu;
  closeMenu = sliding.closeMenu;
  testWidth = sliding.testWidth;
  handleDismissOnClick = sliding.handleDismissOnClick;
  modifyTriggers = triggers.modifyTriggers;
  handleTriggerEvents = triggers.handleTriggerEvents;
  handleKeyDown = triggers.handleKeyDown;
  renderResizableAppMenu = resizer.renderResizableAppMenu;
  closeSwitcherPanel = switcher.closeSwitcherPanel;

  attachFilter = (): void => search.attachFilter.call(this, 'applicationmenu');
  attachFilterEvents = (): void => search.attachFilterEvents.call(this, 'applicationmenu');
  handleSearchfieldInputEvent = (): void => search.handleSearchfieldInputEvent.call(this);
  teardownFilter = (): void => search.teardownFilter.call(this, 'applicationmenu');

  get accordionEl(): HTMLElement | undefined {
    return this.accordion[0];
  }
  get searchEl(): HTMLElement | undefined {
    return this.element.find('.searchfield')[0];
  }
  get searchAPI(): SearchField | undefined {
    return controlOf(this.searchEl, 'searchfield');
  }
  get searchfieldAPI(): SearchField | undefined {
    return this.searchAPI;
  }

  override build(): this {
    return this.setup();
  }
  setup(): this {
    const { menu, settings } = this;
    this.isAnimating = false;
    this.setClass(menu, 'in-hand');
    if (menu.find('.application-menu-footer').length) this.setClass(menu, 'has-menu-footer');
    const { openOnLarge, breakpoint = '' } = menu[0]?.dataset ?? {};
    if (openOnLarge !== undefined) settings.openOnLarge = openOnLarge === 'true';
    if (breakpoints.available.includes(breakpoint)) settings.breakpoint = breakpoint;

    this.modifyTriggers(settings.triggers, false, true);
    triggers.markTriggers(this);
    this.findScrollTarget();
    for (const each of menu.find('.application-menu-switcher-panel .accordion'))
      this.childControl(each, 'accordion');
    this.accordion = menu.find('.accordion').last();
    this.setClass(this.accordion, 'panel inverse');
    // Not a child control: it outlives a second start of the menu.
    if (!controlOf(this.accordion, 'accordion')) this.accordion.accordion();
    this.accordionAPI = controlOf(this.accordion, 'accordion');
    this.attachFilter();
    this.renderResizableAppMenu();
    if (this.isOpen()) this.openMenu(this.isStartedAgain || !hasNoFocus(), false, true);
    else this.adjustHeight();
    switcher.buildSwitcher(this);
    return this;
  }
  override handleEvents(): this {
    this.handleTriggerEvents();
    this.on('notify', (_event, link: JQuery, count?: number | string) => void this.notify(link, count));
    this.listen(this.accordion, 'blur', () => this.closeMenu());
    this.listen(this.accordion, 'selected followlink', (_event, entry: HTMLElement) => {
      // A header with a pane has only opened or closed it.
      if (!$(entry).next(PANE).length) this.handleDismissOnClick();
    });
    switcher.bindSwitcher(this);
    this.on('click', '.application-menu-toolbar button', (event) => {
      if (!event.isDefaultPrevented()) this.handleDismissOnClick();
    });
    this.listen(document, 'open-applicationmenu', (_event, noFocus?: boolean, byUser?: boolean) =>
      this.openMenu(noFocus, byUser),
    );
    this.listen(document, 'close-applicationmenu', (_event, byUser?: boolean) => this.closeMenu(byUser));
    this.listen(document, 'dismiss-applicationmenu', () => this.handleDismissOnClick());
    this.listen(window, 'scroll', () => this.adjustHeight());
    this.listen(document.body, 'resize', () => this.testWidth());
    this.attachFilterEvents();

    if (this.settings.openOnLarge && this.isLargerThanBreakpoint()) sliding.skipTransitions(this, true);
    this.testWidth();
    this.after(LOAD_MS, () => sliding.skipTransitions(this, false));
    return this;
  }

  isOpen(): boolean {
    return this.menu.hasClass('is-open');
  }
  isLargerThanBreakpoint(): boolean {
    return breakpoints.isAbove(this.settings.breakpoint);
  }
  hasTriggers(): boolean {
    return this.triggers.length > 0;
  }
  getAdjacentContainerElement(): JQuery {
    const next = this.menu.next('.page-container');
    return next.length ? next : $(document.body);
  }
  /** Shows a count on a link and gives its tag. No count, or 0, takes the tag away. */
  notify(link: JQuery | HTMLElement, count?: number | string | null): JQuery | undefined {
    const anchor = $(link).filter('a');
    const [tag, text] = [anchor.children('.tag'), String(count ?? '')];
    if (anchor.length && text && Number.parseInt(text, 10) !== 0)
      return (tag.length ? tag : $('<span class="tag">').appendTo(anchor)).text(text);
    tag.remove();
    return undefined;
  }
  /** Makes the menu end under the bars above it, as far as those are in sight. */
  adjustHeight(): void {
    const { scrollTarget: bar } = this;
    const scrolled = bar.hasClass('is-sticky') ? 0 : scrollY;
    const offset = (bar.outerHeight(true) ?? 0) - scrolled + (bar.prev('.masthead').outerHeight() ?? 0);
    this.menu.css('height', offset > 0 ? `calc(100% - ${offset}px)` : '100%');
    if (this.resizeFrame) this.menu.css('--menu-offset', `${Math.max(0, offset)}px`);
  }
  /** Does nothing: it served a browser that is no longer supported. */
  toggleScrollClass(): void {}

  override teardown(): this {
    super.teardown();
    this.menu.removeAttr('style');
    this.teardownFilter();
    if (!this.isStartedAgain) controlOf(this.accordion, 'accordion')?.destroy();
    this.accordionAPI = this.switcherTrigger = this.switcherPanel = undefined;
    return this;
  }
  override destroy(): void {
    super.destroy();
    resizer.removeFrame(this);
  }

  private findScrollTarget(): void {
    const outermost = this.resizeFrame?.wrapper ?? this.menu;
    const masthead = outermost.prevAll('.masthead');
    if (masthead.length) this.setClass(this.menu, 'short');
    const candidates = [outermost.prevAll('.module-tabs'), masthead];
    this.scrollTarget = candidates.find((each) => each.length) ?? this.menu.parents('.header');
  }
}
