// What a record of the grid becomes when other rows take the place of its own.
import { Heirs } from '../../core/Heirs';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { childrenFieldOf } from './shape';
import { treeDepthOf } from './treeDepth';

/** The records of a list of rows, with those in a tree's branches and in groups. */
export function recordsIn(grid: Datagrid, rows: readonly Row[]): readonly Row[] {
  if (grid.settings.treeGrid) return treeDepthOf(rows, childrenFieldOf(grid)).map(({ node }) => node);
  return rows[0] && grid.groups.includes(rows[0]) ? rows.flatMap(({ values = [] }) => values) : rows;
}

export const heirsAmong = (grid: Datagrid, rows: readonly Row[]): Heirs<Row> =>
  new Heirs(grid.activeRows(), recordsIn(grid, rows), {
    keys: grid.settings.columnIds,
    marks: [childrenFieldOf(grid), 'expanded', 'isAllChildrenFiltered', 'rowStatus', 'idx'],
    held: (row) => grid.sinceAsked.edited.get(row)?.before ?? row,
  });

/** The record that stands for one that the grid has held until now. */
export const heirOf = (grid: Datagrid, item: Row): Row | undefined =>
  grid.heirs ? grid.heirs.of(item) : item;
