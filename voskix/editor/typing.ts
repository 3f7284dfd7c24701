// What the keys do in the visual view, beyond what the browser does.
import { unwrap } from './cleaning/tree';
import { command } from './commands/command';
import type { Editor } from './Editor';
import { keepingSelection } from './selection';

const [BACKSPACE, TAB, ENTER] = [8, 9, 13];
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
  this.on('keyup.editing', (event) => {
    const isEnter = isEnterDown && event.which === ENTER;
    if (event.which === ENTER) isEnterDown = false;
    const start = this.getSelectionStart();
    if (!start || !this.isEditable() || event.originalEvent?.isComposing) return;
    const isLoose = this.element.is(start) && !start.childElementCount && start.textContent;
    if (isLoose && !writesNothing(event)) command('formatBlock', 'p');
    if (isEnter && start.localName === 'blockquote') return;
    if (isEnter && start.localName !== 'li' && !this.isListItemChild(start)) {
      if (!event.shiftKey) command('formatBlock', 'p');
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
  for (let round = 0; round < MAX_DELETES && editor.element.html() !== '<br>'; round++) command('delete');
  editor.element.empty();
}

export function bindTab(this: Editor): Editor {
  this.on('keydown.editing', (event) => {
    if (!this.isEditable()) return;
    if (event.which === BACKSPACE && isAllSelected(this)) deleteAll(this);
    const tag = event.which === TAB && this.getSelectionStart()?.localName;
    if (tag !== 'pre' && tag !== 'li') return;
    event.preventDefault();
    if (tag === 'pre') command('insertHtml', '    ');
    else command(event.shiftKey ? 'outdent' : 'indent');
  });
  return this;
}

const addedElements = (records: readonly MutationRecord[]): Element[] =>
  records.flatMap((record) => [...record.addedNodes]).filter((node) => node instanceof Element);

function tidyImages(added: readonly Element[]): void {
  for (const image of added.filter((each) => each.localName === 'img'))
    for (const name of ['id', 'style', 'srcset']) image.removeAttribute(name);
}

/** Tidies what is inserted. When a browser joins two blocks, it keeps their looks in spans that nobody asked for. */
export function watchInsertions(editor: Editor): void {
  const [root] = editor.element;
  if (!root) return;
  editor.insertions?.disconnect();
  editor.insertions = new MutationObserver((records) => {
    const added = addedElements(records).filter((each) => root.contains(each));
    tidyImages(added);
    const spans = added.filter((each) => each.localName === 'span');
    if (spans.length) keepingSelection(editor, () => spans.forEach(unwrap));
  });
  editor.insertions.observe(root, { childList: true, subtree: true });
}

/** Spares the spans that were just inserted: they have been cleaned, and hold the styles that may stay. */
export function keepInsertedSpans(editor: Editor): void {
  tidyImages(addedElements(editor.insertions?.takeRecords() ?? []));
}
