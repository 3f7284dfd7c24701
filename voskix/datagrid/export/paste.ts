// Writing the lines that were copied from a spreadsheet into a grid's rows.
import { asDate, readDate } from '../../dates/days';
import { isValidDate } from '../../locale/parseDate';
import { type Column, fieldValue, type Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { numberIn, writeField } from '../editing/values';
import { formatters } from '../formatters';
import { readDay } from '../formatters/readDay';
import { linesOf, passingUnits } from '../rows/lines';
import { columnIndexOf } from '../rows/nodes';
import { shapeOf } from '../rows/shape';

/** The value that a column takes for a text; undefined for one that it does not take. */
function valueFor({ editor, filterType = '', dateFormat }: Column, text: string): unknown {
  if (editor?.kind === 'input')
    return /^(integer|decimal|number)$/.test(filterType) && numberIn(text) === undefined ? undefined : text;
  if (editor?.kind !== 'date') return undefined;
  const date = readDay(text, dateFormat) ?? (/^\d{4}-\d\d-\d\d/.test(text) ? readDate(text) : readDay(text));
  return date && isValidDate(asDate(date)) ? asDate(date) : undefined;
}

function isLocked(grid: Datagrid, item: Row, row: number, cell: number): boolean {
  const column = grid.columnSettings(cell);
  const { readonly, formatter, isEditable, field } = column;
  if (readonly || formatter === formatters.Readonly || grid.settings.isRowDisabled?.(row, item)) return true;
  return Boolean(
    isEditable && !isEditable(row, cell, fieldValue(item, field), column, item, grid, 'is-editable'),
  );
}

function blankRow({ settings }: Datagrid): Row {
  const item: Row = {};
  for (const { field } of settings.columns) if (field) writeField(item, field, '');
  return item;
}

/** Writes each line into its row, and each value into its column. The result is the new rows of the lines left over. */
function writeLines(
  grid: Datagrid,
  lines: readonly string[],
  rows: readonly Row[],
  cells: readonly number[],
): Row[] {
  const indexes = new Map(grid.activeRows().map((item, index) => [item, index]));
  const added = lines.slice(rows.length).map(() => blankRow(grid));
  const items = [...rows, ...added];
  for (const [at, line] of lines.entries()) {
    const item = items[at] ?? {};
    const row = indexes.get(item) ?? indexes.size + at - rows.length;
    for (const [place, text] of line.split('\t').entries()) {
      const cell = cells[place] ?? -1;
      const column = grid.columnSettings(cell);
      const value = valueFor(column, text);
      if (column.field && value !== undefined && !isLocked(grid, item, row, cell))
        writeField(item, column.field, value);
    }
  }
  return added;
}

function show(grid: Datagrid, turnsToEnd: boolean): void {
  grid.reshape();
  grid.forgetWidths();
  // A source's pager cannot turn without asking for other rows.
  grid.pagerRefresh('bottom', !turnsToEnd || Boolean(grid.settings.source));
  grid.renderRows();
}

export function copyToDataSet(
  lines: readonly string[],
  row: number,
  cell: number,
  dataset: Row[],
  grid: Datagrid,
): void {
  const cells = [...grid.settings.columns.keys()].slice(cell);
  for (const item of writeLines(grid, lines, dataset.slice(row), cells)) dataset.push(item);
  show(grid, true);
}

/** Pastes at the cell that has the focus, over the rows and columns as they are shown: never into one that is hidden. */
export function handlePaste(grid: Datagrid): void {
  // The event's target is where text was last selected, which need not be the cell.
  grid.listen(document, 'paste', (event) => {
    const cell = document.activeElement;
    const start = cell?.matches('td') ? grid.lineOf(cell as HTMLElement) : undefined;
    const text = (event.originalEvent as ClipboardEvent | undefined)?.clipboardData?.getData('text/plain');
    if (!grid.settings.allowPasteFromExcel || grid.editor || start?.kind !== 'data' || !text) return;
    event.preventDefault();
    const shape = shapeOf(grid);
    const rows = linesOf(shape, passingUnits(shape)).flatMap(({ kind, isHidden, item }) =>
      kind === 'data' && (!isHidden || item === start.item) ? [item] : [],
    );
    const cells = grid.headerNodes().not('.is-hidden').get().map(columnIndexOf);
    const [firstRow, firstCell] = [
      rows.indexOf(start.item),
      cells.indexOf(columnIndexOf(cell as HTMLElement)),
    ];
    if (firstRow < 0 || firstCell < 0) return;
    const lines = text.replace(/\r?\n$/, '').split(/\r\n|\r|\n/);
    for (const item of writeLines(grid, lines, rows.slice(firstRow), cells.slice(firstCell)))
      grid.flatRows.push(item);
    show(grid, false);
  });
}
