// The menu of the more button. It holds copies of the tabs, and is built each time it opens.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { navigableItems } from '../../overlays/popupmenu/items';
import { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import { activateChosen } from './activation';
import { isCloseKey } from './dropdownTabs';
import { addByItem, closeItem } from './editing';
import { anchorOf, hrefOf, isURL, itemsOf, linked, listItemOf, menuOf } from './items';
import { directionOf } from './keys';
import type { Tabs } from './Tabs';

/**
 * One id serves every set on the page, so there can be one such menu at a time.
 */
const MENU_ID = 'tab-container-popupmenu';

/**
 * The copy keeps classes such as `dismissible` and `is-disabled`, which the menu's selectors rely
 * on, and loses those that would make it look or act like a tab in the list.
 */
function copyOf(tabs: Tabs, item: JQuery): JQuery {
  const copy = $('<li>').addClass(item.attr('class') ?? '');
  copy.removeClass('tab is-selected is-focused is-open has-popupmenu draggable arrange-item');
  // Only a scrollable set lists its selected tab among all the others, so only there is a tick
  // useful.
  copy.toggleClass('is-checked', item.is('.is-selected') && tabs.isScrollableTabs());
  const anchor = anchorOf(item);
  if (!anchor.length) return copy.text(item.text());

  // The menu would follow an address that the tab is to load.
  const isLoaded = isURL(hrefOf(anchor)) && tabs.settings.lazyLoad === true;
  const link = $('<a>', { href: isLoaded ? '#' : hrefOf(anchor) }).appendTo(copy);
  // The close icon stands beside the anchor in a tab but inside the link in a copy, which is where
  // the click handler in `bindMenu` looks for it.
  link.append(anchor.contents().clone() as JQuery, item.children('.icon').clone());
  link.find('.icon-more').remove();
  // Cloned ids would otherwise occur twice in the page.
  link.find('[id]').removeAttr('id');
  // `data` returns the link it was set on, so this one line joins tab and copy both ways.
  anchor.data('moremenu-link', link.data('original-tab', anchor));
  // A dropdown tab's own menu becomes a nested list: a tab with two entries gives one copy holding
  // a list of two.
  const inner = [...menuOf(item).children('li')].map((each) => copyOf(tabs, $(each)));
  return inner.length ? copy.append($('<ul>').append(inner)) : copy;
}

export function buildPopupMenu(this: Tabs, href?: string): void {
  const { moreButton } = this;
  // The menu that is still in the page may belong to another set. It is found through its trigger
  // and destroyed first, which frees the id.
  controlOf($(`#${MENU_ID}`).data('trigger'), 'popupmenu')?.destroy();
  const isScrollable = this.isScrollableTabs();
  const items = [...itemsOf(this).not('.hidden')].filter(
    (item) => isScrollable || this.isTabOverflowed(item),
  );
  // With no tab to show or no button to hang it on, no menu is built, though an earlier one has
  // been destroyed by now.
  if (!items.length || !moreButton.length) return;
  const list = $('<ul class="tab-list-spillover">')
    .attr('id', MENU_ID)
    .toggleClass('is-selectable', isScrollable);
  list.append(items.map((item) => copyOf(this, $(item)))).appendTo(document.body);
  itemsOf(this).removeClass('is-focused');

  bindMenu(this, list);
  // The popup finds its list by id, so the list has to be in the page already.
  const popup = new PopupMenu(moreButton, {
    menu: MENU_ID,
    trigger: 'immediate',
    autoFocus: false,
    attachToBody: true,
    removeOnDestroy: true,
    offset: { x: isScrollable ? 1 : 3 },
    attributes: this.settings.attributes,
  });
  this.popupmenu = popup;
  this.positionFocusState(moreButton.addClass('popup-is-open'));

  const navigable = navigableItems(list).children('a');
  // `listItemOf` turns an anchor inside a dropdown tab into the tab itself, whose copy is then
  // highlighted. If the wanted tab has no copy here, the first entry is taken.
  const wanted = listItemOf(this, href ? this.getAnchor(href) : this.activeAnchor);
  const copy = navigable.filter(linked(anchorOf(wanted), 'moremenu-link'));
  popup.highlight(copy.length ? copy : navigable.first());
}

function bindMenu(tabs: Tabs, list: JQuery): void {
  const { moreButton } = tabs;
  tabs.listen(moreButton, 'selected.more', (_event, copy: JQuery) =>
    choose(tabs, linked(copy, 'original-tab')),
  );
  // The end of the menu undoes all that its building set up. Clearing `popupmenu` is what lets the
  // next click on the more button open a new one.
  tabs.listen(list, 'destroy.more', () => {
    tabs.off('.more');
    tabs.popupmenu = undefined;
    tabs.anchors.removeData('moremenu-link');
    moreButton.removeClass('popup-is-open is-focused');
    tabs.positionFocusState(undefined, false);
  });
  // Delegated handlers run before the menu's own.
  tabs.listen(list, 'click.more', '.dismissible > a > .close', (event) => {
    closeCopy(tabs, $(event.currentTarget).parent());
    // Keeps the click from going on to choose the tab that is being closed.
    return false;
  });
  tabs.listen(list, 'keydown.more', 'a', (event) => handleMenuKey(tabs, event, list));
}

/**
 * The copy was chosen, so the original has had no click of its own. One is passed on where
 * something depends on it: an inline `onclick`, or the application-menu trigger.
 */
function choose(tabs: Tabs, original: JQuery): void {
  const anchor = original.parent().is('.add-tab-button') ? addByItem(tabs) : original;
  activateChosen(tabs, anchor);
  if (anchor[0]?.onclick || anchor.parent().is('.application-menu-trigger')) anchor[0]?.click();
  tabs.moreButton[0]?.focus();
  tabs.scrollTabList(listItemOf(tabs, anchor));
}

function closeCopy(tabs: Tabs, copy: JQuery): void {
  // The tab is looked up before the menu closes, because removing a copy from the page also
  // removes its link to the tab.
  const item = linked(copy, 'original-tab').parent();
  tabs.popupmenu?.close();
  closeItem(tabs, item);
}

/** Makes the menu a stretch of the row of tabs: the arrows go through it, and leave it at either end. */
function handleMenuKey(tabs: Tabs, event: JQuery.KeyDownEvent, list: JQuery): boolean {
  const copy = $(event.currentTarget as HTMLElement);
  if (isCloseKey(event) && copy.parent().is('.dismissible')) {
    closeCopy(tabs, copy);
    return false;
  }
  const anchors = navigableItems(list).children('a');
  const [index, direction] = [anchors.index(copy), directionOf(event)];
  if (index < 0 || !direction) return true;
  // Indexing a plain array gives undefined past either end. With three entries, going on from
  // index 2 asks for 3 and going back from 0 asks for -1, and both leave the menu; `get(-1)` would
  // have wrapped to the last entry.
  const next = anchors.get()[index + direction];
  if (next) tabs.popupmenu?.highlight(next);
  else leaveMenu(tabs, direction);
  return false;
}

/**
 * Going back leads to the last tab in sight. Going on leads to the add button, else the
 * more-actions button, else round to the first tab in sight.
 */
function leaveMenu(tabs: Tabs, direction: number): void {
  tabs.popupmenu?.close();
  const button = tabs.addTabButton[0] ?? tabs.moreActionsBtn[0];
  if (direction < 0) tabs.findLastVisibleTab();
  else if (button) button.focus();
  else tabs.focusFirstVisibleTab();
}

export function handleMoreButtonClick(this: Tabs, event: JQuery.Event): boolean {
  if (this.isDisabled() || this.moreButton.is('.is-disabled')) return false;
  if (!this.hasMoreButton()) event.stopPropagation();
  if (this.popupmenu) this.popupmenu.close();
  else this.buildPopupMenu();
  // Building the menu has just laid the indicator over the button. A click needs none, whereas
  // `openMenuAt` shows it for the keyboard.
  this.hideFocusState();
  return true;
}
