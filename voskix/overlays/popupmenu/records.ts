// Menus as records: to markup and back.
import $ from 'jquery';
import { asText } from '../../core/escape';
import { isHiddenByPage } from '../../core/hiddenByPage';
import { createIcon } from '../../core/icons';
import { nodesExcept } from '../nodesExcept';
import type { PopupMenu } from './PopupMenu';

export type Selectable = 'single' | 'multiple';

export interface PopupMenuData {
  menuId?: string;
  hasIcons?: boolean;
  menu: PopupMenuItemData[];
  /** The items are written without a list around them. */
  noMenuWrap?: boolean;
  selectable?: Selectable;
}
/**
 * One record type covers three shapes, and renderItem tests them in this order: a separator if
 * that key is defined, a list if menu is set, otherwise a plain item.
 */
export interface PopupMenuItemData extends Partial<PopupMenuData> {
  text?: string;
  /** The id of the item's anchor. */
  id?: string;
  icon?: string;
  disabled?: boolean;
  /**
   * Left undefined, this counts as visible in renderItem but as hidden in refreshMenuItem.
   */
  visible?: boolean;
  submenu?: PopupMenuItemData[];
  /** Marks the record as a separator line, whatever the value. */
  separator?: boolean;
  /** The heading after a separator, and the kind of choice in the section that it opens. */
  heading?: string;
  nextSectionSelect?: Selectable;
  /**
   * Written by refreshMenuItem on the records of a submenu, so that its callback can tell them
   * from top-level ones.
   */
  isSubmenuItem?: boolean;
}
type Renderable = PopupMenuItemData | readonly PopupMenuItemData[] | null | undefined;
export type Refreshed = (this: PopupMenu, item: HTMLElement, data: PopupMenuItemData) => void;

const ITEM_CLASS = { single: 'is-selectable', multiple: 'is-multiselectable' } as const;
/**
 * Written on a separator, these classes govern the items after it. The selection code reads them
 * back from the page, as recordOf does.
 */
export const SECTION_CLASS = {
  single: 'single-selectable-section',
  multiple: 'multi-selectable-section',
} as const;
const KINDS = ['single', 'multiple'] as const;

export const submenuArrow = (): string => createIcon({ icon: 'dropdown', classes: 'arrow icon-dropdown' });
/** The list of an item's submenu, with or without its wrapper. */
export const submenuOf = (item: JQuery): JQuery => item.find('ul.popupmenu').first();
/** The icon that stands for an item, as opposed to its arrow, its close sign or a user's status. */
export const iconOf = (anchor: JQuery): JQuery =>
  anchor.children('svg.icon').not('.close, .icon-dropdown, .image-user-status *').first();

const id = (value: string | undefined): string => (value ? ` id="${asText(value)}"` : '');
const classes = (...names: unknown[]): string => ` class="${names.filter(Boolean).join(' ')}"`;

/**
 * Turns a record into markup, calling itself for lists and submenus. An array is treated as a
 * record with only a menu, so a bare array of two items gives one list holding both.
 */
export function renderItem(given?: Renderable): string {
  if (!given) return '';
  const data: PopupMenuItemData = Array.isArray(given) ? { menu: given } : (given as PopupMenuItemData);
  // A record with nextSectionSelect "single" and heading "View" becomes two list items: the
  // separator with the class single-selectable-section, then the heading. Without a heading only
  // the separator is written.
  if (data.separator !== undefined) {
    const section = data.nextSectionSelect && SECTION_CLASS[data.nextSectionSelect];
    const heading = data.heading ? `<li class="heading">${asText(data.heading)}</li>` : '';
    return `<li${classes('separator', section)}></li>${heading}`;
  }
  if (data.menu) {
    const items = Array.isArray(data.menu) ? data.menu.map(renderItem).join('') : '';
    const list = `<ul${id(data.menuId)}${classes('popupmenu', data.hasIcons && 'has-icons')}>${items}</ul>`;
    return data.noMenuWrap ? items : list;
  }
  // An empty array still counts as a submenu: the item gets its arrow and an empty list, which a
  // source can fill later.
  const hasSubmenu = Array.isArray(data.submenu);
  const state = classes(
    'popupmenu-item',
    data.disabled && 'is-disabled',
    data.visible === false && 'hidden',
    data.selectable && ITEM_CLASS[data.selectable],
    hasSubmenu && 'submenu',
  );
  const label = `${data.icon ? createIcon(data.icon) : ''}<span>${asText(data.text)}</span>`;
  const [arrow, submenu] = hasSubmenu ? [submenuArrow(), renderItem(data.submenu)] : ['', ''];
  return `<li${state}><a${id(data.id)} href="#">${label}${arrow}</a>${submenu}</li>`;
}

