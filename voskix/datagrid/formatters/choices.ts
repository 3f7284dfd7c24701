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
  isFavorite,
  isTicked,
  optionKey,
} from '../columns/column';
import { attribute, classes, textOf } from './markup';

/** A colour's name, number or function, and nothing else that a style could hold. */
const COLOR = /^(?:#?\w+|(?:rgb|hsl)a?\([\w\s.,%/]+\))$/i;

/**
 * The word Yes or No stands in a hidden span, so the cell has a text; it also names the box when
 * the column's name is empty once its markup is stripped.
 */
export function Checkbox(...[, , value, column, , grid]: FormatterArguments): string {
  const isChecked = isTicked(value, column);
  // The flag is read before it is reset, and even an unticked box resets it. Of several boxes
  // drawn one after another following an update, the first alone can therefore be animated.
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
  const isChecked = isFavorite(value, column);
  // An unmarked cell stays empty unless the column asks for the outlined star with `showEmpty`.
  if (!isChecked && !column.showEmpty) return '';
  const names = classes('icon-favorite', column.editor && grid.settings.editable && 'is-editable');
  const star = createIcon(isChecked ? 'star-filled' : 'star-outlined');
  return `<span role="img" aria-label="${translate('Favorite')}" class="${names}">${star}</span>`;
}

export function Colorpicker(_row: number, cell: number, value: unknown, column: Column): string {
  const text = textOf(value);
  if (column.inlineEditor) return text;
  // The text goes into a style, so it must match `COLOR` as a whole: `#123456` passes, while `red;
  // position: fixed` fails at the semicolon and leaves the swatch with no style attribute. The
  // input below shows the text either way.
  const style = attribute('style', COLOR.test(text) && `background-color: ${text}`);
  return (
    '<span class="colorpicker-container trigger dropdown-trigger">' +
    `<span class="${classes('swatch', value === '' && 'is-empty')}"${style}></span>` +
    `<input class="colorpicker no-init" id="colorpicker-${cell}" name="colorpicker-${cell}" type="text" role="combobox"` +
    ` aria-autocomplete="list" aria-expanded="false"${attribute('aria-label', stripHTML(column.name))}` +
    ` tabindex="-1" value="${text}"><span class="trigger">${createIcon('dropdown')}</span></span>`
  );
}

/** Gives the option that stands for a cell's value, which arrives escaped. */
function optionFor(value: unknown, column: Column): ColumnOption | undefined {
  const key = optionKey(value, column);
  // Option values are escaped before they are compared, because the cell's value already is;
  // otherwise an option such as `R&D` would not be found. The first match wins.
  return column.options?.find((option) => optionKey(escapeHTML(option.value), column) === key);
}

const labelOf = (value: unknown, column: Column): string => optionFor(value, column)?.label ?? textOf(value);

export function Dropdown(...[row, cell, value, column, item]: [...CellArguments, ...unknown[]]): string {
  return choice(labelOf(value, column), row, cell, value, column, item);
}

export function MultiSelect(...[row, cell, value, column, item]: [...CellArguments, ...unknown[]]): string {
  const { options } = column;
  // A null counts as an object too, so it goes on as an empty list, while a plain text or number
  // is drawn as a single choice.
  if (!options || typeof value !== 'object') return Dropdown(row, cell, value, column, item);
  const values: unknown[] = Array.isArray(value) ? value : [];
  // Options are looked up as objects, so an offered value given twice shows once, and the labels
  // follow the order of the options, not of the value. With One = 1 and Two = 2, the value [2, 1,
  // 9] gives `One, Two, 9`.
  const found = new Set(values.map((each) => optionFor(each, column)));
  const chosen = options.filter((option) => found.has(option));
  // What is no longer offered is chosen all the same.
  const others = values.filter((each) => !optionFor(each, column));
  const labels = [...chosen.map(({ label }) => label), ...others.map(textOf)];
  return choice(labels.join(', '), row, cell, value, column, item);
}

function choice(label: string, ...cell: CellArguments): string {
  const [row, , value, column] = cell;
  // Worked out from the label that would be shown, not from the value alone, and shown in its
  // place when there is one.
  const placeholder = calculatePlaceholder(label, ...cell);
  const [shown, arrow] = [placeholder || label, createIcon('dropdown')];
  if (!column.inlineEditor)
    return `<span class="${classes('trigger dropdown-trigger', placeholder && 'is-placeholder')}">${shown}</span>${arrow}`;

  const offered = column.options ?? [];
  const isEmpty = textOf(value) === '';
  // An option marked as `selected` is a default for an empty value. A value that is there but not
  // offered must not turn into that default, so it gets an option of its own below.
  const selected =
    optionFor(value, column) ?? (isEmpty ? offered.find((option) => option.selected) : undefined);
  const options = offered.map((option) => {
    const own = asText(option.value);
    const mark = option === selected ? ' selected' : '';
    return `<option${attribute('id', option.id)} value="${own}"${mark}>${option.label || own}</option>`;
  });
  // Left to itself, the select would take its first option for a value that is not offered.
  if (!selected) options.push(`<option class="hidden" value="${textOf(value)}" selected>${label}</option>`);
  const id = `datagrid-dropdown${row}`;
  return (
    `<label for="${id}" class="audible">${column.name ?? ''}</label>` +
    `<select id="${id}" class="dropdown">${options.join('')}</select>` +
    `<div class="dropdown-wrapper is-inline"><div class="dropdown"><span>${shown}</span></div>${arrow}</div>`
  );
}
