// The width that a column needs for its texts.
import { theme } from '../../themes/theme';
import type { Datagrid } from '../Datagrid';
import { formatters } from '../formatters';
import { escapeValue, shownText } from '../formatters/markup';
import { groupSum, indentStepPx } from '../formatters/rows';
import { metricsOf } from '../rows/rowHeight';
import type { RowHeight } from '../settings';
import { alignmentClass, type Column, type Formatter, fieldReader, type Row, withoutField } from './column';

/** The longest text of a column, and the room for what stands beside it. */
export interface WidestText {
  text: string;
  extraPx: number;
  /** What the frame around the text takes, or the button before it. */
  framePx: number;
  /** The number of rows that were gone through. */
  rowCount: number;
}

const {
  Alert,
  Button,
  Colorpicker,
  Dropdown,
  Expander,
  Fileupload,
  Hyperlink,
  Input,
  Lookup,
  Readonly,
  Tag,
  Text,
  Time,
  Tree,
} = formatters;
const setOf = (...members: unknown[]): ReadonlySet<unknown> => new Set(members);
/** The formatters whose longest text is that of the longest value, so only that one is formatted. */
const GROWS_WITH_VALUE = setOf(
  Text,
  Input,
  Readonly,
  Hyperlink,
  Button,
  Tag,
  Fileupload,
  Expander,
  formatters.Spinbox,
  formatters.Badge,
);
const MOMENTS = setOf(formatters.Date, Time);
const WITH_TRIGGER = setOf(formatters.Date, Time, Lookup, Colorpicker, Dropdown);
/** Dates differ little in length and take long to format, so no more than these are tried, spread over the rows. */
const MOMENTS_TRIED = 100;
const LONGEST_MOMENT = new Date(9999, 11, 31, 23, 59, 59, 999);
const EDITOR_EXTRAS_PX: Readonly<Record<string, number>> = { spinbox: 46, time: 10, date: 5 };
/** What a field that always stands in its cell takes beside its text. `formatters.css` has the same measures. */
const FIELD_FRAMES_PX = new Map<unknown, number>([
  [Input, 20],
  [Dropdown, 52],
  [formatters.MultiSelect, 52],
  [formatters.Spinbox, 8],
]);

/** The room beside a text for the frame around it and the buttons next to it. */
function framePxOf(format: Formatter, { inlineEditor }: Column, rowHeight: RowHeight): number {
  if (format === Expander) return 24;
  // A spin box has a button on either side, about as wide as its row is high.
  const buttonsPx = format === formatters.Spinbox ? 2 * metricsOf(rowHeight).rowPx : 0;
  return inlineEditor ? buttonsPx + (FIELD_FRAMES_PX.get(format) ?? 0) : 0;
}

/** The indexes of the rows among which the longest text is. */
function candidates(rows: readonly Row[], format: Formatter, read: (item: Row) => unknown): number[] {
  if (GROWS_WITH_VALUE.has(format)) {
    let [longest, length] = [0, -1];
    for (let index = 0; index < rows.length; index++) {
      const value = read(rows[index] as Row);
      const own = typeof value === 'string' ? value.length : String(value).length;
      if (own <= length) continue;
      longest = index;
      length = own;
    }
    return rows.length ? [longest] : [];
  }
  const all = [...rows.keys()];
  if (MOMENTS.has(format)) {
    const filled = all.filter((index) => read(rows[index] as Row));
    const step = Math.ceil(filled.length / MOMENTS_TRIED);
    return filled.filter((_index, at) => at % step === 0);
  }
  if (format === Tree || format === Lookup || !Object.values<unknown>(formatters).includes(format))
    return all;
  const firstOf = new Map<unknown, number>();
  for (const index of all) {
    const value = read(rows[index] as Row);
    if (!firstOf.has(value)) firstOf.set(value, index);
  }
  return [...firstOf.values()];
}

