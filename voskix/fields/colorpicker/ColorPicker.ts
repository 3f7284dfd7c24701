import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { Locale } from '../../locale/Locale';
import * as field from './field';
import * as list from './list';
import {
  decimal2rgb,
  getThemeMode,
  isHex,
  isSameColor,
  type PaletteColor,
  rgb2hex,
  withHash,
} from './palette';
import { COLORPICKER_DEFAULTS, type ColorPickerSettings } from './settings';
import './ColorPicker.css';

export type { PaletteColor } from './palette';
export { COLORPICKER_DEFAULTS, type ColorPickerSettings } from './settings';

/** A field for a colour, typed as digits or chosen from a grid of swatches. It also works on an editor's button. */
@control('colorpicker', COLORPICKER_DEFAULTS, { selector: 'input.colorpicker' })
export class ColorPicker extends Control<ColorPickerSettings> {
  container = $();
  swatch = $();
  icon = $();
  /** The list of swatches, while it is open. */
  menu = $();
  inlineLabel = $();
  inlineLabelText = $();
  isInlineLabel = false;
  isPickerOpen = false;
  /** The name of the swatch that was chosen last. It tells apart swatches of the same value. */
  itemLabel: string | undefined;
  /** Hears what the page writes into the attribute, as a record that comes late. */
  readonly writes = new MutationObserver(() => field.followAttribute(this));

  setCustomWidth = field.setCustomWidth;
  addAria = field.addAria;
  setValueOnField = field.setValueOnField;
  toggleList = list.toggleList;
  updateColorMenu = list.updateColorMenu;
  getThemeMode = getThemeMode;
  getThemeVariant = getThemeMode;
  decimal2rgb = decimal2rgb;
  rgb2hex = rgb2hex;

  get isEditor(): boolean {
    return this.settings.placeIn === 'editor' || this.element.hasClass('colorpicker-editor-button');
  }
  /** What the field says, or the value of an editor's button. */
  get text(): string {
    return String((this.isEditor ? this.element.attr('data-value') : this.element.val()) ?? '');
  }

  override build(): void {
    const { element, settings, text } = this;
    settings.clearableText ||= Locale.translate('None');
    this.inlineLabel = element.closest('label');
    this.inlineLabelText = this.inlineLabel.find('.label-text');
    this.isInlineLabel = element.parent().hasClass('inline');
    field.drawParts(this);
    this.restoreAtReset((!this.isEditor && this.getHexValue()) || text, (first) => {
      this.setColor(first);
      // The browser writes digits, also where names are shown.
      this.after(0, () => void (this.text === this.getHexValue() && this.setColor(this.text)));
    });
    // An earlier build may have left a name in a field that now shows digits.
    if (text) this.setColor(settings.showLabel ? text : this.getHexFromLabel(text) || text);
    else element.filter('input[value]').attr('value', ''); // by which pages read the colour

    if (settings.disabled) this.disable();
    else if (!settings.editable) this.setAttr(element, { readonly: '' });
    this.drawState();
    if (settings.colorOnly) this.setClass(element.parent(), 'color-only');
    if (!this.isEditor)
      for (const input of element) this.own(this.writes).observe(input, { attributeFilter: ['value'] });
    this.addAria();
    this.mark(element, 'colorpicker');
    this.setCustomWidth();
    this.undo(() => list.dropList(this));
  }
  override handleEvents(): void {
    const { element, settings } = this;
    const opener = this.isEditor ? element : this.icon.parent().add(this.swatch);
    this.listen(opener, 'click', () => this.toggleList());
    this.on('openlist', () => this.toggleList());
    this.on('focus blur', ({ type }) => this.setClass(element.parent(), 'is-focused', type === 'focus'));
    const readText = (): void => {
      const { text } = this;
      // Digits of the palette count as that colour, also where names are shown.
      if (settings.showLabel && !this.getLabelFromHex(text)) this.setColor(this.hexFor(text), text);
      else this.setColor(text);
    };
    this.on('blur paste input change keyup', readText);
    this.whenLocked(element, () => this.drawState());
    this.on('keydown', (event) => {
      if (event.key === 'Enter') readText();
      if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return;
      event.preventDefault();
      this.toggleList();
    });
  }
  override destroy(): this {
    super.destroy();
    return this;
  }

  /** Sets the colour from its digits, or with `showLabel` also from its name. */
  setColor(value: string | null = '', label?: string): void {
    const { showLabel, clearableText } = this.settings;
    const hex = withHash(value ?? '');
    if (showLabel && label === clearableText) this.setValueOnField({ hex, label, empty: true });
    else if (isHex(hex)) this.setValueOnField({ hex, label: label || this.getLabelFromHex(hex) });
    else if (!showLabel) this.setValueOnField({ hex: hex === '#' ? '' : hex, invalid: true });
    else {
      // Without a value the label is what is being typed, and must stay.
      const name = hex.slice(1) || label || '';
      this.setValueOnField({ hex: this.getHexFromLabel(name), label: name, empty: name === clearableText });
    }
  }
  getHexValue(): string | undefined {
    return this.element.attr('value');
  }
  /** The colour that a typed name means: the present one while its name stands there, and none for no name. */
  private hexFor(text: string): string {
    const present = this.getHexValue() ?? '';
    return this.getHexFromLabel(text) || (text === this.getLabelFromHex(present) ? present : '');
  }
  getLabelValue(): string {
    return this.settings.showLabel ? this.text : this.getLabelFromHex(this.text);
  }
  getHexFromLabel(text: string): string {
    const isNamed = (color: PaletteColor): boolean =>
      text === color.label + color.number || text === this.nameOf(color);
    return withHash(this.settings.colors.find(isNamed)?.value ?? '');
  }
  getLabelFromHex(hex: string): string {
    const color = hex ? this.settings.colors.find(({ value }) => isSameColor(value, hex)) : undefined;
    return color ? this.nameOf(color) : '';
  }
  translateColorLabel(label: string): string {
    return label ? (Locale.translate(label, { showAsUndefined: true }) ?? label) : '';
  }
  /** The name that is shown for a colour: "Amber06". */
  nameOf({ label, number }: PaletteColor): string {
    return this.translateColorLabel(label) + number;
  }
  /** The digits in the case that the settings ask for. */
  inCase(hex: string): string {
    return this.settings.uppercase ? hex.toUpperCase() : hex.toLowerCase();
  }

  enable(): void {
    this.element.prop({ disabled: false, readOnly: false });
    this.drawState();
  }
  disable(): void {
    this.element.prop('disabled', true);
    this.drawState();
  }
  readonly(): void {
    this.element.prop({ disabled: false, readOnly: true });
    this.drawState();
  }
  isDisabled(): boolean {
    return this.element.is(':disabled');
  }
  /** Shows whether the field is locked, whoever has locked it. */
  private drawState(): void {
    const isReadonly = this.element.prop('readOnly') === true;
    this.showLocked(this.container, this.isDisabled(), isReadonly);
    this.setClass(this.container, 'is-not-editable', isReadonly && !this.settings.editable);
  }
}
