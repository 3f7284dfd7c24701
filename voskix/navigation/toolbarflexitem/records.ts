// An item as a record: for the more menu, and for whoever asks for its state.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import type { PopupMenuItemData } from '../../overlays/popupmenu/PopupMenu';
import { submenuOf } from '../../overlays/popupmenu/records';
import type { ItemComponent, ItemType } from './itemTypes';
import type { ToolbarFlexItem } from './ToolbarFlexItem';

export interface MenuEntry extends PopupMenuItemData {
  itemLink?: ToolbarFlexItem;
  /** The entry of a menu button's own menu that this one copies. */
  elementLink?: HTMLElement;
  submenu?: MenuEntry[];
  overflowed?: boolean;
}

export interface ItemData extends Pick<PopupMenuItemData, 'icon' | 'text' | 'submenu'> {
  type: ItemType | undefined;
  disabled: boolean;
  focused: boolean;
  selected: boolean;
  overflowed: boolean;
  visible: boolean;
  readOnly?: boolean;
  actionButtonLink?: JQuery;
  componentAPI?: ItemComponent;
  predefinedItems?: JQuery;
}

/**
 * Headings are left out because withLinks matches these elements to menu records purely by
 * position.
 */
export const entriesOf = (list: JQuery): JQuery => list.children('li').not('.heading');

/**
 * Takes the first icon drawn by a direct use child, passing over close and dropdown icons. Without
 * a name it gives an empty object, so spreading the result adds no icon key.
 */
function iconOf({ element }: ToolbarFlexItem): { icon?: string } {
  const icon = element.find('.icon:not(.close, .icon-dropdown):has(> use)').first().getIconName();
  return icon ? { icon } : {};
}

/** What an item is called: its content, else its label. */
function textOf({ element }: ToolbarFlexItem): string {
  // Elements that cannot have labels have no such property, hence the empty list.
  const labels = $((element[0] as HTMLInputElement | undefined)?.labels ?? []);
  const value = element.filter('input[type="button"]').attr('value');
  // The order is the precedence, and each candidate is trimmed first: a button that holds only
  // blanks and has the aria-label "Save" is called "Save". With nothing usable the name is an
  // empty string.
  const names = [element.text(), value, labels.text(), element.attr('aria-label'), element.attr('title')];
  return names.map((name) => name?.trim()).find(Boolean) ?? '';
}

const menuRecords = ({ element }: ToolbarFlexItem): PopupMenuItemData[] =>
  controlOf(element, 'popupmenu')?.toData({ noMenuWrap: true }) ?? [];

/**
 * Pairs record number n with list entry number n, then does the same for each submenu with the
 * list below that entry. The records must therefore come in the order of entriesOf; a record past
 * the end of the list gets an undefined elementLink.
 */
function withLinks(records: readonly PopupMenuItemData[], list: JQuery): MenuEntry[] {
  const sources = entriesOf(list);
  return records.map((record, index) => ({
    ...record,
    elementLink: sources[index],
    ...(record.submenu && { submenu: withLinks(record.submenu, submenuOf(sources.eq(index))) }),
  }));
}

/** The item's entry in the more menu. Search fields and the more button have none. */
export function toPopupmenuData(this: ToolbarFlexItem): MenuEntry | undefined {
  if (this.isSearch || this.type === 'actionbutton') return undefined;
  const { element, disabled, visible } = this;
  const entry: MenuEntry = { itemLink: this, disabled, visible, text: textOf(this), ...iconOf(this) };
  if (this.type !== 'menubutton') return entry;
  // The id is prefixed with the toolbar's own, so the copy does not repeat the id of the button:
  // "file" in a toolbar "tb1" becomes "tb1-file". A button without an id gives an entry without
  // one.
  const id = element.attr('id');
  const submenu = withLinks(menuRecords(this), controlOf(element, 'popupmenu')?.menu ?? $());
  return { ...entry, ...(id && { id: `${this.toolbarAPI?.uniqueId}-${id}` }), submenu };
}

/**
 * Optional keys are left out rather than set to undefined, so their presence tells what applies to
 * the item. A checkbox, for example, gets no text.
 */
export function toData(this: ToolbarFlexItem): ItemData {
  const { type, disabled, focused, selected, overflowed, visible, actionButtonLink, componentAPI } = this;
  const hasText = type === 'button' || type === 'menubutton' || type === 'colorpicker';
  return {
    ...{ type, disabled, focused, selected, overflowed, visible },
    ...(this.hasReadOnly && { readOnly: this.readOnly }),
    ...(actionButtonLink && { actionButtonLink }),
    ...(componentAPI && { componentAPI }),
    ...iconOf(this),
    ...(hasText && { text: textOf(this) }),
    ...(type === 'actionbutton' && { predefinedItems: this.predefinedItems }),
    ...(this.hasMenu && { submenu: menuRecords(this) }),
  };
}
