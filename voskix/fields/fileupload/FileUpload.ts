import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { audibleText } from '../../core/audibleText';
import { Control, control } from '../../core/Control';
import { createIcon } from '../../core/icons';
import { lockReadonly } from '../../core/lockReadonly';
import { raise } from '../../core/raise';
import { uniqueId } from '../../core/uniqueId';
import { translate } from '../../locale/translate';
import { hasError } from '../../validation/fields';
import '../../validation/plugins';
import { dropFindings } from '../../validation/validate';
import './FileUpload.css';

export interface FileUploadSettings {
  attributes: AutomationAttributes;
}
export const FILEUPLOAD_DEFAULTS: FileUploadSettings = { attributes: null };

const KEYS_BY_CODE: Readonly<Record<number, string>> = { 8: 'Backspace', 13: 'Enter', 32: ' ' };

/** A file input that looks like any field. It stands on the input, or on a label around it. */
@control('fileupload', FILEUPLOAD_DEFAULTS, { selector: 'input.fileupload[type="file"], label.fileupload' })
export class FileUpload extends Control<FileUploadSettings> {
  fileInput = $<HTMLInputElement>();
  name = '';
  /** The label and the field that are seen, and the two together. */
  shadowLabel = $();
  textInput = $();
  shadowField = $();
  /** The signs that open the chooser and that clear the choice. */
  svg = $();
  svgClose = $();
  /** Whether the choice is being cleared, so that the "change" which that causes does not clear it again. */
  clearing = false;
  /** The name in the field: of the chosen file, or of one that the page says was chosen earlier. */
  private fileName?: string;
  /** What stood in the attribute last. */
  private written?: string;
  private wasRefused = false;

  override build(): void {
    const { element } = this;
    const isInput = element.is('input');
    const fileInput = (isInput ? element : element.find('input').first()) as JQuery<HTMLInputElement>;
    this.fileInput = fileInput;
    this.name = (isInput && element.attr('id')) || fileInput.attr('name') || uniqueId(element, 'fileupload');
    const before = isInput ? (element.prev('label').length ? element : element.parent()).prev('label') : $();
    const label = before.not(':has(input, select, textarea)'); // that of another field goes around it
    // Its parts can only lie over each other in a field.
    if (!element.parent('.field, .field-short').length) {
      element.wrap('<span class="field">');
      this.undo(() => element.unwrap('.field'));
    }
    this.setClass(element.closest('.field, .field-short'), 'field-fileupload');
    const isRequired = label.hasClass('required') || element.hasClass('required');
    this.setClass(element, 'required', false);
    this.buildParts((isInput ? label : element).text().trim());
    this.shadowLabel.toggleClass('required', isRequired);
    this.setClass(label, 'audible');
    this.setAttr(label.add(fileInput), { tabindex: -1, 'aria-hidden': true });

    const value = fileInput.attr('value');
    const chosen = fileInput[0]?.files?.[0]?.name;
    // React writes the name anew at each drawing.
    const isKnown = this.isStartedAgain && (value === this.written || value === chosen);
    // At the start an empty one says nothing: a file may have been chosen before the scripts ran.
    const named = isKnown ? undefined : value || (this.fileName && value);
    this.written = value ?? this.written;
    // The next record's file, or its having none, takes the place of a chosen one, which would be sent.
    if (named !== undefined) fileInput.val('');
    // An attribute that stands here the next time is news, also an empty one.
    fileInput.removeAttr('value');
    this.fileName = named ?? this.fileName ?? chosen;
    // A file that was chosen before the start goes with the reset.
    this.restoreAtReset(named, (name) => {
      this.fileName = name;
      this.after(0, () => this.drawName());
    });
    this.drawName();
    this.drawState();
    const rules = fileInput.attr('data-validate');
    if (rules) {
      this.shadowLabel.addClass(rules);
      this.childControl(this.textInput.attr('data-validate', rules), 'validate');
      if (this.isStartedAgain && this.wasRefused) this.textInput.validateField();
      // A name field that is made anew could not take the messages of this one away.
      this.undo(() => {
        this.wasRefused = hasError(this.textInput);
        dropFindings(this.textInput);
      });
    }
    this.mark(element);
    this.mark(this.svg, 'btn-trigger');
    this.mark(this.svgClose, 'btn-trigger-close');
  }

