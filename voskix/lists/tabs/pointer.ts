// The mouse and the finger on the list. A tab answers the press, and does not wait for the click.
import $ from 'jquery';
import { activateChosen } from './activation';
import { addByItem, closeItem } from './editing';
import { anchorOf, hrefOf, isURL } from './items';
import type { Tabs } from './Tabs';

const MIDDLE_BUTTON = 1;
const SECONDARY_BUTTON = 2;

const isOnCloseIcon = (event: JQuery.TriggeredEvent): boolean =>
  $(event.target).closest('.close.icon').length > 0;
const isClosable = (tabs: Tabs, item: JQuery): boolean =>
  !tabs.isDisabled() && item.is('.dismissible:not(.is-disabled)');

/**
 * Returns false for a disabled or separating item, and for a tab whose address is loaded into a
 * panel. The other ways out return true.
 */
export function handleTabClick(this: Tabs, event: JQuery.TriggeredEvent, item: JQuery): boolean {
  if (this.isDisabled() || item.is('.is-disabled, .separator')) return false;
  if (!this.handleAppMenuTabKeydown(event)) return true;
  this.popupmenu?.close(true, true);
  if (item.is('.has-popupmenu')) {
    this.positionFocusState(item, false);
    return true;
  }
  // The middle button closes a tab when it hits the close icon, and never activates one.
  if (event.button === MIDDLE_BUTTON) {
    if (isClosable(this, item) && isOnCloseIcon(event)) closeItem(this, item);
    event.preventDefault();
    return true;
  }
  const anchor = item.is('.add-tab-button') ? addByItem(this) : anchorOf(item);
  // Read before the activation, since `callSource` puts a hash in place of an address once its
  // panel has come, and the last line has to know what the tab was.
  const href = hrefOf(anchor);
  if (!activateChosen(this, anchor)) return true;
  this.handleAddFocusData(event, anchor);
  anchor[0]?.focus({ preventScroll: true });
  this.scrollTabList(anchor.parent());
  this.positionFocusState(anchor, false);
  return !(this.settings.lazyLoad === true && isURL(href));
}

export function bindPointer(tabs: Tabs): void {
  const { tablist, tablistContainer } = tabs;
  tabs.listen(tablist, 'mousedown', '> li', (event) => {
    const item = $(event.currentTarget);
    // A middle press on the icon does not count here: it goes on to `handleTabClick`, which closes
    // the tab itself.
    const closes = isOnCloseIcon(event) && event.button !== MIDDLE_BUTTON;
    if (!closes && event.button !== SECONDARY_BUTTON) {
      tabs.handleAddFocusData(event, item);
      return tabs.handleTabClick(event, item);
    }
    event.preventDefault();
    // A tab with a popup menu closes on the press already. Other tabs wait for the click listener
    // below.
    if (closes && item.is('.has-popupmenu') && isClosable(tabs, item)) closeItem(tabs, item);
    return true;
  });
  // Heard on the way down, since the menu of a dropdown tab keeps its click from the list.
  const keepPage = (event: Event): void => {
    const anchor = $(event.target as HTMLElement).closest('a');
    // With `lazyLoad` on, an address is content for a panel, so the browser must not follow it.
    // With it off, the click goes through as a plain link, unless the tab is disabled.
    const isLink = isURL(hrefOf(anchor)) && tabs.settings.lazyLoad !== true;
    if (!isLink || anchor.parent().is('.is-disabled')) event.preventDefault();
  };
  tablist[0]?.addEventListener('click', keepPage, true);
  // The listener is found again only by the same function and the same capture flag.
  tabs.undo(() => tablist[0]?.removeEventListener('click', keepPage, true));
  tabs.listen(tablist, 'click', '.close.icon:not(.is-disabled)', (event) => {
    const item = $(event.currentTarget).closest('li');
    if (isClosable(tabs, item)) closeItem(tabs, item);
    return false;
  });

  tabs.listen(tablistContainer, 'scroll', () => tabs.renderEdgeFading());
  tabs.listen(tablistContainer, 'mousewheel', (event) => {
    // An event that was triggered by script has no original event, and then both distances are 0.
    const { deltaX = 0, deltaY = 0 } = (event.originalEvent ?? {}) as Partial<WheelEvent>;
    // A wheel that turns only up and down moves the list sideways. In a right-to-left list
    // `scrollLeft` falls below 0 on the way to the end, so a `deltaY` of 100 adds -100 there.
    if (!deltaX && tabs.isScrollableTabs())
      event.currentTarget.scrollLeft += tablist.css('direction') === 'rtl' ? -deltaY : deltaY;
  });
}
