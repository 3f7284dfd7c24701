// Questions about a grid's columns.
import { deepCopy } from '../../core/objects';
import type { Datagrid } from '../Datagrid';
import type { Column, Pane } from './column';

/** What a column is known by, whatever place it has. A column without an id has only its place. */
export type ColumnKey = string | number;
export const columnKeyOf = (grid: Datagrid, cell: number): ColumnKey => grid.columnSettings(cell).id ?? cell;
/** The present place of a column; -1 when it is gone. */
export const columnIndexFor = (grid: Datagrid, key: ColumnKey): number =>
  typeof key === 'number' ? key : grid.columnIdxById(key);

export function columnSettings(this: Datagrid, index: number): Column {
  return this.settings.columns[index] ?? {};
}
export function columnIdxById(this: Datagrid, id: string | undefined): number {
  return id === undefined ? -1 : this.settings.columns.findIndex((column) => column.id === id);
}
export function visibleColumns(this: Datagrid): Column[] {
  return this.settings.columns.filter((column) => !column.hidden);
}

export function getContainer(this: Datagrid, id: string | undefined): Pane {
  const { left, right } = this.settings.frozenColumns;
  if (id === undefined) return 'center';
  if (left?.includes(id)) return 'left';
  return right?.includes(id) ? 'right' : 'center';
}

/** Keeps the columns as the caller gave them, whatever the user does to them later. */
export function setOriginalColumns(this: Datagrid): void {
  this.originalColumns = deepCopy(this.settings.columns);
}

export function setInlineActionableMode(this: Datagrid): void {
  const { settings } = this;
  if (!settings.columns.length) return;
  const hasInlineEditor = settings.columns.some((column) => column.inlineEditor);
  this.setClass(this.element, 'has-inline-editor', hasInlineEditor);
  settings.actionableMode ||= hasInlineEditor;
}
