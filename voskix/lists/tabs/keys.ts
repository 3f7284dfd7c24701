// The keys. The arrows go round: tabs, the more menu, the add button, the more-actions button.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { FIELDS } from '../../core/focus';
import { Locale } from '../../locale/Locale';
import { activateChosen } from './activation';
import { addByItem, closeItem } from './editing';
import { focusItem, visibleItems } from './focus';
import { anchorOf, hrefOf, linked, listItemOf, reachableItems } from './items';
import type { Tabs } from './Tabs';

type Key = JQuery.KeyDownEvent;

/** 1 for an arrow that goes on, -1 for one that goes back, 0 for any other key. */
export function directionOf({ key }: Key, isRTL = Locale.isRTL()): number {
  const right = isRTL ? -1 : 1;
  return { ArrowDown: 1, ArrowUp: -1, ArrowRight: right, ArrowLeft: -right }[key] ?? 0;
}
const isActivation = ({ key }: Key): boolean => key === 'Enter' || key === ' ';

/** Opens the more menu on a tab, once the key that asks for it has been handled. */
function openMenuAt(tabs: Tabs, item: JQuery): void {
  tabs.after(0, () => {
    tabs.buildPopupMenu(hrefOf(anchorOf(item)));
    tabs.positionFocusState(tabs.moreButton, true);
  });
}

function goTo(tabs: Tabs, item: JQuery, opensMenu = false): void {
  const isOverflowed = tabs.isTabOverflowed(item);
  if (!isOverflowed) focusItem(tabs, item);
  if (isOverflowed || opensMenu) openMenuAt(tabs, item);
}

function step(tabs: Tabs, from: JQuery, direction: number): void {
  const items = reachableItems(tabs);
  const next = from[direction > 0 ? 'nextAll' : 'prevAll']().filter(items).first();
  const hasMenu = tabs.hasMoreButton() && tabs.isScrollableTabs();
  const [add, actions] = [tabs.addTabButton[0], tabs.moreActionsBtn[0]];
  const button = direction < 0 ? (actions ?? add) : hasMenu ? undefined : (add ?? actions);
  if (next.length) goTo(tabs, next);
  else if (button) button.focus();
  else goTo(tabs, direction > 0 ? items.first() : items.last(), hasMenu);
}

function activateByKey(tabs: Tabs, item: JQuery): void {
  if (item.is('.has-popupmenu')) {
    controlOf(item, 'popupmenu')?.open();
    return;
  }
  const anchor = item.is('.add-tab-button') ? addByItem(tabs) : anchorOf(item);
  const href = hrefOf(anchor);
  if (activateChosen(tabs, anchor)) {
    if (anchor.is('[ng-click], [data-ng-click]')) anchor[0]?.click();
    anchor[0]?.focus();
  }
  tabs.handleOutboundLink(href);
  tabs.positionFocusState(anchor);
}

export function handleTabKeyDown(this: Tabs, event: Key): void {
  const item = $(event.currentTarget as HTMLElement).parent();
  const direction = directionOf(event);
  if (this.isDisabled() && event.key !== 'Tab') event.preventDefault();
  if (this.isDisabled() || event.shiftKey || event.ctrlKey || event.metaKey) return;
  if (event.altKey) {
    this.handleDismissibleTabKeydown(event);
    return;
  }
  if (direction) step(this, item, direction);
  else if (!isActivation(event)) return;
  // The application menu listens for a click, which Space does not give a link.
  else if (!this.handleAppMenuTabKeydown(event)) anchorOf(item)[0]?.click();
  else if (!item.is('.is-disabled')) activateByKey(this, item);
  event.preventDefault();
}

export function handleDismissibleTabKeydown(this: Tabs, event: Key): void {
  const item = $(event.target as HTMLElement).closest('li');
  if (!event.altKey || event.key !== 'Backspace' || !item.is('.dismissible:not(.is-disabled)')) return;
  event.preventDefault();
  closeItem(this, item);
}

/** False for an event on the application-menu trigger, which is that menu's to handle. */
export const handleAppMenuTabKeydown = (event: { target?: unknown }): boolean =>
  !$(event.target as HTMLElement).closest('.application-menu-trigger').length;

export function handleMoreButtonKeydown(this: Tabs, event: Key): void {
  const direction = directionOf(event);
  if (!direction && !isActivation(event)) return;
  event.preventDefault();
  if (this.isDisabled() || this.moreButton.is('.is-disabled')) return;
  if (direction < 0) this.findLastVisibleTab();
  else openMenuAt(this, listItemOf(this, this.activeAnchor));
}

export function handleAddButtonKeydown(this: Tabs, event: Key): void {
  // Tab must lead on, or the keyboard would be caught here.
  if (event.key === 'Tab') return;
  event.preventDefault();
  if (this.isDisabled()) return;
  const direction = directionOf(event);
  if (isActivation(event)) {
    this.handleAddButton();
    if (this.addTabButton.is(':focus')) this.handleAddButtonFocus();
  } else if (direction < 0) goTo(this, reachableItems(this).last(), this.hasMoreButton());
  else if (direction && this.hasMoreActions()) this.moreActionsBtn[0]?.focus();
  else if (direction) goTo(this, reachableItems(this).first());
}

export function handleMoreActionsButtonKeydown(this: Tabs, event: Key): void {
  const direction = directionOf(event, false);
  if (!direction || controlOf(this.moreActionsBtn, 'popupmenu')?.isOpen) return;
  event.preventDefault();
  if (this.isDisabled()) return;
  if (direction > 0) goTo(this, reachableItems(this).first());
  else if (this.addTabButton.length) this.addTabButton[0]?.focus();
  else if (this.hasMoreButton()) openMenuAt(this, visibleItems(this).last());
  else this.findLastVisibleTab();
}

/** Inside a panel, Ctrl+Up goes to its tab, and Alt+Delete closes a dismissible one unless a text is being edited. */
export function handlePanelKeydown(this: Tabs, event: Key): void {
  if (event.isDefaultPrevented() || this.isDisabled()) return;
  const anchor = linked($(event.currentTarget as HTMLElement), 'tab-link');
  const isEditing = $(event.target as Element).closest(FIELDS).length > 0;
  if (event.ctrlKey && event.key === 'ArrowUp') goTo(this, listItemOf(this, anchor));
  else if (event.altKey && event.key === 'Delete' && !isEditing && anchor.parent().is('.dismissible'))
    this.closeDismissibleTab(hrefOf(anchor));
  else return;
  event.preventDefault();
}
