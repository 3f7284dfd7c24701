// The markup of a line, for each pane.
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { Tmpl } from '../../core/Tmpl';
import { cellPlansOf, clean } from '../columns/cells';
import {
  type FormatterArguments,
  PANES,
  type Pane,
  type PaneMarkup,
  type Row,
  type RowStatus,
} from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { attribute, classes } from '../formatters/markup';
import { GroupFooterRow, GroupRow, isGroupOpen } from '../formatters/rows';
import type { Line } from './lines';

/** The cell under the column that `spacerColumn` adds. */
const SPACER_CELL = '<td class="datagrid-spacer" aria-hidden="true"></td>';

const perPane = (markup: (pane: Pane) => string): PaneMarkup => ({
  left: markup('left'),
  center: markup('center'),
  right: markup('right'),
});

/** The number of columns that a cell spans to fill its pane. */
export const spanOf = (grid: Datagrid, pane: Pane): number =>
  grid.visibleColumns().filter(({ id }) => grid.getContainer(id) === pane).length +
  Number(pane === 'center' && grid.settings.spacerColumn);

/**
 * Every icon name other than "success" is drawn as the exclamation mark.
 */
export const rowStatusIcon = ({ icon }: RowStatus): string =>
  createIcon({ icon: icon === 'success' ? 'check' : 'exclamation', classes: 'icon-rowstatus' });

/**
 * Both the icon in the first cell and the class of the row ask here, so they appear together or
 * not at all. A status without an icon counts as none, and "new" counts only while
 * `showNewRowIndicator` is set.
 */
export function statusOf({ settings }: Datagrid, { rowStatus }: Row): RowStatus | undefined {
  return rowStatus?.icon && (rowStatus.icon !== 'new' || settings.showNewRowIndicator)
    ? rowStatus
    : undefined;
}

/**
 * Serves data and summary lines. Each plan appends its cell to the string of its own pane, so a
 * pane without columns stays empty, which the data builder relies on.
 */
function cells(grid: Datagrid, { kind, item, index }: Line): PaneMarkup {
  const markup = { left: '', center: '', right: '' };
  const isData = kind === 'data';
  const status = isData ? statusOf(grid, item) : undefined;
  cellPlansOf(grid).forEach((plan, cell) => {
    // In a summary line only columns with an aggregator are formatted; the others get an empty
    // cell, which keeps the columns aligned.
    const content = isData || plan.column.aggregator ? plan.content(index, item, plan.read(item)) : '';
    const hasStatus = status && cell === 0;
    let names = plan.classes;
    if (hasStatus) names += ' rowstatus-cell';
    // The plain text search spares most cells the pattern, which then makes sure that the name
    // stands in a class attribute and not just in the cell's text.
    if (content.includes('btn-actions') && /class="[^"]*\bbtn-actions/.test(content))
      names += ' has-btn-actions';
    if (isData && grid.isCellDirty(index, cell)) names += ' is-dirty-cell';
    // `aria-colindex` counts from 1, and `columnIndexOf` takes the one off again. The status icon
    // stays outside the wrapper, because `putBack` in entries.ts replaces the whole wrapper.
    markup[plan.pane] +=
      `<td role="gridcell" aria-colindex="${cell + 1}"${names && ` class="${names}"`}>` +
      `${hasStatus ? rowStatusIcon(status) : ''}<div class="datagrid-cell-wrapper">${content}</div></td>`;
  });
  // Added after the loop so that it ends the centre pane. `spanOf` counts it as one more column.
  if (grid.settings.spacerColumn) markup.center += SPACER_CELL;
  return markup;
}

/**
 * Gives only the opening tag, which the panes share. With 50 rows on a source's earlier pages, a
 * row at index and position 3 gets `data-index` 3 and `aria-rowindex` 54.
 */
function dataRowTag(grid: Datagrid, { item, index, position, isHidden, tree }: Line): string {
  const status = statusOf(grid, item);
  const isDisabled = grid.settings.isRowDisabled?.(index, item);
  const names = classes(
    'datagrid-row',
    item._selected && 'is-selected',
    item._selected && grid.settings.selectable === 'mixed' && 'hide-selected-color',
    item._rowactivated && 'is-rowactivated',
    isDisabled && 'is-disabled',
    isHidden && 'is-hidden',
    tree && item._isFilteredOut && 'is-filtered',
    tree?.isParent && 'datagrid-tree-parent',
    tree?.isParent && tree.isOpen && 'is-expanded',
    status && `rowstatus-row-${escapeHTML(String(status.icon))}`,
  );
  return (
    `<tr role="row" aria-rowindex="${grid.pagingRowIndex(position) + 1}" data-index="${Number(index)}" class="${names}"` +
    attribute('aria-selected', item._selected && true) +
    attribute('aria-disabled', isDisabled && true) +
    (tree ? ` aria-level="${tree.depth}" data-lineage="${tree.lineage}"` : '') +
    (tree?.isParent ? ` aria-expanded="${tree.isOpen}">` : '>')
  );
}

