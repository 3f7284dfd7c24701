// What the user has arranged, told to the application and kept in local storage for the next visit.
import { canUseLocalStorage } from '../../core/storage';
import type { Column } from '../columns/column';
import { regrouped } from '../columns/columnGroups';
import type { Datagrid } from '../Datagrid';
import { isRowHeight } from '../rows/rowHeight';
import type { FilterExpression, RowHeight, SortState } from '../settings';
import { columnsText, conditionsIn, countIn, sortOrderIn, withStoredLayout } from './storedValues';

/**
 * The record that `settingschanged` hands out and that `restoreUserSettings` takes back, in part
 * or whole. Page counts may be texts, as both pass through `countIn`.
 */
export interface GridUserSettings {
  rowHeight: RowHeight;
  columns: Column[];
  sortOrder: SortState;
  pagesize: number | string;
  showPageSizeSelector: boolean;
  activePage: number | string;
  filter: FilterExpression[];
}
/**
 * `write` returns undefined to leave the stored text as it is. `read` is not called for a missing
 * or empty text.
 */
interface StoredKind {
  suffix: string;
  write(now: GridUserSettings, grid: Datagrid): string | undefined;
  read(text: string, grid: Datagrid): void;
}

/**
 * Each key is at once a member of the record and the flag in the `saveUserSettings` setting that
 * asks for it to be kept.
 */
const KINDS: Readonly<Record<keyof GridUserSettings, StoredKind>> = {
  columns: {
    suffix: 'usersettings-columns',
    write: ({ columns }, grid) => grid.copyThenStringify(columns),
    read(text, grid) {
      const { settings } = grid;
      const columns = grid.columnsFromString(text);
      // The groups are worked out from the old and the new order together, so this must come
      // before the columns are replaced.
      settings.columnGroups &&= regrouped(settings.columnGroups, settings.columns, columns);
      settings.columns = columns;
    },
  },
  rowHeight: {
    suffix: 'usersettings-row-height',
    write: ({ rowHeight }) => rowHeight,
    read(text, grid) {
      if (isRowHeight(text)) grid.settings.rowHeight = text;
      // Before the first render there are no panes to carry the class, and the setting alone is
      // enough.
      if (grid.panes.length) grid.setRowHeightClass();
    },
  },
  sortOrder: {
    suffix: 'usersettings-sort-order',
    write: ({ sortOrder }) => JSON.stringify(sortOrder),
    read(text, grid) {
      const sortColumn = sortOrderIn(text, grid.settings.columns);
      // A sort whose column is gone gives undefined, and the grid's present sort stays.
      if (sortColumn) Object.assign(grid, { sortColumn, restoreSortOrder: true });
    },
  },
  pagesize: {
    suffix: 'usersettings-pagesize',
    write: ({ pagesize }) => String(pagesize),
    read(text, { settings }) {
      // "25" gives 25, while "0" or "abc" gives undefined and keeps the configured size.
      settings.pagesize = countIn(text) ?? settings.pagesize;
    },
  },
  showPageSizeSelector: {
    suffix: 'usersettings-show-pagesize-selector',
    write: ({ showPageSizeSelector }) => String(showPageSizeSelector),
    read(text, { settings }) {
      // A stored "true" can turn the selector on, but a stored "false" does not turn off one that
      // is configured.
      settings.showPageSizeSelector ||= text.toLowerCase() === 'true';
    },
  },
  activePage: {
    suffix: 'usersettings-active-page',
    // Without a pager the record says page 1 by default. Writing that would overwrite the stored
    // page before a pager could use it, so nothing is written.
    write: ({ activePage }, { pagerAPI }) => pagerAPI && String(activePage),
    read(text, grid) {
      if (!grid.pagerAPI) grid.savedActivePage = countIn(text);
    },
  },
  filter: {
    suffix: 'usersettings-filter',
    write: ({ filter }) => JSON.stringify(filter),
    read(text, grid) {
      const savedFilter = conditionsIn(text, grid.settings.columns);
      // When no condition is sound, a filter the grid already has is left untouched.
      if (!savedFilter.length) return;
      grid.savedFilter = savedFilter;
      // The first render and a source's first request are already filtered.
      if (!grid.panes.length) grid.filterExpr = savedFilter;
    },
  },
};

