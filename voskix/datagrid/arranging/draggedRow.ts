// While a row is dragged, the rows stay as they are drawn: what is dropped must be what was taken, and lie where it is seen.
import { controlOf } from '../../core/Control';
import type { Datagrid } from '../Datagrid';
import { heirOf } from '../rows/heirs';

const isRowDragged = ({ panes, isGroupDragged }: Datagrid): boolean =>
  isGroupDragged || panes.some(({ body }) => controlOf(body, 'arrange')?.dragging);

/** Whether a drawing has to wait for the end of a drag. The drawn rows then stand for the records that have come. */
export function waitsForDrag(grid: Datagrid): boolean {
  if (!isRowDragged(grid)) return false;
  grid.isDrawnLate = true;
  for (const { line } of grid.drawn)
    if (line.kind === 'data') line.item = heirOf(grid, line.item) ?? line.item;
  return true;
}

/** Draws what has come during a drag, unless its drop has done so. */
export function drawLate(grid: Datagrid): void {
  if (grid.isDrawnLate) grid.renderRows();
}