/**
 * Reads one list item back into the record that renderItem would take. Optional keys are left out
 * when they are empty, while text, disabled and visible are written for every plain item.
 */
function recordOf(item: JQuery): PopupMenuItemData {
  if (item.hasClass('separator')) {
    const nextSectionSelect = KINDS.find((kind) => item.hasClass(SECTION_CLASS[kind]));
    // The heading is folded into the separator's record, and only if it follows directly. That is
    // why recordsOf skips heading elements, which would otherwise come back as items of their own.
    const heading = item.next('.heading').text().trim();
    return { separator: true, ...(nextSectionSelect && { nextSectionSelect }), ...(heading && { heading }) };
  }
  const anchor = item.children('a').first();
  const [id, icon, submenu] = [anchor.attr('id'), iconOf(anchor).getIconName(), submenuOf(item)];
  const selectable = KINDS.find((kind) => item.hasClass(ITEM_CLASS[kind]));
  return {
    text: anchor.text().trim(),
    disabled: item.hasClass('is-disabled'),
    visible: !isHiddenByPage(item),
    ...(id && { id }),
    ...(icon && { icon }),
    ...(selectable && { selectable }),
    ...(submenu.length > 0 && { submenu: recordsOf(submenu) }),
  };
}
/**
 * Takes direct children only; deeper items are reached through recordOf, which calls this again
 * for a submenu.
 */
const recordsOf = (list: JQuery): PopupMenuItemData[] =>
  [...list.children('li').not('.heading')].map((item) => recordOf($(item)));

interface ReadOptions {
  /** The list or wrapper to read in place of the menu's own. */
  contextElement?: JQuery | HTMLElement;
  noMenuWrap?: boolean;
}
/**
 * With noMenuWrap the answer is the bare array of items; otherwise it is a record that also
 * carries the list's id and its has-icons state.
 */
export function toData(this: PopupMenu, options: ReadOptions & { noMenuWrap: true }): PopupMenuItemData[];
export function toData(this: PopupMenu, options?: ReadOptions): PopupMenuData;
export function toData(this: PopupMenu, options: ReadOptions = {}): PopupMenuData | PopupMenuItemData[] {
  const context = $(options.contextElement ?? this.menu);
  const list = context.is('.popupmenu-wrapper') ? context.children('ul') : context;
  const [menu, menuId] = [recordsOf(list), list.attr('id')];
  return options.noMenuWrap
    ? menu
    : { ...(menuId && { menuId }), hasIcons: list.hasClass('has-icons'), menu };
}

/** Brings an item, and those of its submenu, in line with a record. */
export function refreshMenuItem(
  this: PopupMenu,
  target: HTMLElement | JQuery | undefined,
  data: PopupMenuItemData | undefined,
  callback?: Refreshed,
): void {
  const item = $(target ?? []);
  const [element] = item;
  // Does nothing without a record, or for an item that is not inside this menu. A missing target
  // becomes an empty set and ends here too.
  if (!element || !data || !this.menu.has(element).length) return;
  const anchor = item.find('a').first();
  if (data.text && data.text !== anchor.text().trim()) {
    // The icon and the arrow of a submenu outlive a change of the label.
    nodesExcept(anchor, 'svg').remove();
    const label = $('<span>').text(data.text);
    if (iconOf(anchor).length) iconOf(anchor).after(label);
    else anchor.prepend(label);
  }
  // Both states are set from the record as a whole: leaving out disabled enables the item, and
  // leaving out visible hides it. Records from toData carry both.
  item.toggleClass('is-disabled', data.disabled === true).toggleClass('hidden', data.visible !== true);
  if (!data.icon || iconOf(anchor).getIconName() !== data.icon) iconOf(anchor).remove();

  if (data.submenu) {
    // Headings are dropped so that positions agree with the records, where a heading belongs to
    // its separator. For an item, a separator, its heading and another item, the indexes are 0, 1
    // and 2 on both sides. Surplus records find no element and are ignored.
    const children = submenuOf(item.addClass('submenu')).children(':not(.heading)');
    for (const [index, record] of children.length ? data.submenu.entries() : []) {
      record.isSubmenuItem = true;
      if (record.separator === undefined) this.refreshMenuItem(children[index], record, callback);
    }
  }
  // Runs after the submenu's items have been handled, so the callback hears of the children before
  // their parent.
  callback?.call(this, element, data);
}
