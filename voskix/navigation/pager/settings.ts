import type { AutomationAttributes } from '../../core/attributes';
import type { PopupMenuSettings } from '../../overlays/popupmenu/settings';
import type { Pager } from './Pager';
import type { PagerState } from './state';

/** The list view or data grid that a pager belongs to. */
interface PagerOwner {
  settings: { pagesize?: number };
  saveUserSettings?(): void;
}
interface PageSizeChange {
  /** The link that was chosen in the menu. */
  tag: JQuery;
  pagesize: number;
  settings: PagerSettings;
}
type PageCallback = ((pager: Pager, state: PagerState) => void) | null;

export interface PagerSettings {
  componentAPI?: PagerOwner;
  /** The owner's rows, held by reference. */
  dataset?: readonly unknown[];
  type: 'list' | 'table' | 'standalone';
  position: 'bottom' | 'top';
  /** The page at creation, and after `reset` and `updated`. */
  activePage: number;
  hideOnOnePage: boolean;
  /** The owner's source. The pager never calls it. */
  source: unknown;
  pagesize: number;
  pagesizes: readonly number[];
  /** Moves the bar into the footer of the card or widget around it. */
  footerContainment: boolean;
  footerContainmentClass: string | null;
  /** "{0}" stands for the input, "{1}" for the number of pages. */
  pageSelectorInputText: string | null;
  showPageSelectorInput: boolean;
  showPageSizeSelector: boolean;
  smallPageSizeSelector: boolean;
  pageSizeSelectorText: string;
  pageSizeSelectorTextNoToken: string;
  onPageSizeChange: ((pager: Pager, change: PageSizeChange) => void) | null;
  showFirstButton: boolean;
  enableFirstButton: boolean;
  showPreviousButton: boolean;
  enablePreviousButton: boolean;
  showNextButton: boolean;
  enableNextButton: boolean;
  showLastButton: boolean;
  enableLastButton: boolean;
  /** The total is unknown; the owner reports the ends. */
  indeterminate: boolean;
  onFirstPage: PageCallback;
  onPreviousPage: PageCallback;
  onNextPage: PageCallback;
  onLastPage: PageCallback;
  firstPageTooltip: string;
  previousPageTooltip: string;
  nextPageTooltip: string;
  lastPageTooltip: string;
  pageSizeMenuSettings: Partial<PopupMenuSettings>;
  attributes: AutomationAttributes;
  /** False makes the bar one tab stop, in which the arrow keys move. */
  tabbable: boolean;
  /** @deprecated Use `attachToBody` of `pageSizeMenuSettings`. */
  attachPageSizeMenuToBody?: boolean;
}

export const PAGER_DEFAULTS: PagerSettings = {
  componentAPI: undefined,
  type: 'list',
  position: 'bottom',
  activePage: 1,
  hideOnOnePage: false,
  source: null,
  pagesize: 15,
  pagesizes: [15, 25, 50, 75],
  footerContainment: true,
  footerContainmentClass: null,
  pageSelectorInputText: null,
  showPageSelectorInput: false,
  showPageSizeSelector: true,
  smallPageSizeSelector: false,
  pageSizeSelectorText: 'RecordsPerPage',
  pageSizeSelectorTextNoToken: 'RecordsPerPageNoToken',
  onPageSizeChange: null,
  showFirstButton: true,
  enableFirstButton: true,
  showPreviousButton: true,
  enablePreviousButton: true,
  showNextButton: true,
  enableNextButton: true,
  showLastButton: true,
  enableLastButton: true,
  indeterminate: false,
  onFirstPage: null,
  onPreviousPage: null,
  onNextPage: null,
  onLastPage: null,
  firstPageTooltip: 'FirstPage',
  previousPageTooltip: 'PreviousPage',
  nextPageTooltip: 'NextPage',
  lastPageTooltip: 'LastPage',
  pageSizeMenuSettings: { attachToBody: false },
  attributes: null,
  tabbable: true,
};

const step = <N extends string, W extends string>(name: N, word: W, operation: string, goesBack: boolean) =>
  ({
    name,
    operation,
    goesBack,
    item: `pager-${operation}`,
    icon: `${name}-page`,
    event: `${name}page`,
    label: `${word}Page`,
    show: `show${word}Button`,
    enable: `enable${word}Button`,
    tooltip: `${name}PageTooltip`,
    callback: `on${word}Page`,
  }) as const;

/** The four buttons with an arrow, and the names that belong to each. */
export const STEPS = [
  step('first', 'First', 'first', true),
  step('previous', 'Previous', 'prev', true),
  step('next', 'Next', 'next', false),
  step('last', 'Last', 'last', false),
] as const;
export type Step = (typeof STEPS)[number];
