// The active cell: the grid's one tab stop, from which keys, editing and tooltips start.
import $ from 'jquery';
import type { Target } from '../core/elementOf';
import { FIELDS, hasNoFocus } from '../core/focus';
import type { Row } from './columns/column';
import { type ColumnKey, columnIndexFor, columnKeyOf } from './columns/columns';
import { headerOver } from './columns/header';
import type { Datagrid } from './Datagrid';
import type { DrawnRow } from './rows/drawing';
import { columnIndexOf, drawnRowOf, visibleRows } from './rows/nodes';
import { level } from './rows/rowHeight';

export interface ActiveCell {
  node: JQuery | null;
  /** The record and the column that the cell stands for, wherever they are drawn. */
  item?: Row;
  column?: ColumnKey;
  /** The visual index of its row, and the index of its column. */
  row: number | null;
  cell: number | null;
  /** The actual index of its row, and the data index. */
  rowIndex?: number;
  dataRow?: number;
  isFocused?: boolean;
  /** It has the focus, but its user has scrolled on. A drawing must not throw them back to it. */
  isLeftBehind?: boolean;
  /**
   * By what its user has come from an entry, until he goes elsewhere:
   * - a choice or tick in this cell, in which the focus has stayed. The Tab key goes on as from an open one.
   * - the Tab key. It goes on as far as the record's last editable cell.
   * - Enter, which has found no further record among so many. What is typed next is not meant for this one, nor for those
   *   below it: where the last entry has moved it up, they are done already. Past the first record none counts as passed.
   */
  cameBy?: 'choice' | 'Tab' | { passed: number } | undefined;
  /** Somebody has come to a pane by the Tab key, and wants to scroll it. */
  isPaneWanted?: boolean;
  /** The cell with the focus, while that lies in a group's header or footer. */
  groupNode?: JQuery;
}

/** What keeps the focus for itself when its cell becomes active. */
const KEEPS_FOCUS = `:is(${FIELDS}):not(.colorpicker[tabindex="-1"]), button:not(.btn-secondary, .row-btn, .datagrid-expand-btn, .datagrid-drilldown, .btn-icon, .btn-actions)`;

/** The cell of a group's row that lies over a column. */
function spanningCell(grid: Datagrid, row: JQuery, column: number): JQuery {
  const pane = grid.getContainer(grid.columnSettings(column).id);
  const before = grid.settings.columns
    .slice(0, column)
    .filter(({ id, hidden }) => !hidden && grid.getContainer(id) === pane);
  const cells = row.eq(grid.panes.findIndex(({ name }) => name === pane)).children(':not(.is-hidden)');
  return cells.eq(before.length < Number(cells.attr('colspan') ?? 1) ? 0 : -1);
}

/** Makes a cell active: the one given, or that of a column in a row, which is named by element or visual index. */
export function setActiveCell(this: Datagrid, target: number | Target, column?: number): void {
  const given = typeof target === 'number' ? this.visualRowNode(target) : $((target ?? []) as HTMLElement);
  const row = drawnRowOf(this, given);
  const { activeCell, settings } = this;
  const own = given.is('td') ? columnIndexOf(given) : column;
  const cell = own === undefined || Number.isNaN(own) ? (activeCell.cell ?? 0) : own;
  if (!row || cell < 0) return;
  const isGroup = row.line.kind === 'group' || row.line.kind === 'footer';
  const inRow = isGroup ? spanningCell(this, $(row.nodes), cell) : this.cellNode(given, cell);
  const node = given.is('td') ? given.first() : inRow;
  if (!node.length) return;

  const isOther = !activeCell.node?.is(node);
  const before = isOther ? drawnRowOf(this, activeCell.node) : undefined;
  if (isOther) this.hideTooltip();
  if (activeCell.item !== row.line.item || activeCell.cell !== cell) activeCell.cameBy = undefined;
  activeCell.node?.removeClass('is-active');
  setTabStop(this, node);
  Object.assign(activeCell, {
    node,
    cell,
    row: this.visualRowIndex(node),
    item: row.line.item,
    column: columnKeyOf(this, cell),
    isFocused: true,
    groupNode: isGroup ? node : undefined,
  });
  if (row.line.kind === 'data')
    Object.assign(activeCell, { rowIndex: this.actualRowIndex(node), dataRow: row.line.index });

  const button = node.is('.is-focusable') ? node.find('button:enabled')[0] : undefined;
  const keepsFocus = node.has(KEEPS_FOCUS).length && node.has(':focus').length;
  if (!keepsFocus && !node.is('.is-editing'))
    (button ?? node[0])?.focus({ preventScroll: activeCell.isLeftBehind });
  activeCell.isLeftBehind = false;
  if (settings.cellNavigation && settings.activeCheckboxSelection) {
    this.headerNodes().removeClass('is-active');
    headerOver(this, cell).addClass('is-active');
  }
  if (this.columnSettings(cell).expandOnActivate) node.addClass('is-active');
  // A cell that opens or closes must not part its row from the rest of it in the other panes.
  if (isOther && this.panes.length > 1 && settings.columns.some(({ expandOnActivate }) => expandOnActivate))
    level(before ? [before, row] : [row]);
  this.raise('activecellchange', { node, row: activeCell.row, cell, api: this });
}

