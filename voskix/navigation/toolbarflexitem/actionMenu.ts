// The more button's menu has an entry for each item of its toolbar, which shows while that item does not fit.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import type { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import { submenuOf } from '../../overlays/popupmenu/records';
import { originalOf } from '../toolbar/mirrors';
import type { ToolbarFlex } from '../toolbarflex/ToolbarFlex';
import { entriesOf, type MenuEntry } from './records';
import type { ToolbarFlexItem } from './ToolbarFlexItem';

const menuOf = (item: ToolbarFlexItem): PopupMenu | undefined =>
  item.type === 'actionbutton' ? controlOf(item.element, 'popupmenu') : undefined;

/** The toolbar whose items get entries. A contextual one makes its own, and must not have them twice. */
const toolbarOf = ({ toolbarAPI }: ToolbarFlexItem): ToolbarFlex | undefined =>
  toolbarAPI?.isContextual ? undefined : toolbarAPI;

/** Copies of entries without the ids that the originals have in the page. */
const withoutIds = (entries: readonly MenuEntry[]): MenuEntry[] =>
  entries.map(({ id: _id, menuId: _menuId, submenu, ...entry }) => ({
    ...entry,
    ...(submenu && { submenu: withoutIds(submenu) }),
  }));

export function renderMoreActionsMenu(this: ToolbarFlexItem): void {
  const [menu, toolbar] = [menuOf(this), toolbarOf(this)];
  if (!menu || !toolbar) return;
  let list = menu.menu;
  if (!list.length) list = this.made.list = $('<ul class="popupmenu">').insertAfter(this.element);
  this.teardownPredefinedItems();

  const entries = toolbar
    .toPopupmenuData()
    .menu.map((entry) => ({ ...entry, submenu: entry.submenu && withoutIds(entry.submenu) }));
  this.predefinedItems = $('<ul>')
    .html(menu.renderItem({ noMenuWrap: true, menu: entries }))
    .children();
  this.linkToolbarItems(entries);
  list.prepend(this.predefinedItems);
  menu.updated({ menu: list, predefined: this.predefinedItems.find('li').addBack() });
  this.menuRendered = true;
}

export function linkToolbarItems(
  this: ToolbarFlexItem,
  data: readonly MenuEntry[] | { menu: readonly MenuEntry[] },
): void {
  link('menu' in data ? data.menu : data, this.predefinedItems);
}

function link(entries: readonly MenuEntry[], elements: JQuery): void {
  for (const [index, { itemLink, elementLink, submenu }] of entries.entries()) {
    const element = elements.eq(index);
    if (itemLink) itemLink.actionButtonLink = element.data('original-button', itemLink.element);
    if (elementLink)
      $(elementLink).data('action-button-link', element.data('original-menu-element', elementLink));
    if (submenu) link(submenu, entriesOf(submenuOf(element)));
  }
}

/** Copies a menu button's menu when its copy is about to show: it may have been filled since, or be filled now. */
export function copySubmenu(item: ToolbarFlexItem, entry: JQuery): void {
  const [menu, button] = [menuOf(item), controlOf(originalOf(entry), 'toolbarflexitem')];
  if (!menu || button?.type !== 'menubutton') return;
  const copy = (): void => {
    const { submenu = [] } = button.toPopupmenuData() ?? {};
    const list = submenuOf(entry).html(menu.renderItem({ noMenuWrap: true, menu: withoutIds(submenu) }));
    link(submenu, entriesOf(list));
    showChecked(list.find('li'));
    menu.markupItems();
  };
  copy();
  controlOf(button.element, 'popupmenu')?.callSource(null, false, undefined, false, copy);
}

const sourceOf = (copy: HTMLElement): JQuery =>
  $(($(copy).data('original-menu-element') ?? []) as HTMLElement);

function showChecked(copies: JQuery): void {
  for (const copy of copies) $(copy).toggleClass('is-checked', sourceOf(copy).hasClass('is-checked'));
}

export function unlinkToolbarItems(this: ToolbarFlexItem): void {
  for (const entry of this.predefinedItems) {
    const item = controlOf(originalOf($(entry)), 'toolbarflexitem');
    if (item) item.actionButtonLink = undefined;
  }
  const copies = this.predefinedItems.removeData('original-button').find('li');
  for (const copy of copies) sourceOf(copy).removeData('action-button-link');
  copies.removeData('original-menu-element');
}

export function teardownPredefinedItems(this: ToolbarFlexItem): void {
  this.unlinkToolbarItems();
  this.predefinedItems.remove();
  this.predefinedItems = $();
}

/** Whether the menu offers anything but the entries of the toolbar's items. */
const hasOwnEntries = (item: ToolbarFlexItem, menu: PopupMenu): boolean =>
  entriesOf(menu.menu).not(item.predefinedItems).length > 0 || !!menu.settings.beforeOpen;

export function refreshMoreActionsMenu(this: ToolbarFlexItem): void {
  const [menu, toolbar] = [menuOf(this), toolbarOf(this)];
  if (!menu || !toolbar || menu.isOpen) return;
  if (!this.menuRendered && !menu.settings.beforeOpen) this.renderMoreActionsMenu();
  const items = toolbar.items.filter((item) => item.actionButtonLink);
  const focus = document.activeElement;

  // The first try is without the more button: it takes room itself, and would keep out an item that fits.
  this.setClass(this.element, 'no-overflowed-items', !hasOwnEntries(this, menu));
  if (items.some((item) => item.overflowed)) this.setClass(this.element, 'no-overflowed-items', false);
  const away = items.filter((item) => item.overflowed && item.visible);

  for (const item of items) {
    const overflowed = away.includes(item);
    const entry: MenuEntry = { ...item.toPopupmenuData(), id: undefined, overflowed };
    menu.refreshMenuItem(item.actionButtonLink, entry);
    item.actionButtonLink?.toggleClass('is-overflowed', overflowed).toggleClass('hidden', !overflowed);
    this.setClass(item.element, 'is-overflowed', overflowed);
  }
  showChecked(this.predefinedItems.find('li'));
  menu.refreshHasIcons();
  this.hasNoOverflowedItems = !away.length;
  toolbar.keepTabStop(focus);
}

/** Takes a more button that has nothing to offer out of the bar, or brings it back. */
export function setEmpty(item: ToolbarFlexItem, hasNoOverflow: boolean): void {
  const menu = menuOf(item);
  if (!menu) return;
  const isEmpty = hasNoOverflow && !hasOwnEntries(item, menu);
  item.trueHasNoOverflowedItems = isEmpty;
  item.setClass(item.element, 'no-overflowed-items', isEmpty);
  const { toolbarAPI } = item;
  if (!isEmpty || !item.focused || !toolbarAPI || item.settings.allowTabs) return;
  toolbarAPI.focusedItem = item;
  toolbarAPI.navigate(-1, undefined, false);
}
