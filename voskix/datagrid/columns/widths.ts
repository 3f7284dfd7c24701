// The widths of the columns, and the column elements that carry them.
import $ from 'jquery';
import type { Datagrid } from '../Datagrid';
import { formatters } from '../formatters';
import { attribute } from '../formatters/markup';
import type { Column } from './column';
import { keptTextWidth } from './textWidth';

const FIXED_WIDTHS_PX = new Map<string | undefined, number>([
  ['selectionCheckbox', 43],
  ['selectionRadio', 43],
  ['favorite', 62],
  ['expander', 55],
  ['rowStatus', 62],
  ['rowReorder', 62],
  ['drilldown', 62],
]);

export function fixedWidthOf({ settings }: Datagrid, { id, width, formatter }: Column): number | undefined {
  if (id === 'rowReorder' && settings.groupable) return 105;
  return FIXED_WIDTHS_PX.get(id) ?? (!width && formatter === formatters.ProcessIndicator ? 155 : undefined);
}

/** Measures the grid once. In a dialog that is not shown yet it has no width, and is tried again. */
function measureGrid(grid: Datagrid): void {
  const { element } = grid;
  if (grid.elemWidth || element.closest('.modal').is(':not(.is-visible)')) return;
  grid.elemWidth = element[0]?.offsetWidth || element.closest('.tab-container').outerWidth() || 0;
  if (grid.elemWidth) grid.widthSpecified = grid.widthPixel = false;
}

export function columnWidth(this: Datagrid, column: Column, index: number): string {
  measureGrid(this);
  return this.calculateColumnWidth(column, index);
}

/** Gives the style of a column's element, and adds its width to its pane's. The columns are asked in their order. */
export function calculateColumnWidth(this: Datagrid, column: Column, index: number): string {
  const { columns, sizeColumnsEqually, stretchColumn } = this.settings;
  const isLast = index === columns.findLastIndex(({ hidden }) => !hidden);
  const pane = this.getContainer(column.id);
  const fixed = fixedWidthOf(this, column);
  if (fixed) column.width = fixed;
  const own = Number.parseFloat(String(column.width)) || 0;
  this.widthSpecified ||= own > 0;
  this.widthPixel ||= typeof column.width === 'number';
  this.widthPercent = own > 0 && typeof column.width === 'string' && !column.width.includes('px');

  let width = this.widthPercent ? (own * this.elemWidth) / 100 : own || keptTextWidth(this, column);
  if (sizeColumnsEqually && !own)
    width = Math.max(width, Math.round(this.elemWidth / this.visibleColumns().length) - (isLast ? 2 : 0));
  width = Math.min(Math.max(width, column.minWidth ?? 0), column.maxWidth || Infinity);
  if (!column.hidden) this.totalWidths[pane] += width;

  const isNamed = stretchColumn !== 'last' && stretchColumn === column.id;
  if (isNamed || (isLast && stretchColumn === 'last')) {
    this.stretchColumnIdx = index;
    this.stretchColumnWidth = width;
  }
  if (isLast && stretchColumn) {
    const rest = this.elemWidth - Object.values(this.totalWidths).reduce((sum, each) => sum + each);
    const stretches = stretchColumn === 'last' && rest >= width;
    if (stretches || stretchColumn !== 'last') this.stretchColumnDiff = rest;
    if (stretches) width = rest;
  }
  if (isNamed) return 'width: 99%';
  return this.widthPercent ? `width: ${own}%` : `width: ${width}px`;
}

/** The place of the stretch column's element among those of its pane. */
export function getStretchColumnIdx(this: Datagrid): number {
  return this.columnNode(this.stretchColumnIdx).index();
}

/** The element that gives a column its width. */
export function columnNode(this: Datagrid, index: number): JQuery {
  return $(this.panes.map(({ colgroup }) => colgroup)).children(`[data-column="${index}"]`);
}

export function renderColumns(grid: Datagrid): void {
  const { columns, spacerColumn } = grid.settings;
  const markup = { left: '', center: '', right: '' };
  grid.totalWidths = { left: 0, center: 0, right: 0 };
  grid.stretchColumnDiff = 0;
  grid.hasColSpans = columns.some(({ colspan }) => colspan);
  const styles = columns.map((column, index) => grid.columnWidth(column, index));
  // A share of what is left is nothing when the columns overflow.
  if (grid.stretchColumnDiff < 0) styles[grid.stretchColumnIdx] = `width: ${grid.stretchColumnWidth}px`;
  for (const [index, { id, hidden }] of columns.entries())
    markup[grid.getContainer(id)] +=
      `<col data-column="${index}" style="${styles[index]}"${attribute('class', hidden && 'is-hidden')}>`;
  if (spacerColumn) markup.center += '<col style="width: 100%">';
  for (const { name, colgroup, table } of grid.panes) {
    if (colgroup.innerHTML !== markup[name]) colgroup.innerHTML = markup[name];
    if (name !== 'center') table.style.width = `${grid.totalWidths[name]}px`;
  }
}
