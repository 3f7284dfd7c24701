// Rendering the body, and the work that follows it.
import $ from 'jquery';
import { followActiveCell, noteView } from '../activeCell';
import { waitsForDrag } from '../arranging/draggedRow';
import type { Row } from '../columns/column';
import { renderColumns } from '../columns/widths';
import type { Datagrid } from '../Datagrid';
import { drawAround, isEditShown } from '../editing/carryEdit';
import { pageKeyOf, settlePage } from '../paging';
import { startCells } from './cellControls';
import { type DrawnRow, drawLines, patchLines, putInOrder } from './drawing';
import { linesOf, pageOf, passingUnits, unitsOfPage } from './lines';
import { rowAround, visibleRows } from './nodes';
import { levelHeights } from './rowHeight';
import { shapeOf } from './shape';
import { linesInWindow } from './virtualRows';

/** Drops what the grid remembers of its cells. The measured texts stay, so sorting and paging keep the widths. */
export function clearCache(this: Datagrid): void {
  this.cellPlans = undefined;
  this.cleaned.clear();
}

/** Works out the lines of the page, and the counts. Without a source, the page is the one that holds `wanted`. */
function chooseLines(grid: Datagrid, wanted?: Row): void {
  const { settings } = grid;
  grid.setTreeDepth();
  grid.setTreeRootNodes();
  const shape = shapeOf(grid);
  let units = passingUnits(shape);
  if (settings.paging && !settings.source) {
    const unitAt = (index: number): Row | undefined => shape.treeDepth?.[index]?.node ?? shape.dataset[index];
    const [root] = (wanted && shape.treeDepth?.find(({ node }) => node === wanted)?.parents) ?? [];
    const holds = (index: number): boolean =>
      index === root ||
      unitAt(index) === wanted ||
      Boolean(shape.groupable && wanted && unitAt(index)?.values?.includes(wanted));
    const at = wanted ? units.findIndex(holds) : -1;
    const page = settlePage(grid, units.length, at < 0 ? undefined : pageOf(at, settings.pagesize));
    units = unitsOfPage(units, page, settings.pagesize);
    grid.shownPageKey = pageKeyOf(page, settings.pagesize);
  }
  const lines = linesOf(shape, units);
  grid.groupArray = lines.flatMap(({ member }) => (member ? { group: member.group, node: member.node } : []));
  if (settings.summaryRow && lines.length)
    lines.push({ kind: 'summary', item: grid.calculateTotals(), index: -1, position: -1 });
  // Rows that are hidden have no height, so the virtual window cannot count them.
  grid.lines = settings.virtualized ? lines.filter(({ isHidden }) => !isHidden) : lines;
  grid.filteredCount = grid.countFilteredOut();
  grid.recordCount = grid.flatRows.length - grid.filteredCount;
}

export function renderRows(this: Datagrid): void {
  const { settings } = this;
  if (waitsForDrag(this)) return;
  noteView(this);
  this.isDrawnLate = false;
  if (!settings.columns.length) settings.columns = [{ id: 'blank', value: '', field: '' }];
  if (this.restoreSortOrder) this.sortDataset();
  if (this.originalDataset && !settings.groupable && settings.dataset.length) this.reshape();
  this.clearCache();
  chooseLines(this);
  if (this.edit && !isEditShown(this, linesInWindow(this))) {
    this.settleCellEdit();
    // What was typed may change the totals, and whoever heard of it the rows.
    chooseLines(this);
  }
  renderColumns(this);
  this.setClass(this.element, 'has-summary-row', Boolean(settings.summaryRow));
  this.entries.around(() => {
    drawAround(this, () => {
      this.triggerDestroyCell();
      drawLines(this, linesInWindow(this));
    });
    startCells(this, this.drawn);
  });
  finish(this, this.drawn);
}

/** The record in whose cells or detail somebody is at work. */
const recordInUse = (grid: Datagrid): Row | undefined =>
  grid.edit?.item ?? rowAround(grid, document.activeElement)?.line.item;

/** Draws all rows after some have come or gone. Who is at work in one of them keeps it in sight. */
export function drawAtWork(grid: Datagrid): void {
  const record = recordInUse(grid);
  if (record) chooseLines(grid, record);
  grid.renderRows();
}

/**
 * Draws a row that was put into the dataset, turning to its page unless somebody is at work on this one. The other rows of
 * the page stay as they are.
 */
export function renderRow(this: Datagrid, item: Row, _location?: string | number): void {
  if (waitsForDrag(this)) return;
  chooseLines(this, recordInUse(this) ?? item);
  renderColumns(this);
  finish(this, followLines(this));
}

/** Follows rows that have moved, opened or closed. Those that stay on the page keep their elements. */
export function relist(this: Datagrid): void {
  if (waitsForDrag(this)) return;
  if (this.isDrawnLate) {
    this.renderRows();
    return;
  }
  chooseLines(this);
  finish(this, followLines(this));
}

/** Brings the drawn rows in line with new lines, and gives those that had to be drawn. */
function followLines(grid: Datagrid): DrawnRow[] {
  const added = patchLines(grid, linesInWindow(grid));
  putInOrder(grid);
  grid.refreshIndexes();
  for (const { line, nodes } of grid.drawn) $(nodes).toggleClass('is-hidden', Boolean(line.isHidden));
  return added;
}

function finish(grid: Datagrid, added: readonly DrawnRow[]): void {
  grid.setVirtualHeight();
  grid.checkEmptyMessage();
  grid.setupTooltips(grid.drawn.some(({ line }) => line.item.rowStatus));
  grid.afterRender(added);
  // This comes last, because it lays the page out.
  grid.setScrollClass();
}

export function afterRender(this: Datagrid, added: readonly DrawnRow[] = this.drawn): void {
  const { settings } = this;
  this.highlightKeyword(added);
  levelHeights(this, added);
  if (!settings.source) this.displayCounts();
  this.setAlternateRowShading();
  this.createDraggableRows();
  followActiveCell(this);
  this.syncSelectedRows();
  this.syncSelectedUI();
  this.after(0, () => {
    this.raise('afterrender', {
      body: this.container.find('tbody'),
      header: this.container.find('thead'),
      pager: this.pagerAPI,
    });
    this.activateFirstCell();
  });
}

export function setAlternateRowShading(this: Datagrid): void {
  if (!this.settings.alternateRowShading) return;
  // The stripes of a virtual grid must not jump as its window moves.
  const first = this.virtualRange?.first ?? 0;
  for (const [at, { nodes }] of visibleRows(this).entries())
    $(nodes).toggleClass('alt-shading', (first + at) % 2 === 1);
}

/** Renders header and body again, after the columns or the row height have changed. */
export function rerender(this: Datagrid): void {
  this.forgetWidths();
  this.renderRows();
  this.renderHeader();
}
