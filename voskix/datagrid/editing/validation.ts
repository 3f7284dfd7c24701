// Checking cells against the rules that their column names.
import $ from 'jquery';
import { asDate } from '../../dates/days';
import { type RuleDone, typeOf, Validation, type ValidationRule } from '../../validation/Validation';
import { fieldReader, fieldValue, type Row } from '../columns/column';
import { type ColumnKey, columnIndexFor, columnKeyOf } from '../columns/columns';
import { momentIn } from '../columns/moments';
import type { Datagrid } from '../Datagrid';
import { momentKindOf } from '../formatters/dates';
import { indexOfRow } from '../rows/nodes';
import { hideError, showError, stateOf } from './cellErrors';
import { relistErrors } from './errorArea';
import { isSameValue } from './values';

interface Failure {
  type: string;
  message: string;
}
/** A cell whose rules have all reported. */
export interface CheckedCell {
  item: Row;
  row: number;
  column: ColumnKey;
  value: unknown;
  failures: Failure[];
}

const newField = (): JQuery => $(document.createElement('input')).attr('type', 'text');
let field: JQuery | undefined;
const sharedField = (): JQuery => {
  field ??= newField();
  return field;
};

/** Checks a cell. The outcome is shown in a later turn, when every rule has reported. */
export function validateCell(this: Datagrid, row: number, cell: number): void {
  const [item, column] = [this.rowData(row), this.columnSettings(cell)];
  const { typedRule = '' } = (item && this.cellStates.get(item)?.get(columnKeyOf(this, cell))) ?? {};
  if (!item || !(column.validate || typedRule)) return;
  const value = fieldValue(item, column.field);
  const checked: CheckedCell = { item, row, column: columnKeyOf(this, cell), value, failures: [] };
  const rules = [...new Set([...(column.validate ?? '').split(' '), typedRule])].flatMap(
    (name) => (Object.hasOwn(Validation.rules, name) && Validation.rules[name]) || [],
  );
  const waiting = new Set(rules);
  const report = (rule: ValidationRule, hasFailed: boolean): void => {
    if (!waiting.delete(rule)) return;
    if (hasFailed) checked.failures.push({ type: typeOf(rule.type).type, message: rule.message });
    if (!waiting.size) showSoon(this, checked);
  };
  stateOf(this, item, cell).newest = checked;
  if (!rules.length) showSoon(this, checked);

  // Only a rule that answers later needs a field of its own.
  const field = (rules.some((rule) => rule.async) ? newField() : sharedField()).val(String(value));
  const kind = momentKindOf(column);
  const read = kind && momentIn(value, column, kind);
  const context = { row, cell, item, column, grid: this, moment: read && asDate(read) };
  for (const rule of rules) {
    const done: RuleDone = (passes, shows) => report(rule, !passes && shows);
    if (rule.async) rule.check(value, field, context, done, $.Deferred<void>());
    else report(rule, !rule.check(value, field, context));
  }
}

export function validateAll(this: Datagrid): void {
  for (const [cell, column] of this.settings.columns.entries())
    if (column.validate) for (const row of this.getActiveDataset().keys()) this.validateCell(row, cell);
}

/** Checks the cells whose values are new, after rows have changed their places. The others keep their outcome. */
export function validateNew(grid: Datagrid): void {
  let hasRules = false;
  for (const [cell, { validate, field: name }] of grid.settings.columns.entries()) {
    if (!validate) continue;
    hasRules = true;
    const [key, read] = [columnKeyOf(grid, cell), fieldReader(name)];
    for (const [row, item] of grid.activeRows().entries()) {
      const checked = grid.cellStates.get(item)?.get(key)?.newest;
      if (!checked || !isSameValue(checked.value, read(item))) grid.validateCell(row, cell);
    }
  }
  if (hasRules) relistErrors(grid);
}

/** Shows the outcomes of one turn together, so that the toolbar is drawn once for all cells of a grid. */
function showSoon(grid: Datagrid, checked: CheckedCell): void {
  // A grid that has been destroyed has no panes.
  if (!grid.panes.length || grid.checkedCells.push(checked) > 1) return;
  grid.after(0, () => {
    for (const each of grid.checkedCells.splice(0)) show(grid, each);
    grid.showNonVisibleCellErrors();
  });
}

/** One message as it stands, several as a list. */
const joined = (messages: readonly string[]): string =>
  messages.map((message) => (messages.length > 1 ? `• ${message}` : message)).join('<br/>');

function show(grid: Datagrid, checked: CheckedCell): void {
  const { item, value, failures } = checked;
  const [row, cell] = [indexOfRow(grid, item, checked.row), columnIndexFor(grid, checked.column)];
  const column = grid.columnSettings(cell);
  // An older check speaks of a value that is gone.
  const state = stateOf(grid, item, cell);
  if (row < 0 || cell < 0 || state.newest !== checked || !(failures.length || state.messages.size)) return;
  for (const { type } of Object.values(Validation.ValidationTypes)) {
    const message = joined(failures.flatMap((each) => (each.type === type && each.message) || []));
    if (!message) hideError(grid, row, cell, type);
    else {
      const target = showError(grid, row, cell, message, type);
      grid.raise(`cell${type}`, { row, cell, message, target, value, column });
    }
  }
}
