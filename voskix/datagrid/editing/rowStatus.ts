// The status that a page gives a row: new, being saved, saved, refused.
import { stringUtils } from '../../core/strings';
import { translate } from '../../locale/translate';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { rowStatusIcon, statusOf } from '../rows/markup';
import { childrenFieldOf } from '../rows/shape';
import { noteReported, settleReported } from './dirtyCells';

const { capitalize } = stringUtils;

/** Sets the status of the row at a data index; without a name, takes it away. */
export function rowStatus(this: Datagrid, row: number, status?: string | null, tooltip?: string): void {
  const item = this.rowData(row);
  if (!item || status?.includes('dirty')) return;
  if (status === 'in-progress') noteReported(this, row);
  if (status) {
    const key = capitalize(status).replace('-progress', 'Progress');
    const text = translate(key, true) ?? key;
    item.rowStatus = { icon: status, text, tooltip: tooltip ? capitalize(tooltip) : text };
  } else delete item.rowStatus;
  this.updateRow(row);
  if (status) this.setupTooltips(true);
}

export function resetRowStatus(this: Datagrid): void {
  const childrenField = childrenFieldOf(this);
  const marked = this.activeRows().filter((item) => item.rowStatus);
  for (const item of marked) {
    const children = item[childrenField];
    for (const each of [item, ...(Array.isArray(children) ? (children as Row[]) : [])]) delete each.rowStatus;
  }
  if (marked.length) this.renderRows();
  settleReported(this);
}

/** Brings the marks of a cell's row in line with the status of its record. */
export function drawRowStatus(grid: Datagrid, node: JQuery, item: Row): void {
  const status = statusOf(grid, item);
  const rows = grid.dataRowNode(grid.dataRowIndex(node));
  const name = status ? `rowstatus-row-${status.icon}` : '';
  const drawn = rows.attr('class')?.match(/rowstatus-row-\S+/g) ?? [];
  if (drawn.join() === name) return;
  const first = grid.cellNode(node, 0).toggleClass('rowstatus-cell', Boolean(status));
  rows.removeClass([...drawn]).addClass(name);
  first.children('.icon-rowstatus').remove();
  if (status) first.prepend(rowStatusIcon(status));
}
