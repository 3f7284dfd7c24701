// Dirty marks are kept by data index. While rows move, each row carries the index that it had.
import type { Datagrid } from '../Datagrid';

export function saveDirtyRows(this: Datagrid): void {
  if (!this.settings.showDirty) return;
  this.dirtyArray?.forEach((cells, index) => {
    const row = this.rowData(index);
    if (row && cells) row.tempNodeIndex = index;
  });
}

export function restoreDirtyRows(this: Datagrid): void {
  const before = this.dirtyArray;
  if (!this.settings.showDirty || !before?.length) return;
  const after: typeof before = [];
  for (const [index, row] of this.activeRows().entries()) {
    if (row.tempNodeIndex === undefined) continue;
    const cells = before[row.tempNodeIndex];
    if (cells) after[index] = cells;
    delete row.tempNodeIndex;
  }
  this.dirtyArray = after;
}
