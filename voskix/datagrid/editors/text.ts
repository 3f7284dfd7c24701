// The editors into which the user types.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Autocomplete } from '../../fields/autocomplete/Autocomplete';
import { Spinbox } from '../../fields/spinbox/Spinbox';
import { Textarea } from '../../fields/textarea/Textarea';
import { cultureOf } from '../../locale/calendar';
import { parseNumber } from '../../locale/parseNumber';
import { fieldValue } from '../columns/column';
import { formatters } from '../formatters';
import { escapeValue } from '../formatters/markup';
import { FieldEditor } from './FieldEditor';
import { limitText } from './inputFeatures';

/** Multiplies without the noise of binary fractions: 0.07 times 100 is 7. */
const scaled = (value: number, factor: number): number => Number((value * factor).toPrecision(15));

export class InputEditor extends FieldEditor {
  static override readonly kind = 'input';

  init(): void {
    const { column, container } = this;
    this.useValue = Boolean(column.inlineEditor);
    this.input = column.inlineEditor
      ? container.find('input')
      : this.addField().attr('type', column.inputType || 'text');
    this.addInputFeatures();
    if (column.inlineEditor)
      this.undo(() => void this.input.toggleClass('is-number-mask', column.align === 'right'));
  }
  /** A number that the cell shows bare is written as it will be read: with the culture's sign, and in per cent. */
  override write(value: unknown): void {
    const own = fieldValue(this.item, this.column.field);
    if (typeof own !== 'number' || String(own) !== String(value)) super.write(value);
    else {
      const text = String(this.column.numberFormat?.style === 'percent' ? scaled(own, 100) : own);
      this.input.val(this.isNumberField ? text : text.replace('.', cultureOf().numbers?.decimal ?? '.'));
    }
  }
  override read(): unknown {
    const { numberFormat } = this.column;
    const text = String(super.read());
    const isNumber =
      numberFormat || (this.isNumberField && typeof fieldValue(this.item, this.column.field) === 'number');
    if (!isNumber) return text;
    if (!text.trim()) return '';
    const number = this.isNumberField
      ? Number(text)
      : parseNumber(text.trim().replace(/\s*%$/, ''), numberFormat);
    if (Number.isNaN(number)) return text;
    return numberFormat?.style === 'percent' ? scaled(Number(number), 0.01) : number;
  }
  override focus(): void {
    if (!this.column.inlineEditor) super.focus();
  }
  /** The browser's own number field writes a point in every culture. */
  private get isNumberField(): boolean {
    return this.input.attr('type') === 'number';
  }
}

export class TextareaEditor extends FieldEditor {
  static override readonly kind = 'textarea';
  declare api: Textarea;

  init(): void {
    const { container, column } = this;
    const { minHeight, ...options } = column.editorOptions ?? {};
    container.addClass('datagrid-textarea-cell-wrapper');
    this.undo(() => void container.removeClass('datagrid-textarea-cell-wrapper'));
    const startHeight = container[0]?.scrollHeight ?? 0;
    this.input = this.addField('textarea', 'textarea')
      .css('min-height', minHeight ? `${minHeight}px` : '')
      .data('autogrow-start-height', startHeight)
      .val(String(this.originalValue ?? ''));
    limitText(this.input, column);
    this.api = this.own(new Textarea(this.input, { characterCounter: false, ...options }));
    this.listen(this.input, 'click.textareaeditor', (event) => event.stopPropagation());
    if (this.grid.panes.length > 1 && 'ResizeObserver' in window) this.levelPanes();
  }
  /** The field makes its row higher, which the row's parts in the other panes must follow. */
  private levelPanes(): void {
    const own = this.td.parent();
    const others = this.grid.dataRowNode(this.row).not(own);
    const before = others[0]?.style.height ?? '';
    const observer = new ResizeObserver(() => others.css('height', own.outerHeight() ?? ''));
    for (const row of own) observer.observe(row);
    this.undo(() => {
      observer.disconnect();
      others.css('height', before);
    });
  }
}

export class AutocompleteEditor extends FieldEditor {
  static override readonly kind = 'autocomplete';

  init(): void {
    const top = this.grid.settings.rowHeight === 'medium' ? 1 : 5;
    this.input = this.addField('autocomplete datagrid-autocomplete');
    limitText(this.input, this.column);
    Object.assign(this.options, { width: this.td.width(), offset: { left: -1, top } });
    this.own(new Autocomplete(this.input, this.options));
  }
  override focus(): void {
    this.grid.quickEditMode = true;
    // The control would select its text whatever the grid's setting.
    const control = controlOf(this.input, 'autocomplete');
    if (control) control.noSelect = true;
    super.focus();
  }
}

/** The number that a spinbox has settled, or that the page has given. */
function numberOf(value: unknown): number | '' {
  const text = String(value ?? '').trim();
  return text === '' || Number.isNaN(Number(text)) ? '' : Number(text);
}

export class SpinboxEditor extends FieldEditor {
  static override readonly kind = 'spinbox';

  init(): void {
    const { column, container, row, cell } = this;
    this.useValue = true;
    const value = escapeValue(fieldValue(this.item, column.field));
    if (!column.inlineEditor) this.add($(formatters.Spinbox(row, cell, value, { inlineEditor: true })));
    this.input = container.find('input');
    if (column.inlineEditor) return;
    this.input.attr({ autocomplete: 'off', 'aria-label': this.label });
    this.undo(() => void this.input.remove()); // the spin box ends by taking it out of its frame
    this.own(new Spinbox(this.input, this.options));
  }
  override write(value: unknown): void {
    // The press that brings the focus to an inline field has stepped its value already.
    if (this.event?.type !== 'focusin' || value !== fieldValue(this.item, this.column.field))
      super.write(value);
  }
  override read(): unknown {
    const text = this.input.val();
    return numberOf(controlOf(this.input, 'spinbox')?.settled(text) ?? text);
  }
  override snapshot(): string | undefined {
    const own = fieldValue(this.item, this.column.field);
    // An inline control shows 0 for a word.
    const unstepped: unknown[] = [numberOf(own), controlOf(this.input, 'spinbox')?.checkForNumeric(own)];
    return this.column.inlineEditor && !unstepped.includes(this.read()) ? undefined : super.snapshot();
  }
  override focus(): void {
    this.grid.quickEditMode = true;
    super.focus();
  }
}
