import $ from 'jquery';
import { Locale } from '../../locale/Locale';
import { pageFunction } from '../pageFunction';
import { navigableItems } from './items';
import type { PopupMenu } from './PopupMenu';
import { submenuOf } from './records';
import { submenuBox } from './submenuBox';

const HOVER_DELAY_MS = 300;
/** How far the pointer must have gone to the right to be on its way into a submenu there. */
const LEAST_ADVANCE = 3.5;

/** Closes the open submenus inside a list, or that of one item. */
export function closeSubmenus(menu: PopupMenu, inside: JQuery): void {
  const items = inside
    .find('li.is-submenu-open')
    .addBack('li.is-submenu-open')
    .removeClass('is-submenu-open');
  menu.mount?.setAttr(items.children('a'), { 'aria-expanded': 'false' });
  inside.find('.popupmenu.is-open').removeClass('is-open').add(inside.find('.wrapper')).removeAttr('style');
}

/** Shows an item's submenu, after the source has filled it. */
export function openSubmenu(this: PopupMenu, item: JQuery, fromSource = false): void {
  if (fromSource || !pageFunction(this.settings.beforeOpen)) this.showSubmenu(item);
  else this.callSource(undefined, true, submenuOf(item).length ? submenuOf(item) : item, true);
}

/** Opens an item's submenu and leads the keyboard into it, as soon as it has its items. */
export function enterSubmenu(menu: PopupMenu, item: JQuery): void {
  menu.enteredItem = item;
  if (submenuOf(item).hasClass('is-open')) menu.showSubmenu(item);
  else menu.openSubmenu(item);
}

export function showSubmenu(this: PopupMenu, item: JQuery): void {
  this.ask('show-submenu', item);
  if (item.children('ul').length) this.markupItems();
  const wrapper = item.children('div.wrapper').first();
  const list = wrapper.children('ul');
  const [row] = item;
  if (!row || !list.length) return;
  closeSubmenus(this, item.parent());
  list.addClass('is-open');
  item.addClass('is-submenu-open');
  this.mount?.setAttr(item.children('a'), { 'aria-expanded': 'true' });

  const size = { width: list.outerWidth() ?? 0, height: list.outerHeight() ?? 0 };
  const view = { width: document.documentElement.clientWidth || innerWidth, height: innerHeight };
  const bottomMargin = Number(this.settings.placementOpts.containerOffsetY) || 0;
  const box = submenuBox(row.getBoundingClientRect(), size, view, { isRTL: Locale.isRTL(), bottomMargin });
  if (box.width < size.width) list.css({ width: box.width, minWidth: 0 });
  if (box.height < size.height) list.css('height', box.height);
  wrapper.offset({ left: box.left + scrollX, top: box.top + scrollY });

  if (this.enteredItem?.is(item)) this.highlight(navigableItems(list).first().children('a'));
  this.enteredItem = undefined;
}

/** Opens a submenu under a resting pointer, and closes it when the pointer leaves in another direction. */
export function bindSubmenuHover(menu: PopupMenu): void {
  let [entryX, lastX] = [0, 0];
  menu.listen(document, 'mousemove.open', (event) => {
    lastX = event.pageX ?? 0;
  });
  menu.listen(menu.menu, 'mouseenter.open touchend.open', 'li.submenu:not(.is-disabled)', (event) => {
    const { currentTarget, target, pageX = 0 } = event as JQuery.TriggeredEvent;
    if (target.closest('li') !== currentTarget || target.matches('ul')) return;
    entryX = pageX;
    menu.submenuOpenTimeout?.();
    menu.submenuOpenTimeout = menu.whileOpen(HOVER_DELAY_MS, () => menu.openSubmenu($(currentTarget)));
  });
  menu.listen(menu.menu, 'mouseleave.open', 'li.submenu', (event) => {
    menu.submenuOpenTimeout?.();
    const item = $(event.currentTarget);
    const opensLeftward = Number.parseFloat(item.children('.wrapper')[0]?.style.left ?? '') < 0;
    const moved = lastX - entryX;
    if (opensLeftward ? moved >= 0 : moved < LEAST_ADVANCE) closeSubmenus(menu, item);
  });
}
