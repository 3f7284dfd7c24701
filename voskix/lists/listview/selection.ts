// Selecting and activating rows.
import $ from 'jquery';
import { takeStep } from '../../core/answers';
import { translate } from '../../locale/translate';
import type { ListView } from './ListView';
import type { ListRecord } from './settings';
import { syncToolbar } from './toolbar';

export const BOX = '.listview-selection-checkbox';
/** A row, or its position in the page. */
export type RowTarget = JQuery | HTMLElement | number;
type Span = readonly [from: number, to: number];

const rowOf = (list: ListView, target: RowTarget): JQuery =>
  typeof target === 'number' ? list.rows.slice(target, target + 1) : $(target);

export const recordOf = ({ drawn }: ListView, [row]: JQuery): ListRecord | undefined => row && drawn.get(row);

/** Shows on a row whether it is selected. A row of a plain list can only say that it is the current one. */
export function showSelected(list: ListView, row: JQuery, isSelected: boolean): void {
  const isOption = row.attr('role') === 'option';
  const isTold = isOption && (isSelected || list.isMultiple);
  row
    .toggleClass('is-selected', isSelected)
    .toggleClass('hide-selected-color', isSelected && list.settings.selectable === 'mixed')
    .attr('aria-selected', isTold ? String(isSelected) : null)
    .attr('aria-current', isSelected && !isOption && !list.isMultiple ? 'true' : null);
  const box = row.find(BOX);
  box.children('.checkbox').toggleClass('is-checked', isSelected);
  // A template may bring boxes of its own.
  if (list.isMultiple) row.find('.listview-checkbox input').prop('checked', isSelected);
  box
    .find('.audible')
    .text(`${translate('Checkbox')} ${translate(isSelected ? 'Selected' : 'NotSelected')}.`);
}

/** Reads the selection from the rows. Selected records that have no row now stay selected. */
export function collectSelection(list: ListView): void {
  const shown = new Set([...list.rows].map((row) => recordOf(list, $(row))));
  list.selectedItems = [...list.getSelected()].map((each) => $(each));
  list.selectedRecords = [
    ...list.selectedItems.map((row) => recordOf(list, row)),
    ...list.selectedRecords.filter((record) => record && !shown.has(record)),
  ];
}

/** Remembers the row from which Shift selects. */
function startRange(list: ListView, index: number): void {
  list.lastSelectedItem = index;
  list.lastSelectedRecord = recordOf(list, list.rows.eq(index));
}

/** Brings rows into a state, and announces that once. */
function change(list: ListView, rows: JQuery, isSelected: boolean, isSilent = false): void {
  if (!list.isSelectable || !rows.length) return;
  if (isSelected && !list.isMultiple) {
    showSelected(list, list.getSelected(), false);
    list.selectedRecords = [];
  }
  for (const row of list.isMultiple || !isSelected ? rows : rows.last())
    showSelected(list, $(row), isSelected);
  const elem = rows.last();
  if (isSelected) startRange(list, list.rows.index(elem));
  collectSelection(list);
  if (!isSilent) {
    const { selectedItems, selectedRecords: selectedData } = list;
    const record = { selectedItems, elem, selectedData };
    for (const event of isSelected ? ['selected'] : ['unselected', 'deselected']) list.ask(event, record);
  }
  syncToolbar(list);
}

/** Selects a row, or deselects a selected one. */
export function select(this: ListView, target: RowTarget, isSilent = false): void {
  const row = rowOf(this, target);
  const wasSelected = row.hasClass('is-selected');
  if (!row.length || (wasSelected && !this.settings.allowDeselect)) return;
  this.setTabStop(row);
  change(this, row, !wasSelected, isSilent);
}

const selectableRows = (rows: JQuery): JQuery => rows.not('.is-disabled, .hidden');
const between = ({ rows }: ListView, span: Span): JQuery =>
  rows.slice(Math.max(0, Math.min(...span)), Math.max(...span) + 1);

export function selectItemsBetweenIndexes(this: ListView, span: Span): void {
  change(this, selectableRows(between(this, span)).not('.is-selected'), true);
  // The next range starts from the same row.
  startRange(this, span[0]);
}
export function deselectItemsBetweenIndexes(this: ListView, span: Span): void {
  change(this, between(this, span).filter('.is-selected'), false);
}
/** Selects all rows, or none when all are selected. */
export function toggleAll(this: ListView): void {
  const missing = selectableRows(this.rows).not('.is-selected');
  change(this, missing.length ? missing : this.getSelected(), missing.length > 0);
}
/** Deselects all records, also those that a search or another page hides. */
export function deselectAll(this: ListView): void {
  this.selectedRecords = [];
  change(this, this.getSelected(), false);
  syncToolbar(this);
}
/** Takes the selected rows out of the page. Their records are the caller's to remove. */
export function removeAllSelected(this: ListView): void {
  this.getSelected().remove();
  this.selectedRecords = [];
  if (!this.focusItem[0]?.isConnected) this.setTabStop(this.rows.first());
  collectSelection(this);
  syncToolbar(this);
}

/** What a click or Space does: with Shift it selects from the last selected row on. */
export function selectByUser(list: ListView, row: JQuery, withShift: boolean | undefined): void {
  const index = list.rows.index(row);
  if (list.isMultiple && withShift) list.selectItemsBetweenIndexes([list.lastSelectedItem ?? index, index]);
  else list.select(row);
}

const activation = (list: ListView, elem: JQuery) => ({
  index: elem.index(),
  elem,
  data: recordOf(list, elem),
});

export function activateItem(this: ListView, target: RowTarget): void {
  const row = rowOf(this, target);
  if (!row.length) return;
  this.deactivateItem();
  takeStep(this, { step: row[0], ask: () => this.ask('beforeactivate', activation(this, row)) }, () => {
    if (!this.rows.is(row)) return;
    row.addClass('is-activated');
    this.activatedRecord = recordOf(this, row);
    this.ask('itemactivated', activation(this, row));
  });
}
export function deactivateItem(this: ListView, target?: RowTarget): void {
  const rows = target === undefined ? this.rows : rowOf(this, target);
  rows.removeClass('is-activated');
  if (target === undefined || recordOf(this, rows) === this.activatedRecord) this.activatedRecord = undefined;
}
export function toggleItemActivation(this: ListView, row: JQuery): void {
  if (!row.hasClass('is-activated')) this.activateItem(row);
  else if (!this.settings.disableItemDeactivation) this.deactivateItem(row);
}
