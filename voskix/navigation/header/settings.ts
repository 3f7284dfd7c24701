import type { Given } from '../../core/settings';
import type { ToolbarSettings } from '../toolbar/Toolbar';
import type { ToolbarFlexSettings } from '../toolbarflex/ToolbarFlex';

export interface HeaderSettings {
  /** Marks the header "is-scrolled-down" while the page is scrolled past `scrollThreshold`. */
  addScrollClass: boolean;
  /** Makes the page changer work: the menu of themes and colours. */
  demoOptions: boolean;
  /** Any list that is not empty gives the header its tab bar. */
  tabs: readonly unknown[] | null;
  toolbarSettings?: Given<ToolbarSettings & ToolbarFlexSettings>;
  /** Draws breadcrumb, tab bar and wizard in their other style. */
  useAlternate: boolean;
  useBackButton: boolean;
  useBreadcrumb: boolean;
  /** Puts the back button into a section before the title, in place of the title itself. */
  useFlexToolbar: boolean;
  /** Makes the title a menu of pages. */
  usePopupmenu: boolean;
  /** Any list that is not empty gives the header its wizard. */
  wizardTicks: readonly unknown[] | null;
  scrollThreshold?: number;
}

export const HEADER_DEFAULTS: HeaderSettings = {
  addScrollClass: false,
  demoOptions: true,
  tabs: null,
  toolbarSettings: undefined,
  useAlternate: false,
  useBackButton: true,
  useBreadcrumb: false,
  useFlexToolbar: false,
  usePopupmenu: false,
  wizardTicks: null,
};

/** The attributes of the header's element that win over settings. */
export const ATTRIBUTE_SETTINGS = [
  ['data-demo-options', 'demoOptions'],
  ['data-use-backbutton', 'useBackButton'],
  ['data-use-breadcrumb', 'useBreadcrumb'],
  ['data-use-alternate', 'useAlternate'],
] as const;
