// What the keys do in the visual view, beyond what the browser does.
import { command } from './commands/command';
import { changeBlocks } from './commands/lines';
import type { Editor } from './Editor';
import { returnEmptyLine, takeEmptyLine, wrapLooseText } from './looseText';
import { pathInside } from './selection';

const [BACKSPACE, TAB, ENTER, DELETE] = [8, 9, 13, 46];
const MAX_DELETES = 8;
const WITHOUT_TEXT = 'img, hr, svg, video, audio';

/** Whether a key leaves the text as it is, by its name. */
export const writesNothing = ({ key = '' }: { key?: string }): boolean =>
  /^(?:Arrow|Home|End|Page|Tab|Escape|Shift|Control|Alt|Meta)/.test(key);

export function bindParagraphCreation(this: Editor): Editor {
  // An Enter that pressed a toolbar's button comes up in the editor too, and must not undo what the button did.
  let isEnterDown = false;
  this.on('keydown.editing', (event) => {
    isEnterDown ||= event.which === ENTER;
  });
  this.on('beforeinput.editing', ({ originalEvent }: JQuery.TriggeredEvent) => {
    const { inputType, isComposing } = originalEvent as InputEvent;
    if (isComposing) return;
    // Left to itself, the browser would delete the line too, and bring it back beside a new one.
    if (/^delete/.test(inputType)) takeEmptyLine(this);
    else returnEmptyLine(this);
    if (/^history/.test(inputType)) return;
    // Loose text gets its paragraph first. Moved after a step, it would be lost when the browser takes that back.
    wrapLooseText(this);
    // So does the first letter: a paragraph that it got anew after Ctrl+Z would end what Ctrl+Y can make again. A command
    // doesn't make it, since Ctrl+Y could then bring it back, with its text, into the next record.
    if (inputType === 'insertText' && this.element.is(':empty')) this.element.append('<p><br></p>');
  });
  this.on('keyup.editing', (event) => {
    const isEnter = isEnterDown && event.which === ENTER;
    if (event.which === ENTER) isEnterDown = false;
    const start = this.getSelectionStart();
    if (!start || !this.isEditable() || event.originalEvent?.isComposing) return;
    const isLoose = this.element.is(start) && !start.childElementCount && start.textContent;
    if (isLoose && !writesNothing(event)) command('formatBlock', 'p');
    const hasBlock = (blocks: string): boolean =>
      pathInside(this, start).some((each) => each.matches(blocks));
    if (isEnter && !hasBlock('li, blockquote')) {
      // The browser has made a paragraph already, but goes on with a heading.
      if (!event.shiftKey && !hasBlock('p, pre')) changeBlocks(this, () => command('formatBlock', 'p'));
      if (start.localName === 'a') command('unlink');
    }
    this.bindSelection('');
  });
  return this;
}

/** Whether the selection holds all text, and all that has no text too. */
function isAllSelected(editor: Editor): boolean {
  const range = editor.getrange();
  if (!range || range.collapsed) return false;
  const selected = range.cloneContents();
  const letters = (text: string): string => text.replace(/\s/g, '');
  const hasAllText = letters(selected.textContent) === letters(editor.element.text());
  return (
    hasAllText && selected.querySelectorAll(WITHOUT_TEXT).length === editor.element.find(WITHOUT_TEXT).length
  );
}

/** Empties the editor by the document's command, since only what that removes comes back by undo. */
function deleteAll(editor: Editor): void {
  // The first command leaves the first block, and each further one takes a level of it away.
  for (let round = 0; round < MAX_DELETES && !editor.element.is(':empty'); round++) {
    command('delete');
    takeEmptyLine(editor);
  }
  editor.element.empty();
}

export function bindTab(this: Editor): Editor {
  this.on('keydown.editing', (event) => {
    if (!this.isEditable()) return;
    // Shift and Delete cut.
    const isDeleting = event.which === BACKSPACE || (event.which === DELETE && !event.shiftKey);
    if (isDeleting && isAllSelected(this)) deleteAll(this);
    const path = event.which === TAB ? pathInside(this, this.getSelectionStart()) : [];
    const block = path.find((each) => each.matches('pre, li'));
    if (!block) return;
    event.preventDefault();
    if (block.matches('pre')) command('insertHtml', '    ');
    else command(event.shiftKey ? 'outdent' : 'indent');
  });
  return this;
}
