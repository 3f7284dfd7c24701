// Reading the conditions from the filter row, and writing them into it.
import { controlOf } from '../../core/Control';
import { calendar, cultureOf } from '../../locale/calendar';
import { formatDate } from '../../locale/formatDate';
import { parseNumber, type Signs } from '../../locale/parseNumber';
import { clean } from '../columns/cells';
import { datePatternOf, momentIn, timePatternOf } from '../columns/moments';
import type { Datagrid } from '../Datagrid';
import type { FilterExpression } from '../settings';
import { type FilterCell, filterCellsOf, operatorOf, setOperator } from './filterCells';
import { isNumeric, needsValue } from './operators';
import { RANGE_SEPARATOR } from './rowTest';

function conditionOf(cell: FilterCell): FilterExpression | [] {
  const { column, field } = cell;
  const operator = operatorOf(cell);
  const typed = needsValue(operator) ? (field.val() ?? '') : '';
  // The signs of the field: the page may have got another culture since.
  const { decimal, thousands: group } = controlOf(field, 'mask')?.settings.patternOptions.symbols ?? {};
  const isNumber = typed && field.is('[data-mask-mode="number"]');
  const value = isNumber ? parseNumber(String(typed), { decimal, group }) : typed;
  const isEmpty = value === '' || Number.isNaN(value) || (Array.isArray(value) && !value.length);
  if (operator === 'selected-notselected' || (isEmpty && needsValue(operator))) return [];
  const format =
    controlOf(field, 'datepicker')?.pattern ?? controlOf(field, 'timepicker')?.settings.timeFormat;
  return {
    columnId: column.id,
    operator,
    value,
    ...(format && { format }),
    ...(field.is('select') && { innerHTML: field.html() }),
    filterType: column.filterType,
  };
}

export const readFilterRow = (grid: Datagrid): FilterExpression[] => filterCellsOf(grid).flatMap(conditionOf);

/** The conditions of the filter row. The first call after a keyword search gives that search instead. */
export function filterConditions(this: Datagrid): FilterExpression[] {
  const [first, other] = this.filterExpr;
  if (first?.keywordSearch && !other) {
    delete first.keywordSearch;
    return this.filterExpr;
  }
  return this.headerNodes().length ? readFilterRow(this) : this.filterExpr;
}

function choose(select: JQuery, { value, innerHTML }: FilterExpression): void {
  // Options are only options inside a select, also for the cleaning.
  if (innerHTML && innerHTML !== select.html()) {
    const holder = document.createElement('template');
    holder.innerHTML = clean(`<select>${innerHTML}</select>`);
    const options = [...holder.content.querySelectorAll('option')];
    select.empty().append(options.map((option) => new Option(option.text, option.value)));
  }
  const values = [value].flat().map(String);
  const options = select.find('option').get();
  for (const option of options) option.selected = values.includes(option.value);
  if (!options.some((option) => option.value === values[0])) controlOf(select, 'dropdown')?.setCode(value);
}

const numberText = (value: number | string): string =>
  String(value).replace('.', cultureOf().numbers?.decimal ?? '.');

/** Puts a range of numbers, which is a text, into the signs of the page's new culture. */
export function renewRange(condition: FilterExpression, former?: Signs): void {
  if (condition.operator !== 'in-range' || !isNumeric(condition.filterType)) return;
  const renewed = (text: string): string => numberText(parseNumber(text, former));
  condition.value = String(condition.value).replace(/[.,]?\d[^\s-]*/g, renewed);
}

/** A value as it would be typed now. A date or time may have been typed in another pattern, as in another culture. */
function textFor({ column }: FilterCell, { value, format }: FilterExpression): string {
  const kind = column.filterType === 'time' ? 'time' : 'date';
  const ofDates = datePatternOf(column.dateFormat) ?? calendar().dateFormat.short;
  const pattern = kind === 'time' ? timePatternOf(column) : ofDates;
  if (value instanceof Date) return formatDate(value, pattern) ?? '';
  if (format && format !== pattern)
    return String(value)
      .split(RANGE_SEPARATOR)
      .map((text) => formatDate(momentIn(text, { dateFormat: format }, kind), pattern) ?? text)
      .join(RANGE_SEPARATOR);
  return typeof value === 'number' && isNumeric(column.filterType) ? numberText(value) : String(value);
}

function fill(grid: Datagrid, cell: FilterCell, condition?: FilterExpression): void {
  const { field, button, wrapper } = cell;
  const first = button.attr('data-default') ?? 'equals';
  // Most cells are empty already, and their controls need not be built again.
  if (!condition && !String(field.val() ?? '') && operatorOf(cell) === first) return;
  controlOf(field, 'datepicker')?.setValue(null);
  field.val(field.is('[multiple]') ? [] : '');
  if (button.length) setOperator(grid, cell, condition?.operator ?? first);
  if (condition && field.is('select')) choose(field, condition);
  else if (condition) field.val(textFor(cell, condition));
  wrapper.find('svg.close').toggleClass('is-empty', !field.val());
  field.triggerHandler('updated');
}

export function setFilterConditions(this: Datagrid, conditions: FilterExpression[]): void {
  for (const condition of conditions) condition.value ??= '';
  for (const cell of filterCellsOf(this))
    fill(
      this,
      cell,
      conditions.findLast(({ columnId }) => columnId === cell.column.id),
    );
}

export function clearFilterFields(this: Datagrid): void {
  if (this.settings.filterable) this.setFilterConditions([]);
}
