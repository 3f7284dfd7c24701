/*
 * Takes files from a drop or from the browse input to `handleFileUpload`, which checks counts,
 * types and sizes. A file that passes gets a row and a status, and goes to the `send` of the
 * settings or to `post`. The sender reports through the status, whose end takes the upload off
 * `totalFileList` and, on success, raises `totalCompleted`; both count towards `maxFiles`. `build`
 * has to run before `handleEvents`, which listens on the parts made there.
 */
import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { DOM } from '../../core/elements';
import '../../core/hidefocus/HideFocus';
import { createIcon } from '../../core/icons';
import type { Given } from '../../core/settings';
import { uniqueId } from '../../core/uniqueId';
import './FileUploadAdvanced.css';
import { extensionsOf, formatFileSize, post } from './files';
import { FILEUPLOADADVANCED_DEFAULTS, type FileUploadAdvancedSettings, textsOf } from './settings';
import { createStatus, removePart, showError, type UploadStatus } from './statusRow';

export { FILEUPLOADADVANCED_DEFAULTS, type FileUploadAdvancedSettings } from './settings';
export type { UploadStatus } from './statusRow';

const DROP_TEXT_TAGS = '<div><svg><use><label><span><input>';

/** A drop area that checks files, uploads them and shows a row for each. */
@control('fileuploadadvanced', FILEUPLOADADVANCED_DEFAULTS, { selector: '.fileupload-advanced' })
export class FileUploadAdvanced extends Control<FileUploadAdvancedSettings> {
  dropArea = $();
  texts = textsOf(this.settings);
  /** The number of finished uploads that are still listed. */
  totalCompleted = 0;
  /** The uploads that run. */
  totalFileList: UploadStatus[] = [];
  /** The index of the next upload. */
  counter = 0;

  /**
   * These functions take the control as their `this`, so they have to be called on it, not passed
   * around alone.
   */
  createStatus = createStatus;
  showError = showError;
  formatFileSize = formatFileSize;

  get isDisabled(): boolean {
    return this.settings.isDisabled || this.element.hasClass('is-disabled');
  }

  override build(): void {
    const { isStandalone, standaloneClass, showBrowseButton } = this.settings;
    this.texts = textsOf(this.settings);
    const wrapper = $('<div class="fileupload-wrapper">')
      .toggleClass(standaloneClass, isStandalone)
      .toggleClass('is-disabled', this.isDisabled)
      .appendTo(this.element);
    this.undo(() => void wrapper.destroy().remove());
    this.dropArea = $('<div class="container drop-area">').append(createIcon('upload')).appendTo(wrapper);

    const text = $('<span>');
    DOM.html(text, this.texts[showBrowseButton ? 'textDropAreaWithBrowse' : 'textDropArea'], DROP_TEXT_TAGS);
    this.dropArea.append(
      showBrowseButton
        ? $('<label class="fileupload-adv-browse-lbl">').append(text, this.browseInput())
        : text,
    );
    this.mark(this.dropArea);
    this.mark(this.dropArea.children('.icon'), 'icon');
    this.mark(this.dropArea.children('label'), 'label');
    // The next record has its own files, and room for all of them. What is still being sent goes on.
    this.restoreAtReset(undefined, () => {
      removePart(this, this.element.find('.completed, .container.error'));
      // Running uploads stay in `totalFileList` and still count: with a limit of 2 and one
      // running, one more file fits.
      this.totalCompleted = 0;
    });
  }
  private browseInput(): JQuery {
    const { allowedTypes, maxFilesInProcess } = this.settings;
    // "jpg | png" becomes ".jpg,.png" in `accept`. When all types are allowed the list is empty,
    // and null leaves the attribute out.
    return $('<input type="file" class="audible">')
      .attr({
        name: uniqueId(this.element, 'fileupload-adv-'),
        accept: extensionsOf(allowedTypes).join() || null,
      })
      .prop({ multiple: maxFilesInProcess > 1, disabled: this.isDisabled });
  }

