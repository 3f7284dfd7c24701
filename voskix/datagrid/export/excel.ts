// Exporting a grid or plain records for a spreadsheet, and pasting from one.
import { escapeHTML } from '../../core/escape';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { type CsvSeparator, csvOf, csvOptionsOf, isCode } from './csv';
import { appendRows, cleanExtra, datasetToHtml } from './exportTable';
import { copyToDataSet } from './paste';
import { base64, save } from './save';

/** The number format of a cell whose text stays as it is. */
const AS_TEXT = String.raw`mso-number-format:"\@"`;

type Name = string | null;
type Records = readonly Row[] | null;

/**
 * An empty name falls through just as null does, so without a name or an element id a CSV becomes
 * "Export.csv".
 */
const fileNameOf = (name: Name | undefined, grid: Datagrid | null | undefined, extension: string): string =>
  `${name || grid?.element.attr('id') || 'Export'}.${extension}`;

/**
 * Reads its cells from the cleaned table, so formula guarding and left-out columns are already
 * settled there. With a grid, the header rows come first, because `rows` includes the table's
 * head.
 */
function exportToCsv(
  fileName?: Name,
  dataset?: Records,
  separator?: CsvSeparator,
  format = false,
  grid?: Datagrid | null,
): void {
  const rows = [...excel.cleanExtra(dataset, grid, format).rows].map(({ cells }) =>
    [...cells].map((cell) => cell.textContent),
  );
  // The encoding is decided along with the text, and `save` has to be told of it to write matching
  // bytes.
  const { text, isUtf16 } = csvOf(rows, csvOptionsOf(separator));
  excel.save(text, fileNameOf(fileName, grid, 'csv'), isUtf16);
}

/** Saves the table as a page that spreadsheet programs open as a sheet. */
function exportToExcel(fileName?: Name, sheetName?: Name, dataset?: Records, grid?: Datagrid | null): void {
  // Only null or undefined falls through here, so an empty sheet name gives an empty title.
  const head = `<meta charset="utf-8"><title>${escapeHTML(sheetName ?? fileName ?? 'Export')}</title>`;
  const table = excel.cleanExtra(dataset, grid);
  // This has to follow `cleanExtra`, which strips every attribute from the cells and would take
  // the style away.
  for (const cell of table.querySelectorAll('td'))
    if (isCode(cell.textContent)) cell.setAttribute('style', AS_TEXT);
  const page = `<html><head>${head}</head><body>${table.outerHTML}</body></html>`;
  excel.save(page, fileNameOf(fileName, grid, 'xls'));
}

/**
 * The exports call one another through this object, so a replaced member takes effect inside them
 * too.
 */
export const excel = {
  cleanExtra,
  appendRows,
  copyToDataSet,
  exportToCsv,
  exportToExcel,
  save,
  datasetToHtml,
  base64,
};

export function exportGridToCsv(
  this: Datagrid,
  fileName?: Name,
  dataset?: Records,
  separator?: CsvSeparator,
  format = false,
): void {
  // Comes first so that the open cell's edit is dealt with before the rows are read.
  this.commitCellEdit();
  excel.exportToCsv(fileName, dataset, separator, format, this);
}
export function exportGridToExcel(
  this: Datagrid,
  fileName?: Name,
  sheetName?: Name,
  dataset?: Records,
): void {
  this.commitCellEdit();
  excel.exportToExcel(fileName, sheetName, dataset, this);
}
