// The grid of swatches. The page has one at a time, drawn anew at each opening.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { controlOf } from '../../core/Control';
import { escapeHTML } from '../../core/escape';
import { Locale } from '../../locale/Locale';
import { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import { Tooltip } from '../../overlays/tooltip/Tooltip';
import { theme } from '../../themes/theme';
import type { ColorPicker } from './ColorPicker';
import { getThemeMode, isSameColor, type PaletteColor } from './palette';

/**
 * The old list is found by this id before a new one is drawn, and the popup menu is given the same
 * id.
 */
const MENU_ID = 'colorpicker-menu';

interface Swatch {
  label: string;
  value: string;
  title: string;
  /** The ending of its automation attributes. */
  part: string;
  hasBorder: boolean;
}

/**
 * Adds one item to the list and gives back its link, whose child is the coloured span, so that the
 * caller can paint and mark it.
 */
function addSwatch(
  picker: ColorPicker,
  list: JQuery,
  { label, value, title, part, hasBorder }: Swatch,
): JQuery {
  const anchor = $('<a href="#">')
    .attr({ 'data-label': label, 'data-value': value, title })
    // Set as data too, since jQuery would read "292929" from the attribute as a number.
    .data({ label, value })
    .append($('<span class="swatch">').toggleClass('is-border', hasBorder));
  list.append($('<li>').append(anchor));
  addAttributes(anchor, picker, picker.settings.attributes, part);
  new Tooltip(anchor, { title: escapeHTML(title) });
  return anchor;
}

/** The colours that have the picker's value. Of several, the one that was chosen stands alone. */
function currentColors(picker: ColorPicker): PaletteColor[] {
  // With `showLabel` the text is a name, which must become digits before it can be compared with
  // the palette.
  const hex = picker.settings.showLabel ? picker.getHexFromLabel(picker.text) : picker.text;
  const same = picker.settings.colors.filter(({ value }) => isSameColor(value, hex));
  const chosen = same.filter((color) => picker.nameOf(color) === picker.itemLabel);
  return chosen.length ? chosen : same;
}

export function updateColorMenu(this: ColorPicker): JQuery {
  const old = $(document.getElementById(MENU_ID) ?? []);
  // The trigger has to be read before the list goes, since jQuery's `remove()` drops the data.
  // Without an old list the set is empty and has no trigger.
  controlOf(old.data('trigger'), 'popupmenu')?.close(true, true);
  removeList(old);

  const { themes, colors, clearable, clearableText } = this.settings;
  const mode = getThemeMode(theme.currentTheme.id);
  const { border, checkmark } = themes[mode];
  const current = currentColors(this);
  const list = $(`<ul id="${MENU_ID}" class="popupmenu colorpicker">`);
  for (const color of colors) {
    const [label, value] = [this.nameOf(color), this.inCase(color.value.replace('#', ''))];
    // "light, contrast" splits into "light" and "contrast", so under 'matched-only' such a swatch
    // has no border in dark mode.
    const hasBorder = border === 'all' || !!color.border?.split(/\W+/).includes(mode);
    const anchor = addSwatch(this, list, {
      label,
      value,
      title: `${label} #${value}`,
      part: label,
      hasBorder,
    });
    anchor.children().css('background-color', `#${value}`);
    if (!current.includes(color)) continue;
    const shade = Number.parseInt(color.number, 10);
    // Shade "03" becomes 3. With the default rules that finds "two" in light mode, by [3, 10], but
    // "one" in contrast mode, by [1, 3]. A shade outside the ranges is still selected, without a
    // kind of mark.
    const [mark] = Object.entries(checkmark).find(([, [low, high]]) => low <= shade && shade <= high) ?? [];
    anchor.addClass(mark ? `is-selected checkmark-${mark}` : 'is-selected');
    anchor.parent().addClass('is-selected is-checked');
  }
  if (clearable) {
    const label = clearableText ?? '';
    const value = this.element.attr('data-action') === 'foreColor' ? '000000' : '';
    const swatch = { label, value, title: label, part: 'clear', hasBorder: border === 'all' };
    addSwatch(this, list, swatch).children().addClass('is-empty');
  }
  return list.appendTo(document.body);
}

export function toggleList(this: ColorPicker): void {
  const { element, settings } = this;
  // A read-only field is refused just when `editable` is true. With `editable` false, being
  // read-only must not keep the list from opening.
  if (this.isDisabled() || (element.prop('readOnly') && settings.editable) || this.isPickerOpen) return;
  const menu = this.updateColorMenu();
  this.menu = menu;
  this.isPickerOpen = true;
  this.setClass(element.parent(), 'is-open');

  // A toolbar's item tells of its own selection by the same event, but without an anchor.
  this.on('selected.list', (_event, anchor?: JQuery) => void (anchor?.jquery && choose(this, anchor)));
  this.on('close.list', () => {
    // Comes before the event, so that a listener of 'listclosed' finds the picker closed and can
    // open it again.
    endOpening(this);
    this.raise('listclosed', 'select');
  });
  menu.on('destroy', () => removeList(menu));
  // The page's placement and offset are merged key by key: `{ x: 5 }` gives x 5 and keeps y 10.
  // What is in `rest` replaces the values above it whole.
  const { placementOpts, offset, ...rest } = settings.popupmenuSettings;
  new PopupMenu(element, {
    ariaListbox: true,
    menuId: MENU_ID,
    trigger: 'immediate',
    attachToBody: true,
    placementOpts: {
      containerOffsetX: 10,
      containerOffsetY: 10,
      parentXAlignment: Locale.isRTL() ? 'right' : 'left',
      ...placementOpts,
    },
    offset: { x: 0, y: 10, ...offset },
    ...rest,
  });
}

function choose(picker: ColorPicker, anchor: JQuery): void {
  const { element } = picker;
  if (!element.hasClass('colorpicker-editor-button')) picker.itemLabel = anchor.attr('data-label');
  if (!picker.isEditor) picker.setColor(anchor.attr('data-value'), picker.itemLabel);
  const items = controlOf(element, 'toolbarflexitem')?.toolbarAPI?.items ?? [];
  if (!items.some((item) => item.type === 'colorpicker' && item.overflowed)) element[0]?.focus();
  // Raised last, so that a listener finds the label and colour as they are after the choice.
  picker.raise('change');
}

/**
 * Unbinds both listeners of an opening by their namespace. If they stayed, the next opening would
 * add a second pair, and one choice would be handled twice.
 */
function endOpening(picker: ColorPicker): void {
  picker.off('.list');
  picker.isPickerOpen = false;
  picker.setClass(picker.element.parent(), 'is-open', false);
}

function removeList(list: JQuery): void {
  for (const anchor of list.find('a')) controlOf(anchor, 'tooltip')?.destroy();
  list.remove();
}

/** Takes an open list away without any event, as the picker ends. */
export function dropList(picker: ColorPicker): void {
  if (!picker.isPickerOpen) return;
  // Unbinds 'close.list' first, so that a close during `destroy` below would not announce
  // 'listclosed'.
  endOpening(picker);
  controlOf(picker.element, 'popupmenu')?.destroy();
}
