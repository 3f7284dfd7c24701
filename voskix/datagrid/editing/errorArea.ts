// The icons in the toolbar that point to the messages of cells on other pages.
import $ from 'jquery';
import { translate } from '../../locale/translate';
import { typeOf, Validation } from '../../validation/Validation';
import type { Row } from '../columns/column';
import { type ColumnKey, columnIndexFor, columnKeyOf } from '../columns/columns';
import type { Datagrid } from '../Datagrid';
import { pageOf } from '../rows/lines';
import { removeToolbar } from '../toolbar';
import { messageIcon } from './messageIcon';

export interface HiddenCellError {
  row: number;
  cell: number;
  message: string;
  type: string;
}
/** The record and the column of each entry, which the entry follows when rows or columns change. */
const places = new WeakMap<HiddenCellError, { item: Row; column: ColumnKey }>();
/** The messages of each record, whether or not its cells are drawn, and those that have ended since the last showing. */
const entriesOf = new WeakMap<Row, HiddenCellError[]>();
const ended = new WeakSet<HiddenCellError>();
/** The toolbars that stand only to hold the icons. */
const borrowedBars = new WeakSet<JQuery>();

/** Notes a message. The toolbar points to it unless its cell is drawn. */
export function listError(grid: Datagrid, item: Row, error: HiddenCellError, isDrawn: boolean): void {
  places.set(error, { item, column: columnKeyOf(grid, error.cell) });
  entriesOf.set(item, [...(entriesOf.get(item) ?? []), error]);
  if (!isDrawn) grid.nonVisibleCellErrors.push(error);
}
/** Lists the messages anew whose cells are not drawn, after rows have changed their places. */
export function relistErrors(grid: Datagrid): void {
  const drawn = new Set(grid.drawn.map(({ line }) => line.item));
  grid.nonVisibleCellErrors = grid
    .activeRows()
    .flatMap((item) => (drawn.has(item) ? [] : (entriesOf.get(item) ?? [])));
  grid.showNonVisibleCellErrors();
}
/** Hands the messages of a cell on to the record that stands for its own now. */
export function handErrorsOn(item: Row, heir: Row, column: ColumnKey): void {
  const errors = (entriesOf.get(item) ?? []).filter((error) => places.get(error)?.column === column);
  for (const error of errors) places.set(error, { item: heir, column });
  entriesOf.set(heir, [...(entriesOf.get(heir) ?? []), ...errors]);
}
export function unlistError(grid: Datagrid, item: Row | undefined, cell: number, type: string): void {
  // The list is as long as the grid has faults, and is gone through once for all of them.
  const isIt = (error: HiddenCellError): boolean =>
    error.type === type && places.get(error)?.column === columnKeyOf(grid, cell);
  const entries = item && entriesOf.get(item);
  if (!entries) return;
  for (const error of entries.filter(isIt)) ended.add(error);
  entriesOf.set(
    item,
    entries.filter((error) => !isIt(error)),
  );
}

export function clearNonVisibleCellErrors(this: Datagrid, row: number, cell: number, type: string): void {
  unlistError(this, this.rowData(row), cell, type);
  this.showNonVisibleCellErrors();
}

function follow(grid: Datagrid): void {
  grid.nonVisibleCellErrors = grid.nonVisibleCellErrors.filter((error) => !ended.has(error));
  const indexes = new Map(grid.activeRows().map((item, index) => [item, index]));
  for (const error of grid.nonVisibleCellErrors) {
    const place = places.get(error);
    if (place) error.row = indexes.get(place.item) ?? -1;
    if (place) error.cell = columnIndexFor(grid, place.column);
  }
  grid.nonVisibleCellErrors = grid.nonVisibleCellErrors.filter(({ row, cell }) => row >= 0 && cell >= 0);
}

export function showNonVisibleCellErrors(this: Datagrid): void {
  if (this.nonVisibleCellErrors.length) follow(this);
  const errors = this.nonVisibleCellErrors;
  if (!errors.length) removeErrorArea(this);
  else
    for (const { type } of Object.values(Validation.ValidationTypes))
      this.showNonVisibleCellErrorType(
        errors.filter((error) => error.type === type),
        type,
      );
}

export function showNonVisibleCellErrorType(
  this: Datagrid,
  errors: readonly HiddenCellError[],
  type: string,
): void {
  const old = this.toolbar.find(`.table-errors > .icon-${$.escapeSelector(type)}`);
  if (old.length) this.hideTooltip();
  old.remove();
  if (!errors.length) return;
  const pages = new Set(errors.map(({ row }) => pageOf(this.pagingRowIndex(row), this.settings.pagesize)));
  const lines = [...pages].map((page) => `${translate(typeOf(type).pagingMessageID)} ${page}`);
  const area = areaOf(this);
  messageIcon(this, type, lines.join('<br>'))
    .attr({ role: 'img', 'aria-hidden': null, 'aria-label': lines.join(', ') })
    .appendTo(area);
}

function areaOf(grid: Datagrid): JQuery {
  const { settings } = grid;
  if (!grid.toolbar.length) {
    const { toolbar } = settings;
    settings.toolbar = { title: ' ' };
    grid.appendToolbar();
    settings.toolbar = toolbar;
    borrowedBars.add(grid.toolbar);
  }
  const area = grid.toolbar.find('.table-errors');
  return area.length ? area : $('<div class="table-errors">').appendTo(grid.toolbar.find('.title').first());
}

/** Takes the icons away, and a toolbar that came with them. The page's own toolbar stays. */
export function removeErrorArea(grid: Datagrid): void {
  if (grid.toolbar.find('.table-errors').remove().length) grid.hideTooltip();
  if (!borrowedBars.has(grid.toolbar)) return;
  removeToolbar(grid);
  grid.setClass(grid.element, 'has-toolbar', false);
}
