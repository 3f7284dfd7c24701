export const expanderDisplayModes = ['classic', 'plus-minus', 'chevron'] as const;

/** The elements that belong to one header. */
export interface HeaderParts {
  header: JQuery;
  expander: JQuery;
  anchor: JQuery;
  pane: JQuery;
  section: JQuery;
}

export interface AccordionSettings {
  /** Decides whether and when a header gets the focus, by running the routine. */
  accordionFocusCallback: ((header: JQuery, focus: () => void) => void) | null;
  /** Opening a header closes all others but its ancestors. */
  allowOnePane: boolean;
  expanderDisplay: (typeof expanderDisplayModes)[number];
  /** Shows the whole text of a header that is cut off. */
  enableTooltips: boolean;
  /** A header's link with a real address sends the page there. */
  rerouteOnLinkClick: boolean;
  notificationBadge: boolean;
  /** Fills a pane before it opens, and calls `done` when it has. */
  source: ((parts: HeaderParts, done: () => void) => void) | null;
  /** @deprecated Use `expanderDisplay`. */
  displayChevron?: boolean;
}

export const ACCORDION_DEFAULTS: AccordionSettings = {
  accordionFocusCallback: (_header, focus) => focus(),
  allowOnePane: true,
  expanderDisplay: 'classic',
  enableTooltips: true,
  rerouteOnLinkClick: true,
  notificationBadge: false,
  source: null,
};