/** What a record's detail holds, until the page puts something else there. */
export const detailHtml = ({ settings: { rowTemplate } }: Datagrid, item: Row): string =>
  rowTemplate ? clean(Tmpl.compile(rowTemplate, item)) : '';

/**
 * The row is made for side panes too, with empty content, so that the template's markup exists
 * only once. It has to follow its data row directly, since `rowAround` finds the record through
 * the previous sibling.
 */
function detailRow(grid: Datagrid, item: Row, pane: Pane): string {
  const content = pane === 'center' ? detailHtml(grid, item) : '';
  return (
    `<tr role="row" class="datagrid-expandable-row"><td colspan="${spanOf(grid, pane)}">` +
    `<div class="datagrid-row-detail"><div class="datagrid-row-detail-padding">${content}</div></div></td></tr>`
  );
}

/**
 * A group line belongs to no single column, so constants fill the places between the index and the
 * record.
 */
const groupArguments = (grid: Datagrid, { index, item }: Line): FormatterArguments => [
  index,
  0,
  '',
  {},
  item,
  grid,
];

/**
 * Keyed by the kinds of `Line`, so a new kind does not type-check until it has a builder here.
 */
const KINDS: Record<Line['kind'], (grid: Datagrid, line: Line) => PaneMarkup> = {
  data(grid, line) {
    const markup = cells(grid, line);
    const tag = dataRowTag(grid, line);
    const hasDetail = grid.settings.expandableRow || grid.settings.rowTemplate;
    // The `&&=` leaves an empty pane empty, without a row or a detail. With `expandableRow` but no
    // `rowTemplate`, the detail row is still made and its content is empty.
    for (const pane of PANES)
      markup[pane] &&= `${tag}${markup[pane]}</tr>${hasDetail ? detailRow(grid, line.item, pane) : ''}`;
    return markup;
  },
  group(grid, line) {
    const given = groupArguments(grid, line);
    const content = GroupRow(...given);
    // Markup from the page's own formatter goes through `clean`; the built-in one is inserted as
    // it is.
    const isOwn = !grid.settings.groupable?.groupRowFormatter;
    const names = classes('datagrid-rowgroup-header', isGroupOpen(...given) && 'is-expanded');
    return perPane(
      (pane) =>
        `<tr role="row" class="${names}"><td role="gridcell" colspan="${spanOf(grid, pane)}">` +
        `<div class="datagrid-cell-wrapper">${isOwn ? content[pane] : clean(content[pane])}</div></td></tr>`,
    );
  },
  // The content brings its own cells, so only the row is wrapped around it, unlike a group header.
  // The footer is hidden along with the rows of a closed group.
  footer(grid, line) {
    const content = GroupFooterRow(...groupArguments(grid, line));
    const isOwn = !grid.settings.groupable?.groupFooterRowFormatter;
    const names = classes('datagrid-row datagrid-rowgroup-footer', line.isHidden && 'is-hidden');
    return perPane(
      (pane) => `<tr role="row" class="${names}">${isOwn ? content[pane] : clean(content[pane])}</tr>`,
    );
  },
  // Every pane gets a row, even one without cells. The row has no `data-index`, as it stands for
  // totals and not for a record.
  summary(grid, line) {
    const content = cells(grid, line);
    return perPane(
      (pane) => `<tr role="row" class="datagrid-row datagrid-summary-row">${content[pane]}</tr>`,
    );
  },
};

export const lineHtml = (grid: Datagrid, line: Line): PaneMarkup => KINDS[line.kind](grid, line);

/** The markup of one row or group record, whether or not the grid shows it. A tree row comes without its children. */
export function rowHtml(
  this: Datagrid,
  item: Row,
  position: number,
  index = position,
  isGroup = false,
  isFooter = false,
): PaneMarkup {
  // `isFooter` wins when both flags are set. The line carries neither `isHidden` nor `tree`, so a
  // data row made here has no level, lineage or hidden class.
  const frame = isFooter ? 'footer' : 'group';
  return lineHtml(this, { kind: isGroup || isFooter ? frame : 'data', item, index, position });
}
