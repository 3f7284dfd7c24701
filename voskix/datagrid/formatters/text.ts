// Cells that show a text, a link or a button.
import { isSafeUrl } from '../../core/addresses';
import { asText, escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { cleanContent } from '../../editor/cleaning/tree';
import { translate } from '../../locale/translate';
import {
  type CellArguments,
  type Column,
  calculatePlaceholder,
  type FormatterArguments,
  isColumnDisabled,
} from '../columns/column';
import { attribute, classes, namedIcon, textOf, unescaped } from './markup';

/** Where a line of rich text ends, so that the next one must not run into it. */
const LINE_END = /<br\b[^>]*>|<\/(?:p|div|li|h[1-6]|blockquote|pre|td|th)>/gi;

/** The formatter of columns that name none. */
export const Text = (_row: number, _cell: number, value: unknown): string => textOf(value);

export const Readonly = (_row: number, _cell: number, value: unknown): string =>
  `<span class="is-readonly">${textOf(value)}</span>`;

/** Shows rich text in one line, with all that its editor lets through. */
export function Editor(_row: number, _cell: number, value: unknown): string {
  // The text is unescaped before the cleaning, not after it: cleanContent has to see the very
  // markup that the cell will hold.
  const markup = cleanContent(unescaped(textOf(value)));
  // Two paragraphs "a" and "b" would read "ab" once they stand in one line. The replacement keeps
  // the matched tag and puts a space behind it.
  return `<div class="is-editor content-tooltip">${markup.replace(LINE_END, '$& ')}</div>`;
}

export function Input(row: number, cell: number, value: unknown, column: Column): string {
  if (!column.inlineEditor) return textOf(value);
  // Row and cell together make the id, such as datagrid-inline-input-2-5, so that a label finds
  // the field of its own cell.
  const id = `datagrid-inline-input-${row}-${cell}`;
  return (
    `<label for="${id}" class="audible">${column.name ?? ''}</label>` +
    `<input id="${id}" class="${column.align === 'right' ? 'is-number-mask' : ''}" value="${textOf(value)}">`
  );
}

/**
 * Shows the value with a search icon if the column has an editor, otherwise the bare text. A
 * placeholder takes the place of the text in both cases.
 */
export function Lookup(...[row, cell, value, column, item]: [...CellArguments, ...unknown[]]): string {
  const field = column.editor && column.editorOptions?.field;
  // A function builds the text from the whole record, so the cell's own value then counts only for
  // the placeholder.
  const text = typeof field === 'function' ? asText(field(item, null, null)) : textOf(value);
  const placeholder = calculatePlaceholder(text, row, cell, value, column, item);
  if (!column.editor) return placeholder ? `<span class="is-placeholder">${placeholder}</span>` : text;
  const names = classes(
    'trigger',
    placeholder && 'is-placeholder',
    column.align === 'right' && 'align-text-right',
  );
  return `<span class="${names}">${placeholder || text}</span>${namedIcon('search-list')}`;
}

export function Hyperlink(...[row, cell, value, column, item, grid]: FormatterArguments): string {
  const { href = '#', icon, cssClass } = column;
  const text = column.text || textOf(value);
  // The value is handed over by a function because a replacement string would give "$&" or "$1" in
  // it a special meaning. Only the first {{value}} is filled in.
  const address =
    typeof href === 'function'
      ? escapeHTML(href(row, cell, item, column))
      : href.replace('{{value}}', () => textOf(value));
  // A string href leaves replace as a string, so this way out concerns functions that name no
  // address: the cell then shows its text without a link.
  if (address === null || address === undefined) return text;
  if (!text && !icon) return '';
  // An empty address, or one that isSafeUrl refuses, becomes "#". A link knows no disabled state
  // in HTML, hence aria-disabled beside the attribute.
  const shared =
    attribute('href', (isSafeUrl(address) && address) || '#') +
    (isColumnDisabled(row, cell, value, column, item) ? ' disabled aria-disabled="true"' : '') +
    attribute('tabindex', grid.settings.rowNavigation && -1) +
    attribute('title', column.hyperlinkTooltip);
  return icon
    ? `<a${shared} class="${classes('btn-icon row-btn', cssClass)}">${createIcon(icon)}<span class="audible">${text}</span></a>`
    : `<a${shared} class="${classes('hyperlink', cssClass)}"${attribute('target', column.target)}>${text}</a>`;
}

export function Button(...[row, cell, value, column, item, grid]: FormatterArguments): string {
  const { icon } = column;
  // Without the type, a button inside a form would submit it.
  return (
    `<button type="button" class="${classes(icon ? 'btn-icon' : 'btn-secondary', 'row-btn', column.cssClass)}"` +
    (isColumnDisabled(row, cell, value, column, item) ? ' disabled' : '') +
    `${attribute('tabindex', grid.settings.rowNavigation && -1)}>` +
    `${icon ? createIcon(icon) : ''}<span>${column.text || textOf(value)}</span></button>`
  );
}

export function Fileupload(_row: number, _cell: number, value: unknown, column: Column): string {
  const text = textOf(value);
  if (column.inlineEditor) return text;
  const folder = createIcon({ icon: 'folder', classes: 'icon-fileupload' });
  // A text of blanks counts as empty here: it gets no icon for clearing.
  return text.trim()
    ? `<span class="trigger is-clearable">${text}</span>${namedIcon('close')}${folder}`
    : `<span class="trigger">${text}</span>${folder}`;
}

export function Spinbox(_row: number, cell: number, value: unknown, column: Column): string {
  if (!column.inlineEditor) return textOf(value);
  // The same words serve as label and as aria-label, which gives a name also to the fields that
  // the label does not reach.
  const [id, label] = [`spinbox-${cell}`, translate('Quantity')];
  // All fields of a column have one id, so the label reaches only the first.
  return (
    `<label for="${id}" class="audible">${label}</label><span class="spinbox-wrapper">` +
    '<span class="spinbox-control down">-</span>' +
    `<input id="${id}" name="${id}" type="text" class="spinbox" aria-label="${label}" value="${textOf(value)}">` +
    '<span class="spinbox-control up">+</span></span>'
  );
}
