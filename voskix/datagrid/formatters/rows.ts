// Cells that act on their row: they select it, open it or move it. The rows of groups are here too.
import { stringAttributes } from '../../core/attributes';
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { ensureAlphaNumericWithSpaces, stripHTML } from '../../core/sanitize';
import { translate } from '../../locale/translate';
import {
  alignmentClass,
  type Column,
  type FormatterArguments,
  fieldValue,
  PANES,
  type PaneMarkup,
  type Row,
  withoutField,
} from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { numbersIn } from '../rows/groupBy';
import { attribute, classes, textOf } from './markup';

function selectionBox(kind: string, checkedClasses: string, cell: FormatterArguments): string {
  const [, , value, column, item, grid] = cell;
  // A value that is there decides alone, and nothing but `true` ticks the box. For an empty or
  // false one the grid is asked whether the row is selected.
  const isChecked = value ? value === true : grid.isRowSelected(item);
  const key = grid.settings.columnIds.map((field) => item?.[field]).join('');
  const label = stripHTML(column.name) || `${translate('Select')} ${ensureAlphaNumericWithSpaces(key)}`;
  return (
    `<div class="datagrid-checkbox-wrapper"><span role="${kind}" aria-checked="${isChecked}"${attribute('aria-label', label)}` +
    ` class="${classes(`datagrid-${kind} datagrid-selection-${kind}`, isChecked && checkedClasses)}"></span></div>`
  );
}
export const SelectionCheckbox = (...cell: FormatterArguments): string =>
  selectionBox('checkbox', 'is-checked no-animate', cell);
export const SelectionRadio = (...cell: FormatterArguments): string =>
  selectionBox('radio', 'is-checked', cell);

export const RowReorder = (): string =>
  `<div class="datagrid-reorder-icon">${createIcon('drag')}<span class="audible">${translate('ReorderRows')}</span></div>`;

/**
 * The button is drawn closed whatever the state of the row, and the row number goes into the
 * suffix for its attributes.
 */
export function Expander(...[row, , value, , , grid]: FormatterArguments): string {
  const text = textOf(value);
  return (
    `<button type="button" aria-label="${translate('ExpandCollapse')}" aria-expanded="false"` +
    ` class="btn-icon datagrid-expand-btn" tabindex="-1"` +
    `${stringAttributes(grid, grid.settings.attributes, `btn-expand-row-${row}`)}>` +
    `<span class="icon plus-minus"></span></button>${text && `<span> ${text}</span>`}`
  );
}

/**
 * `attributes` is finished markup and has to bring its own leading blank. Tree nodes and group
 * rows share this button.
 */
const expandButton = (isOpen: boolean, attributes = ''): string =>
  `<button type="button" class="${classes('btn-icon datagrid-expand-btn', isOpen && 'is-expanded')}"` +
  ` aria-expanded="${isOpen}" tabindex="-1"${attributes}>` +
  `<span class="${classes('icon plus-minus', isOpen && 'active')}"></span>` +
  `<span class="audible">${translate('ExpandCollapse')}</span></button>`;

export const indentStepPx = (rowHeight: string): number => (/small/.test(rowHeight) ? 24 : 27);

export function Tree(...[row, , value, column, item, { settings }]: FormatterArguments): string {
  const depth = settings.treeDepth?.[row]?.depth ?? 0;
  const indent = (steps: number): string =>
    attribute('style', depth && `margin-inline-start: ${steps * indentStepPx(settings.rowHeight)}px`);
  const text = textOf(value);
  // A node without children is indented by its full depth, one with children by a step less, as
  // its button comes before the text. At depth 2 with 27 pixels a step, that is 54 for the text
  // and 27 for the button. An empty list of children still gets a button.
  if (!item?.[column.children ?? 'children'])
    return ` <span class="datagrid-tree-node"${indent(depth)}>${text}</span>`;
  // With its children filtered out, a node is drawn closed and disabled, even if the record says
  // it is expanded.
  const isLocked = Boolean(item.isAllChildrenFiltered);
  const button = expandButton(
    !isLocked && Boolean(item.expanded),
    indent(depth - 1) + (isLocked ? ' disabled' : ''),
  );
  return button + (text && ` <span>${text}</span>`);
}

/** Whether a group shows its rows: as the user left it, or else as the settings say. */
export function isGroupOpen(...cell: FormatterArguments): boolean {
  const [, , , , group, grid] = cell;
  // `??` lets a stored `false` stand, so a closed group stays closed where the settings would open
  // it. With neither, the group is open.
  const expanded = grid.groupStates.get(group) ?? grid.settings.groupable?.expanded ?? true;
  return Boolean(typeof expanded === 'function' ? expanded(...cell) : expanded);
}

