import type { AutomationAttributes } from '../../core/attributes';

export const DISPLAY_AS_ACTION_SHEET_OPTIONS = [false, 'responsive', 'always'] as const;
export const TRAY_BACKGROUND_COLOR_OPTIONS = [
  'slate',
  'ruby',
  'amber',
  'emerald',
  'azure',
  'turquoise',
  'amethyst',
] as const;

export interface SheetAction {
  text: string;
  icon?: string;
}
export interface ActionSheetSettings {
  actions: readonly SheetAction[];
  attributes: AutomationAttributes;
  /** Moves the focus into the sheet or menu when it opens, and back to the trigger. */
  autoFocus: boolean;
  /** The breakpoint below which "responsive" shows the sheet. */
  breakpoint: string;
  /** False always shows the popup menu. */
  displayAsActionSheet: (typeof DISPLAY_AS_ACTION_SHEET_OPTIONS)[number];
  overlayOpacity: number;
  /** Gets the sheet's button of the chosen action, also when the choice was made in the popup menu. */
  onSelect: ((button: HTMLElement) => void) | null;
  /** Gets the cancel button, or nothing when the user has left in another way. */
  onCancel: ((button?: HTMLElement) => void) | null;
  /** Adds a second trigger on the lower edge of narrow windows. */
  tray: boolean;
  trayOpts: {
    /** Markup, which is cleaned. */
    text: string | null;
    icon: string | null;
    backgroundColor: (typeof TRAY_BACKGROUND_COLOR_OPTIONS)[number];
  };
  showCancelButton: boolean;
}

export const ACTION_SHEET_DEFAULTS: ActionSheetSettings = {
  actions: [],
  attributes: [],
  autoFocus: true,
  breakpoint: 'phone-to-tablet',
  displayAsActionSheet: 'responsive',
  overlayOpacity: 0.7,
  onSelect: null,
  onCancel: null,
  tray: false,
  trayOpts: { text: null, icon: null, backgroundColor: 'slate' },
  showCancelButton: true,
};
