// The cells of the filter row, and the controls in them.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import { DatePicker, type DatePickerSettings } from '../../dates/datepicker/DatePicker';
import { TimePicker } from '../../dates/timepicker/TimePicker';
import { Dropdown } from '../../fields/dropdown/Dropdown';
import { MultiSelect } from '../../fields/multiselect/MultiSelect';
import { cultureOf } from '../../locale/calendar';
import { fractionDigits } from '../../locale/formatNumber';
import { MaskInput, type MaskInputSettings } from '../../masks/maskinput/MaskInput';
import { showStates } from '../../overlays/popupmenu/items';
import { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import type { Column } from '../columns/column';
import { columnIndexFor } from '../columns/columns';
import { datePatternOf, timePatternOf } from '../columns/moments';
import type { Datagrid } from '../Datagrid';
import { columnIndexOf } from '../rows/nodes';
import { isNumeric } from './operators';
import { RANGE_SEPARATOR } from './rowTest';

export interface FilterCell {
  column: Column;
  wrapper: JQuery;
  /** The input or select; a check box column has none. */
  field: JQuery;
  /** The button of the operators; a select has none. */
  button: JQuery;
}

export const filterCellsOf = (grid: Datagrid): FilterCell[] =>
  grid
    .headerNodes()
    .filter('.is-filterable')
    .get()
    .map((header) => {
      const wrapper = $(header).children('.datagrid-filter-wrapper');
      // A header that is about to be drawn anew still has the order of the columns before.
      const index = columnIndexFor(grid, header.dataset.columnId || columnIndexOf(header));
      return {
        column: grid.columnSettings(index),
        wrapper,
        field: wrapper.find('input, select').first(),
        button: wrapper.find('.btn-filter'),
      };
    });

const iconOf = ({ button }: FilterCell): JQuery => button.children('.icon').first();
export const operatorOf = (cell: FilterCell): string =>
  iconOf(cell)
    .getIconName()
    ?.replace(/^filter-/, '') ?? 'equals';

export function setOperator(grid: Datagrid, cell: FilterCell, operator: string): void {
  const menu = controlOf(cell.button, 'popupmenu');
  iconOf(cell).changeIcon(`filter-${operator}`);
  for (const item of (menu?.menu ?? cell.button.next('ul')).children())
    item.classList.toggle('is-checked', item.classList.contains(operator));
  if (menu) {
    showStates(menu);
    if (menu.menu.has('.is-checked').length) menu.iconFilteringUpdate();
  }
  fitField(grid, cell);
}

function maskOf(column: Column): Given<MaskInputSettings> | undefined {
  const { filterType, numberFormat } = column;
  const given = column.filterMaskOptions ?? column.maskOptions;
  const own = typeof given === 'object' ? given : undefined;
  if (!isNumeric(filterType) || (filterType === 'integer' && !own))
    return filterType === 'text' ? own : undefined;
  const { group = ',', decimal = '.', minusSign = '-' } = cultureOf().numbers ?? {};
  const patternOptions = {
    allowNegative: true,
    allowThousandsSeparator: false,
    allowDecimal: filterType !== 'integer',
    decimalLimit: numberFormat ? fractionDigits(numberFormat)[1] : Number.POSITIVE_INFINITY,
    symbols: { thousands: group, decimal, negative: minusSign },
  };
  return $.extend(true, { process: 'number', patternOptions }, own);
}

/** Fits a field to its operator: a range takes two dates or numbers, which the mask of one would refuse. */
export function fitField(grid: Datagrid, cell: FilterCell): void {
  const { column, field } = cell;
  const operator = operatorOf(cell);
  if (!field.is('input') || field.is('.timepicker, .lookup')) return;
  if (column.filterType === 'date') {
    grid.filterSetDatepicker(field, operator);
    return;
  }
  const isRange = operator === 'in-range';
  const [mask, present] = [isRange ? undefined : maskOf(column), controlOf(field, 'mask')];
  if (!isRange && field.data('is-range')) field.val(String(field.val()).replace(/(?<=\d)\s*-.*/, ''));
  field.data('is-range', isRange).attr({
    'data-mask-mode': mask?.process === 'number' ? 'number' : null,
    placeholder: isRange ? `1${RANGE_SEPARATOR}9` : null,
  });
  if (!mask) present?.destroy();
  else if (!present) new MaskInput(field[0], mask);
}

/** Gives a date field the picker of one date or of a range, as the operator needs it. */
export function filterSetDatepicker(
  this: Datagrid,
  field: JQuery,
  operator: string,
  given?: Given<DatePickerSettings>,
): void {
  const useRange = operator === 'in-range';
  const present = controlOf(field, 'datepicker');
  if (present && useRange === Boolean(field.data('is-range'))) return;
  const [start = '', end = start] = String(field.val()).split(RANGE_SEPARATOR);
  const dateFormat = datePatternOf(this.columnSettings(columnIndexOf(field.closest('th'))).dateFormat);
  present?.destroy();
  if (useRange) field.data('is-range', true);
  else field.removeData('is-range');
  // The header has no room for the messages of the picker's own rules.
  field.attr('data-validate', '').val(useRange && start ? start + RANGE_SEPARATOR + end : start);
  new DatePicker(field, {
    ...(dateFormat && { dateFormat }),
    ...given,
    range: { useRange, ...(useRange && start && { start, end }) },
  });
}

/** Starts the controls of a cell, once. They end with the header that they stand in. */
export function startCell(grid: Datagrid, cell: FilterCell): void {
  const { column, wrapper, field, button } = cell;
  if (wrapper.data('is-started')) return;
  wrapper.data('is-started', true);
  if (button.length) new PopupMenu(button, { attachToBody: true, showArrow: false });
  if (field.is('select')) new (field.is('[multiple]') ? MultiSelect : Dropdown)(field);
  else if (field.is('.timepicker'))
    new TimePicker(field.attr('data-validate', ''), { timeFormat: timePatternOf(column) });
  // A lookup holds a grid, so the grid cannot import it: it is there when the page has loaded it.
  else if (field.is('.lookup') && 'lookup' in $.fn && column.editorOptions)
    field.lookup(column.editorOptions);
  fitField(grid, cell);
}
