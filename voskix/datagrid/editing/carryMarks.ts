// What is known of the cells of a record that comes anew as a copy.
import { fieldValue } from '../columns/column';
import { columnKeyOf } from '../columns/columns';
import type { Datagrid } from '../Datagrid';
import { heirOf } from '../rows/heirs';
import { handErrorsOn } from './errorArea';
import { handOn } from './sinceAsked';
import { isSameValue } from './values';

/** Hands on which cells were changed, and what validation has found in them, where the copy holds the same value. */
export function carryMarks(grid: Datagrid): void {
  for (const item of grid.activeRows()) {
    const [entries, states] = [grid.dirtyCells.get(item), grid.cellStates.get(item)];
    const heir = entries || states ? heirOf(grid, item) : undefined;
    if (!heir || heir === item) continue;
    for (const [cell, { field }] of grid.settings.columns.entries()) {
      if (!isSameValue(fieldValue(heir, field), fieldValue(item, field))) continue;
      const key = columnKeyOf(grid, cell);
      const [entry, state] = [entries?.get(key), states?.get(key)];
      if (entry) handOn(grid.dirtyCells, heir, key, entry);
      if (!state) continue;
      handOn(grid.cellStates, heir, key, state);
      if (state.newest) state.newest.item = heir;
      handErrorsOn(item, heir, key);
    }
  }
}
