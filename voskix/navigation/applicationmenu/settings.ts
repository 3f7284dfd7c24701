import type { FilterSettings } from '../accordionSearchUtils';
import type { ApplicationMenu } from './ApplicationMenu';

export const MENU = '#application-menu, .application-menu';

export type Trigger = string | HTMLElement | JQuery;
type SwitcherCallback = (menu: ApplicationMenu, element: JQuery, settings: ApplicationMenuSettings) => void;

export interface ApplicationMenuSettings extends FilterSettings {
  /** The name of the width from which the menu stands beside the page; below it, it lies over the page. */
  breakpoint: string;
  /** Below the breakpoint, choosing a link or a button of the toolbar closes the menu. */
  dismissOnClickMobile: boolean;
  resizable: boolean;
  /** A resizable menu starts with the width that it was last dragged to. */
  savePosition: boolean;
  openOnLarge: boolean;
  /** The buttons that open and close the menu. */
  triggers: readonly Trigger[] | JQuery;
  onExpandSwitcher: SwitcherCallback | null;
  onCollapseSwitcher: SwitcherCallback | null;
}

export const APPLICATIONMENU_DEFAULTS: ApplicationMenuSettings = {
  breakpoint: 'phone-to-tablet',
  dismissOnClickMobile: false,
  filterable: false,
  filterMode: 'contains',
  resizable: false,
  savePosition: false,
  openOnLarge: false,
  triggers: ['.application-menu-trigger'],
  onExpandSwitcher: null,
  onCollapseSwitcher: null,
};
