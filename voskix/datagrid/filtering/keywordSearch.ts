// The search over all columns, and the marks that it puts on the text that it has found.
import $ from 'jquery';
import { soughtIn } from '../../fields/listfilter/ListFilter';
import { markMatches, termPattern } from '../../fields/listfilter/markMatches';
import type { Datagrid } from '../Datagrid';
import { showButton } from '../expansion/branches';
import { detailRowsOf, isDetailOpen } from '../expansion/frozenDetails';
import type { DrawnRow } from '../rows/drawing';
import { readFilterRow } from './conditions';

const NEVER_MARKED = 'i, option, textarea, style, svg *, .audible, .hidden, .is-editing *';

/** Takes the marks of a search away. */
export function unmark(root: Element): void {
  for (const found of root.querySelectorAll('.search-mode > i')) found.replaceWith(found.textContent);
  root.normalize();
}

/** The text of the keyword search that is in force, if any. */
const keywordOf = ({ filterExpr: [first] }: Datagrid): string =>
  first?.column === 'all' ? String(first.value ?? '') : '';

/** Shows the keyword that is in force in the grid's own search field. */
export function showKeyword(grid: Datagrid): void {
  const search = grid.toolbar.find('input.searchfield');
  const { keywordFilter } = grid.settings.toolbar || {};
  if (keywordFilter && String(search.val()).toLowerCase() !== keywordOf(grid))
    search.val(keywordOf(grid)).trigger('change');
}

export function keywordSearch(this: Datagrid, text?: string | null): void {
  const value = soughtIn(text ?? '').toLowerCase();
  if (!value && readFilterRow(this).length) {
    // What stands in the filter row is in force again.
    delete this.filterExpr[0]?.keywordSearch;
    this.applyFilter(undefined, 'searched');
    return;
  }
  const isNew = value !== keywordOf(this) || this.filterExpr.some(({ column }) => column !== 'all');
  this.hasNewOrder ||= isNew;
  this.filterExpr = [{ column: 'all', operator: 'contains', value, keywordSearch: true }];
  this.markFilteredRows();
  this.setSearchActivePage({
    trigger: 'searched',
    type: 'filtered',
    ...(isNew && { activePage: 1 }),
    ...(this.settings.source && { preserveSelected: Boolean(this.settings.allowSelectAcrossPages) }),
  });
  // New rows are drawn unmarked, and a render marks them.
  if (!this.settings.source) this.renderRows();
}

function highlight(root: HTMLElement, pattern: RegExp): void {
  for (const element of root.querySelectorAll('td *')) {
    const { firstChild: text, lastChild } = element;
    if (!(text instanceof Text) || text !== lastChild || element.matches(NEVER_MARKED)) continue;
    if (text.data.search(pattern) < 0) continue;
    element.innerHTML = markMatches(text.data, pattern, '<i>', '</i>');
    element.classList.add('search-mode');
  }
}

function openDetail(row: DrawnRow, details: readonly HTMLElement[]): void {
  if (isDetailOpen(row)) return;
  showButton($(row.nodes), true);
  $(details).addClass('is-expanded').find('.datagrid-row-detail').css('height', 'auto');
}

export function highlightSearchRows(
  this: Datagrid,
  text: string,
  rows: readonly DrawnRow[] = this.drawn,
): void {
  if (!text) return;
  const { source, disableClientFilter, searchExpandableRow } = this.settings;
  const pattern = termPattern(text);
  const shows = (cell: Element): boolean => cell.textContent.search(pattern) >= 0;
  for (const row of rows) {
    if (row.line.kind !== 'data') continue;
    const details = searchExpandableRow ? detailRowsOf(row).get() : [];
    const isInDetail = details.some(shows);
    const isInCell = row.nodes.some((node) => [...node.children].some(shows));
    for (const node of [...row.nodes, ...details]) highlight(node, pattern);
    if (isInDetail) openDetail(row, details);
    // A source that alone judges may have looked further than the shown text.
    if (source && disableClientFilter) continue;
    // A row that has passed the search stays until the next one, also when it has been edited since.
    if (!isInCell && !isInDetail && row.line.item._isFilteredOut !== false)
      $(row.nodes).addClass('is-filtered');
  }
}

/** Marks the keyword in rows that have just been drawn. */
export function highlightKeyword(this: Datagrid, rows: readonly DrawnRow[] = this.drawn): void {
  this.highlightSearchRows(keywordOf(this), rows);
}
