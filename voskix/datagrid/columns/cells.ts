// The markup of cells. The library's formatters escape what they take from a row, so only markup that the caller
// had a hand in is cleaned: cleaning costs several times as much as drawing.
import { cleanMarkup } from '../../core/cleanMarkup';
import { RICH } from '../../core/sanitize';
import type { Datagrid } from '../Datagrid';
import { formatters } from '../formatters';
import { classes, escapeValue } from '../formatters/markup';
import {
  alignmentClass,
  type CellArguments,
  type Column,
  type Formatter,
  fieldReader,
  fieldValue,
  type Pane,
  type Row,
  withoutField,
} from './column';

const OWN_FORMATTERS = new Set<unknown>(Object.values(formatters));
/** The formatters that show a text as it is, in which blanks at its ends would be lost. */
const PLAIN_FORMATTERS = new Set<unknown>([
  undefined,
  formatters.Text,
  formatters.Input,
  formatters.Readonly,
]);
const MARKUP_SETTINGS = ['text', 'cssClass', 'placeholder', 'options', 'ranges', 'inlineEditor'] as const;

/** Cleans the caller's markup. Unlike `sanitizeHTML` it leaves every text whole, as cells hold data. */
export const clean = (markup: string): string => (markup.includes('<') ? cleanMarkup(markup, RICH) : markup);

const isOwnMarkup = (formatter: Formatter, column: Column): boolean =>
  OWN_FORMATTERS.has(formatter) && !MARKUP_SETTINGS.some((name) => column[name]);

/** Cleans each markup once in a render: the cells of a column often repeat. */
function cleanOnce({ cleaned }: Datagrid, markup: string): string {
  // A virtual grid scrolls on and on without a render.
  if (cleaned.size > 5000) cleaned.clear();
  const result = cleaned.get(markup) ?? clean(markup);
  cleaned.set(markup, result);
  return result;
}

/** A formatter's markup for a value that is escaped already, fit for the page. */
export function formatValue(
  this: Datagrid,
  formatter: Formatter | undefined,
  ...[row, cell, value, column, item, grid]: [...CellArguments, grid?: Datagrid]
): string {
  const format: Formatter = formatter ?? this.defaultFormatter;
  const markup = String(format(row, cell, value, column, item, grid ?? this) ?? '');
  return isOwnMarkup(format, column) ? markup : cleanOnce(this, markup);
}

const withHardEnds = (text: string): string =>
  text.trim() === text ? text : text.replace(/^\s+|\s+$/g, (blanks) => '\u00a0'.repeat(blanks.length));

type Content = (row: number, item: Row, value: unknown) => string;

function contentOf(grid: Datagrid, column: Column, cell: number): Content {
  const format: Formatter = column.formatter ?? grid.defaultFormatter;
  const isOwn = isOwnMarkup(format, column);
  const keepsBlanks =
    !grid.settings.trimSpaces && (PLAIN_FORMATTERS.has(format) || !OWN_FORMATTERS.has(format));
  return (row, item, raw) => {
    const value = escapeValue(raw);
    if (column.contentVisible && !column.contentVisible(row, cell, value, column, item)) return '';
    const shown =
      keepsBlanks && !column.inlineEditor && typeof value === 'string' ? withHardEnds(value) : value;
    // A total shows its figure, and no field to change it in.
    const told = row < 0 ? withoutField(column) : column;
    const markup = String(format(row, cell, shown, told, item, grid) ?? '');
    const safe = isOwn ? markup : cleanOnce(grid, markup);
    return column.component ? `<div class="content">${safe}</div>` : safe;
  };
}

/** What a cell's wrapper holds for a value as it stands in a row: escaped, formatted and fit for the page. */
export function cellHtml(this: Datagrid, row: number, cell: number, item: Row, value?: unknown): string {
  const column = this.columnSettings(cell);
  return contentOf(this, column, cell)(row, item, value ?? fieldValue(item, column.field));
}

/** All that the cells of a column have in common, worked out once in a render. */
export interface CellPlan {
  column: Column;
  pane: Pane;
  classes: string;
  read(item: Row): unknown;
  content: Content;
}

export function cellPlansOf(grid: Datagrid): CellPlan[] {
  grid.cellPlans ??= grid.settings.columns.map((column, cell) => ({
    column,
    pane: grid.getContainer(column.id),
    classes: classes(
      alignmentClass(column),
      column.hidden && 'is-hidden',
      column.readonly && 'is-cell-readonly',
      grid.settings.editable && column.editor && !column.readonly && 'has-editor',
      column.formatter === formatters.Button && 'is-focusable',
    ),
    read: fieldReader(column.field),
    content: contentOf(grid, column, cell),
  }));
  return grid.cellPlans;
}