  /** Adds the label, the name field and the two signs, unless they stand in the markup. */
  private buildParts(labelText: string): void {
    const { element, fileInput } = this;
    const id = `${this.name}-filename`;
    const present = element.parent().find(`#${$.escapeSelector(id)}`);
    const newField = (): JQuery =>
      $('<input type="text" readonly class="fileupload-background-transparent">')
        .attr({ id })
        .addClass(fileInput.attr('class') ?? '')
        .removeClass('dirty') // nobody would take the last record's mark off this copy
        .insertBefore(element);
    this.textInput = present.length ? present : this.own(newField());
    const label = this.textInput.prev(`label[for="${$.escapeSelector(id)}"]`);
    const newLabel = (): JQuery =>
      $('<label>')
        .attr('for', id)
        .text(labelText)
        .append(audibleText(translate('FileUpload')));
    this.shadowLabel = label.length ? label : this.own(newLabel().insertBefore(this.textInput));
    this.shadowField = this.shadowLabel.add(this.textInput);

    // Another field beside this one may have signs of the same classes.
    const sign = (classes: string, icon: string, after: JQuery): JQuery => {
      const [standing] = after.next(`.${classes}`);
      return standing
        ? $(standing)
        : this.own($('<span>').addClass(classes).append(createIcon(icon)).insertAfter(after));
    };
    this.svg = sign('trigger', 'folder', fileInput);
    this.svgClose = sign('trigger-close', 'close', this.svg).attr('tabindex', -1);
  }

  override handleEvents(): void {
    const { fileInput, textInput } = this;
    const browse = (): void => fileInput[0]?.click();
    const clear = (): void => void (fileInput.is(':disabled') || this.clearUploadFile());
    const actions: Readonly<Record<string, () => void>> = { Enter: browse, ' ': browse, Backspace: clear };
    this.listen(textInput, 'keydown', (event) => {
      const action = actions[event.key ?? KEYS_BY_CODE[event.which]];
      action?.();
      return !action;
    });
    // A label around the input would pass these clicks on to it, and open the chooser once more.
    this.listen(this.svg.add(this.svgClose).add(textInput), 'click', (event) => {
      event.preventDefault();
      if (this.svgClose.is(event.currentTarget)) clear();
      else browse();
    });
    this.whenLocked(fileInput, () => this.drawState());
    this.listen(fileInput, 'change', () => {
      const file = fileInput[0]?.files?.[0];
      if (file) this.showName(file.name);
      else if (!this.clearing) this.clearUploadFile();
    });
    // Only the file input can take a dropped file, so it comes to the top while one is dragged.
    this.listen(textInput, 'dragenter', () => this.setStyle(fileInput, { 'z-index': '1' }));
    this.listen(fileInput, 'dragleave dragend drop', () => {
      this.after(1, () => this.setStyle(fileInput, { 'z-index': '-1' }));
    });
  }

  clearUploadFile(): void {
    this.clearing = true;
    this.fileInput.val('');
    this.showName('');
    raise(this.fileInput, 'change');
    this.clearing = false;
  }
  private showName(name: string): void {
    this.fileName = name;
    this.drawName();
    raise(this.textInput, 'change');
  }
  private drawName(): void {
    this.textInput.val(this.fileName ?? '');
    this.svgClose.toggleClass('is-visible', Boolean(this.fileName));
  }

  enable(): void {
    this.fileInput.prop({ disabled: false, readOnly: false });
    this.drawState();
  }
  disable(): void {
    this.fileInput.prop({ disabled: true, readOnly: false });
    this.drawState();
  }
  readonly(): void {
    this.fileInput.prop({ readOnly: true });
    this.drawState();
  }
  /** A file input has no read-only state, so it is disabled while its name can still be reached. */
  private drawState(): void {
    const isReadonly = this.fileInput.is('[readonly]');
    lockReadonly(this.fileInput, isReadonly);
    this.textInput
      .prop('disabled', !isReadonly && this.fileInput.is(':disabled'))
      .toggleClass('fileupload-background-transparent', !isReadonly);
  }
}
