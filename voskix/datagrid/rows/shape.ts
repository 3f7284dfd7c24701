// The forms that a grid's dataset takes, and the rows behind them.
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { isGroupOpen } from '../formatters/rows';
import { aggregators } from './aggregators';
import type { Shape } from './lines';
import { type TreeDepthEntry, treeDepthOf } from './treeDepth';

export const childrenFieldOf = (grid: Datagrid): string =>
  grid.settings.columns.find((column) => column.children)?.children ?? 'children';

export function shapeOf(grid: Datagrid): Shape {
  const { dataset, treeGrid, treeDepth, groupable } = grid.settings;
  if (treeGrid) return { dataset, treeDepth, childrenField: childrenFieldOf(grid) };
  if (!groupable || !grid.originalDataset) return { dataset };
  return { dataset, groupable, isGroupOpen: (group, index) => isGroupOpen(index, 0, '', {}, group, grid) };
}

export function setTreeDepth(this: Datagrid, roots: readonly Row[] = this.settings.dataset): void {
  if (this.settings.treeGrid) this.settings.treeDepth = treeDepthOf(roots, childrenFieldOf(this));
}

export function setTreeRootNodes(this: Datagrid): void {
  const { settings } = this;
  if (settings.treeGrid) settings.treeRootNodes = settings.treeDepth?.filter(({ depth }) => depth === 1);
}

/** Derives the tree's lists and the groups anew, after the flat rows have changed. */
export function reshape(this: Datagrid): void {
  this.settings.dataset = this.flatRows;
  if (!this.settings.groupable) this.originalDataset = undefined;
  this.setTreeDepth();
  this.setRowGrouping();
  this.setTreeRootNodes();
}

/** The list that data indexes count in. In a tree grid its entries carry the rows as `node`. */
export function getActiveDataset(this: Datagrid): Row[] | TreeDepthEntry[] {
  return this.settings.treeGrid ? (this.settings.treeDepth ?? []) : this.flatRows;
}

/** The rows by their data index, whatever the grid's form. */
export function activeRows(this: Datagrid): readonly Row[] {
  return this.settings.treeGrid ? (this.settings.treeDepth ?? []).map(({ node }) => node) : this.flatRows;
}

export function rowData(this: Datagrid, index: number): Row | undefined {
  return this.settings.treeGrid ? this.settings.treeDepth?.[index]?.node : this.flatRows[index];
}

export function isRowDisabled(this: Datagrid, index: number): boolean {
  const item = this.rowData(index);
  return Boolean(item && this.settings.isRowDisabled?.(index, item));
}

export function calculateTotals(this: Datagrid): Row {
  return aggregators.aggregate(this.flatRows, this.settings.columns);
}
