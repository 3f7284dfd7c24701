// What shows the selection: the rows, their boxes, the header's box and the contextual toolbar.
import $ from 'jquery';
import '../../core/animation';
import type { Target } from '../../core/elementOf';
import { hasNoFocus } from '../../core/focus';
import { translate } from '../../locale/translate';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import type { DrawnRow } from '../rows/drawing';
import { branchStatus } from './relatives';

export const SELECTION_BOX = '.datagrid-selection-checkbox, .datagrid-selection-radio';
type Status = boolean | 'mixed';

function tick(boxes: JQuery, status: Status): void {
  boxes
    .toggleClass('is-checked', status !== false)
    .toggleClass('is-partial', status === 'mixed')
    .attr('aria-checked', String(status));
  if (!status) boxes.removeClass('no-animate');
}

export function showRow(grid: Datagrid, row: JQuery, isSelected: boolean): void {
  row
    .toggleClass('is-selected', isSelected)
    .toggleClass('hide-selected-color', isSelected && grid.settings.selectable === 'mixed')
    .attr('aria-selected', isSelected ? 'true' : null);
  tick(row.find(SELECTION_BOX), isSelected);
}

/** Brings drawn rows in line with their marks. In a tree, a parent's box tells of its descendants. */
export function showSelection(grid: Datagrid, rows: readonly DrawnRow[] = grid.drawn): void {
  const { selectable, selectChildren, treeDepth = [] } = grid.settings;
  for (const { line, nodes } of rows) {
    if (line.kind !== 'data') continue;
    const isSelected = Boolean(line.item._selected);
    if (nodes[0]?.classList.contains('is-selected') !== isSelected) showRow(grid, $(nodes), isSelected);
    if (line.tree?.isParent && selectable === 'multiple' && selectChildren)
      tick($(nodes).find(SELECTION_BOX), branchStatus(treeDepth, line.index));
  }
}

export function getSelectedStatus(this: Datagrid, row: Target): Status {
  return branchStatus(this.settings.treeDepth ?? [], this.dataRowIndex(row));
}

/** Brings the boxes of a tree row, and of the parents around it, in line with the selection. */
export function setNodeStatus(this: Datagrid, row: JQuery): void {
  if (this.settings.selectable === 'multiple') showSelection(this);
  else tick(row.find(SELECTION_BOX), row.hasClass('is-selected'));
}

/** The data indexes of the page's rows, also of those that a virtual grid has not drawn. */
export const pageIndexesOf = (grid: Datagrid): number[] =>
  grid.lines.filter(({ kind }) => kind === 'data').map(({ index }) => index);

const headerBoxOf = (grid: Datagrid): JQuery =>
  grid.headerNodes().find('.datagrid-column-wrapper .datagrid-checkbox');

function selectedCount(grid: Datagrid): number {
  const { selectAllCurrentPage, source, allowSelectAcrossPages } = grid.settings;
  if (selectAllCurrentPage)
    return pageIndexesOf(grid).filter((index) => grid.rowData(index)?._selected).length;
  if (source && allowSelectAcrossPages) return grid.activeRows().filter((row) => row._selected).length;
  return grid._selectedRows.length;
}

/** Shows in the header whether all, some or none of the rows are selected. */
export function syncHeaderCheckbox(this: Datagrid, rows: readonly unknown[], isAnyMissing = false): void {
  const count = selectedCount(this);
  const status = count > 0 && ((count === rows.length && !isAnyMissing) || 'mixed');
  const word = { true: 'all', mixed: 'partial', false: 'none' }[`${status}` as const];
  tick(headerBoxOf(this).data('selected', word), status);
}

export function syncSelectedUI(this: Datagrid): void {
  if (headerBoxOf(this).length) {
    const all: readonly (Row | undefined)[] = this.settings.selectAllCurrentPage
      ? pageIndexesOf(this).map((index) => this.rowData(index))
      : this.activeRows();
    const rows = all.filter((row) => !row?._isFilteredOut);
    // As many rows may be selected as pass, and yet be other ones.
    this.syncHeaderCheckbox(rows, !rows.every((row) => row?._selected));
  }
  if (this.contextualToolbar.length && !this.dontSyncUi) syncContextualToolbar(this);
}

/** Hides the bar once it has slid shut. Whoever was in it goes on in the grid. */
function hideBar(grid: Datagrid): void {
  const { contextualToolbar: bar } = grid;
  const hadFocus = bar.has(':focus').length > 0;
  grid.setStyle(bar, { display: 'none' });
  // Without motion that comes at once, while the page may still be removing the rows.
  if (hadFocus)
    grid.after(0, () => {
      grid.activateFirstCell();
      if (hasNoFocus() || bar.has(':focus').length) grid.tabStop[0]?.focus({ preventScroll: true });
    });
}

function syncContextualToolbar(grid: Datagrid): void {
  const { contextualToolbar: bar, showsContextualToolbar: wasShown } = grid;
  const count = grid._selectedRows.length;
  const isFlex = bar.is('.flex-toolbar');
  if (count) bar.find('.selection-count').text(`${count} ${translate('Selected')}`);
  grid.showsContextualToolbar = count > 0;
  if (wasShown === grid.showsContextualToolbar) return;

  grid.off('.contextual');
  grid.listen(bar, `${count ? 'animateopencomplete' : 'animateclosedcomplete'}.contextual`, ({ target }) => {
    if (!bar.is(target)) return;
    if (count) bar.triggerHandler(isFlex ? 'recalculate-buttonset' : 'recalculate-buttons');
    else hideBar(grid);
  });
  if (count) {
    grid.setClass(bar, 'is-hidden', false);
    grid.setStyle(bar, { display: isFlex ? 'flex' : null, height: '0' });
    bar.animateOpen();
  } else if (wasShown) bar.animateClosed();
  else grid.setStyle(bar, { display: 'none' });
}
