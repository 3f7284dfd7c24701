// The pointer and the keys inside an open menu.
import $ from 'jquery';
import { Environment } from '../../core/Environment';
import { Locale } from '../../locale/Locale';
import { listenFirst } from '../listenFirst';
import { navigableItems, PASSED_OVER } from './items';
import type { PopupMenu } from './PopupMenu';
import { closeSubmenus, enterSubmenu } from './submenus';

/** Makes an item the current one. */
export function highlight(this: PopupMenu, target: JQuery | HTMLElement, preventScroll = false): void {
  const anchor = $(target).first();
  if (!anchor.length) return;
  this.menu.find('li.is-focused').removeClass('is-focused');
  anchor.closest('li').addClass('is-focused');
  anchor[0]?.focus({ preventScroll });
}

function currentItem({ menu }: PopupMenu): JQuery {
  const focused = menu.find(document.activeElement as HTMLElement).closest('li');
  return focused.length ? focused : menu.find('li.is-focused').first();
}

/** Goes some items on or back. One step wraps around the list's ends; a row of swatches does not. */
function move(menu: PopupMenu, by: number, wraps = true): true {
  const current = currentItem(menu);
  const list = current.length ? current.parent() : menu.menu;
  const navigable = navigableItems(list);
  const items = navigable.add(current);
  const from = current.length ? items.index(current) : -Number(by > 0);
  const next = items.get()[wraps ? (from + by + items.length) % items.length : from + by];
  if (!next || !navigable.is(next)) return true;
  closeSubmenus(menu, list);
  menu.highlight($(next).children('a'));
  return true;
}

function enter(menu: PopupMenu): boolean {
  const item = currentItem(menu).filter('.submenu:not(.is-disabled)');
  if (item.length) enterSubmenu(menu, item);
  return item.length > 0;
}
function leave(menu: PopupMenu): boolean {
  const parent = currentItem(menu).parentsUntil(menu.menu, 'li').first();
  menu.highlight(parent.children('a'));
  closeSubmenus(menu, parent);
  return parent.length > 0;
}

function rowLength({ menu }: PopupMenu): number {
  const tops = [...navigableItems(menu)].map((item) => item.offsetTop);
  return tops.filter((top) => top === tops[0]).length;
}

/** The arrow keys, each true when it has acted. From right to left, the mirrored key also enters and leaves. */
type Arrows = Readonly<Record<string, (menu: PopupMenu) => boolean>>;
const IN_FIELD: Arrows = { ArrowUp: (menu) => move(menu, -1), ArrowDown: (menu) => move(menu, 1) };
const IN_MENU: Arrows = {
  ...IN_FIELD,
  ArrowLeft: (menu) => leave(menu) || (Locale.isRTL() && enter(menu)),
  ArrowRight: (menu) => enter(menu) || (Locale.isRTL() && leave(menu)),
};
const IN_SWATCHES: Arrows = {
  ArrowLeft: (menu) => move(menu, Locale.isRTL() ? 1 : -1),
  ArrowRight: (menu) => move(menu, Locale.isRTL() ? -1 : 1),
  ArrowUp: (menu) => move(menu, -rowLength(menu), false),
  ArrowDown: (menu) => move(menu, rowLength(menu), false),
};

/** Space clicks the check box of an item, or else the item. True when it has acted. */
function space(menu: PopupMenu, target: JQuery): boolean {
  const item = menu.menu.find(target).filter('li, a').closest('li');
  const [checkbox] = item.children('a').find('input:checkbox');
  (checkbox ?? item.children('a')[0])?.click();
  return item.length > 0 || target.is('.tab, .tab > *, .tab-more');
}

function handleKey(menu: PopupMenu, event: JQuery.KeyDownEvent): void {
  const { element, settings } = menu;
  const { key } = event;
  const target = $(event.target as HTMLElement);
  const isField = element.hasClass('autocomplete');
  const arrows = settings.menu === 'colorpicker-menu' ? IN_SWATCHES : isField ? IN_FIELD : IN_MENU;

  if (key === 'Escape' || key === 'Tab') {
    menu.close(true);
    if (key === 'Escape') event.stopImmediatePropagation();
  } else if (
    // An anchor without an address gets no click from Enter.
    key === ' ' || (key === 'Enter' && target.is('a:not([href])')) ? space(menu, target) : arrows[key]?.(menu)
  ) {
    event.preventDefault();
    event.stopPropagation();
  } else if (isField && key !== 'Enter' && !target.is(element) && Environment.browser.isFirefox()) {
    element.triggerHandler(event);
    element.trigger('focus').val(String(element.val()));
  }
}

function handleClick(menu: PopupMenu, event: JQuery.ClickEvent): void {
  const target = $(event.target as HTMLElement);
  // A check box or switch in an item works by itself, and leaves the menu open.
  if (target.is('input:checkbox') || target.closest('.switch').length) return;
  event.preventDefault();
  const item = target.closest('li');
  if (item.is('.submenu:not(.is-disabled)') && !target.is('ul')) {
    if (event.detail) menu.openSubmenu(item);
    else enterSubmenu(menu, item);
  }
  menu.handleItemClick(event, item.children('a'));
}

export function handleKeys(this: PopupMenu): void {
  const { menu } = this;
  this.off('.keys');
  this.listen(menu, 'click.open.keys', (event) => handleClick(this, event));
  if (this.settings.mouseFocus)
    this.listen(menu, 'mouseenter.open.keys', 'li', (event) => {
      const item = $(event.target).closest('li').not(PASSED_OVER);
      this.highlight(item.children('a'), true);
    });

  // The list hears its own keys before what it stands in does; the document hears those of the trigger.
  let heard: unknown;
  const hear = (event: JQuery.KeyDownEvent): void => {
    if (heard === (event.originalEvent ?? event)) return;
    heard = event.originalEvent ?? event;
    handleKey(this, event);
  };
  this.listen(menu, 'keydown.open.keys', hear);
  // The key that has opened the menu is still on its way to the document.
  this.whileOpen(1, () => listenFirst(this, 'keydown.open.keys', hear));
}
