// The markup of the filter row: in each header cell a field, and before most fields the button of the operators.
import { stringAttributes } from '../../core/attributes';
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { translate } from '../../locale/translate';
import { alignmentClass, type Column, optionKey } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { attribute, classes, shownText } from '../formatters/markup';
import { isChoice, operatorsOf, textKeyOf } from './operators';

/**
 * startCell and fitField know a time or lookup field by these classes. Dates are told apart by the
 * filterType of the column instead, so the class alone does not give a field its date picker.
 */
const FIELD_CLASSES = new Map([
  ['date', 'datepicker'],
  ['time', 'timepicker'],
  ['lookup', 'lookup'],
]);

/**
 * The id goes in lower case, so an id of "Due" gives the suffix "filter-due".
 */
const automation = (grid: Datagrid, prefix: string, { id = '' }: Column): string =>
  stringAttributes(grid, grid.settings.attributes, `${prefix}-${id.toLowerCase()}`);

/**
 * The options meant for the filter row win over those of the column, even when their list is
 * empty, because only null or undefined falls through.
 */
function optionsHtml(column: Column): string {
  const { filterType, filterRowEditorOptions, options } = column;
  const all = filterRowEditorOptions ?? options ?? [];
  // A multiselect keeps an option with an empty value as long as its label is a string. A single
  // select drops it, since the blank option added below already stands for no choice.
  const listed = all.filter(({ value, label }) =>
    filterType === 'multiselect' ? typeof label === 'string' : value !== '',
  );
  const markup = listed.map(
    ({ value, label }) =>
      `<option value="${escapeHTML(optionKey(value ?? '', column))}">${escapeHTML(label ?? String(value ?? ''))}</option>`,
  );
  // A single select without a blank option could never stop filtering.
  return `${filterType === 'select' ? '<option></option>' : ''}${markup.join('')}`;
}

/**
 * Only the select and multiselect types reach the second return. There the multiple attribute
 * decides later whether startCell makes a MultiSelect or a Dropdown.
 */
function fieldHtml(column: Column, naming: string): string {
  const { filterType = '', filterDisabled, enterKeyHint = 'enter' } = column;
  const shared = `${naming}${filterDisabled ? ' disabled' : ''} enterkeyhint="${escapeHTML(enterKeyHint)}"`;
  if (!isChoice(filterType))
    return `<input type="text" tabindex="0" autocomplete="off"${attribute('class', FIELD_CLASSES.get(filterType))}${shared}>`;
  return (
    `<select ${filterType === 'select' ? 'class="dropdown"' : 'class="multiselect" multiple'}${shared}>${optionsHtml(column)}</select>` +
    `<div class="dropdown-wrapper"><div class="dropdown"><span></span></div>${createIcon('dropdown')}</div>`
  );
}

export function filterRowHtml(this: Datagrid, column: Column, index: number): string {
  const { filterType, name, id = '' } = column;
  const names = classes('datagrid-filter-wrapper', !filterType && 'is-empty', alignmentClass(column));
  if (!filterType) return `<div class="${names}"></div>`;
  const own = automation(this, 'filter', column);
  // An id among the grid's own attributes must serve the label too, or the field would carry two
  // ids. The space in the pattern keeps an attribute such as data-id from matching.
  const ownId = / id="([^"]*)"/.exec(own)?.[1];
  const fieldId = ownId ?? escapeHTML(this.uniqueId(`-header-filter-${index}`));
  const label = `<label class="audible" for="${fieldId}">${escapeHTML(shownText(name ?? id))}</label>`;
  // A check box column has no field and therefore no label; its operator button alone makes the
  // condition.
  const field =
    filterType === 'checkbox' ? '' : label + fieldHtml(column, ownId ? own : `${own} id="${fieldId}"`);
  return `<div class="${names}">${this.filterButtonHtml(column)}${field}</div>`;
}

export function filterButtonHtml(this: Datagrid, column: Column): string {
  const { filterType, filterDisabled } = column;
  if (!filterType || isChoice(filterType)) return '';
  const { offered, first } = operatorsOf(column);
  // Each operator is also the class of its item: setOperator moves the check mark by looking for
  // that class.
  const items = offered.map(
    (operator) =>
      `<li class="${classes(escapeHTML(operator), operator === first && 'is-checked')}"><a href="#">` +
      `${createIcon(`filter-${operator}`)}<span>${escapeHTML(translate(textKeyOf(operator, filterType)))}</span></a></li>`,
  );
  // The list must follow the button directly, as setOperator looks there while no menu has been
  // started. The operator's icon must precede the arrow, because operatorOf reads the current
  // operator from the name of the first icon, and data-default is what clearing returns to.
  return (
    `<button type="button" class="${classes('btn-menu btn-filter', filterType === 'checkbox' && 'btn-filter-checkbox')}"` +
    ` data-init="false" tabindex="0" data-default="${escapeHTML(first)}"${automation(this, 'btn-filter', column)}` +
    `${filterDisabled ? ' disabled' : ''}><span class="audible">${translate('Filter')}</span>` +
    [`filter-${first}`, 'dropdown'].map((icon) => createIcon({ icon, classes: 'icon-dropdown' })).join('') +
    `</button><ul class="popupmenu has-icons is-translatable is-selectable">${items.join('')}</ul>`
  );
}
