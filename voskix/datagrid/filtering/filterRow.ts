// Showing the filter row, and applying what the user enters in it.
import type { Datagrid } from '../Datagrid';
import { leaveEdit } from '../editing/opening';
import { differs } from './applyFilter';
import { readFilterRow } from './conditions';
import { type FilterCell, filterCellsOf, fitField, startCell } from './filterCells';
import { isChoice, isTemporal } from './operators';
import './filterRow.css';

export const TYPING_PAUSE_MS = 400;

export function toggleFilterRow(this: Datagrid): void {
  const { settings, element } = this;
  const isShown = !settings.filterable;
  settings.filterable = this.filterRowRendered = isShown;
  this.setClass(element, 'has-filterable-columns', isShown);
  this.setClass(element, 'has-two-line-header', isShown && settings.twoLineHeader);
  this.ask(isShown ? 'openfilterrow' : 'closefilterrow');
  if (isShown) {
    bindCells(this);
    // A column needs more room with a field in its header.
    this.renderRows();
  }
  this.setupTooltips();
}

/** Brings a new filter row to life, and fills it with the conditions that are in force. */
export function attachFilterRowEvents(this: Datagrid): void {
  this.off('.filter');
  if (this.settings.filterable) bindCells(this);
  const conditions = this.savedFilter?.length ? this.savedFilter : this.filterExpr;
  if (conditions.length) this.setFilterConditions(conditions);
}

function bindCells(grid: Datagrid): void {
  grid.off('.filter');
  const apply = (trigger: string): void => {
    whenTyped.cancel();
    const filter = (): void => {
      // The row has the last word over a keyword search.
      delete grid.filterExpr[0]?.keywordSearch;
      grid.applyFilter(undefined, trigger);
    };
    // A filter that comes after a pause is drawn around the cell in which its user types by then.
    if (trigger === 'keyup') filter();
    else leaveEdit(grid, filter);
  };
  // Leaving a field reports its change once more; drawing the rows then would swallow the click that left it.
  const applyIfNew = (trigger: string): void => {
    if (differs(readFilterRow(grid), grid)) apply(trigger);
  };
  const whenTyped = grid.debounced(TYPING_PAUSE_MS, () => applyIfNew('keyup'));

  const bind = (cell: FilterCell): void => {
    const { column, field, button } = cell;
    const isPicked = isChoice(column.filterType) || isTemporal(column.filterType);
    grid.listen(button, 'selected.filter', () => {
      fitField(grid, cell);
      apply('selected');
    });
    // These events of a lookup's grid would pass for this grid's own.
    grid.listen(field, 'selected.filter afterpaging.filter', (event: JQuery.TriggeredEvent) =>
      event.stopPropagation(),
    );
    grid.listen(field, 'keydown.filter', (event) => {
      if (event.key !== 'Enter') return;
      event.preventDefault();
      apply('enter');
    });
    if (isPicked || column.filterType === 'lookup')
      grid.listen(field, 'change.filter', () => applyIfNew('change'));
    if (!isPicked)
      grid.listen(field, 'input.filter', () => void (grid.settings.filterWhenTyping && whenTyped()));
  };
  for (const cell of filterCellsOf(grid)) {
    startCell(grid, cell);
    bind(cell);
  }
}
