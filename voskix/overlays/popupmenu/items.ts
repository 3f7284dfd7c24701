// The roles and states of a menu's items.
import $ from 'jquery';
import { attributeValues } from '../../core/attributes';
import { nodesExcept } from '../nodesExcept';
import type { Mount } from './Mount';
import type { PopupMenu } from './PopupMenu';
import { iconOf, submenuArrow, submenuOf } from './records';

/** The items that neither keys nor pointer highlight. */
export const PASSED_OVER = '.separator, .hidden, .heading, .group, .is-disabled, .is-placeholder';

export const navigableItems = (list: JQuery): JQuery =>
  list.children('li').not(PASSED_OVER).children('a:not([disabled])').parent();

const itemsOf = (list: JQuery): JQuery => list.children('li').not('.heading, .separator');

/** The item's index in its list, after those of the items that it stands under: "2-0". */
function pathOf(item: JQuery, root: JQuery): string {
  const chain = [...item.parentsUntil(root, 'li').get().reverse(), ...item];
  return chain.map((each) => itemsOf($(each).parent()).index(each)).join('-');
}

/** Gives roles and states to all items of a list, also those of its submenus. */
export function markupItems(this: PopupMenu, list: JQuery = this.menu): void {
  const { mount, element, settings } = this;
  if (!mount) return;
  const { ariaListbox, attributes } = settings;
  const items = list.find('li');
  mount.setAttr(list, {
    role: ariaListbox ? 'listbox' : 'menu',
    'aria-labelledby': element.attr('id') ?? null,
  });
  mount.setAttr(items.filter('.separator'), { role: ariaListbox ? 'none' : 'separator' });
  mount.setAttr(items.not('.separator'), { role: 'none' });

  const ending = element.is('.flex-toolbar *') ? '-menu-item' : '';
  for (const each of items.not('.heading, .separator')) {
    const item = $(each);
    const anchor = item.children('a');
    if (!anchor.length) continue;
    mount.setAttr(anchor, { role: ariaListbox ? 'option' : 'menuitem', tabindex: '-1' });
    if (attributes)
      mount.setAttr(anchor, attributeValues(this, attributes, `option-${pathOf(item, this.menu)}${ending}`));
    markSubmenu(this, mount, item, anchor);
    markChoice(this, mount, item, anchor);
  }
  showStates(this, list);
  this.refreshHasIcons(list);
}

function markSubmenu(menu: PopupMenu, mount: Mount, item: JQuery, anchor: JQuery): void {
  const bare = item.children('ul');
  if (bare.length) mount.wrap(bare, '<div class="wrapper">');
  const wrapper = item.children('div.wrapper');
  if (wrapper.length) {
    mount.setClass(item, 'submenu');
    mount.setClass(wrapper.children('ul'), 'popupmenu');
    mount.setAttr(wrapper.children('ul'), { role: 'menu', 'aria-label': anchor.text().trim() });
    if (menu.element.parent().is('.datagrid-cell-wrapper')) {
      mount.setClass(item, 'has-selectable-submenu');
      mount.setClass(wrapper.find('li').not('.heading, .separator'), 'is-selectable');
    }
  }
  if (!item.hasClass('submenu')) return;
  if (!anchor.children('span').length) mount.wrap(nodesExcept(anchor, 'svg'), '<span>');
  if (!anchor.children('svg.arrow').length) mount.own($(submenuArrow()).appendTo(anchor));
  mount.setAttr(anchor, { 'aria-haspopup': 'true', 'aria-expanded': String(item.is('.is-submenu-open')) });
}

function markChoice(menu: PopupMenu, mount: Mount, item: JQuery, anchor: JQuery): void {
  // A checked item makes its group a choice, unless the item says itself that it is checked on its own.
  if (item.is('.is-checked:not(.is-toggleable, .is-multiselectable)') && !menu.hasSelectableSeparator(item)) {
    const kind = menu.menu.hasClass('is-multiselectable') ? 'is-multiselectable' : 'is-selectable';
    mount.setClass(menu.getAdjacentSelectables(item), kind);
  }
  if (!item.hasClass('is-not-checked')) return;
  mount.setClass(item, 'is-not-checked', false);
  if (!menu.settings.ariaListbox) mount.setAttr(anchor, { role: 'menuitemcheckbox' });
}

/** Writes what the items' classes say, disabled and checked, into the attributes of their anchors. */
export function showStates(menu: PopupMenu, list: JQuery = menu.menu, disabledValue = 'true'): void {
  const { mount } = menu;
  if (!mount) return;
  const hasChoices = list
    .find('.is-selectable, .is-multiselectable, .separator')
    .addBack()
    .is('[class*="selectable"]');
  for (const each of list.find('li > a')) {
    const anchor = $(each);
    const item = anchor.parent();
    const isDisabled = item.hasClass('is-disabled');
    mount.setAttr(anchor, {
      'aria-disabled': isDisabled ? 'true' : null,
      disabled: isDisabled ? disabledValue : null,
    });

    const checked = String(item.hasClass('is-checked'));
    const isCheckable =
      item.is('.is-checked, .is-toggleable') ||
      each.getAttribute('role') === 'menuitemcheckbox' ||
      (hasChoices && menu.isSelectable(item));
    if (!isCheckable || item.hasClass('submenu')) continue;
    if (menu.settings.ariaListbox) mount.setAttr(anchor, { 'aria-selected': checked });
    else mount.setAttr(anchor, { role: 'menuitemcheckbox', 'aria-checked': checked });
  }
}

/** Gives "has-icons" to a list, and each of its submenus, where an item has an icon. */
export function refreshHasIcons(this: PopupMenu, list: JQuery = this.menu): void {
  const items = list.children('li');
  this.mount?.setClass(list, 'has-icons', iconOf(items.children('a')).length > 0);
  for (const item of items.filter('.submenu')) this.refreshHasIcons(submenuOf($(item)));
}