/** The kinds that the settings ask to keep, each with its key. */
function keptKinds(grid: Datagrid): (StoredKind & { key: string })[] {
  const kinds = Object.entries(KINDS).filter(([flag]) => grid.settings.saveUserSettings?.[flag]);
  if (!kinds.length || !canUseLocalStorage()) return [];
  return kinds.map(([, kind]) => ({ ...kind, key: grid.uniqueId(kind.suffix) }));
}

/**
 * Only `id`, `hidden` and `width` go into the text, so `columnsFromString` must start from the
 * configured columns to regain the rest, functions included.
 */
export const copyThenStringify = columnsText;
export function columnsFromString(this: Datagrid, text: string): Column[] {
  return withStoredLayout(this.settings.columns, text);
}

export function saveUserSettings(this: Datagrid): void {
  const { rowHeight, columns, pagesize, showPageSizeSelector } = this.settings;
  const now: GridUserSettings = {
    rowHeight,
    columns,
    sortOrder: this.sortColumn,
    pagesize,
    showPageSizeSelector,
    activePage: this.pagerAPI?.activePage ?? 1,
    filter: this.filterConditions(),
  };
  // Raised even when nothing is kept in storage. The record holds the grid's own columns array,
  // not a copy, and the same record is written below.
  this.raise('settingschanged', now);
  for (const { key, write } of keptKinds(this)) {
    const text = write(now, this);
    try {
      if (text !== undefined) localStorage.setItem(key, text);
    } catch {
      // A full storage must not stop the sort or the page change that led here.
    }
  }
}

function restore(grid: Datagrid, kinds: ReturnType<typeof keptKinds>): void {
  for (const { key, read } of kinds) {
    const text = localStorage.getItem(key);
    if (text) read(text, grid);
  }
}

export function restoreColumns(this: Datagrid): void {
  restore(
    this,
    keptKinds(this).filter(({ suffix }) => suffix === KINDS.columns.suffix),
  );
}

/** Arranges the grid's own columns as the record has them. It may have been kept as JSON, which knows no functions. */
function layColumnsOut(grid: Datagrid, given: readonly Column[]): void {
  const { columns: own, columnGroups } = grid.settings;
  const isKnown = given.some(({ id }) => grid.columnIdxById(id) >= 0);
  // With own columns a, b, c and a record of c, a, the result is c, b, a: b is not named and keeps
  // its place. If no id is known, the given columns replace the grid's own.
  const columns = isKnown ? withStoredLayout(own, columnsText(given)) : [...given];
  grid.updateColumns(columns, columnGroups && regrouped(columnGroups, own, columns));
}

/** Applies the caller's record at once. Without one, what is stored is taken over for the next render. */
export function restoreUserSettings(this: Datagrid, given?: Partial<GridUserSettings>): void {
  if (!given) {
    restore(this, keptKinds(this));
    return;
  }
  const { columns, rowHeight, sortOrder, showPageSizeSelector, filter } = given;
  // An absent value becomes the text "undefined", which `countIn` turns back into undefined.
  const [pagesize, activePage] = [given.pagesize, given.activePage].map((each) => countIn(String(each)));
  const pager = this.pagerAPI;
  if (columns?.length) layColumnsOut(this, columns);
  if (isRowHeight(rowHeight)) this.rowHeight(rowHeight);
  if (sortOrder?.sortId) this.setSortColumn(sortOrder.sortId, sortOrder.sortAsc);
  if (pagesize) this.settings.pagesize = pagesize;
  if (pager && pagesize) pager.settings.pagesize = pagesize;
  if (showPageSizeSelector) this.settings.showPageSizeSelector = true;
  if (showPageSizeSelector) pager?.showPageSizeSelector(true);
  if (filter?.length) this.applyFilter(filter, 'restore');
  if (!pager) return;
  if (!pagesize && !activePage) pager.render();
  else {
    // The page comes after the sort and the filter, which decide what rows it holds. A new page
    // size without a page starts at page 1.
    pager.setActivePage(activePage ?? 1, true, 'restore');
    this.render(undefined, pager.state);
  }
  this.saveUserSettings();
}
