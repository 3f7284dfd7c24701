// The source view's text area follows the content, and "change" tells of it.
import $ from 'jquery';
import { cleanContent } from './cleaning/tree';
import type { Editor } from './Editor';
import { takeEmptyLine, wrapLooseText } from './looseText';
import { drawSourceView } from './source/sourceView';
import { writesNothing } from './typing';
import { forgetSteps } from './undo';

const QUIET_MS = 400;

/** Writes the content into the text area. Dirty tracking reads its text, a form its value. */
export function copyToSource(editor: Editor): void {
  const html = cleanContent(editor.element.html().trim());
  editor.textarea?.text(html).val(html);
}

/** Shows what the page has put into the editor, as from the next record. Typed source stands in the content already. */
function takeContent(editor: Editor): void {
  const { element, textarea } = editor;
  const { body } = document.implementation.createHTMLDocument();
  body.innerHTML = cleanContent(String(textarea?.val()));
  if (body.innerHTML === element.html()) return;
  const known = textarea?.val();
  copyToSource(editor);
  if (textarea?.val() !== known) forgetSteps(editor);
  editor.takenSource = String(textarea?.val());
  editor.visualContent = element.contents().get();
  if (editor.sourceViewActive()) editor.adjustSourceLineNumbers();
}

/** Empties an editor that only holds a line break, and puts loose text into paragraphs. */
export function resetEmptyEditor(this: Editor): void {
  takeEmptyLine(this);
  wrapLooseText(this);
  copyToSource(this);
}

/** Runs the sync that is waiting, if one is. */
export function flushSync(editor: Editor): void {
  if (!editor.cancelSync) return;
  editor.cancelSync();
  editor.cancelSync = undefined;
  // Moving text would break a word that a keyboard is composing, and the selection that a dialog has saved.
  const mustRest =
    editor.isComposing || Object.values(editor.modals ?? {}).some((dialog) => dialog.hasClass('is-visible'));
  if (!editor.sourceViewActive()) {
    if (mustRest) copyToSource(editor);
    else editor.resetEmptyEditor();
  }
  editor.raise('change');
}

/** Ends the wait for a pause when the user goes on to another field, or saves from within this one. */
function syncBeforeSaving(editor: Editor, container: JQuery): void {
  editor.listen(container, 'focusout', '.editor', ({ relatedTarget }) => {
    if (!container.has(relatedTarget as Element).length) flushSync(editor);
  });
  const flush = ({ target }: Event): void => {
    if (target instanceof Node && target.contains(editor.element[0] ?? null)) flushSync(editor);
  };
  // On its way down: the page's own handlers read the form.
  document.addEventListener('submit', flush, true);
  editor.undo(() => document.removeEventListener('submit', flush, true));
}

/** Syncs once the typing has paused. An editor outside a field has no sync. */
export function scheduleSync(this: Editor): void {
  if (!this.container?.length) return;
  this.cancelSync?.();
  this.cancelSync = this.after(QUIET_MS, () => flushSync(this));
}

export function initTextarea(this: Editor): JQuery | Editor {
  if (this.textarea) return this;
  const textarea = drawSourceView(this);
  copyToSource(this);
  this.listen(this.container ?? $(), 'input keyup', '.editor', (event) => {
    if (writesNothing(event)) return;
    this.scheduleSync();
    // What the page writes is whole: told later, the next record would count as modified.
    const { inputType } = (event.originalEvent ?? {}) as Partial<InputEvent>;
    if (event.type === 'input' && inputType === undefined) flushSync(this);
  });
  this.on('change', () => takeContent(this));
  syncBeforeSaving(this, this.container ?? $());
  this.on('compositionstart compositionend', ({ type }) => {
    this.isComposing = type === 'compositionstart';
  });
  this.listen(document.documentElement, 'themechanged', () => {
    this.setRowsHeight();
    if (this.sourceViewActive()) this.adjustSourceLineNumbers();
  });
  this.setupTextareaEvents();
  return textarea;
}
