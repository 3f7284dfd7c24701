// What is entered, added and removed while a source works on its answer. That answer was made without it, and must not take
// it back.
import type { Heirs } from '../../core/Heirs';
import { deepCopy } from '../../core/objects';
import { type Column, fieldValue, type Row } from '../columns/column';
import { columnKeyOf } from '../columns/columns';
import type { Datagrid } from '../Datagrid';
import { heirsAmong } from '../rows/heirs';
import { childrenFieldOf } from '../rows/shape';
import { isSameValue, writeField } from './values';

export class SinceAsked {
  /** The edited records: what each held when the source was asked, and the columns of its new values. */
  readonly edited = new Map<Row, { before: Row; columns: Set<Column> }>();
  readonly added = new Set<Row>();
  readonly removed = new Set<Row>();
}

export function noteEntry(grid: Datagrid, item: Row, column: Column, oldValue: unknown): void {
  if (!grid.settings.source || !column.field) return;
  const { edited } = grid.sinceAsked;
  let entry = edited.get(item);
  if (!entry) {
    entry = { before: deepCopy(item), columns: new Set() };
    writeField(entry.before, column.field, oldValue);
    edited.set(item, entry);
  }
  entry.columns.add(column);
}
export function noteAddition({ settings, sinceAsked }: Datagrid, item: Row): void {
  if (settings.source) sinceAsked.added.add(item);
}
export function noteRemoval({ settings, sinceAsked: { added, removed } }: Datagrid, item: Row): void {
  if (settings.source && !added.delete(item)) removed.add(item);
}

/** Gives the rows of an answer as they are by now. On another page than the one that is shown, added rows have no place. */
export function broughtUpToDate(grid: Datagrid, answer: Row[], isSamePage: boolean): Row[] {
  const { added, removed } = grid.sinceAsked;
  const heirs = heirsAmong(grid, answer);
  layEntriesOver(grid, heirs);
  // Of several rows with the same content, those that are left take theirs before the removed ones do.
  const missing = grid.flatRows.filter((item) => !heirs.of(item) && added.has(item) && isSamePage);
  const gone = new Set([...removed].map((item) => heirs.of(item)));
  grid.sinceAsked = new SinceAsked();
  if (!missing.length && !gone.size) return answer;
  const rows = without(gone, answer, childrenFieldOf(grid));
  for (const item of missing) rows.splice(grid.flatRows.indexOf(item), 0, item);
  return rows;
}

function without(gone: ReadonlySet<Row | undefined>, rows: readonly Row[], childrenField: string): Row[] {
  const left = rows.filter((row) => !gone.has(row));
  for (const row of left) {
    const children = row[childrenField];
    if (Array.isArray(children)) row[childrenField] = without(gone, children as Row[], childrenField);
  }
  return left;
}

/** Lays the entries over the rows of an answer, with what is known of their cells. */
function layEntriesOver(grid: Datagrid, heirs: Heirs<Row>): void {
  for (const [item, { columns }] of grid.sinceAsked.edited) {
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
}

export function handOn<K, V>(known: WeakMap<Row, Map<K, V>>, item: Row, key: K, value: V): void {
  known.set(item, (known.get(item) ?? new Map<K, V>()).set(key, value));
}