export function GroupRow(...cell: FormatterArguments): PaneMarkup {
  const [, , , , group, grid] = cell;
  const { groupable, rowReorder, columns } = grid.settings;
  const fields = groupable?.fields ?? [];
  // What `groupRowFormatter` returns goes in as markup, whereas the joined values are escaped
  // here. A key named exactly like the field is tried before `fieldValue`.
  const text =
    groupable?.groupRowFormatter?.(...cell) ??
    escapeHTML(fields.map((field) => group[field] ?? fieldValue(group, field)).join(','));
  const markup = `${expandButton(isGroupOpen(...cell))}${rowReorder ? RowReorder() : ''}<span> ${text}</span>`;
  // The column of the first grouped field decides the pane. If no column has that field, the
  // field's own name is handed on as the id.
  const pane = grid.getContainer(columns.find(({ field }) => field === fields[0])?.id ?? fields[0]);
  return { left: '', center: '', right: '', [pane]: markup };
}

/** A copy of a record, with the methods of its class, that has another value at the end of a path of fields. */
function withValue(item: unknown, [field = '', ...rest]: string[], value: unknown): Row {
  // A missing record, or a missing step of the path, becomes an empty object, so the path is built
  // where it does not exist.
  const record = Object(item ?? {}) as Row;
  const own = rest.length ? withValue(record[field], rest, value) : value;
  // Keeping the prototype lets methods still work, and the given record stays as it was. Just the
  // objects along the path are copied: for `work.hours`, the record and its `work`. The new field
  // has to come after the copied ones, or the old value would win.
  return Object.create(Object.getPrototypeOf(record), {
    ...Object.getOwnPropertyDescriptors(record),
    [field]: { value: own, enumerable: true, writable: true, configurable: true },
  });
}

/**
 * A group's sum, as its column writes it, and nothing where there are no numbers. Where a unit goes with it, pages read that
 * from the group's first row.
 */
export function groupSum(grid: Datagrid, { sum, values }: Row, column: Column): string {
  // A sum of 0 can be real, as of 5 and -5, so the numbers themselves are counted before it is
  // left blank.
  const isOfNone = sum === 0 && !numbersIn(values ?? [], grid.settings.groupable?.aggregate).length;
  if (sum === undefined || isOfNone) return '';
  const { field = '', formatter } = column;
  const [first] = values ?? [];
  const cell = grid.settings.columns.indexOf(column);
  const item = withValue(first, field.split('.'), sum);
  // The formatter gets the row number of the group's first record, or -1 without one, and the sum
  // is escaped as a cell's value would be.
  return grid.formatValue(formatter, first?.idx ?? -1, cell, escapeHTML(sum), withoutField(column), item);
}

/** Gives whole cells: in each pane an empty one, and one that begins under the aggregated column, aligned like it. */
export function GroupFooterRow(...cell: FormatterArguments): PaneMarkup {
  const [, , , , group, grid] = cell;
  const { aggregate, groupFooterRowFormatter } = grid.settings.groupable ?? {};
  const sumPane = grid.getContainer(aggregate);
  // A cell that spans no column is kept but hidden, with a `colspan` of 1, so the first two cells
  // are there in each pane.
  const td = (span: number, content: string, names = ''): string =>
    `<td role="gridcell" colspan="${Math.max(span, 1)}"${attribute('class', span ? names : 'is-hidden')}>` +
    `<div class="datagrid-cell-wrapper">${content}</div></td>`;
  const markup = { left: '', center: '', right: '' };
  for (const pane of PANES) {
    const columns = grid.visibleColumns().filter(({ id }) => grid.getContainer(id) === pane);
    const at = columns.findIndex(({ id }) => id === aggregate);
    // In a pane without the aggregated column, the first cell spans its columns and the second is
    // hidden.
    const before = at < 0 ? columns.length : at;
    const column = columns[at] ?? {};
    const alignment = alignmentClass(column);
    // A sum that ends where its column does needs a third cell for the rest of the row.
    const behind = alignment ? columns.length - before - 1 : 0;
    const sum = pane === sumPane ? groupSum(grid, group, column) : '<span>&nbsp;</span>';
    // For five columns with the sum under the third, an aligned sum gives spans of 2, 1 and 2, an
    // unaligned one 2 and 3.
    markup[pane] =
      td(before, '') + td(columns.length - before - behind, sum, alignment) + (behind ? td(behind, '') : '');
  }
  // Replaces the cells of the sum's pane as a whole, while the other panes keep theirs. The
  // column's index goes before the usual arguments.
  if (groupFooterRowFormatter)
    markup[sumPane] = groupFooterRowFormatter(grid.columnIdxById(aggregate), ...cell);
  return markup;
}
