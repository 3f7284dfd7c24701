// The focus on the set's parts, and the indicator that is drawn over it.
import $ from 'jquery';
import { anchorOf, hrefOf, itemsOf, menuOf, reachableItems, selectedItem } from './items';
import type { Tabs } from './Tabs';

/** The place of an element in a scrolling parent, in the parent's own pixels also while a dialog is scaled in. */
function boxWithin(element: HTMLElement, parent: HTMLElement): Record<string, number> {
  const [box, outer] = [element.getBoundingClientRect(), parent.getBoundingClientRect()];
  const drawn = outer.width / parent.offsetWidth;
  const scale = drawn < 0.99 ? drawn : 1;
  return {
    left: (box.left - outer.left) / scale + parent.scrollLeft - parent.clientLeft,
    top: (box.top - outer.top) / scale + parent.scrollTop - parent.clientTop,
    width: box.width / scale,
    height: box.height / scale,
  };
}

/** Lays the indicator over a part, by default the selected one. Unless told, it shows while a tab has the focus. */
export function positionFocusState(this: Tabs, given?: JQuery, isVisible?: boolean): void {
  const chosen = given ?? (this.moreButton.is('.is-selected') ? this.moreButton : selectedItem(this));
  const target = chosen.is('a') ? chosen.parent() : chosen;
  const isButton = target.is(this.moreButton.add(this.addTabButton));
  const [parent] = isButton || !this.tablistContainer.length ? this.element : this.tablistContainer;
  if (!target[0] || !parent || (target.is(this.moreButton) && this.isScrollableTabs())) {
    this.hideFocusState();
    return;
  }
  if (!this.focusState.parent().is(parent)) this.focusState.prependTo(parent);
  // Where it stood before, it could itself be what makes the list scroll.
  this.focusState
    .css({ left: 0, width: 0 })
    .css(boxWithin(target[0], parent))
    .toggleClass('is-selected', target.hasClass('is-selected'))
    .toggleClass('is-visible', isVisible ?? itemsOf(this).is('.is-focused'));
}

/** Reads and clears the mark that a pointer has brought the focus. */
function cameByPointer(part: JQuery): boolean {
  const isMarked = part.data('focused-by-click') === true;
  part.removeData('focused-by-click');
  return isMarked;
}

export function handleAddFocusData(this: Tabs, _event: unknown, part: JQuery): void {
  const target = part.is('li') ? anchorOf(part) : part;
  if (!target.is(document.activeElement ?? [])) target.data('focused-by-click', true);
}

export function handleTabFocus(this: Tabs, event: JQuery.Event, anchor: JQuery): boolean {
  if (this.isDisabled()) {
    event.preventDefault();
    return false;
  }
  const isByKey = !cameByPointer(anchor);
  const item = anchor.parent();
  if (this.isTabOverflowed(item)) {
    this.buildPopupMenu(hrefOf(anchor));
    this.positionFocusState(this.moreButton.addClass('is-focused'));
  } else this.positionFocusState(item.addClass('is-focused'), isByKey);
  return true;
}

export function handleMoreButtonFocus(this: Tabs): void {
  this.positionFocusState(this.moreButton, !cameByPointer(this.moreButton));
}
export function handleAddButtonFocus(this: Tabs): void {
  this.positionFocusState(this.addTabButton, true);
}

/** Focuses a tab, and brings it into sight. */
export function focusItem(tabs: Tabs, item: JQuery): void {
  anchorOf(item)[0]?.focus({ preventScroll: tabs.isScrollableTabs() });
  tabs.scrollTabList(item);
}

export const visibleItems = (tabs: Tabs): JQuery => reachableItems(tabs).not(tabs.getOverflowTabs());

/** Focuses the last tab that has not overflowed, and returns it. */
export function findLastVisibleTab(this: Tabs): JQuery {
  const item = visibleItems(this).last();
  focusItem(this, item);
  return item;
}
export function focusFirstVisibleTab(this: Tabs): void {
  focusItem(this, visibleItems(this).first());
}

export function bindFocus(tabs: Tabs): void {
  tabs.listen(
    tabs.tablist,
    'focusin',
    'a',
    (event) => void tabs.handleTabFocus(event, $(event.currentTarget)),
  );
  tabs.on('focusout', (event) => {
    itemsOf(tabs).has(event.target).removeClass('is-focused');
    if (tabs.element.has(event.relatedTarget as Element).length) return;
    const hasOpenMenu = [...itemsOf(tabs)].some((item) => menuOf($(item)).is('.is-open'));
    if (!hasOpenMenu && !tabs.moreButton.is('.is-selected, .popup-is-open')) tabs.hideFocusState();
  });
}
