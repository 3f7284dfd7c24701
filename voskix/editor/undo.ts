// The browser can only take back what its own commands have done. A script's change therefore works on copies of the
// content, and Ctrl+Z puts the nodes back that were there before, on which the browser's older steps still fit.
import { command } from './commands/command';
import type { Editor } from './Editor';
import { withoutLooseText } from './looseText';
import { type Place, placeOf, returnTo } from './selection';

export interface Change {
  /** The markup that the change left behind. Only while that stands is it the last step. */
  after: string;
  takeBack(): void;
}

function replaceContent(editor: Editor, nodes: readonly Node[], place: Place | undefined): void {
  editor.element[0]?.replaceChildren(...nodes);
  returnTo(editor, place);
}

/** Remembers how the change that has just been made is taken back. */
export const remember = (editor: Editor, takeBack: () => void): void =>
  void editor.changes.push({ after: editor.element.html(), takeBack });

/** Runs a change that one Ctrl+Z takes back, with the commands in it. */
export function undoable(editor: Editor, change: () => void): void {
  const [before, place, earlier] = [editor.element.contents().get(), placeOf(editor), editor.changes.length];
  replaceContent(
    editor,
    before.map((node) => node.cloneNode(true)),
    place,
  );
  // A browser tells "input" of just those commands that it can take back.
  let commands = 0;
  const count = (): void => void commands++;
  editor.element[0]?.addEventListener('input', count);
  change();
  editor.element[0]?.removeEventListener('input', count);
  editor.changes.length = earlier;
  remember(editor, () => {
    for (let left = commands; left > 0; left--) command('undo');
    replaceContent(editor, before, place);
  });
}

/** Takes the last change back, unless something has been done since. */
function takeBack(editor: Editor): boolean {
  const change = editor.changes.at(-1);
  if (!change || !editor.isEditable()) return false;
  // Loose text may have got its paragraph since, which is no step.
  const html = editor.element.html();
  const settled = (markup: string): string => withoutLooseText(editor, markup);
  if (html !== change.after && settled(html) !== settled(change.after)) return false;
  editor.changes.pop();
  change.takeBack();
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
