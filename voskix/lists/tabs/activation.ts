// Selects a tab and shows its panel.
import $ from 'jquery';
import { isSafeUrl } from '../../core/addresses';
import { controlOf } from '../../core/Control';
import { math } from '../../core/numbers';
import {
  anchorOf,
  hashOf,
  hrefOf,
  isURL,
  itemsOf,
  listItemOf,
  menuAnchorsOf,
  selectableItems,
  type TabRef,
} from './items';
import type { Tabs } from './Tabs';

const AFTER_ACTIVATED_MS = 150;

/** Shows the tab of an address. False when that was refused; for a panel to load, what `callSource` gives. */
export function activate(this: Tabs, href: string, given?: JQuery): unknown {
  if (isURL(href)) return this.callSource(href, given ?? this.getAnchor(href), true);
  const anchor = this.getAnchor(href);
  if (!anchor.length || !this.raise('beforeactivated', anchor)) return false;

  if (this.awaitedHash !== href) this.awaitedHash = undefined;
  // An answer that comes after another choice is outdated.
  const isCurrent = this.ticket(this);
  const proceed = (flag = false): boolean => {
    if (!isCurrent()) return false;
    const panel = this.getPanel(href);
    if (!panel.length && this.settings.source) {
      this.callSource(href, anchor);
      return true;
    }
    if (panel.length) swapPanels(this, anchor, panel);
    markActive(this, anchor);
    this.scrollTabList(listItemOf(this, anchor));
    for (const bar of panel.find('.toolbar')) controlOf(bar, 'toolbar')?.handleResize();
    return flag;
  };
  const { beforeActivate } = this.settings;
  if (typeof beforeActivate !== 'function') return proceed(true);
  return beforeActivate(this.anchors.parent('.is-selected'), anchor.parent(), proceed);
}

function swapPanels(tabs: Tabs, anchor: JQuery, panel: JQuery): void {
  for (const shown of tabs.panels.filter('.is-visible').removeClass('can-show is-visible'))
    $(shown).closeChildren();
  tabs.raise('activated', anchor);
  panel.addClass('can-show');
  tabs.renderVisiblePanel();
  panel[0]?.getBoundingClientRect(); // lays the panel out, so that its fading has a start
  tabs.inLoop({
    duration: math.convertDelayToFPS(AFTER_ACTIVATED_MS),
    timeoutCallback: () => void tabs.raise('afteractivated', anchor),
  });
  panel.addClass('is-visible');
}

function markActive(tabs: Tabs, anchor: JQuery): void {
  tabs.activeAnchor = anchor;
  itemsOf(tabs).add(tabs.anchors.parent()).removeClass('is-selected');
  listItemOf(tabs, anchor).add(anchor.parent()).addClass('is-selected');
  tabs.updateAria(anchor);
  if (tabs.awaitedHash === hrefOf(anchor)) followChoice(tabs, hrefOf(anchor));
}

/** Names a chosen tab in the page's hash, as soon as it is active: `beforeActivate` may put that off, or refuse it. */
function followChoice(tabs: Tabs, href: string): void {
  const isActive = hrefOf(tabs.activeAnchor) === href;
  tabs.awaitedHash = isActive ? undefined : href;
  if (isActive) tabs.changeHash(href);
}
/** Activates the tab that the user has chosen. False when that was refused. */
export function activateChosen(tabs: Tabs, anchor: JQuery, href = hrefOf(anchor)): boolean {
  if (tabs.activate(href, anchor) === false) return false;
  followChoice(tabs, href);
  return true;
}

export function updateAria(this: Tabs, anchor?: JQuery): void {
  if (!anchor) return;
  const items = itemsOf(this);
  const stateOf = (some: JQuery, isOn: boolean): void => {
    some.children('a').attr({ 'aria-selected': String(isOn), tabindex: isOn ? 0 : -1 });
    some.not('.has-popupmenu, .application-menu-trigger').children('a').attr('aria-expanded', String(isOn));
  };
  stateOf(items, false);
  this.moreButton.attr('tabindex', -1).removeClass('is-selected');
  const item = listItemOf(this, anchor);
  if (!item.length || this.isDisabled()) return;
  stateOf(item.addClass('is-selected'), true);
  if (!this.isTabOverflowed(item)) return;
  anchorOf(item).attr('tabindex', -1);
  this.moreButton.attr('tabindex', 0).addClass('is-selected');
}

/** The anchor to activate for an item: its own, or the first in the menu of a dropdown tab. */
export const firstAnchorOf = (item: JQuery): JQuery =>
  item.is('.has-popupmenu') ? menuAnchorsOf(item).first() : anchorOf(item);

/** Selects the first tab. A set that is built again goes on with the tab that it had, and tells nobody. */
export function selectInitial(tabs: Tabs): void {
  const kept = tabs.anchors.filter(tabs.activeAnchor);
  if (kept.length) {
    tabs.getPanel(hrefOf(kept)).addClass('can-show is-visible');
    markActive(tabs, kept);
    return;
  }
  tabs.activeAnchor = $();
  const items = selectableItems(tabs);
  const anchor = [
    tabs.settings.changeTabOnHashChange ? anchorOfHash(tabs) : $(),
    firstAnchorOf(items.filter('.is-selected').first()),
    firstAnchorOf(items.first()),
  ].find((each) => each.length);
  tabs.firstAnchor ??= anchor;
  if (anchor) tabs.activate(hrefOf(anchor), anchor);
}

export const anchorOfHash = (tabs: Tabs): JQuery => tabs.getAnchor(location.hash).not('.is-disabled > a');

/** Selects a tab as a click would. With the flag, the page's hash stays as it is. */
export function select(this: Tabs, href: string, keepsHash = false): void {
  const anchor = this.getAnchor(href);
  const isActivated = keepsHash ? this.activate(href, anchor) !== false : activateChosen(this, anchor, href);
  if (isActivated) this.positionFocusState();
}

export function activateAdjacentTab(this: Tabs, event?: TabRef, id?: TabRef): void {
  const item = this.doGetTab(event, id);
  const anchor = item?.is('.is-selected') ? firstAnchorOf(this.getPreviousTab(item)) : this.activeAnchor;
  if (anchor.length) this.select(hrefOf(anchor), true);
}

export function changeHash(this: Tabs, href: string): void {
  const { changeTabOnHashChange, hashChangeCallback } = this.settings;
  if (!changeTabOnHashChange || isURL(href)) return;
  if (hashChangeCallback) hashChangeCallback(href);
  // Setting the hash itself would scroll the page to the panel.
  else if (location.hash !== hashOf(href))
    history.pushState(history.state, '', location.href.split('#')[0] + hashOf(href));
}

/** Follows a tab that is a plain link: its address is not one to load into a panel. */
export function handleOutboundLink(this: Tabs, href: string): void {
  if (isURL(href) && this.settings.lazyLoad !== true && isSafeUrl(href)) location.assign(href);
}

/** Lets the tab sets inside the shown panel measure themselves: while it was hidden they had no size. */
export function renderVisiblePanel(this: Tabs): void {
  for (const inner of this.panels.filter('.can-show').find('.tab-container'))
    controlOf(inner, 'tabs')?.handleResize();
}
