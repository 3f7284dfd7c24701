// Applying a filter: the rows get their marks, or a source is asked, and the grid goes to its first page.
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { refreshGroup } from '../rows/grouping';
import { childrenFieldOf } from '../rows/shape';
import type { FilterExpression, PagingRequest } from '../settings';
import { showKeyword } from './keywordSearch';
import { keywordTest, shownTextsOf } from './keywordTest';
import { needsValue } from './operators';
import { type RowTest, rowTestOf } from './rowTest';
import { markTree, settleChildren, showParents, type TreeRules } from './treeMarks';

const treeRulesOf = (grid: Datagrid): TreeRules => ({
  ...grid.settings,
  childrenField: childrenFieldOf(grid),
});

export const differs = (
  conditions: readonly FilterExpression[],
  { filterExpr }: Pick<Datagrid, 'filterExpr'>,
): boolean => JSON.stringify(conditions) !== JSON.stringify(filterExpr);

/** A test that the row which is being edited always passes. It stays until the next filter. */
const sparingEdit =
  ({ edit }: Datagrid, passes: RowTest): RowTest =>
  (item, index) =>
    item === edit?.item || passes(item, index);

/** Marks each row by its own test, and each group by its rows. */
function markEach(grid: Datagrid, test: RowTest): void {
  const passes = sparingEdit(grid, test);
  grid.activeRows().forEach((item, index) => {
    item._isFilteredOut = !passes(item, index);
  });
  for (const group of grid.originalDataset ? grid.settings.dataset : []) {
    group._isFilteredOut = (group.values ?? []).every((item) => item._isFilteredOut);
    if (grid.settings.groupable) refreshGroup(grid.settings.groupable, group);
  }
}

function unmarkTree(grid: Datagrid): void {
  grid.setTreeDepth();
  for (const item of grid.activeRows()) {
    delete item._isFilteredOut;
    delete item.isAllChildrenFiltered;
  }
}

export function filterKeywordSearch(this: Datagrid): void {
  const [expression, other] = this.filterExpr;
  if (!expression || other) return;
  if (this.settings.treeGrid) unmarkTree(this);
  markEach(this, keywordTest(this, expression));
}

/** Marks the rows by `filterExpr`. A source's rows stay unmarked: it may send the same records under another filter. */
export function markFilteredRows(this: Datagrid): void {
  const { filterExpr, settings } = this;
  if (settings.source) return;
  if (filterExpr[0]?.column === 'all') {
    this.filterKeywordSearch();
    return;
  }
  const passes = rowTestOf(filterExpr, settings.columns, shownTextsOf(this));
  if (settings.disableClientFilter) this.setChildExpandOnMatch();
  else if (settings.treeGrid) filterTree(this, passes);
  else markEach(this, passes);
}

function filterTree(grid: Datagrid, test: RowTest): void {
  const passes = sparingEdit(grid, test);
  unmarkTree(grid);
  if (grid.filterExpr.some(({ operator, value }) => !needsValue(operator) || String(value ?? '').trim())) {
    const indexes = new Map<Row, number>(grid.activeRows().map((item, index) => [item, index]));
    markTree(grid.flatRows, (item) => passes(item, indexes.get(item) ?? 0), treeRulesOf(grid));
  }
  grid.setChildExpandOnMatch();
}

export function setChildExpandOnMatch(this: Datagrid): void {
  if (!this.settings.treeGrid) return;
  showParents(this.flatRows, treeRulesOf(this));
  settleChildren(this.flatRows, treeRulesOf(this));
}

export function applyFilter(this: Datagrid, given?: FilterExpression[] | null, trigger?: string): void {
  const { source, disableClientFilter, allowSelectAcrossPages } = this.settings;
  if (given) this.setFilterConditions(given);
  const conditions = given ?? this.filterConditions();
  // A source that has yet to answer for this filter may never do so, and is asked again.
  const isAwaited = this.isAsking && !!this.heldQuery && differs(conditions, this.heldQuery);
  const isNew = differs(conditions, this) || isAwaited;
  this.hasNewOrder ||= isNew;
  const isRestoring = trigger === 'restore';
  const wasSearch = this.filterExpr[0]?.column === 'all';
  // No new marks would replace those of a keyword search, and its rows would stay away.
  if (disableClientFilter && wasSearch) markEach(this, () => true);
  // Copies, so that a caller who changes a condition and applies it again is seen to have done so.
  this.filterExpr = conditions.map((condition) => ({ ...condition }));
  if (wasSearch) showKeyword(this);
  this.savedFilter = undefined;
  this.markFilteredRows();

  // Stored settings are applied while the grid is built, before it has drawn or asked for anything.
  if (this.panes.length) {
    if (isNew)
      this.setSearchActivePage({
        trigger,
        type: 'filtered',
        ...(!isRestoring && { activePage: 1 }),
        ...(source && { preserveSelected: Boolean(allowSelectAcrossPages) }),
      });
    if (!source && (!disableClientFilter || isNew)) this.renderRows();
  }
  if (disableClientFilter && isRestoring) return;
  this.raise('filtered', { op: 'apply', conditions, trigger });
  this.saveUserSettings();
}

export function clearFilter(this: Datagrid): void {
  this.applyFilter([], 'clear');
}

/** Tells the pager of a new filter, and asks a source for the page. Where the info names none, the page stays. */
export function setSearchActivePage(this: Datagrid, given: PagingRequest = {}): void {
  const { filterExpr, grandTotal, settings } = this;
  const [first, other] = filterExpr;
  const filteredPage = this.pagerAPI?.filteredActivePage;
  const isSingle = first !== undefined && !other;
  const followsFilter = isSingle && first.value !== '' && settings.source && settings.allowSelectAcrossPages;
  const tellsTotal = isSingle ? first.value === '' && filteredPage : !this.savedActivePage;
  const activePage = given.activePage ?? (followsFilter ? (filteredPage ?? 1) : this.activePage);
  const info = {
    ...given,
    ...(activePage && { activePage }),
    ...(tellsTotal && grandTotal && { grandTotal }),
  };
  this.renderPager(info, true);
  this.triggerSource(info);
}
