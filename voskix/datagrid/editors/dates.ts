// The editors of dates and times.
import { DatePicker } from '../../dates/datepicker/DatePicker';
import { TimePicker } from '../../dates/timepicker/TimePicker';
import { fieldValue } from '../columns/column';
import { datePatternOf, readDay, timePatternOf } from '../columns/moments';
import { leaveEdit } from '../editing/opening';
import { DateCell, editedDate, Time } from '../formatters/dates';
import { escapeValue, unescaped } from '../formatters/markup';
import { FieldEditor } from './FieldEditor';

abstract class PickerEditor extends FieldEditor {
  declare api: DatePicker | TimePicker;
  /** The user has entered something, which may be what stood there before. */
  declare private isAnswered?: boolean;

  protected addPickerField(name: string): JQuery {
    if (typeof this.options.tabbable !== 'boolean') this.options.tabbable = false;
    // The picker adds no rules to a field that names its own: it is the grid that validates.
    this.input = this.addField(name).attr('data-validate', '');
    this.listen(this.input, 'change', () => {
      this.isAnswered = true;
    });
    return this.input;
  }
  /** The value of the row, as a cell of the library shows it. */
  protected abstract shown(value: unknown): string;
  override write(value: unknown): void {
    const isOwn = value === fieldValue(this.item, this.column.field);
    if (value) this.api.write(isOwn ? this.shown(value) : String(value));
  }
  override focus(): void {
    super.focus();
    if (this.asksForPopup) this.api.trigger[0]?.click();
  }
  /**
   * Commits, once the picker has written its text and given the focus back. The column is asked about an entry, and not
   * when somebody has only looked.
   */
  protected leaveSoon(): void {
    this.undo(
      this.grid.after(1, () => {
        this.focusCell();
        if (this.isAnswered && this.td.is(':focus')) leaveEdit(this.grid, () => this.focusCell());
        else this.commit();
      }),
    );
  }
}

export class DateEditor extends PickerEditor {
  static override readonly kind = 'date';

  init(): void {
    const { dateFormat } = this.column;
    if (typeof dateFormat === 'string') this.options.dateFormat ||= dateFormat;
    const field = this.addPickerField('datepicker');
    // A named pattern is another one in each culture, so that the options must not keep it.
    const pattern = this.options.dateFormat ? undefined : datePatternOf(dateFormat);
    const picker: DatePicker = new DatePicker(field, {
      // Cells show Gregorian dates in Umm al-Qura cultures too, which the picker cannot read.
      onOpenCalendar: () => picker.getCurrentDate() ?? readDay(picker.text, picker.pattern),
      ...this.options,
      ...(pattern && { dateFormat: pattern }),
    });
    this.api = this.own(picker);
    this.listen(this.input, 'listclosed', () => this.leaveSoon());
  }
  override write(value: unknown): void {
    if (/^0{4}(?:00){0,2}$/.test(String(value))) return;
    super.write(value instanceof Date ? editedDate(value, this.column) : value);
  }
  protected shown(value: unknown): string {
    return unescaped(DateCell(0, 0, escapeValue(value), this.column, true));
  }
  override read(): string {
    return editedDate(super.read(), this.column);
  }
}

export class TimeEditor extends PickerEditor {
  static override readonly kind = 'time';

  init(): void {
    const { sourceFormat, timeFormat } = this.column;
    // The field's mask must take the time as the cell shows it.
    if (sourceFormat || timeFormat) this.options.timeFormat ||= timePatternOf(this.column);
    this.api = this.own(new TimePicker(this.addPickerField('timepicker'), this.options));
    this.listen(this.api.trigger, 'hide.editortime', () => this.leaveSoon());
  }
  protected shown(value: unknown): string {
    return unescaped(Time(0, 0, escapeValue(value), this.column, true));
  }
}
