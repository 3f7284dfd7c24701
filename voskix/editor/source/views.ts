// Switches between the visual view and the source view.

import { askOnce, unlessRefused } from '../../core/answers';
import { getCleanedHtml } from '../cleaning/cleanHtml';
import type { Editor } from '../Editor';
import { copyToSource, flushSync } from '../sync';
import { buttonOf } from '../toolbar/buttons';
import { remember } from '../undo';
import { breakLines } from './formatHtml';
import { takeSource } from './sourceView';

/** The class that each type of a numbered list gives the editor, and the one that it takes away. */
const LIST_CLASSES = new Map([
  ['a', ['type-l-alpha', 'type-u-alpha']],
  ['A', ['type-u-alpha', 'type-l-alpha']],
  ['i', ['type-l-roman', 'type-u-roman']],
  ['I', ['type-u-roman', 'type-l-roman']],
]);

/**
 * The letter's case decides: "a" puts type-l-alpha on and takes type-u-alpha off, "A" does the
 * reverse. With several lists, the first one's type counts.
 */
export function orderedListTypeStyling(this: Editor): void {
  const [on, off] = LIST_CLASSES.get(this.getCurrentElement().find('ol').attr('type') ?? '') ?? [];
  this.setClass(this.element, on);
  this.setClass(this.element, off, false);
}

/** Leaves the present view unless the handlers of an event refuse. `go` gets the text that they gave, if they gave one. */
function leaveView(editor: Editor, event: string, text: string, go: (replacement?: string) => void): void {
  const wasSource = editor.sourceViewActive();
  const leave = (answer: unknown): void => {
    // An answer may come after the view has changed by another way; the switch is then dropped.
    // True or an empty answer means no replacement text.
    if (editor.sourceViewActive() === wasSource) go(answer && answer !== true ? String(answer) : undefined);
  };
  askOnce(editor, { step: event, ask: () => editor.ask(event, text) }, (answer) =>
    unlessRefused(answer, leave),
  );
}

function focusButton(editor: Editor, action: string): void {
  const button = buttonOf(editor, action);
  if (!editor.isBtnOverflowedItem(button)) button[0]?.focus();
}

function showSource(editor: Editor, given: string, isOwn: boolean): void {
  const { element, sourceView, textarea, settings } = editor;
  if (!sourceView || !textarea) return;
  // Only the way in from the visual view saves the nodes. A forced call while the source is
  // already shown must keep the earlier ones, which showVisual compares with and can put back.
  if (!editor.sourceViewActive()) editor.visualContent = element.contents().get();
  const text = settings.useSourceFormatter ? editor.formatHtml(given) : given;
  editor.setClass(element, 'source-view-active hidden');
  sourceView.removeClass('hidden');
  editor.switchToolbars();
  textarea.val(text)[0]?.focus();
  // Read back from the text area, which may normalize line ends, so that takeSource finds no
  // difference until something is typed. A handler's text leaves this undefined and so counts as a
  // change.
  editor.takenSource = isOwn ? String(textarea.val()) : undefined;
  editor.adjustSourceLineNumbers();
  // Taking the old listener off first keeps a repeated forced call from adding a second one.
  editor.off('.editor-firechange');
  editor.listen(textarea, 'input.editor-firechange', () => takeSource(editor));
  editor.ask('aftersourcemode', textarea.val());
  focusButton(editor, 'visual');
}

export function showVisual(editor: Editor, text: string): void {
  const { element } = editor;
  // Taken before anything is replaced. Equal text is not enough: typing a letter and deleting it
  // restores the text, but takeSource has built new nodes by then, so the first node differs.
  const [html, nodes, own] = [element.html(), element.contents().get(), editor.visualContent];
  // Where nothing was typed, the content still stands as it was.
  const isUntouched = text === editor.takenSource && nodes.length === own.length && nodes[0] === own[0];
  if (!isUntouched) {
    for (const root of element) root.innerHTML = getCleanedHtml(text, false);
    // These are the original nodes, not copies, so putting them back also restores what markup
    // alone would lose, such as their identity.
    remember(editor, 0, () => element[0]?.replaceChildren(...own));
  }
  editor.setClass(element, 'source-view-active hidden', false);
  editor.sourceView?.addClass('hidden').removeClass('is-focused');
  editor.off('.editor-firechange');
  copyToSource(editor);
  // Typing has already raised its own change through takeSource; this one tells only of a
  // difference made by the switch itself.
  if (element.html() !== html) editor.raise('change');
  element[0]?.focus();
  editor.switchToolbars();
  editor.orderedListTypeStyling();
  editor.after(0, () => {
    editor.ask('afterpreviewmode', element.html());
    focusButton(editor, 'source');
  });
}

/** Switches to the other view; when forced, to the source view. */
export function toggleSource(this: Editor, isForced = false): void {
  const { element, textarea } = this;
  if (!textarea || this.isPreview) return;
  flushSync(this);
  // A function, so that the text is read again when the switch happens, and what was typed while
  // an answer was pending is kept.
  const typed = (): string => String(textarea.val());
  if (this.sourceViewActive() && !isForced)
    leaveView(this, 'beforepreviewmode', typed(), (text) => showVisual(this, text ?? typed()));
  else
    leaveView(this, 'beforesourcemode', element.html(), (text) => {
      // When forced in the source view, the typed text stays as it is; only markup from the
      // element is broken into lines.
      const own = this.sourceViewActive() ? typed() : breakLines(element.html());
      showSource(this, text ?? own, text === undefined);
    });
}
