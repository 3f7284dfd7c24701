// What lives in the cells of drawn rows: the caller's components, inline fields and images.
import $ from 'jquery';
import { escapeHTML } from '../../core/escape';
import { createIconElement } from '../../core/icons';
import { callPlugin } from '../../core/plugin';
import '../../fields/dropdown/Dropdown';
import '../../fields/spinbox/Spinbox';
import { Tooltip } from '../../overlays/tooltip/Tooltip';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { restoreCellErrors } from '../editing/cellErrors';
import { noteFirstValue } from '../editing/dirtyCells';
import type { ComponentCell } from '../settings';
import type { DrawnRow } from './drawing';
import { columnIndexOf, fromDataIndex } from './nodes';

/** The contents that a page has been told of. Those of a cell that goes into a new row stay as they are. */
const started = new WeakMap<Element, Omit<ComponentCell, 'row'>>();

/** Tells the page of the components that go with a part of the page. */
export function endComponentsIn(grid: Datagrid, part: Element, record: Row): void {
  const { onDestroyCell } = grid.settings;
  for (const content of onDestroyCell ? part.querySelectorAll<HTMLElement>('.content') : []) {
    const cell = started.get(content);
    if (cell?.api !== grid) continue;
    started.delete(content);
    const row = grid.drawn.findIndex(({ line }) => line.item === record);
    onDestroyCell?.(content, { ...cell, row, value: record });
  }
}
export function endComponentsOf(grid: Datagrid, rows: readonly DrawnRow[]): void {
  for (const { nodes, line } of rows) for (const node of nodes) endComponentsIn(grid, node, line.item);
}
export function triggerDestroyCell(this: Datagrid): void {
  endComponentsOf(this, this.drawn);
}

/** Tells the page of the components in newly drawn rows, or of those of one column. */
function startComponents(grid: Datagrid, rows: readonly DrawnRow[], only?: number): void {
  const { onPostRenderCell, columns } = grid.settings;
  if (!onPostRenderCell) return;
  for (const [index, col] of columns.entries()) {
    if (!col.component || (only ?? index) !== index) continue;
    for (const { nodes, line } of rows) {
      const node = grid.cellNode(nodes[0], index);
      const [content] = node.find('.content');
      if (!content || started.has(content)) continue;
      const cell = { cell: node.index(), value: line.item, col, api: grid };
      started.set(content, cell);
      onPostRenderCell(content, { row: line.tree?.lineage ?? line.index, rowData: line.item, ...cell });
    }
  }
}

/** Starts what the cells of newly drawn rows hold, or `only` those of one column. */
export function startCells(grid: Datagrid, rows: readonly DrawnRow[], only?: number): void {
  startComponents(grid, rows, only);
  if (only === undefined) restoreCellErrors(grid, rows);
  for (const { nodes } of rows)
    for (const node of only === undefined ? nodes : grid.cellNode(nodes[0], only))
      for (const element of node.querySelectorAll<HTMLElement>('select.dropdown, .spinbox, .datagrid-img')) {
        // An open editor has its own control, which is at work.
        if (grid.edit?.node.has(element).length) continue;
        if (element.matches('select')) startDropdown(grid, $(element));
        else if (element.matches('.spinbox')) callPlugin($(element), 'spinbox');
        else
          $(element)
            .off('error.datagrid')
            .on('error.datagrid', () => showFallback(grid, $(element)));
      }
}

function startDropdown(grid: Datagrid, select: JQuery): void {
  const isInline = select.next().is('.dropdown-wrapper.is-inline');
  callPlugin(select, 'dropdown');
  if (!isInline) return;
  let shown = select.prop('selectedIndex');
  select.off('.datagrid').on('listclosed.datagrid change.datagrid', ({ type }, reason?: string) => {
    // A word typed into the closed list chooses, too.
    if (type === 'change' && select.next().has('.is-open').length) return;
    const isNew = select.prop('selectedIndex') !== shown;
    shown = select.prop('selectedIndex');
    // An open editor commits by itself.
    if (!isNew || reason === 'cancel' || grid.editor?.input.is(select)) return;
    const [row, cell] = [grid.dataRowIndex(select), columnIndexOf(select.closest('td'))];
    const { options } = grid.columnSettings(cell);
    noteFirstValue(grid, row, cell);
    const value = options?.[select.prop('selectedIndex')]?.value ?? select.val();
    grid.updateCellNode(fromDataIndex(grid, row), cell, escapeHTML(value), false, true);
  });
}

function showFallback({ settings }: Datagrid, image: JQuery): void {
  const icon = createIconElement(settings.fallbackImage).css(settings.fallbackSize);
  image.replaceWith(icon);
  new Tooltip(icon, settings.fallbackTooltip);
}
