// The marks of cells that have failed a rule. They are kept by record, and so outlast sorting, paging and scrolling.
import $ from 'jquery';
import { fieldValue, type Row } from '../columns/column';
import { type ColumnKey, columnKeyOf } from '../columns/columns';
import type { Datagrid } from '../Datagrid';
import { shownText } from '../formatters/markup';
import type { DrawnRow } from '../rows/drawing';
import { wrapperOf } from './Edit';
import { listError, unlistError } from './errorArea';
import { messageIcon } from './messageIcon';
import { isSameValue } from './values';

export interface CellState {
  /** The messages by their type, and the value of which they speak. */
  messages: Map<string, string>;
  value?: unknown;
  /** The rule that reads what was typed here: "date" or "time". */
  typedRule?: string;
  /** The check that began last. */
  newest?: { item: Row; value: unknown };
}

export function stateOf(grid: Datagrid, item: Row, cell: number): CellState {
  const states = grid.cellStates.get(item) ?? new Map<ColumnKey, CellState>();
  const state = states.get(columnKeyOf(grid, cell)) ?? { messages: new Map() };
  grid.cellStates.set(item, states.set(columnKeyOf(grid, cell), state));
  return state;
}

/** Draws what is known of a cell. The messages of a value that has been replaced are dropped. */
export function drawCellErrors(grid: Datagrid, node: JQuery, item: Row, cell: number): void {
  const state = grid.cellStates.get(item)?.get(columnKeyOf(grid, cell));
  if (!state?.messages.size) return;
  if (!isSameValue(state.value, fieldValue(item, grid.columnSettings(cell).field))) {
    for (const type of state.messages.keys()) {
      erase(node, type);
      unlistError(grid, item, cell, type);
    }
    state.messages.clear();
    grid.showNonVisibleCellErrors();
  }
  for (const [type, message] of state.messages) {
    erase(node, type);
    node.addClass(type).attr(`data-${type}message`, message);
    wrapperOf(node).append(messageIcon(grid, type, message));
  }
  describe(node, state);
}

function erase(node: JQuery, type: string): void {
  node.removeClass(type).removeAttr(`data-${type}message`);
  wrapperOf(node)
    .children(`.datagrid-message-icon.icon-${$.escapeSelector(type)}`)
    .remove();
}

/** Tells screen readers what the icons say. */
function describe(node: JQuery, { messages }: CellState): void {
  node.attr({
    'aria-invalid': messages.has('error') ? 'true' : null,
    'aria-description': shownText([...messages.values()].join(' ').replaceAll('<br/>', ' ')) || null,
  });
}

/** Gives rows that have just been drawn their marks again. */
export function restoreCellErrors(grid: Datagrid, rows: readonly DrawnRow[]): void {
  for (const { line, nodes } of rows)
    if (grid.cellStates.has(line.item))
      for (const cell of grid.settings.columns.keys())
        if (grid.edit?.item !== line.item || grid.edit.cell !== cell)
          drawCellErrors(grid, grid.cellNode(nodes[0], cell), line.item, cell);
  if (grid.nonVisibleCellErrors.length) grid.showNonVisibleCellErrors();
}

/** Marks a cell, or lists its message when it is not drawn. The result is the cell. */
export function showError(grid: Datagrid, row: number, cell: number, message: string, type: string): JQuery {
  const [item, node] = [grid.rowData(row), grid.cellNode(grid.dataRowNode(row), cell)];
  if (!item) return node;
  const state = stateOf(grid, item, cell);
  if (state.messages.has(type)) unlistError(grid, item, cell, type);
  state.messages.set(type, message);
  state.value = fieldValue(item, grid.columnSettings(cell).field);
  listError(grid, item, { row, cell, message, type }, node.length > 0);
  if (node.length) drawCellErrors(grid, node, item, cell);
  return node;
}

export function hideError(grid: Datagrid, row: number, cell: number, type: string): void {
  const item = grid.rowData(row);
  const state = item && grid.cellStates.get(item)?.get(columnKeyOf(grid, cell));
  if (!item || !state?.messages.delete(type)) return;
  const node = grid.cellNode(grid.dataRowNode(row), cell);
  unlistError(grid, item, cell, type);
  erase(node, type);
  describe(node, state);
}

export function showCellError(
  this: Datagrid,
  row: number,
  cell: number,
  message: string,
  type = 'error',
): void {
  showError(this, row, cell, message, type);
  this.showNonVisibleCellErrors();
}
export function clearCellError(this: Datagrid, row: number, cell: number, type = 'error'): void {
  hideError(this, row, cell, type);
  this.showNonVisibleCellErrors();
}
