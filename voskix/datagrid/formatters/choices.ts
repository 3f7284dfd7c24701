// Cells that show a choice: a tick, a star, a colour, one or several options.
import { asText, escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { stripHTML } from '../../core/sanitize';
import { translate } from '../../locale/translate';
import {
  type CellArguments,
  type Column,
  type ColumnOption,
  calculatePlaceholder,
  type FormatterArguments,
} from '../columns/column';
import { attribute, classes, textOf } from './markup';

/** A colour's name, number or function, and nothing else that a style could hold. */
const COLOR = /^(?:#?\w+|(?:rgb|hsl)a?\([\w\s.,%/]+\))$/i;

export function Checkbox(...[, , value, column, , grid]: FormatterArguments): string {
  const isChecked = Boolean(
    column.isChecked ? column.isChecked(value) : value === true || Number.parseInt(textOf(value), 10) === 1,
  );
  const isStill = isChecked && !grid.wasJustUpdated;
  grid.wasJustUpdated = false;
  const word = translate(isChecked ? 'Yes' : 'No');
  return (
    '<div class="datagrid-checkbox-wrapper">' +
    `<span role="checkbox" aria-checked="${isChecked}"${attribute('aria-label', stripHTML(column.name) || word)}` +
    ` class="${classes('datagrid-checkbox', isChecked && 'is-checked', isStill && 'no-animation')}"></span>` +
    `<span class="hidden" aria-hidden="true" role="presentation"> ${word}</span></div>`
  );
}

export function Favorite(...[, , value, column, , grid]: FormatterArguments): string {
  const isChecked = column.isChecked ? column.isChecked(value) : value === true;
  if (!isChecked && !column.showEmpty) return '';
  const names = classes('icon-favorite', column.editor && grid.settings.editable && 'is-editable');
  const star = createIcon(isChecked ? 'star-filled' : 'star-outlined');
  return `<span role="img" aria-label="${translate('Favorite')}" class="${names}">${star}</span>`;
}

export function Colorpicker(_row: number, cell: number, value: unknown, column: Column): string {
  const text = textOf(value);
  if (column.inlineEditor) return text;
  const style = attribute('style', COLOR.test(text) && `background-color: ${text}`);
  return (
    '<span class="colorpicker-container trigger dropdown-trigger">' +
    `<span class="${classes('swatch', value === '' && 'is-empty')}"${style}></span>` +
    `<input class="colorpicker" id="colorpicker-${cell}" name="colorpicker-${cell}" type="text" role="combobox"` +
    ` aria-autocomplete="list" aria-expanded="false"${attribute('aria-label', stripHTML(column.name))}` +
    ` tabindex="-1" value="${text}"><span class="trigger">${createIcon('dropdown')}</span></span>`
  );
}

/** Whether an option stands for a cell's value, which arrives escaped. */
function standsFor(option: ColumnOption, value: unknown, ignoresCase = false): boolean {
  const own = escapeHTML(option.value);
  if (!ignoresCase || typeof own !== 'string' || typeof value !== 'string') return own === value;
  return own.toLowerCase() === value.toLowerCase();
}

function labelOf(value: unknown, { options, caseInsensitive }: Column): string {
  return options?.find((option) => standsFor(option, value, caseInsensitive))?.label ?? textOf(value);
}

export function Dropdown(...[row, cell, value, column, item]: [...CellArguments, ...unknown[]]): string {
  return choice(labelOf(value, column), row, cell, value, column, item);
}

export function MultiSelect(...[row, cell, value, column, item]: [...CellArguments, ...unknown[]]): string {
  const { options, editorOptions } = column;
  if (!options || typeof value !== 'object') return Dropdown(row, cell, value, column, item);
  const values = editorOptions?.multiple && Array.isArray(value) ? value : [];
  const chosen = options.filter((option) => values.some((each) => standsFor(option, each)));
  return choice(chosen.map(({ label }) => label).join(', '), row, cell, value, column, item);
}

function choice(label: string, ...cell: CellArguments): string {
  const [row, , value, column] = cell;
  const placeholder = calculatePlaceholder(label, ...cell);
  const [shown, arrow] = [placeholder || label, createIcon('dropdown')];
  if (!column.inlineEditor)
    return `<span class="${classes('trigger dropdown-trigger', placeholder && 'is-placeholder')}">${shown}</span>${arrow}`;

  const options = (column.options ?? []).map((option) => {
    const own = asText(option.value);
    const isSelected = option.selected || standsFor(option, value, column.caseInsensitive);
    return `<option${attribute('id', option.id)} value="${own}"${isSelected ? ' selected' : ''}>${option.label || own}</option>`;
  });
  const id = `datagrid-dropdown${row}`;
  return (
    `<label for="${id}" class="audible">${column.name ?? ''}</label>` +
    `<select id="${id}" class="dropdown">${options.join('')}</select>` +
    `<div class="dropdown-wrapper is-inline"><div class="dropdown"><span>${shown}</span></div>${arrow}</div>`
  );
}
