// The activated row: one row that stands out, whatever is selected. Indexes are data indexes.
import $ from 'jquery';
import { askOnce, unlessRefused } from '../../core/answers';
import type { Target } from '../../core/elementOf';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { rowShowing } from '../rows/nodes';
import type { TreeDepthEntry } from '../rows/treeDepth';
import { recordIndexOf } from './selecting';

type Rows = readonly (Row | TreeDepthEntry)[];
export interface ActivatedRow {
  row: number;
  /** The row; in a tree grid its entry of the depth list. */
  item?: Row | TreeDepthEntry;
  elem?: JQuery;
}
const ACTIVATED = 'is-rowactivated';

const recordOf = ({ settings }: Datagrid, item?: Rows[number]): Row | undefined =>
  ((settings.treeGrid && item?.node) || item) as Row | undefined;
const nodesOf = (grid: Datagrid, record: Row): JQuery => $(rowShowing(grid, record)?.nodes ?? []);
const shownActivated = (grid: Datagrid): JQuery =>
  $(grid.drawn.flatMap(({ nodes }) => nodes)).filter(`.${ACTIVATED}`);
const markedIndexIn = (grid: Datagrid, rows: Rows): number =>
  rows.findIndex((item) => recordOf(grid, item)?._rowactivated);

export function activatedRow(this: Datagrid): [ActivatedRow] {
  if (!this.panes.length) return [{ row: -1 }];
  const rows = this.getActiveDataset();
  const elem = this.tableBody.children(`.${ACTIVATED}`).first();
  if (elem.length) {
    const index = recordIndexOf(this, elem);
    return [
      { row: this.settings.indeterminate ? index : this.actualRowIndex(elem), item: rows[index], elem },
    ];
  }
  const row = markedIndexIn(this, rows);
  return [row < 0 ? { row, elem } : { row, item: rows[row] }];
}

export function toggleRowActivation(this: Datagrid, row: number | Target): void {
  const index = typeof row === 'number' ? row : recordIndexOf(this, row);
  if (this.rowData(index)?._rowactivated) this.deactivateRowNode(index);
  else {
    this.deactivateAllRowNodes();
    this.activateAllRowNodes(index);
  }
}

/** Activates a row in all panes, unless a handler refuses. A late answer counts only while no other row was asked for. */
export function activateAllRowNodes(this: Datagrid, row: number, rows: Rows = this.getActiveDataset()): void {
  const [item, record] = [rows[row], recordOf(this, rows[row])];
  if (!record) return;
  const activate = (): void => {
    nodesOf(this, record).addClass(ACTIVATED);
    // A source may send the record that was activated before once more.
    if (!this.activeRows().includes(this.lastActivated ?? record)) delete this.lastActivated?._rowactivated;
    this.lastActivated = record;
    record._rowactivated = true;
    this.ask('rowactivated', { row, item });
  };
  const ask = (): unknown => this.ask('beforerowactivated', { row, item });
  askOnce(this, { step: record, ask }, (answer) => unlessRefused(answer, activate));
}

export function deactivateRowNode(this: Datagrid, row: number, rows: Rows = this.getActiveDataset()): void {
  const record = recordOf(this, rows[row]);
  if (!record || this.settings.disableRowDeactivation) return;
  nodesOf(this, record).removeClass(ACTIVATED);
  delete record._rowactivated;
  this.ask('rowdeactivated', { row, item: rows[row] });
}

export function deactivateAllRowNodes(this: Datagrid, rows: Rows = this.getActiveDataset()): void {
  const shown = shownActivated(this).removeClass(ACTIVATED);
  // The row of an open detail has the class without the mark.
  const marked = markedIndexIn(this, rows);
  const row = marked < 0 ? recordIndexOf(this, shown) : marked;
  const record = recordOf(this, rows[row]);
  if (!record) return;
  delete record._rowactivated;
  this.ask('rowdeactivated', { row, item: rows[row] });
}
