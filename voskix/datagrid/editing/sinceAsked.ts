// What is entered while a source works on its answer. That answer was made without it, and must not take it back.
import { deepCopy } from '../../core/objects';
import { type Column, fieldValue, type Row } from '../columns/column';
import { columnKeyOf } from '../columns/columns';
import type { Datagrid } from '../Datagrid';
import { heirsAmong } from '../rows/heirs';
import { isSameValue, writeField } from './values';

/** The records that have been edited since the source was asked: what each held then, and the columns of its new values. */
export type EditedRecords = Map<Row, { before: Row; columns: Set<Column> }>;

export function noteEntry(grid: Datagrid, item: Row, column: Column, oldValue: unknown): void {
  if (!grid.settings.source || !column.field) return;
  let entry = grid.editedSinceAsked.get(item);
  if (!entry) {
    entry = { before: deepCopy(item), columns: new Set() };
    writeField(entry.before, column.field, oldValue);
    grid.editedSinceAsked.set(item, entry);
  }
  entry.columns.add(column);
}

/** Lays the entries over the rows of an answer, with what is known of their cells. */
export function layEntriesOver(grid: Datagrid, rows: readonly Row[]): void {
  const heirs = heirsAmong(grid, rows);
  for (const [item, { columns }] of grid.editedSinceAsked) {
    const heir = heirs.of(item);
    if (!heir || heir === item) continue;
    for (const column of columns) {
      const { field = '' } = column;
      const key = columnKeyOf(grid, grid.settings.columns.indexOf(column));
      const [sent, value] = [fieldValue(heir, field), fieldValue(item, field)];
      writeField(heir, field, value);
      const [dirty, state] = [grid.dirtyCells.get(item)?.get(key), grid.cellStates.get(item)?.get(key)];
      const isDirty = !isSameValue(sent, value);
      if (dirty)
        handOn(grid.dirtyCells, heir, key, { ...dirty, originalVal: sent, originalField: sent, isDirty });
      if (state) handOn(grid.cellStates, heir, key, state);
    }
  }
  grid.editedSinceAsked.clear();
}

function handOn<K, V>(known: WeakMap<Row, Map<K, V>>, item: Row, key: K, value: V): void {
  known.set(item, (known.get(item) ?? new Map<K, V>()).set(key, value));
}
