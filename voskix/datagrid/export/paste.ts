// Writing the lines that were copied from a spreadsheet into a grid's rows.
import $ from 'jquery';
import { escapeHTML } from '../../core/escape';
import { asDate } from '../../dates/days';
import { type Column, fieldValue, type Row } from '../columns/column';
import { readTyped } from '../columns/moments';
import type { Datagrid } from '../Datagrid';
import { hideError, showError, stateOf } from '../editing/cellErrors';
import { writeCell } from '../editing/cellUpdate';
import { noteFirstValue } from '../editing/dirtyCells';
import { likeIn, numberIn, writeField } from '../editing/values';
import { formatters } from '../formatters';
import { momentKindOf } from '../formatters/dates';
import { linesOf, passingUnits } from '../rows/lines';
import { columnIndexOf, indexOfRow } from '../rows/nodes';
import { shapeOf } from '../rows/shape';

const takesNumbers = ({ editor, filterType = '' }: Column): boolean =>
  editor?.kind === 'input' && /^(integer|decimal|number)$/.test(filterType);

/** What a column takes for a text; undefined for one that it does not take. */
function valueFor(grid: Datagrid, column: Column, text: string, old: unknown): unknown {
  const { editor, sourceFormat } = column;
  if (takesNumbers(column) && numberIn(text) === undefined) return text.trim() ? undefined : '';
  if (editor?.kind === 'input') return text;
  const typed = editor?.kind === 'date' ? readTyped(text, column) : undefined;
  // Where the column holds dates already, the text goes the way of a typed one.
  return typed && (sourceFormat || likeIn(grid, column, old) !== '' ? text : asDate(typed.moment));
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

// A cell that holds a line break or a tab comes between quotes, and its own quotes are doubled.
const CELL = /(?:"((?:[^"]|"")*)"|([^\t\r\n]*))(\t|\r\n?|\n|$)/g;

/** The lines of a copied text, each with the texts of its cells. */
export function copiedCells(copied: string): string[][] {
  const lines: string[][] = [[]];
  const text = copied.replace(/\r?\n$/, '');
  for (const [, quoted, plain = '', end] of text.matchAll(CELL)) {
    const isWrapped = quoted !== undefined && /[\t\r\n]/.test(quoted);
    lines
      .at(-1)
      ?.push(isWrapped ? quoted.replaceAll('""', '"') : quoted === undefined ? plain : `"${quoted}"`);
    if (!end) break;
    if (end !== '\t') lines.push([]);
  }
  return lines;
}

/**
 * Writes each line into its row, and each text into its column, as if it had been typed there. The lines left over
 * become new rows at the end. Where a text should be a number and is none, the cell keeps its own and shows the text as an alert.
 */
function writeLines(
  grid: Datagrid,
  lines: readonly (readonly string[])[],
  rows: readonly Row[],
  cells: readonly number[],
): void {
  const added = lines.slice(rows.length).map(() => blankRow(grid));
  grid.flatRows.push(...added);
  grid.reshape();
  grid.pasted = [...rows, ...added];
  const indexes = new Map(grid.activeRows().map((item, index) => [item, index]));
  // Empty lines at the end are no blanks, and leave the numbers there alone.
  const lastLine = lines.findLastIndex((texts) => texts.length > 1 || texts[0]);
  for (const [at, texts] of lines.entries())
    for (const [place, text] of texts.entries()) {
      const [item, cell] = [grid.pasted[at] ?? {}, cells[place] ?? -1];
      // Whoever hears of a change may have moved the rows.
      const row = indexOfRow(grid, item, indexes.get(item) ?? -1);
      const column = grid.columnSettings(cell);
      const value = valueFor(grid, column, text, fieldValue(item, column.field));
      const isOffered = takesNumbers(column) ? at <= lastLine : value !== undefined;
      if (!column.field || !isOffered || row < 0 || isLocked(grid, item, row, cell)) continue;
      if (value === undefined) {
        showError(grid, row, cell, escapeHTML(text), 'alert');
        // Sorting checks each cell that never was, and would take the alert away.
        stateOf(grid, item, cell).newest ??= { item, value: fieldValue(item, column.field) };
        continue;
      }
      if (takesNumbers(column)) hideError(grid, row, cell, 'alert');
      noteFirstValue(grid, row, cell);
      writeCell(grid, { node: $(), item, row, cell, column }, value, { isDrawnLater: true });
    }
  grid.pasted = [];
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
  const texts = lines.map((line) => copiedCells(line)[0] ?? []);
  writeLines(grid, texts, dataset.slice(row), cells);
  show(grid, true);
}

/** Whether somebody has typed a text into the open cell. A block can go on in it, but not in a number or date. */
function hasTypedText({ edit }: Datagrid): boolean {
  if (!edit || takesNumbers(edit.column) || momentKindOf(edit.column)) return false;
  if (typeof fieldValue(edit.item, edit.column.field) === 'number') return false;
  return edit.editor.snapshot?.() !== edit.untouched && Boolean(edit.editor.input.val());
}

/** Pastes at the cell that has the focus, over the rows and columns as they are shown: never into one that is hidden. */
export function handlePaste(grid: Datagrid): void {
  grid.listen(document, 'paste', (event) => {
    const text = (event.originalEvent as ClipboardEvent | undefined)?.clipboardData?.getData('text/plain');
    if (!grid.settings.allowPasteFromExcel || !text) return;
    const isInField = Boolean(grid.edit?.node.has('input:focus').length);
    // A click opens a cell, whose field would take a block as one text.
    if (isInField && !hasTypedText(grid) && copiedCells(text.trim()).flat().length > 1) grid.cancelCellEdit();
    // The event's target is where text was last selected, which need not be the cell.
    const cell = document.activeElement;
    const start = cell?.matches('td') ? grid.lineOf(cell as HTMLElement) : undefined;
    if (grid.editor || start?.kind !== 'data') return;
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
    writeLines(grid, copiedCells(text), rows.slice(firstRow), cells.slice(firstCell));
    show(grid, false);
  });
}
