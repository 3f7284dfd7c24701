// Pasting into the visual view. The source view's text area takes a paste by itself.
import { isSafeUrl } from '../core/addresses';
import { isPromise } from '../core/answers';
import { controlOf } from '../core/Control';
import { Environment } from '../core/Environment';
import { escapeHTML, htmlEntities } from '../core/escape';
import { keepingFocus } from '../core/focus';
import { getCleanedHtml } from './cleaning/cleanHtml';
import { keepReadable } from './cleaning/readable';
import { cleanContent } from './cleaning/tree';
import { command } from './commands/command';
import type { Editor } from './Editor';
import { keepLooks } from './looks';
import { returnEmptyLine, withoutLooseText } from './looseText';
import { focusAt, restoreSelection } from './selection';

/** The address of an image. A text may end like one: "See plan.png". */
const IMAGE_ADDRESS = /^(?:[a-z]+:|\.{0,2}\/)\S*\.(?:gif|jpe?g|tiff|png)$/i;

const clipboardOf = (event: JQuery.TriggeredEvent): DataTransfer | null | undefined =>
  (event as Partial<ClipboardEvent>).clipboardData ??
  (event.originalEvent as ClipboardEvent | undefined)?.clipboardData;

/** A paragraph for each line of a text, and an image for a line that names one. */
function paragraphsOf(text: string): string {
  const lineOf = (line: string, index: number): string => {
    const isImage =
      IMAGE_ADDRESS.test(line) && isSafeUrl(line) && (index > 0 || !Environment.browser.isFirefox());
    return isImage ? `<img src="${htmlEntities(line)}">` : line && `<p>${htmlEntities(line)}</p>`;
  };
  return text
    .split(/[\r\n]/)
    .map(lineOf)
    .join('');
}

/** Takes out the blanks around what was copied. Windows hands over a whole page, with its line breaks. */
function withoutMargins(html: string): string {
  const [start, end] = [html.indexOf('<!--StartFragment-->'), html.lastIndexOf('<!--EndFragment-->')];
  if (start < 0 || end < start) return html;
  // The tags stay: what was copied from a table is nothing without it.
  const tighten = (frame: string): string => frame.replace(/>\s+(?=<|$)/g, '>');
  return tighten(html.slice(0, start)) + html.slice(start, end) + tighten(html.slice(end));
}

/** Inserts safe markup. The document's command comes first, since only it can be undone. */
function insert(editor: Editor, html: string): void {
  const inert = Object.assign(document.createElement('template'), { innerHTML: html });
  keepLooks(editor, [...inert.content.childNodes]);
  returnEmptyLine(editor);
  if (document.queryCommandSupported?.('insertText'))
    command('insertHTML', editor.element.is(':empty') ? withoutLooseText(editor, html) : html);
  else editor.pasteHtmlAtCaret(html);
  editor.scheduleSync();
}

function pastePlainText(editor: Editor, event: JQuery.TriggeredEvent): false | undefined {
  const clipboard = clipboardOf(event);
  const text = clipboard?.getData('text/plain');
  if (event.isDefaultPrevented()) return undefined;
  if (text) {
    insert(editor, paragraphsOf(text));
    return false;
  }
  // Left to itself, the browser would insert the markup as it is.
  if (clipboard?.getData('text/html')) event.preventDefault();
  return undefined;
}

function pasteHtml(editor: Editor, event: JQuery.TriggeredEvent): false {
  const clipboard = clipboardOf(event);
  const text = clipboard?.getData('text/plain') ?? '';
  const inLines = /[\r\n]./s.test(text)
    ? text.split(/\r\n?|\n/).map((line) => line && `<p>${escapeHTML(line)}</p>`)
    : [escapeHTML(text)];
  const given = withoutMargins(clipboard?.getData('text/html') ?? '') || inLines.join('');
  const pastedData = keepReadable(getCleanedHtml(given), editor.element[0]);
  const wasCancelled = event.isDefaultPrevented();
  const finish = (inserts: boolean): void => {
    if (inserts && pastedData && !wasCancelled && editor.isEditable()) insert(editor, pastedData);
    editor.ask('afterpaste', { pastedData });
    editor.pastedData = null;
  };
  editor.pastedData = pastedData;
  const answer = editor.ask('beforepaste', { pastedData });
  if (!isPromise(answer)) {
    finish(true);
    return false;
  }
  // The handler may ask the user something, and the caret may be anywhere by then.
  const [{ id }, place] = [editor, editor.saveSelection()];
  const resume = (isAllowed: boolean) => (): void => {
    if (editor.id !== id) return;
    const inserts = isAllowed && !editor.sourceViewActive();
    // An editor that gets the focus back would begin at its start.
    const other = controlOf(document.activeElement, 'editor');
    const otherPlace = other === editor ? [] : other?.saveSelection();
    keepingFocus(() => {
      if (inserts) focusAt(editor, place);
      finish(inserts);
    });
    restoreSelection(otherPlace);
  };
  answer.then(resume(true), resume(false));
  return false;
}

export function bindPaste(this: Editor): Editor {
  const handler = (paste: typeof pastePlainText) => (event: JQuery.TriggeredEvent) =>
    this.sourceViewActive() || !this.isEditable() ? undefined : paste(this, event);
  this.pasteWrapper = handler(pastePlainText);
  this.pasteWrapperHtml = handler(pasteHtml);
  this.off('paste.editing');
  this.on('paste.editing', this.settings.pasteAsPlainText ? this.pasteWrapper : this.pasteWrapperHtml);
  this.onPasteTriggered();
  return this;
}

/** Inserts an image file whose paste into this editor has reached the document. Firefox does that by itself. */
export function onPasteTriggered(this: Editor): void {
  if (Environment.browser.isFirefox()) return;
  this.off('paste.files');
  this.listen(document, 'paste.editing.files', (event) => {
    const item = clipboardOf(event)?.items?.[0];
    const file = item?.type.startsWith('image') && item.getAsFile();
    if (!file || !this.element[0]?.contains(event.target) || !this.isEditable()) return;
    event.preventDefault();
    const [{ id }, place, reader] = [this, this.saveSelection(), new FileReader()];
    reader.onload = () => {
      if (this.id !== id || this.sourceViewActive()) return;
      focusAt(this, place);
      this.insertImage(String(reader.result));
    };
    reader.readAsDataURL(file);
  });
}

/** Puts markup in the place of the selection, and the caret after it. */
export function pasteHtmlAtCaret(this: Editor, html: string): void {
  const inert = Object.assign(document.createElement('template'), { innerHTML: cleanContent(html) });
  const [range, last] = [this.getrange(), inert.content.lastChild];
  if (!range) return;
  range.deleteContents();
  range.insertNode(inert.content);
  if (last) range.setStartAfter(last);
  range.collapse(true);
  this.restoreSelection([range]);
}
