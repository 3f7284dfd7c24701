// The row of headings above the columns' own.
import { deepCopy } from '../../core/objects';
import type { Datagrid } from '../Datagrid';
import { attribute } from '../formatters/markup';
import { spanOf } from '../rows/markup';
import type { ColumnGroup } from '../settings';
import { clean } from './cells';
import type { Column, Pane } from './column';

/** The index of the group over a column; -1 for a column behind the last group. */
function groupIndexOf(groups: readonly ColumnGroup[], column: number): number {
  let end = 0;
  return groups.findIndex(({ colspan }) => {
    end += colspan;
    return end > column;
  });
}

function columnsUnder(grid: Datagrid, group: number, pane: Pane): Column[] {
  const { columns, columnGroups } = grid.settings;
  return columns.filter(
    ({ id }, index) => groupIndexOf(columnGroups ?? [], index) === group && grid.getContainer(id) === pane,
  );
}

/**
 * The groups for the same columns in another order. The most columns that can stay under their groups do so; each of
 * the others has been moved, and joins the group of the column before it.
 */
export function regrouped(
  groups: readonly ColumnGroup[],
  before: readonly Column[],
  after: readonly Column[],
): ColumnGroup[] {
  const homes = after.map(({ id }, at) => {
    const group = groupIndexOf(groups, id === undefined ? at : before.findIndex((each) => each.id === id));
    return group < 0 ? groups.length : group;
  });
  const longest = (runs: number[][]): number[] =>
    runs.reduce((best, run) => (run.length > best.length ? run : best), []);
  const runs: number[][] = [];
  for (const [at, home] of homes.entries())
    runs.push([...longest(runs.filter((_run, last) => (homes[last] ?? 0) <= home)), at]);
  const staying = longest(runs);
  const owners = homes.map((_home, at) => homes[staying.findLast((each) => each <= at) ?? staying[0] ?? at]);
  return groups.map((group, index) => ({
    ...group,
    colspan: owners.filter((each) => each === index).length,
  }));
}

export function groupRowHtml(grid: Datagrid, pane: Pane): string {
  const { columnGroups } = grid.settings;
  if (!columnGroups) return '';
  const cells = [...columnGroups.keys(), -1].map((group) => {
    const columns = columnsUnder(grid, group, pane);
    const span = columns.filter(({ hidden }) => !hidden).length;
    const { name, id } = columnGroups[group] ?? {};
    const tag = name ? 'th' : 'td';
    if (!columns.length) return '';
    return (
      `<${tag} colspan="${span || 1}" data-group="${group}"${attribute('data-group-id', id)}${span ? '' : ' class="is-hidden"'}>` +
      `<div class="datagrid-column-wrapper"><span class="datagrid-header-text">${clean(name ?? '')}</span></div></${tag}>`
    );
  });
  return `<tr role="row" class="datagrid-header-groups">${cells.join('')}</tr>`;
}

/** Fits the cells that span columns to a column that was just hidden or shown. */
export function updateColumnGroup(this: Datagrid, index: number, isShown: boolean): void {
  const { columnGroups, columns } = this.settings;
  this.originalColGroups ??= deepCopy(columnGroups);
  const changed = columns[index];
  const group = groupIndexOf(columnGroups ?? [], index);
  for (const { name, table, body } of this.panes) {
    for (const cell of body.querySelectorAll(':scope > .datagrid-rowgroup-header > :first-child'))
      cell.setAttribute('colspan', String(spanOf(this, name)));
    const span = columnsUnder(this, group, name).filter((column) =>
      column === changed ? isShown : !column.hidden,
    ).length;
    const cell = table.tHead?.querySelector(`[data-group="${group}"]`);
    cell?.setAttribute('colspan', String(span || 1));
    cell?.classList.toggle('is-hidden', !span);
  }
}

export function updateGroupHeadersAfterColumnReorder(this: Datagrid, from: number, to: number): void {
  const groups = this.settings.columnGroups;
  if (!groups) return;
  this.originalColGroups ??= deepCopy(groups);
  const [source, target] = [groups[groupIndexOf(groups, from)], groups[groupIndexOf(groups, to)]];
  if (source) source.colspan--;
  if (target) target.colspan++;
}
