// The header of each pane.
import $ from 'jquery';
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { translate } from '../../locale/translate';
import type { Datagrid } from '../Datagrid';
import { attribute, classes } from '../formatters/markup';
import { destroyControlsIn } from '../panes';
import { alignmentClass, clean } from './cells';
import type { Column, Pane } from './column';
import { groupRowHtml } from './columnGroups';

/** The columns that act on their row and hold no data, with the key of the text that names their header. */
const ROW_COLUMNS = new Map([
  ['selectionCheckbox', 'Select'],
  ['selectionRadio', 'Select'],
  ['rowReorder', 'ReorderRows'],
  ['expander', 'ExpandCollapse'],
]);

const SPACER_HEADER = '<td class="datagrid-spacer datagrid-header-spacer-column" aria-hidden="true"></td>';

const isSortable = ({ id, field, sortable }: Column): boolean =>
  id !== undefined && (sortable ?? (Boolean(field) || !ROW_COLUMNS.has(id)));

function titleHtml({ settings }: Datagrid, { id = '', name }: Column): string {
  const isSelection = id === 'selectionCheckbox';
  const text = clean(name || translate(ROW_COLUMNS.get(id) ?? 'Blank'));
  const isShown = name && !isSelection && id !== 'selectionRadio';
  const title = `<span class="${classes('datagrid-header-text', !isShown && 'audible')}">${text}</span>`;
  if (!isSelection || !settings.showSelectAllCheckBox || settings.selectable === 'single') return title;
  return (
    `${title}<div class="datagrid-checkbox-wrapper">` +
    `<span role="checkbox" aria-checked="false" aria-label="${translate('SelectAll')}" class="datagrid-checkbox"></span></div>`
  );
}

function headerCellHtml(grid: Datagrid, column: Column, index: number, span: number): string {
  const { id = '' } = column;
  const { sortId, sortAsc } = grid.sortColumn;
  const isSorted = sortId !== undefined && sortId === column.id;
  const isSelection = id.startsWith('selection') && ROW_COLUMNS.has(id);
  const names = classes(
    alignmentClass(column),
    column.hidden && 'is-hidden',
    isSortable(column) && 'is-sortable',
    isSorted && (sortAsc ? 'is-sorted-asc' : 'is-sorted-desc'),
    column.filterType && 'is-filterable',
  );
  const arrows = ['up', 'down']
    .map((way) => createIcon({ icon: `${way}-arrow`, classes: `sort-${way}` }))
    .join('');
  return (
    `<th role="columnheader" scope="col" aria-colindex="${index + 1}" data-column-id="${escapeHTML(id)}"` +
    attribute('class', names) +
    attribute('colspan', span > 1 && span) +
    attribute('aria-sort', isSorted && (sortAsc ? 'ascending' : 'descending')) +
    ` data-exportable="${(column.exportable ?? !isSelection) ? 'yes' : 'no'}"` +
    ` data-reorder="${column.reorderable ?? !ROW_COLUMNS.has(id)}">` +
    `<div class="datagrid-column-wrapper">${titleHtml(grid, column)}` +
    `${isSortable(column) ? `<span class="sort-indicator">${arrows}</span>` : ''}</div>` +
    `${grid.filterRowHtml(column, index)}</th>`
  );
}

function headerHtml(grid: Datagrid, pane: Pane): string {
  const { columns, spacerColumn } = grid.settings;
  let cells = '';
  let coveredUntil = 0;
  for (const [index, column] of columns.entries()) {
    if (index < coveredUntil || grid.getContainer(column.id) !== pane) continue;
    coveredUntil = index + ((!column.hidden && column.colspan) || 1);
    cells += headerCellHtml(
      grid,
      column,
      index,
      columns.slice(index, coveredUntil).filter(({ hidden }) => !hidden).length,
    );
  }
  return `${groupRowHtml(grid, pane)}<tr role="row">${cells}${spacerColumn && pane === 'center' ? SPACER_HEADER : ''}</tr>`;
}

export function renderHeader(this: Datagrid): void {
  const { filterable, twoLineHeader } = this.settings;
  for (const { name, table } of this.panes) {
    const head = table.createTHead();
    destroyControlsIn(head);
    $(head).empty();
    head.innerHTML = headerHtml(this, name);
  }
  this.setClass(this.element, 'has-filterable-columns', filterable);
  this.setClass(this.element, 'has-two-line-header', filterable && twoLineHeader);
  this.filterRowRendered = filterable;
  this.attachFilterRowEvents();
  if (this.settings.columnReorder) this.createDraggableColumns();
  this.syncSelectedUI();
}

/** The header cells of the columns, from left to right. */
export function headerNodes(this: Datagrid): JQuery {
  return $(
    this.panes.flatMap(({ table }) => [
      ...(table.tHead?.querySelectorAll<HTMLElement>('th[data-column-id]') ?? []),
    ]),
  );
}
