// The icons and colour swatches of the options, in the list and in the field.
import $ from 'jquery';
import { escapeHTML } from '../../core/escape';
import { createIcon, createIconElement } from '../../core/icons';
import { parseSettings } from '../../core/settings';
import type { Dropdown } from './Dropdown';

/** What "data-icon" may hold in place of a name. A colour is "#" with hex digits, or a class. */
interface IconRecord {
  icon?: string;
  color?: string;
  class?: string;
  colorOver?: string;
  classOver?: string;
}
export interface IconEntry {
  icon: string;
  isIcon: boolean;
  isSwatch: boolean;
  html: string;
  /** The class of the colour after a blank, and that of the highlighted row. */
  classList: string;
  classListOver: string;
  isClassList: boolean;
  isClassListOver: boolean;
  specColor?: string;
  specColorOver?: string;
  obj?: IconRecord;
}
export interface ListIcons {
  hasIcons: boolean;
  /** One entry for each option, in their order. */
  items: IconEntry[];
  pseudoElemIcon?: JQuery;
  /** The entry that the field shows. */
  idx: number;
}

export function setListIcon(this: Dropdown): void {
  this.listIcon.pseudoElemIcon?.remove();
  this.listIcon = { hasIcons: false, items: [], idx: -1 };
  if (this.settings.multiple || !this.element[0]?.querySelector('[data-icon]')) return;
  for (const option of this.options) {
    const icon = option.dataset.icon;
    this.setItemIcon({ icon: icon?.startsWith('{') ? parseSettings(option, 'data-icon') : icon });
  }
  this.listIcon.hasIcons = this.listIcon.items.some((entry) => entry.isIcon);
  if (this.listIcon.hasIcons) this.listIcon.pseudoElemIcon = fieldIcon().prependTo(this.pseudoElem);
}

/** Completes an entry from its icon value and appends it to the table. */
export function setItemIcon(this: Dropdown, given: { icon?: string | IconRecord; html?: string }): void {
  const obj = typeof given.icon === 'object' ? given.icon : undefined;
  const icon = (typeof given.icon === 'object' ? given.icon.icon : given.icon) ?? '';
  const [specColor, classList] = readColor(obj?.color ?? obj?.class);
  const [specColorOver, classListOver] = readColor(obj?.colorOver ?? obj?.classOver);
  const isSwatch = icon === 'swatch';
  const html = isSwatch
    ? `<span class="swatch${escapeHTML(classList)}"></span>`
    : createIcon({ icon, classes: `listoption-icon${classList}` });
  this.listIcon.items.push({
    ...{ icon, obj, isSwatch, specColor, specColorOver, classList, classListOver },
    html: icon && html,
    isIcon: Boolean(icon),
    isClassList: Boolean(classList),
    isClassListOver: Boolean(classListOver),
  });
}

const readColor = (color = ''): [specific: string | undefined, classList: string] =>
  color.startsWith('#') ? [color, ''] : [undefined, color && ` ${color}`];

/** Gives an icon the colour of its entry. A class of the palette, such as "azure07", stands for its token. */
export function paintIcon(icon: JQuery, entry: IconEntry, isHighlighted = false): void {
  const [specific, classes] =
    isHighlighted && (entry.isClassListOver || entry.specColorOver)
      ? [entry.specColorOver, entry.classListOver]
      : [entry.specColor, entry.classList];
  const [, family, shade] = /\b([a-z]+)(\d\d)\b/.exec(classes) ?? [];
  icon
    .removeClass(entry.classList + entry.classListOver)
    .addClass(classes)
    .css('color', specific ?? (family ? `var(--vosk-${family}-${Number(shade) * 10})` : ''));
}
export const iconIn = (item: HTMLElement | undefined): JQuery =>
  $(item ?? []).find('.listoption-icon, .swatch');

/** Gives the icon of this item its highlighted colour, and that of the highlighted one its own again. */
export function setItemIconOverColor(this: Dropdown, item?: JQuery | HTMLElement): void {
  if (!this.listIcon.hasIcons) return;
  const [element] = $(item ?? []);
  const wanted = element && this.rows.find((row) => row.item === element);
  for (const row of [this.highlighted, wanted])
    if (row?.icon) paintIcon(iconIn(row.item), row.icon, row === wanted);
}

function fieldIcon(entry?: IconEntry): JQuery {
  const icon = createIconElement({ icon: entry?.icon, classes: 'listoption-icon' });
  if (entry?.isIcon) paintIcon(icon, entry);
  else icon.find('use').removeAttr('href');
  return icon;
}

/** Shows the icon of the first option in the field. */
export function updateItemIcon(this: Dropdown, options: ArrayLike<HTMLOptionElement>): void {
  const { listIcon } = this;
  if (!listIcon.hasIcons) return;
  listIcon.idx = options[0]?.index ?? -1;
  const icon = fieldIcon(listIcon.items[listIcon.idx]);
  listIcon.pseudoElemIcon?.replaceWith(icon);
  listIcon.pseudoElemIcon = icon;
  copyFieldIcon(this);
}

/** Shows the field's icon in the search field, which covers it. */
export function copyFieldIcon({ list, listIcon }: Dropdown): void {
  list?.toggleClass('has-icons', listIcon.hasIcons).children('.listoption-icon').remove();
  list?.append(listIcon.pseudoElemIcon?.clone() ?? []);
}
