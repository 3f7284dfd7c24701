// The browser can only take back what its own commands have done. A script's change therefore works on copies of the
// content, and Ctrl+Z puts the nodes back that were there before, on which the browser's older steps still fit.
import { command } from './commands/command';
import type { Editor } from './Editor';
import { type Place, placeOf, returnTo } from './selection';
import { keepInsertedSpans } from './typing';

export interface Change {
  before: readonly Node[];
  place: Place | undefined;
  /** The markup that the change left behind. Only while that stands is it the last step. */
  after: string;
  /** The change has ended with a command, which the browser has to take back first. */
  endsWithCommand: boolean;
}

function replaceContent(editor: Editor, nodes: readonly Node[], place: Place | undefined): void {
  editor.element[0]?.replaceChildren(...nodes);
  // These are no insertions that would have to be tidied.
  editor.insertions?.takeRecords();
  returnTo(editor, place);
}

/** Runs a change that one Ctrl+Z takes back. It says whether it has ended with a command that did something. */
export function undoable(editor: Editor, change: () => boolean): void {
  const [before, place] = [editor.element.contents().get(), placeOf(editor)];
  replaceContent(
    editor,
    before.map((node) => node.cloneNode(true)),
    place,
  );
  const endsWithCommand = change();
  // Spans that the change has moved are the content's own, and so is what a command leaves of one.
  keepInsertedSpans(editor);
  remember(editor, before, place, endsWithCommand);
}
/** Remembers the content that has just been replaced, and the selection in it. */
export function remember(
  editor: Editor,
  before: readonly Node[],
  place?: Place,
  endsWithCommand = false,
): void {
  editor.changes.push({ before, place, after: editor.element.html(), endsWithCommand });
}

/** Takes the last change back, unless something has been done since. */
function takeBack(editor: Editor): boolean {
  const change = editor.changes.at(-1);
  if (!change || editor.element.html() !== change.after || !editor.isEditable()) return false;
  editor.changes.pop();
  if (change.endsWithCommand) command('undo');
  replaceContent(editor, change.before, change.place);
  editor.scheduleSync();
  return true;
}

export function bindUndo(editor: Editor): void {
  editor.on('keydown.editing', (event) => {
    const isUndo = event.key === 'z' && (event.ctrlKey || event.metaKey) && !event.altKey;
    if (isUndo && takeBack(editor)) event.preventDefault();
  });
  // The browser's menu has the same command.
  editor.on('beforeinput.editing', ({ originalEvent }: JQuery.TriggeredEvent) => {
    const { inputType } = originalEvent as InputEvent;
    if (inputType === 'historyUndo' && takeBack(editor)) originalEvent?.preventDefault();
  });
}
