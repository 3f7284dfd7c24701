// The closed picker: container, swatch, trigger and what the field holds.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { createIconElement } from '../../core/icons';
import { labelsById } from '../../core/labelsOf';
import { Locale } from '../../locale/Locale';
import '../../masks/maskinput/MaskInput';
import { audibleText } from '../../core/audibleText';
import type { ColorPicker } from './ColorPicker';
import { isHex, withHash } from './palette';

/**
 * One entry for each position: the "#" and six hex digits. The six share one expression, which
 * works because it has no `g` flag and so keeps no position between tests.
 */
const HEX_MASK = ['#', ...Array<RegExp>(6).fill(/[\da-fA-F]/)];
const BORDERS_PX = 4;

/**
 * `empty` outranks the rest: nothing is written as the value, and the swatch is not marked as
 * invalid.
 */
export interface FieldValue {
  hex?: string;
  label?: string;
  empty?: boolean;
  invalid?: boolean;
}

/**
 * Starts from empty collections, and an editor's button keeps them for container and swatch, so
 * later calls on these do nothing there.
 */
export function drawParts(picker: ColorPicker): void {
  const { element, isEditor } = picker;
  picker.container = picker.swatch = picker.icon = $();
  if (!isEditor) {
    if (picker.isInlineLabel) picker.setClass(picker.inlineLabel, 'colorpicker-container');
    else {
      element.wrap('<span class="colorpicker-container">');
      picker.undo(() => void element.unwrap('.colorpicker-container'));
    }
    picker.container = element.parent();
    const swatch = $('<span class="swatch">').toggleClass('is-empty', !picker.text);
    picker.swatch = picker.own(swatch.prependTo(picker.container));
    // A mask from an earlier build must go first, because it would keep names from being typed
    // once `showLabel` is on.
    controlOf(element, 'mask')?.destroy();
    if (!picker.settings.showLabel) picker.childControl(element, 'mask', { pattern: HEX_MASK });
    picker.setAttr(element, { autocomplete: 'off' });
  }
  const holder = isEditor ? element : picker.container;
  // An icon that is already in the holder is kept, and `picker.icon` then stays empty.
  if (holder.find('.trigger .icon').length) return;
  const trigger = picker.own($('<span class="trigger">').appendTo(holder));
  picker.icon = createIconElement({ icon: 'dropdown', classes: 'icon-dropdown' }).appendTo(trigger);
  picker.mark(trigger, 'trigger');
}

export function addAria(this: ColorPicker): void {
  const { element } = this;
  this.setAttr(element, { 'aria-haspopup': 'listbox', 'aria-expanded': false });
  // An editor's button stays a button: as a combobox it would lose the name that its content gives it.
  if (this.isEditor) return;
  this.setAttr(element, { role: 'combobox', 'aria-autocomplete': 'list' });
  this.own(audibleText(Locale.translate('UseArrow')).appendTo(labelsById(element).first()));
}

/**
 * Reads only a width in the element's own style. With 150px and a swatch of 20px, the container
 * gets 150px and the field 150 - 4 - 20 = 126px.
 */
export function setCustomWidth(this: ColorPicker): void {
  const widthPx = Number.parseInt(this.element[0]?.style.width ?? '', 10);
  if (!widthPx || this.isEditor) return;
  this.setStyle(this.container, { width: `${widthPx}px` });
  this.setStyle(this.element, { width: `${widthPx - BORDERS_PX - (this.swatch.width() ?? 0)}px` });
}

/**
 * Keeps what is read apart from what is stored. With `showLabel` and upper case, "#efaa30" named
 * "Amber06" shows as "Amber06", while the attribute holds "#EFAA30". An invalid "#12" is stored as
 * well, but the swatch gets no colour.
 */
export function setValueOnField(this: ColorPicker, { hex, label = '', empty, invalid }: FieldValue): void {
  const written = empty || typeof hex !== 'string' ? '' : this.inCase(hex);
  this.swatch
    .toggleClass('is-empty', !!empty)
    .toggleClass('is-invalid', !!invalid && !empty)
    .css('background-color', invalid ? '' : written);
  const [input] = this.element;
  if (input instanceof HTMLInputElement) write(input, this.settings.showLabel ? label : written);
  this.element.attr(this.isEditor ? 'data-value' : 'value', written);
  this.setAttr(this.element, { 'aria-description': label || null });
  // Discards the record of the attribute written just above. Otherwise `followAttribute` would
  // take it for a write by the page, and could remove `is-empty` from a field that was just
  // emptied.
  this.writes.takeRecords();
}

/** Shows a colour that the page has written into the attribute, unless the field shows another text by now. */
export function followAttribute(picker: ColorPicker): void {
  // Until something sets the text of an input, the browser lets it follow the attribute, so a
  // difference means that other text has been entered since.
  if (picker.text !== picker.getHexValue()) return;
  const hex = withHash(picker.text);
  picker.swatch
    .removeClass('is-empty')
    .toggleClass('is-invalid', !isHex(hex))
    .css('background-color', isHex(hex) ? hex : '');
}

/** Writes a text. Where only its case changes, the caret stays where the typing is. */
function write(input: HTMLInputElement, text: string): void {
  // The selection is read before the assignment, which can move the caret to the end. From "#1a"
  // to "#1A" the length is the same and the caret is put back; with another length the old
  // position might not fit.
  const { value, selectionStart, selectionEnd } = input;
  input.value = text;
  if (value !== text && value.length === text.length && input === document.activeElement)
    input.setSelectionRange(selectionStart, selectionEnd);
}
