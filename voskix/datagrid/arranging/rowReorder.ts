// Putting the rows of a grid into another order. The data moves, and the elements follow it in all panes.
import $ from 'jquery';
import { arrayIndexMove } from '../../core/arrayIndexMove';
import { controlOf } from '../../core/Control';
import { Arrange, type ArrangeStatus } from '../../motion/arrange/Arrange';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { listHolding } from '../rows/changes';
import type { Line } from '../rows/lines';
import { spanOf } from '../rows/markup';
import { drawnRowOf } from '../rows/nodes';
import { drawLate } from './draggedRow';

export const REORDER_ICON = '.datagrid-reorder-icon';

/** The pane of the column with the handles. */
const paneOf = (grid: Datagrid) => grid.pane(grid.getContainer('rowReorder'));

/** Runs a change of the rows' order, which the selection and the page then follow. */
export function reorder(grid: Datagrid, change: () => void): void {
  change();
  grid.isArranged = true;
  grid.setTreeDepth();
  grid.relist();
  grid.syncSelectedRowsIdx();
}

export function createDraggableRows(this: Datagrid): void {
  const { rowReorder, groupable } = this.settings;
  const pane = paneOf(this);
  const present = controlOf(pane?.body, 'arrange');
  // A virtual grid may scroll under the row that is dragged.
  if (!pane || present?.dragging) return;
  present?.destroy();
  if (rowReorder && groupable) this.createDraggableRowsGroupable();
  if (!rowReorder || groupable) return;

  const rows = $(pane.body).children();
  rows.not(rows.has(REORDER_ICON).not('.datagrid-expandable-row')).attr('data-arrange-exclude', 'true');
  const arrange = new Arrange(pane.body, {
    placeholder: `<tr class="datagrid-reorder-placeholder"><td colspan="${spanOf(this, pane.name)}"></td></tr>`,
    handle: REORDER_ICON,
    isVisualItems: true,
  });
  // The grid has one tab stop, and the keys reach a row from its cells.
  rows.removeAttr('tabindex');
  arrange.on('draggingarrange', () => followInOtherPanes(this, arrange));
  // A row that is dropped where it was raises no event.
  arrange.listen(document, 'pointerup pointercancel', () => {
    arrange.after(0, () => {
      if (arrange.dragging) return;
      rejoinDetails(this);
      drawLate(this);
    });
  });
  arrange.on('arrangeupdate', (_event, status: ArrangeStatus) =>
    this.reorderRow(status.startIndex ?? 0, status.endIndex ?? 0, status),
  );
}

/** Puts the dragged row's elements of the other panes beside the placeholder, so that no row is torn apart. */
function followInOtherPanes(
  grid: Datagrid,
  { element, dragging, placeholders, placeholderTouch }: Arrange,
): void {
  const place = element
    .children()
    .not($(dragging ?? []).add(placeholderTouch ?? []))
    .index(placeholders);
  for (const node of drawnRowOf(grid, dragging)?.nodes ?? [])
    if (!dragging?.is(node)) node.parentElement?.insertBefore(node, $(node).siblings()[place] ?? null);
}

/** Puts each detail behind its row. A drag moves a row without it, and may drop the row in front of another's. */
function rejoinDetails({ panes, drawn }: Datagrid): void {
  const data = drawn.filter(({ line }) => line.kind === 'data');
  for (const [pane, { body }] of panes.entries())
    for (const [nth, detail] of $(body).children('.datagrid-expandable-row').get().entries()) {
      const master = data[nth]?.nodes[pane];
      if (detail.previousElementSibling !== master) master?.after(detail);
    }
}

/** Moves the row at one place of the body to another. With a status, the places count the rows that have a handle. */
export function reorderRow(
  this: Datagrid,
  startIndex: number,
  endIndex: number,
  status?: ArrangeStatus,
): void {
  const at = this.panes.findIndex(({ name }) => name === this.getContainer('rowReorder'));
  const data = this.drawn.filter(({ line }) => line.kind === 'data');
  const rows = status ? data.filter(({ nodes }) => !nodes[at]?.matches('[data-arrange-exclude]')) : data;
  const [moved, target] = [rows[startIndex], rows[endIndex]];
  if (!moved || !target) return;
  rejoinDetails(this);

  // In a tree a row moves among its siblings only.
  const list =
    groupHolding(this, moved.line)?.values ?? listHolding(this, this.activeRows().indexOf(moved.line.item));
  const [from, to] = [list.indexOf(moved.line.item), list.indexOf(target.line.item)];
  if (from < 0 || to < 0) {
    this.relist();
    return;
  }
  reorder(this, () => {
    arrayIndexMove(list, from, to);
    flattenGroups(this);
  });
  const [start, over] = [moved, target].map(({ nodes }) => $(nodes.slice(at, at + 1)));
  this.raise('rowreorder', { endIndex, startIndex, over, start });
}

/** The group in which a row is by now, or that of a group's own line. */
export function groupHolding({ originalDataset, settings }: Datagrid, { kind, item }: Line): Row | undefined {
  const [row] = kind === 'data' ? [item] : (item.values ?? []);
  return originalDataset && row && settings.dataset.find(({ values }) => values?.includes(row));
}

/** Writes the order of the groups into the flat rows, so that it outlasts the next grouping. */
export function flattenGroups({ originalDataset: flat, settings }: Datagrid): void {
  if (!flat) return;
  for (const [idx, row] of settings.dataset.flatMap(({ values = [] }) => values).entries())
    flat[idx] = Object.assign(row, { idx });
}
