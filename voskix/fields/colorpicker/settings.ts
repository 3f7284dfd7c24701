import type { AutomationAttributes } from '../../core/attributes';
import type { Given } from '../../core/settings';
import type { PopupMenuSettings } from '../../overlays/popupmenu/PopupMenu';
import { PALETTE, type PaletteColor, SWATCH_RULES, type SwatchRules, type ThemeMode } from './palette';

export interface ColorPickerSettings {
  themes: Record<ThemeMode, SwatchRules>;
  /** Has no effect; pages still pass it. */
  customColors: boolean;
  colors: readonly PaletteColor[];
  /** "editor" puts the picker on a toolbar's button, which holds the colour in "data-value". */
  placeIn: 'editor' | (string & {}) | null;
  /** The field shows the colour's name, and only its "value" attribute the digits. */
  showLabel: boolean;
  /** False forbids typing; the list still opens. */
  editable: boolean;
  disabled: boolean;
  uppercase: boolean;
  /** Whether the picker shows its swatch alone, without the text field. */
  colorOnly: boolean;
  /** The list ends with a swatch for no colour, which has the name `clearableText`. */
  clearable: boolean;
  clearableText: string | null;
  popupmenuSettings: Given<PopupMenuSettings>;
  attributes?: AutomationAttributes;
}

export const COLORPICKER_DEFAULTS: ColorPickerSettings = {
  themes: SWATCH_RULES,
  customColors: false,
  colors: PALETTE,
  placeIn: null,
  showLabel: false,
  editable: true,
  disabled: false,
  uppercase: true,
  colorOnly: false,
  clearable: true,
  clearableText: null,
  popupmenuSettings: {},
};
