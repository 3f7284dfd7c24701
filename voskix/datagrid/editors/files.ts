import $ from 'jquery';
import { ensureAlphaNumeric, stripTags } from '../../core/sanitize';
import { uniqueId } from '../../core/uniqueId';
import { FileUpload } from '../../fields/fileupload/FileUpload';
import { type CellEditor, keyOf } from '../editing/Edit';
import { FieldEditor } from './FieldEditor';

const ANSWER_AFTER_MS = 300;

/** The "accept" of a file input for a list such as "jpg|png pdf". */
const extensionsOf = (types: string): string =>
  types
    .split(/[\s|]+/)
    .map((type) => ensureAlphaNumeric(type))
    .filter(Boolean)
    .map((type) => `.${type}`)
    .join();

/** The editor that opens the system's file chooser. The cell keeps its content, and the field stays unseen. */
export class FileuploadEditor extends FieldEditor {
  static override readonly kind = 'fileupload';
  declare status: NonNullable<CellEditor['status']>;
  declare api: FileUpload;

  init(): void {
    const { allowedTypes = '*', useMultiple, isDisabled, ...options } = this.column.editorOptions ?? {};
    this.useValue = true;
    this.status = 'init';
    this.input = $('<input type="file" class="fileupload" autocomplete="off">').appendTo(
      this.add('<span hidden>'),
    );
    const id = ensureAlphaNumeric(uniqueId(this.input, `fileupload-${this.row}-${this.cell}-`));
    this.input
      .attr({ id, name: id, accept: extensionsOf(String(allowedTypes)) || null })
      .prop({ multiple: Boolean(useMultiple), disabled: Boolean(isDisabled) });
    this.api = this.own(new FileUpload(this.input, options));
    this.listen(this.input, 'click', (event) => event.stopPropagation());
    this.listen(this.input, 'change.fileuploadeditor', () => this.end(this.read() ? 'change' : 'cancel'));
    // The browser tells when the chooser was closed. The page's focus may come back long before a chosen file does.
    this.listen(this.input, 'cancel.fileuploadeditor', (event) => {
      event.stopPropagation(); // a dialog around the grid would close
      this.end('cancel');
    });
  }
  override val(value?: unknown): Promise<string> {
    const given = value ? stripTags(String(value)) : '';
    if (given) this.input.attr('value', given);
    return new Promise((resolve) =>
      this.undo(this.grid.after(ANSWER_AFTER_MS, () => resolve(given || this.read()))),
    );
  }
  override read(): string {
    const files: FileList | null = this.input.prop('files');
    return Array.from(files ?? [], ({ name }) => name).join(', ');
  }
  override snapshot(): undefined {
    return undefined;
  }
  override focus(): void {
    this.td[0]?.focus();
  }
  afterOpen(): void {
    const [key, icon] = [keyOf(this.event), $(this.event?.target).closest('svg')];
    const clears = key === 'Backspace' || key === 'Delete' || icon.is('.icon-close');
    if (this.input.is(':disabled')) this.commit();
    else if (clears) this.end(this.originalValue ? 'clear' : 'init');
    // The sign of an error lies over the folder.
    else if (key === 'Enter' || icon.is('.icon-fileupload, .datagrid-message-icon')) this.input[0]?.click();
    else this.commit();
  }
  private end(status: FileuploadEditor['status']): void {
    this.status = status;
    this.commit();
    this.focusCell();
  }
}