export const hasFocusInside = ({ element }: Datagrid): boolean =>
  element[0]?.contains(document.activeElement) === true;

/** Notes before a drawing whether the cell with the focus can be seen, wherever the page and the panes are scrolled to. */
export function noteView({ activeCell }: Datagrid): void {
  const [cell] = activeCell.node ?? [];
  if (!cell?.contains(document.activeElement)) return;
  const { left, top, width, height } = cell.getBoundingClientRect();
  const seen = document.elementsFromPoint?.(left + width / 2, top + height / 2);
  activeCell.isLeftBehind = !seen?.includes(cell);
}

/**
 * Follows the active cell after a drawing: by its record and column, or in a row that has no record by its place. It gets
 * the focus back that it has lost, unless a scroll has drawn the rows. Where its record has gone, no cell takes the focus:
 * somebody may be typing. The Tab key then leads to the record in its place.
 */
export function followActiveCell(grid: Datagrid, isScrolled = false): void {
  const { activeCell } = grid;
  const { item, column, row, cell, node } = activeCell;
  if (!node || row === null || cell === null) return;
  const isRecord = !activeCell.groupNode && item !== undefined;
  const drawn = visibleRows(grid).find(({ line }) => line.kind === 'data' && line.item === item);
  const found = grid.cellNode(drawn?.nodes[0], columnIndexFor(grid, column ?? cell));
  if (!isScrolled && activeCell.isFocused && hasNoFocus()) {
    if (found.length) grid.setActiveCell(found);
    else if (!isRecord) grid.setActiveCell(row, cell);
    else
      setTabStop(grid, grid.cellNode(grid.visualRowNode(Math.min(row, visibleRows(grid).length - 1)), cell));
  } else if (drawn && found.length)
    Object.assign(activeCell, {
      node: found,
      row: grid.visualRowIndex(found),
      cell: columnIndexOf(found),
      rowIndex: grid.actualRowIndex(found),
      dataRow: drawn.line.index,
    });
  // Where the record has gone, nobody was thrown back, and the next cell scrolls as ever.
  activeCell.isLeftBehind = false;
}

/** Gives the active cell the focus back that a pane has had since the row was scrolled away, once that is drawn again. */
export function returnFocus(grid: Datagrid, added: readonly DrawnRow[]): void {
  const { node, isPaneWanted } = grid.activeCell;
  const row = drawnRowOf(grid, node);
  const isInPane = grid.panes.some(({ wrapper }) => wrapper === document.activeElement);
  if (!node || !row || !added.includes(row) || !isInPane || isPaneWanted) return;
  setTabStop(grid, node);
  node[0]?.focus({ preventScroll: true });
}

export function setTabStop(grid: Datagrid, node: JQuery): void {
  if (!grid.tabStop.is(node)) grid.tabStop.removeAttr('tabindex');
  grid.tabStop = node.attr('tabindex', 0);
}

/** Sees to it that the Tab key finds the grid: at its first cell, or at its header while it has no rows. */
export function activateFirstCell(this: Datagrid): void {
  if (this.tabStop.is('tr:not(.is-hidden) > td:not(.is-hidden)') && this.tabStop[0]?.isConnected) return;
  if (this.tabStop.is(':focus')) return;
  const cells = $(visibleRows(this)[0]?.nodes ?? []).children();
  setTabStop(this, (cells.length ? cells : this.headerNodes()).not('.is-hidden').first());
}
