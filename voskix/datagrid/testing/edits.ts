// Editing in tests, without pointer or keys.
import type { Given } from '../../core/settings';
import type { Column, Datagrid, DatagridSettings, Row } from '../Datagrid';
import { editors } from '../editors';
import { makeGrid } from './grids';

/** An editable grid with one column, over the field "value" unless the column names another. */
export const editable = (column: Column, dataset: Row[], settings: Given<DatagridSettings> = {}): Datagrid =>
  makeGrid({
    columns: [{ id: 'value', field: 'value', name: 'Value', editor: editors.Input, ...column }],
    dataset,
    editable: true,
    ...settings,
  });

/** Opens a cell, puts a text into its field and commits. Without a text the field stays as it opened. */
export function enter(grid: Datagrid, row: number, text?: string, cell = 0): void {
  grid.makeCellEditable(row, cell);
  if (text !== undefined) grid.editor?.input.val(text);
  grid.commitCellEdit();
}
