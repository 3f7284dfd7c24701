// The table that is exported: plain cells of text, from a grid or from records.

import { readDate } from '../../dates/days';
import { formatDate } from '../../locale/formatDate';
import { formatNumber } from '../../locale/formatNumber';
import { parseDate } from '../../locale/parseDate';
import { translate } from '../../locale/translate';
import { PANES, type Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { childrenFieldOf } from '../rows/shape';
import { guardFormula, isCode, withLeadingMinus } from './csv';

const LEFT_OUT =
  '.is-hidden, .datagrid-expandable-row, .datagrid-spacer, .datagrid-expand-btn, .datagrid-reorder-icon,' +
  '.is-draggable-target, .handle, .sort-indicator, .datagrid-filter-wrapper, label.audible, select,' +
  '.spinbox-control, .is-placeholder';
/** What stands in lines of its own. */
const BLOCKS = 'td :is(p, ul, ol, li, h1, h2, h3, h4, h5, h6, blockquote, pre, div)';

/** Makes an element in a document of its own, where no picture loads. */
const inert = <K extends keyof HTMLElementTagNameMap>(name: K): HTMLElementTagNameMap[K] =>
  document.createElement('template').content.ownerDocument.createElement(name);

function formatted(field: string, value: unknown): unknown {
  if (field === 'id' || field.includes('Id')) return value;
  if (value instanceof Date) return formatDate(value);
  if ((typeof value !== 'string' && typeof value !== 'number') || String(value).trim() === '') return value;
  const number = typeof value === 'string' && isCode(value) ? Number.NaN : Number(value);
  if (Number.isFinite(number))
    return formatNumber(number, { style: Number.isInteger(number) ? 'integer' : 'decimal' });
  // `Date` itself would find a date in "Pump 1".
  const date = /^\d{4}-\d\d-\d\d/.test(String(value)) ? readDate(value) : parseDate(String(value));
  const text = date && formatDate(date);
  return text && !text.includes('NaN') ? text : value;
}

export function datasetToHtml(dataset: readonly Row[], format = false): HTMLTableElement {
  const table = inert('table');
  const body = table.createTBody();
  for (const record of dataset) {
    const row = body.insertRow();
    for (const [field, value] of Object.entries(record))
      row.insertCell().textContent = String((format ? formatted(field, value) : value) ?? '');
  }
  return table;
}

/** Fills a table with the rows that pass, each as one row of all panes. Cells are formatted by their columns. */
export function appendRows(
  rows: readonly Row[],
  table: HTMLTableElement,
  grid: Datagrid,
  _format = false,
): HTMLTableElement {
  const body = table.tBodies[0] ?? table.createTBody();
  const indexes = new Map(grid.activeRows().map((item, index) => [item, index]));
  const childrenField = grid.settings.treeGrid ? childrenFieldOf(grid) : undefined;
  const parser = inert('tbody');
  const appendRow = (item: Row, index: number): void => {
    const markup = grid.rowHtml(item, index);
    parser.innerHTML = PANES.map((pane) => markup[pane]).join('');
    const row = body.appendChild(inert('tr'));
    for (const part of parser.rows) if (!part.matches('.datagrid-expandable-row')) row.append(...part.cells);
  };
  const append = (items: readonly Row[]): void => {
    for (const [at, item] of items.entries()) {
      if (!item._isFilteredOut) appendRow(item, indexes.get(item) ?? at);
      // A search may find what lies below a row that it leaves out.
      const children = childrenField && item[childrenField];
      if (Array.isArray(children)) append(children);
    }
  };
  body.replaceChildren();
  append(rows);
  return table;
}

function tableOf(grid: Datagrid, rows: readonly Row[], format: boolean): HTMLTableElement {
  const table = inert('table');
  const head = table.createTHead();
  // The groups above the columns would not fit the joined panes.
  const groups = grid.panes.length === 1 ? grid.headerRow.children('.datagrid-header-groups').get() : [];
  head.append(...groups.map((row) => row.cloneNode(true)));
  head.insertRow().append(
    ...grid
      .headerNodes()
      .get()
      .map((cell) => cell.cloneNode(true)),
  );
  return appendRows(rows, table, grid, format);
}

/** Keeps texts that stand in lines of their own from becoming one word. */
function breakLines(table: HTMLTableElement): void {
  for (const end of table.querySelectorAll('td br')) end.replaceWith('\n');
  for (const line of table.querySelectorAll(BLOCKS)) {
    if (line.previousSibling) line.before('\n');
    line.after('\n');
  }
}

/** The text of a cell as it is seen. What is only read out counts where there is nothing else. */
function shownIn(cell: Element): string {
  const spoken = cell.querySelectorAll('.audible');
  const heard = cell.textContent;
  for (const each of spoken) each.remove();
  const text = cell.textContent.trim() || heard.trim();
  return cell.querySelector('.is-editor') ? text.replace(/\s*\n\s*/g, '\n') : text;
}

/** Fits the names above the columns to those that are exported. */
function fitGroupNames(table: HTMLTableElement): void {
  const headers = [...table.querySelectorAll<HTMLTableCellElement>('th[data-column-id]:not(.is-hidden)')];
  const columns = headers.flatMap((header) => Array.from({ length: header.colSpan }, () => header));
  for (const name of table.querySelectorAll<HTMLTableCellElement>('[data-group]:not(.is-hidden)')) {
    const under = columns.splice(0, name.colSpan).filter(({ dataset }) => dataset.exportable !== 'no');
    if (under.length) name.colSpan = under.length;
    else name.remove();
  }
}

/**
 * The table to export, without the grid's controls and attributes, and with no cell that is a formula. Given rows take
 * the place of the grid's own, which may be one page of many.
 */
export function cleanExtra(
  dataset?: readonly Row[] | null,
  grid?: Datagrid | null,
  format = false,
): HTMLTableElement {
  const table = grid ? tableOf(grid, dataset ?? grid.flatRows, format) : datasetToHtml(dataset ?? [], format);
  fitGroupNames(table);
  const omitted = [...table.querySelectorAll('th[data-exportable="no"]')].map(
    (header) => `tr > [aria-colindex="${header.getAttribute('aria-colindex')}"]`,
  );
  for (const element of table.querySelectorAll([LEFT_OUT, ...omitted].join())) element.remove();
  for (const input of table.querySelectorAll('input')) input.replaceWith(input.value);
  for (const star of table.querySelectorAll('.icon-favorite'))
    star.replaceWith(translate(star.querySelector('[href$="star-filled"]') ? 'Yes' : 'No'));
  breakLines(table);
  for (const cell of table.querySelectorAll<HTMLTableCellElement>('th, td')) {
    // A name over several columns stands over the first of them.
    for (let span = cell.colSpan; span > 1; span--) cell.after(inert(cell.matches('th') ? 'th' : 'td'));
    const shown = shownIn(cell);
    // The minus moves first: at the front it could begin a formula.
    const text = grid?.settings.exportConvertNegative && cell.matches('td') ? withLeadingMinus(shown) : shown;
    cell.textContent = guardFormula(text);
    for (const name of cell.getAttributeNames()) cell.removeAttribute(name);
  }
  for (const row of table.querySelectorAll('tr'))
    for (const name of row.getAttributeNames()) row.removeAttribute(name);
  return table;
}
