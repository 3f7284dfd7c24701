// Writing a value into a row, and drawing its cell anew.
import { escapeHTML } from '../../core/escape';
import { hasNoFocus } from '../../core/focus';
import { hasFocusInside } from '../activeCell';
import { fieldValue, type Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { unescaped } from '../formatters/markup';
import { destroyControlsIn } from '../panes';
import { endComponentsIn, startCells } from '../rows/cellControls';
import { belongsTo } from '../rows/groupBy';
import { refreshGroup } from '../rows/grouping';
import { lineHtml } from '../rows/markup';
import { fromDataIndex, rowShowing, toDataIndex } from '../rows/nodes';
import { levelHeights } from '../rows/rowHeight';
import { drawCellErrors } from './cellErrors';
import { dirtyEntry, tellOfEdit } from './dirtyCells';
import { type Edit, wrapperOf } from './Edit';
import { drawRowStatus } from './rowStatus';
import { noteEntry } from './sinceAsked';
import { isSameValue, writeField } from './values';

type Place = Pick<Edit, 'node' | 'item' | 'row' | 'cell' | 'column'>;
interface Manner {
  /** Nothing is coerced, validated or announced. */
  isRenderOnly?: boolean;
  keepsContent?: boolean;
  /** A change makes the cell the active one, unless the focus is elsewhere. */
  activates?: boolean;
  /** The rows are about to be drawn anew. */
  isDrawnLater?: boolean;
}

/** Gives a cell a value, which may be escaped. Its row is named by the actual index, among groups by the data index. */
export function updateCellNode(
  this: Datagrid,
  index: number,
  cell: number,
  given: unknown,
  isRenderOnly = false,
  keepsContent = false,
): void {
  const row = toDataIndex(this, index);
  const item = this.rowData(row);
  const column = this.columnSettings(cell);
  if (!item) return;
  const isOwn = given === fieldValue(item, column.field);
  const value = typeof given === 'string' && !isOwn ? unescaped(given) : given;
  const node = this.cellNode(this.dataRowNode(row), cell);
  // What is being typed stays; the commit draws the cell.
  const isOpen = Boolean(this.edit?.node.is(node));
  const manner = { isRenderOnly, keepsContent: keepsContent || isOpen, activates: true };
  writeCell(this, { node, item, row, cell, column }, value, manner);
}

export function writeCell(grid: Datagrid, place: Place, given: unknown, manner: Manner): void {
  const { node, item, row, cell, column } = place;
  const oldValue = fieldValue(item, column.field);
  const typed = Number.isNaN(given) && !Number.isNaN(oldValue) ? '' : (given ?? '');
  const isKept = manner.isRenderOnly || isSameValue(typed, oldValue);
  const value = (isKept ? undefined : grid.coerceValue(typed, oldValue, column, row, cell)) ?? typed;
  const isChanged = !isSameValue(value, oldValue);
  if (column.field && isChanged) {
    writeField(item, column.field, value);
    noteEntry(grid, item, column, oldValue);
  }

  if (!manner.isDrawnLater) {
    grid.removeTooltipData(node);
    drawRowStatus(grid, node, item);
    if (!manner.keepsContent) drawContent(grid, place, value);
    drawCellErrors(grid, node, item, cell);
    if (grid.settings.stretchColumnOnChange) stretch(grid, place);
  }
  if (manner.isRenderOnly) return;

  grid.validateCell(row, cell);
  const entry = dirtyEntry(grid, row, cell);
  if (entry && isChanged) {
    const isDrawn = !manner.isDrawnLater && !manner.keepsContent;
    const written = { value: typed, coercedVal: value, escapedCoercedVal: escapeHTML(value) };
    Object.assign(entry, written, { cellNodeText: isDrawn ? node.text() : undefined, cell, column });
    grid.setDirtyCell(row, cell);
  }
  if (!isChanged) return;
  if (!manner.isDrawnLater) drawTotals(grid, item);
  const isFree = hasNoFocus() || node.is(document.activeElement ?? []) || node.has(':focus').length > 0;
  if (manner.activates && isFree && !grid.isCellDirty(row, cell)) grid.setActiveCell(node);
  const told = {
    row,
    relativeRow: fromDataIndex(grid, row),
    cell,
    target: node,
    value,
    oldValue,
    column,
    api: grid,
    rowData: item,
  };
  grid.keepsOrder = hasFocusInside(grid);
  tellOfEdit(grid, () => grid.raise('cellchange', told));
  grid.wasJustUpdated = true;
}

function drawContent(grid: Datagrid, { node, item, row, cell }: Place, value: unknown): void {
  const drawn = grid.drawn.filter(({ nodes }) => nodes.some((each) => node.parent().is(each)));
  const [wrapper] = wrapperOf(node);
  if (!wrapper) return;
  const hadFocus = wrapper.contains(document.activeElement);
  const draw = (): void => {
    for (const old of wrapperOf(node)) {
      endComponentsIn(grid, old, item);
      destroyControlsIn(old);
      old.remove();
    }
    const fresh = document.createElement('div');
    fresh.className = wrapper.className;
    fresh.innerHTML = grid.cellHtml(row, cell, item, value);
    node.append(fresh);
    startCells(grid, drawn, cell);
  };
  grid.entries.around(draw, (element) => element === wrapper);
  node.toggleClass('has-btn-actions', node.has('.btn-actions').length > 0);
  // A cell that has grown must not part its row from the rest of it in the other panes.
  if (grid.panes.length > 1) levelHeights(grid, drawn);
  if (hadFocus && !node.has(':focus').length) node[0]?.focus({ preventScroll: true });
}

/** Works out and draws anew what a row's values are summed up in: the totals, and the figure of its group. */
export function drawTotals(grid: Datagrid, item: Row): void {
  const summary = grid.drawn.find(({ line }) => line.kind === 'summary');
  if (summary) summary.line.item = grid.calculateTotals();
  for (const [cell, { aggregator }] of grid.settings.columns.entries())
    for (const wrapper of summary && aggregator ? wrapperOf(grid.cellNode(summary.nodes[0], cell)) : [])
      wrapper.innerHTML = grid.cellHtml(summary?.line.index ?? -1, cell, summary?.line.item ?? {});
  drawGroupTotal(grid, item);
}

/** Works the figure of a row's group out anew, and draws the group's header and footer. A row may belong to another now. */
function drawGroupTotal(grid: Datagrid, item: Row): void {
  const { groupable } = grid.settings;
  const record = rowShowing(grid, item)?.line.member?.record;
  if (!record || !groupable) return;
  if (!belongsTo(record, item, groupable.fields)) {
    grid.reshape();
    grid.relist();
    return;
  }
  if (!groupable.aggregator) return;
  refreshGroup(groupable, record);
  for (const { line, nodes } of grid.drawn) {
    if (line.item !== record) continue;
    const markup = lineHtml(grid, line);
    for (const [at, { name }] of grid.panes.entries()) {
      const parser = document.createElement('tbody');
      parser.innerHTML = markup[name];
      nodes[at]?.replaceChildren(...(parser.rows[0]?.cells ?? []));
    }
  }
}

/** Widens a column to its widest text. */
function stretch(grid: Datagrid, { column }: Place): void {
  const { id, minWidth = 0, maxWidth = Number.POSITIVE_INFINITY } = column;
  const width = Math.min(Math.max(grid.calculateTextWidth(column), minWidth), maxWidth);
  if (id === undefined || width <= 0 || width - grid.stretchColumnWidth <= grid.stretchColumnDiff) return;
  grid.stretchColumnWidth = width;
  grid.stretchColumnDiff = 0;
  grid.setColumnWidth(id, width, true);
}
