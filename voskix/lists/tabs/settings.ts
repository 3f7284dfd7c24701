import type { AutomationAttributes } from '../../core/attributes';

/** Supplies a panel: it answers with the panel's markup, now or later. */
export type PanelSource = (
  respond: (markup: string | null | undefined) => void,
  href: string,
  sourceArguments: object,
) => unknown;

export interface TabsSettings {
  addTabButton: boolean;
  /** Adds a tab in place of the built-in steps, and returns its id. */
  addTabButtonCallback: (() => string) | null;
  addTabButtonTooltip: boolean;
  /** Starts a module set with a tab that opens the application menu. */
  appMenuTrigger: boolean;
  appMenuTriggerText: string | undefined;
  /** Whether the text of the application menu's trigger is hidden, and only read out by screen readers. */
  appMenuTriggerTextAudible: boolean;
  ajaxOptions: JQuery.AjaxSettings | null;
  /** Is asked before each activation, which takes place when it calls `proceed`. That gives its flag back. */
  beforeActivate:
    | ((selected: JQuery, target: JQuery, proceed: (flag?: boolean) => boolean) => unknown)
    | undefined;
  /** What holds the panels, where that is not the element after the tabs. */
  containerElement: JQuery | HTMLElement | string | null;
  /** Keeps the selected tab and the page's hash in step. */
  changeTabOnHashChange: boolean;
  /** Is told the chosen tab's address, in place of the hash being set. */
  hashChangeCallback: ((href: string) => void) | null;
  lazyLoad: boolean;
  /** A tab whose title is cut off shows it in a tooltip. */
  moduleTabsTooltips: boolean;
  multiTabsTooltips: boolean;
  /** Puts the counts above or below the labels, and not before them. */
  countsPosition: 'top' | 'bottom' | undefined;
  /** Supplies the panel of a tab that has none: a function, or an address that gets the parameter "tab". */
  source: PanelSource | string | null;
  sourceArguments: object;
  tabCounts: boolean;
  /** A vertical set turns into header tabs on a phone. */
  verticalResponsive: boolean;
  attributes: AutomationAttributes;
  sortable: boolean;
}

export const TABS_DEFAULTS: TabsSettings = {
  addTabButton: false,
  addTabButtonCallback: null,
  addTabButtonTooltip: false,
  appMenuTrigger: false,
  appMenuTriggerText: undefined,
  appMenuTriggerTextAudible: false,
  ajaxOptions: null,
  beforeActivate: undefined,
  containerElement: null,
  changeTabOnHashChange: false,
  hashChangeCallback: null,
  lazyLoad: true,
  moduleTabsTooltips: false,
  multiTabsTooltips: false,
  countsPosition: undefined,
  source: null,
  sourceArguments: {},
  tabCounts: false,
  verticalResponsive: false,
  attributes: null,
  sortable: false,
};

export const tabContainerTypes = ['horizontal', 'vertical', 'module-tabs', 'header-tabs'] as const;

/** What `add` takes for a new tab. */
export interface TabOptions {
  name?: string;
  /** Markup, which is cleaned; elements; or a selector that begins with "#". */
  content?: string | JQuery | HTMLElement;
  isDismissible?: boolean;
  attributes?: AutomationAttributes;
  doActivate?: boolean;
}
