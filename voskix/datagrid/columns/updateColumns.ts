/*
 * Swaps in a new set of columns and redraws the grid, carrying the conditions of a rendered filter
 * row over the redraw, and announces the change before the settings are saved.
 */
import type { Datagrid } from '../Datagrid';
import { followColumns } from '../editing/carryEdit';
import type { ColumnGroup } from '../settings';
import type { Column } from './column';

export function updateColumns(this: Datagrid, columns: Column[], groups?: ColumnGroup[] | null): void {
  const conditions = this.filterRowRendered ? this.filterConditions() : undefined;
  followColumns(this, columns, () => {
    this.settings.columns = columns;
  });
  // Null or no groups leave the present ones; an empty list replaces them.
  if (groups) this.settings.columnGroups = groups;
  this.setInlineActionableMode();
  this.rerender();
  // Before the saving, which reads the filter from its row.
  if (conditions) this.setFilterConditions(conditions);
  this.raise('columnchange', { type: 'updatecolumns', columns });
  this.saveUserSettings();
}
