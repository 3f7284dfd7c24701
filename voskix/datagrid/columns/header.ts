// The header of each pane.
import $ from 'jquery';
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { translate } from '../../locale/translate';
import type { Datagrid } from '../Datagrid';
import { keepingFilterRow } from '../filtering/keepFilterRow';
import { attribute, classes } from '../formatters/markup';
import { destroyControlsIn } from '../panes';
import { columnIndexOf } from '../rows/nodes';
import { clean } from './cells';
import { alignmentClass, type Column, type Pane } from './column';
import { groupRowHtml } from './columnGroups';

/** The columns that act on their row and hold no data, with the key of the text that names their header. */
const ROW_COLUMNS = new Map([
  ['selectionCheckbox', 'Select'],
  ['selectionRadio', 'Select'],
  ['rowReorder', 'ReorderRows'],
  ['expander', 'ExpandCollapse'],
]);

/**
 * It is a td without a data-column-id, so headerNodes passes it by and it never counts as a
 * column.
 */
const SPACER_HEADER = '<td class="datagrid-spacer datagrid-header-spacer-column" aria-hidden="true"></td>';

/**
 * A column without an id can't be sorted, because the sorted column is found by id. Otherwise an
 * explicit `sortable` decides. Failing that, "expander" without a field gives false, and with a
 * field gives true.
 */
const isSortable = ({ id, field, sortable }: Column): boolean =>
  id !== undefined && (sortable ?? (Boolean(field) || !ROW_COLUMNS.has(id)));

function titleHtml({ settings }: Datagrid, { id = '', name, headerIconTooltip }: Column): string {
  const isSelection = id === 'selectionCheckbox';
  const text = clean(name || translate(ROW_COLUMNS.get(id) ?? 'Blank'));
  // A header without a name still gets a text, marked "audible", as do both selection columns even
  // when they are named.
  const isShown = name && !isSelection && id !== 'selectionRadio';
  const title = `<span class="${classes('datagrid-header-text', !isShown && 'audible')}">${text}</span>`;
  if (!isSelection && headerIconTooltip && settings.enableTooltips)
    return title + createIcon({ icon: 'info', classes: 'datagrid-header-icon' });
  if (!isSelection || !settings.showSelectAllCheckBox || settings.selectable === 'single') return title;
  return (
    `${title}<div class="datagrid-checkbox-wrapper">` +
    `<span role="checkbox" aria-checked="false" aria-label="${translate('SelectAll')}" class="datagrid-checkbox"></span></div>`
  );
}

function headerCellHtml(grid: Datagrid, column: Column, index: number, span: number): string {
  const { id = '' } = column;
  const { sortId, sortAsc } = grid.sortColumn;
  // When nothing is sorted, sortId is undefined and would equal the missing id of a column without
  // one, so that case is ruled out first.
  const isSorted = sortId !== undefined && sortId === column.id;
  // The pattern takes in both selection columns and rowReorder, and the map shuts out a data
  // column with an id such as "selectionDate". The expander does not match, so it is exportable
  // unless its column says otherwise.
  const holdsControl = /^(?:selection|rowReorder$)/.test(id) && ROW_COLUMNS.has(id);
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
    ` data-exportable="${(column.exportable ?? !holdsControl) ? 'yes' : 'no'}"` +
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
    // With colspan 3 at index 2, coveredUntil becomes 5, so columns 3 and 4 get no header of their
    // own in this pane.
    if (index < coveredUntil || grid.getContainer(column.id) !== pane) continue;
    const covered = columnsUnderHeader(grid, index);
    coveredUntil = index + covered.length;
    // Hidden columns take no width: three covered columns with one hidden give a span of 2. A
    // hidden column still gets its own header cell, with a span of 0 and so no colspan.
    cells += headerCellHtml(grid, column, index, covered.filter((each) => !columns[each]?.hidden).length);
  }
  return `${groupRowHtml(grid, pane)}<tr role="row">${cells}${spacerColumn && pane === 'center' ? SPACER_HEADER : ''}</tr>`;
}

export function renderHeader(this: Datagrid): void {
  // Drawing empties the whole head, and the filter fields stand inside its header cells, so it has
  // to run within keepingFilterRow.
  keepingFilterRow(this, () => drawHeader(this));
}

function drawHeader(grid: Datagrid): void {
  const { filterable, twoLineHeader, columnReorder } = grid.settings;
  for (const { name, table } of grid.panes) {
    const head = table.createTHead();
    // This comes before the emptying, while the elements of the controls can still be found in the
    // head.
    destroyControlsIn(head);
    // jQuery's empty also drops the handlers and data it holds for the old cells, which setting
    // innerHTML alone would leave behind.
    $(head).empty();
    head.innerHTML = headerHtml(grid, name);
  }
  grid.setClass(grid.element, 'has-filterable-columns', filterable);
  grid.setClass(grid.element, 'has-two-line-header', filterable && twoLineHeader);
  grid.filterRowRendered = filterable;
  // From here on the steps work on the new cells, so the heads of all panes must be drawn before.
  grid.attachFilterRowEvents();
  if (columnReorder) grid.createDraggableColumns();
  // The select-all box is always drawn with aria-checked "false", so the selection is synced after
  // drawing.
  grid.syncSelectedUI();
}

/** The indexes of the columns under a column's header. */
export function columnsUnderHeader({ settings: { columns } }: Datagrid, index: number): number[] {
  const { hidden, colspan } = columns[index] ?? {};
  // A hidden column covers only itself, and a colspan of 0 counts as 1. The slice ends at the last
  // column: index 4 of five columns with colspan 3 gives [4].
  return [...columns.keys()].slice(index, index + ((!hidden && colspan) || 1));
}

/** The header cell above a column: its own, or the one that spans it. */
export const headerOver = (grid: Datagrid, column: number): JQuery =>
  grid
    .headerNodes()
    .filter((_at, header) => columnsUnderHeader(grid, columnIndexOf(header)).includes(column));

/** The header cells of the columns, from left to right. */
export function headerNodes(this: Datagrid): JQuery {
  // Covered columns have no cell here, so a place in this list need not be a column's index.
  return $(
    this.panes.flatMap(({ table }) => [
      ...(table.tHead?.querySelectorAll<HTMLElement>('th[data-column-id]') ?? []),
    ]),
  );
}