  override handleEvents(): void {
    // Read once here, so the listeners keep this value even if the class "is-disabled" changes
    // later.
    const { dropArea, isDisabled } = this;
    this.listen(dropArea, 'dragenter', () => {
      this.ask('filesdragenter');
      dropArea.toggleClass('hover', !isDisabled);
      return false;
    });
    // Cancelling the event makes the area a drop target. It also stops the event before the
    // listener on the document, which would take "hover" off.
    this.listen(dropArea, 'dragover', () => false);
    this.listen(dropArea, 'drop', (event) => {
      // A drop on the input inside the area comes here too. Were it not cancelled, the input would
      // take the files as well, and its "change" would upload them again.
      event.preventDefault();
      if (isDisabled) return;
      const files = event.originalEvent?.dataTransfer?.files;
      this.ask('filesdroped', files);
      dropArea.removeClass('hover is-focus');
      this.handleFileUpload(files);
    });
    // The browser would open a file that misses the area, and leave the page. File inputs take theirs.
    this.listen(document, 'dragenter dragover drop', ({ type, target, originalEvent }) => {
      // A text may be dragged as on any page.
      if ((originalEvent as DragEvent).dataTransfer?.types?.includes('Files') === false) return true;
      // The area stops its own "dragover", so one that arrives here is outside it.
      if (type === 'dragover') dropArea.removeClass('hover');
      return $(target).is('input[type="file"]');
    });

    const input = dropArea.find<HTMLInputElement>('input[type="file"]');
    if (isDisabled || !input.length) return;
    this.listen(input.parent(), 'click', (event) => {
      // A label opens the chooser wherever it is clicked; here only the words marked "hyperlink"
      // may. The click that the label then passes on has the input as its target and must get
      // through.
      if (!$(event.target).closest('.hyperlink, input').length) event.preventDefault();
    });
    this.childControl(input, 'hideFocus');
    this.listen(input, 'hidefocusremove hidefocusadd', ({ type }) => {
      dropArea.toggleClass('is-focus', type === 'hidefocusremove');
    });
    this.listen(input, 'change', () => this.handleFileUpload(input[0]?.files));
  }

  /** Checks the files and starts their uploads. Too many are refused all together. */
  handleFileUpload(given?: ArrayLike<File> | null): void {
    const files = Array.from(given ?? []);
    // Without files, as with null, earlier errors stay.
    if (!files.length) return;
    const { maxFiles, maxFilesInProcess, maxFileSize } = this.settings;
    const { texts, totalCompleted, totalFileList } = this;
    this.dropArea.find('input').val(''); // else the same file could not be chosen again
    // Only errors about the count have their message in a span. Those about a file stay until they
    // are closed or the form is reset.
    removePart(this, this.element.find('.error:has(span.msg)'));

    // With `maxFiles` 2, one finished, one running and one new make 3, and nothing starts. The
    // limit of those in process looks only at uploads that ran before: at 2, with none running,
    // three new files all start.
    if (totalCompleted + totalFileList.length + files.length > maxFiles) this.showError(texts.errorMaxFiles);
    else if (totalFileList.length >= maxFilesInProcess) this.showError(texts.errorMaxFilesInProcess);
    else
      for (const file of files) {
        // Each file is judged alone, so a refused one does not hold up the rest. A size equal to
        // the limit passes.
        if (!this.isFileTypeAllowed(file.name)) this.showError(texts.errorAllowedTypes, file);
        else if (maxFileSize !== -1 && file.size > maxFileSize) this.showError(texts.errorMaxFileSize, file);
        else this.upload(file);
      }
  }
  private upload(file: File): void {
    const { fileName, send } = this.settings;
    this.ask('beforecreatestatus', file);
    const formData = new FormData();
    // "photos" and "photos[]" both give "photos[]".
    formData.append(`${fileName.replace('[]', '')}[]`, file);
    const status = this.createStatus(file);
    // The first action of a new row is its cancel button. When that goes away, `removePart` moves
    // the focus to the browse input.
    status.container.find('.action')[0]?.focus();
    // Has to come before the sending: a `send` may complete at once, and an upload listed only
    // after its end would count as running for good.
    this.totalFileList.push(status);
    this.ask('aftercreatestatus', file);
    if (send) send(formData, status);
    else this.sendFileToServer(formData, status);
  }
  isFileTypeAllowed(name: string): boolean {
    const extensions = extensionsOf(this.settings.allowedTypes);
    // The extensions are in small letters and begin with a point, so ".pdf" takes "a.PDF" but
    // neither "b.xpdf" nor "pdf".
    return !extensions.length || extensions.some((extension) => name.toLowerCase().endsWith(extension));
  }
  sendFileToServer(formData: FormData, status: UploadStatus): void {
    post(this.settings.url, formData, status);
  }

  /** Draws the drop area anew. The rows stay, since their uploads go on. */
  override updated(given?: Given<FileUploadAdvancedSettings>): this {
    // The rows stand in the wrapper, which is removed and built anew. `detach` keeps their
    // handlers, so the cancel buttons still work under the new drop area.
    const rows = this.dropArea.nextAll().detach();
    super.updated(given).dropArea.after(rows);
    return this;
  }
  /**
   * `counter` is not set back: an ending upload leaves the list by its index, and an old one must
   * not take a new one off.
   */
  unbind(): this {
    this.totalCompleted = 0;
    this.totalFileList = [];
    return this.teardown();
  }
}