function widestText(grid: Datagrid, column: Column): WidestText {
  const { columns, columnSizing, treeDepth, rowHeight, groupable } = grid.settings;
  const format: Formatter = column.formatter ?? grid.defaultFormatter;
  const [rows, read, cell] = [grid.activeRows(), fieldReader(column.field), columns.indexOf(column)];
  // The markup of a field has no text.
  const plain = withoutField(column);
  const markupOf = (row: number, value = read(rows[row])): string =>
    String(format(row, cell, escapeValue(value), plain, rows[row] ?? {}, grid) ?? '');
  // Measuring must not use up the mark by which a check box animates.
  const { wasJustUpdated } = grid;
  let markups: string[] = [];
  if (format === Dropdown && column.options && columnSizing !== 'data')
    markups = column.options.map(({ label }) => label ?? '');
  else if (format !== Colorpicker) markups = candidates(rows, format, read).map((row) => markupOf(row));
  const summary = grid.lines.at(-1);
  if (summary?.kind === 'summary' && column.aggregator) markups.push(grid.cellHtml(-1, cell, summary.item));
  // The sum of a group stays under its column where that is aligned, and else has the rest of the row.
  if (groupable?.groupFooterRow && groupable.aggregate === column.id && alignmentClass(column))
    markups.push(...grid.groups.map((group) => groupSum(grid, group, column)));
  let text = markups
    .map(shownText)
    .reduce((longest, each) => (each.length > longest.length ? each : longest), '');
  if (!text && MOMENTS.has(format)) text = shownText(markupOf(0, LONGEST_MOMENT));

  const draws = (pattern: RegExp): boolean => markups.some((markup) => pattern.test(markup));
  const depth =
    format === Tree ? (treeDepth ?? []).reduce((deepest, entry) => Math.max(deepest, entry.depth), 0) : 0;
  const extraPx =
    (format === Alert || draws(/datagrid-alert-icon/) ? 20 : 0) +
    (draws(/class="tag\b/) ? 10 : 0) +
    (rows.length && markupOf(rows.length - 1).includes('btn-secondary') ? 50 : 0) +
    depth * indentStepPx(rowHeight);
  const framePx = framePxOf(format, column, rowHeight) + (draws(/class="badge\b/) ? 16 : 0);
  grid.wasJustUpdated = wasJustUpdated;
  return { text, extraPx, framePx, rowCount: rows.length };
}

function editorExtraPx({ settings }: Datagrid, { editor, formatter }: Column): number {
  if (!settings.editable) return 0;
  // An editor is known by its class's `kind`, since importing the editors would bring in all their fields.
  const kind = editor?.kind ?? '';
  return formatter === Dropdown || formatter === Lookup ? 10 : (EDITOR_EXTRAS_PX[kind] ?? 0);
}

function widthFor(grid: Datagrid, column: Column, widest: WidestText): number {
  const { columnSizing, filterable, rowHeight } = grid.settings;
  const padding = 2 * grid.getCellPadding();
  const conditions = grid.filterExpr.filter(
    ({ columnId }) => columnId !== undefined && columnId === column.id,
  );
  const typed = conditions.length === 1 ? String(conditions[0]?.value ?? '') : '';
  const text = typed.length > widest.text.length ? typed : widest.text;

  const textPx = grid.calculateTextRenderWidth(text);
  // A text that has no width could not be measured, and there the fixed extras are all.
  const besidePx = Math.max(editorExtraPx(grid, column), textPx && widest.framePx);
  const data = column.formatter === Colorpicker ? 150 : textPx + padding + widest.extraPx + besidePx;
  let header =
    grid.calculateTextRenderWidth(shownText(column.name ?? ''), true) +
    padding +
    (column.headerIconTooltip ? 22 : 0) +
    (column.sortable === false ? 0 : 15);
  if (column.filterType && filterable) {
    if (column.filterType !== 'checkbox') header = Math.max(header, text ? data + padding + 32 : 100);
    if (column.textOverflow === 'ellipsis' && /small/.test(rowHeight)) header += 6;
  }
  if (columnSizing === 'data') header = 50 + padding + (WITH_TRIGGER.has(column.formatter) ? 25 : 0);
  return Math.ceil(Math.max(columnSizing === 'header' ? 0 : data, header));
}

/** Goes through the rows anew, and gives the width in whole pixels. */
export function calculateTextWidth(this: Datagrid, column: Column): number {
  const widest = widestText(this, column);
  this.widestTexts.set(column, widest);
  return widthFor(this, column, widest);
}

/** The same width from what was found last time, unless rows have been added since. */
export function keptTextWidth(grid: Datagrid, column: Column): number {
  const kept = grid.widestTexts.get(column);
  return kept && kept.rowCount >= grid.getActiveDataset().length
    ? widthFor(grid, column, kept)
    : grid.calculateTextWidth(column);
}

export function forgetWidths(this: Datagrid): void {
  this.widestTexts.clear();
  this.fontCached = this.fontHeaderCached = this.pageFonts = undefined;
}

export function getCellPadding(this: Datagrid): number {
  return metricsOf(this.settings.rowHeight).paddingPx;
}

/** The fonts in which cells and headers are drawn. Headers have one size in all themes and row heights. */
function pageFontsOf({ element }: Datagrid): { body: string; header: string } {
  const family = element.css('font-family') || 'arial';
  return { body: `400 ${element.css('font-size') || '16px'} ${family}`, header: `600 14px ${family}` };
}

export function calculateTextRenderWidth(this: Datagrid, text: string, isHeader = false): number {
  if (typeof CanvasRenderingContext2D === 'undefined') return 0;
  this.canvas ??= document.createElement('canvas');
  const context = this.canvas.getContext('2d');
  if (!context) return 0;
  this.fontCached ??= `400 ${(theme.new ? 16 : 14) - (this.settings.rowHeight === 'extra-small' ? 2 : 0)}px arial`;
  this.fontHeaderCached ??= theme.new ? '600 14px arial' : '700 12px arial';
  this.pageFonts ??= pageFontsOf(this);
  // The page's own font may run wider, and its texts would be cut off.
  const fonts = isHeader
    ? [this.fontHeaderCached, this.pageFonts.header]
    : [this.fontCached, this.pageFonts.body];
  const widths = fonts.map((each) => {
    context.font = each;
    return context.measureText(text).width;
  });
  return Math.max(...widths);
}
