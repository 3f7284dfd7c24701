// The browser can only take back and repeat what its own commands have done. Around a script's change, Ctrl+Z and Ctrl+Y
// therefore put the same nodes back as they stood, on which the browser's other steps still fit.
import { command } from './commands/command';
import type { Editor } from './Editor';
import { isEmptyLine, withoutLooseText } from './looseText';
import { placeOf, returnTo } from './selection';

export interface Change {
  /** The markup that the change left behind. */
  after: string;
  /** What each input since has left behind, as a fingerprint. Only without any is the change the last step. */
  since: number[];
  /** How many steps of the browser's own are in the change. */
  steps: number;
  /** Is missing where the page has put other content there, beyond which nothing goes back. */
  takeBack?(): void;
}
export interface Undone {
  change: Change;
  /** The markup without the change. */
  before: string;
  /** How many steps of its own the browser has taken back since, and repeats before this one. */
  later: number;
  /** Is missing where the page has put other content there since. */
  repeat?(): void;
}

function writeAttributes(element: Element, { attributes }: Element): void {
  for (const { name } of [...element.attributes])
    if (!attributes.getNamedItem(name)) element.removeAttribute(name);
  for (const { name, value } of attributes)
    if (element.getAttribute(name) !== value) element.setAttribute(name, value);
}

/** Notes how the content stands now. The result puts the same nodes back just so, with the selection in them. */
export function contentOf(editor: Editor): () => void {
  const [root, place] = [editor.element[0], placeOf(editor)];
  const nodes: { node: Node; copy: Node; inner: Node[] }[] = [];
  const note = (holder: Node): Node[] =>
    [...holder.childNodes].map((node) => {
      nodes.push({ node, copy: node.cloneNode(), inner: note(node) });
      return node;
    });
  const outer = root ? note(root) : [];
  return () => {
    // One that has come to hold its own holder has to let it go first.
    for (const { node } of nodes) if (node instanceof Element) node.replaceChildren();
    for (const { node, copy, inner } of nodes)
      if (node instanceof Element) {
        writeAttributes(node, copy as Element);
        node.append(...inner);
      } else if (node.nodeValue !== copy.nodeValue) node.nodeValue = copy.nodeValue;
    root?.replaceChildren(...outer);
    returnTo(editor, place);
  };
}

/** Runs what is one change, whatever else is told and remembered meanwhile. Gives the number of the browser's steps in it. */
function asOne(editor: Editor, run: () => void): number {
  const { element, changes, undone } = editor;
  [editor.changes, editor.undone] = [[], []];
  let steps = 0;
  // A browser tells "input" of just those commands that it can take back.
  const count = (): void => void steps++;
  element[0]?.addEventListener('input', count);
  run();
  element[0]?.removeEventListener('input', count);
  Object.assign(editor, { changes, undone });
  return steps;
}

/** Remembers how the change that has just been made is taken back. */
export function remember(editor: Editor, steps: number, takeBack: () => void): void {
  editor.undone = [];
  editor.changes.push({ after: editor.element.html(), since: [], steps, takeBack });
}

const repeatCommand = (name: 'undo' | 'redo', times: number): void => {
  for (let left = times; left > 0; left--) command(name);
};

/** Begins anew with what the page has put there. The browser's steps outlive that, and would bring the last record's text. */
export function forgetSteps(editor: Editor): void {
  // Where the page only tells of what is being typed, the caret still stands in that.
  const caret = editor.getrange()?.startContainer;
  if (caret && caret !== editor.element[0]) return;
  const html = editor.element.html();
  const change = { after: html, since: [], steps: 0 };
  editor.changes = [change];
  editor.undone = [{ change, before: html, later: 0 }];
}

/** Runs a change that one Ctrl+Z takes back, with the commands in it. */
export function undoable(editor: Editor, change: () => void): void {
  const [returnToContent, place] = [contentOf(editor), placeOf(editor)];
  // It works on copies: a step that the browser keeps to itself would write into the old nodes when it is taken back.
  editor.element[0]?.replaceChildren(...editor.element.contents().clone());
  returnTo(editor, place);
  const steps = asOne(editor, change);
  remember(editor, steps, () => {
    repeatCommand('undo', steps);
    returnToContent();
  });
}

/** Whether the content is still as it was. What a pause does to loose text and an empty line is no step. */
function stands(editor: Editor, html: string): boolean {
  const settled = (markup: string): string =>
    isEmptyLine(editor, markup) ? '' : withoutLooseText(editor, markup);
  const now = editor.element.html();
  return now === html || settled(now) === settled(html);
}

/** Takes the last change back, unless something has been done since. */
function takeBack(editor: Editor): boolean {
  const change = editor.changes.at(-1);
  if (!change || change.since.length || !editor.isEditable() || !stands(editor, change.after)) return false;
  if (!change.takeBack) return true;
  editor.changes.pop();
  const returnToContent = contentOf(editor);
  asOne(editor, change.takeBack);
  const repeat = (): void => {
    // The browser's list must lose these steps. What they do to the content by now doesn't matter.
    repeatCommand('redo', change.steps);
    returnToContent();
  };
  editor.undone.push({ change, before: editor.element.html(), later: 0, repeat });
  editor.scheduleSync();
  return true;
}

/** Makes the change again that was taken back last. False where the browser has a step of its own to repeat first. */
function repeat(editor: Editor): boolean {
  const next = editor.undone.at(-1);
  if (!next || next.later || !editor.isEditable()) return false;
  // Over what the page has put there since, neither this change nor the browser's steps in it can be made.
  if (!next.repeat || !stands(editor, next.before)) return true;
  editor.undone.pop();
  asOne(editor, next.repeat);
  editor.changes.push(next.change);
  editor.scheduleSync();
  return true;
}

const fingerprintOf = (html: string): number => {
  let sum = 0;
  for (let at = 0; at < html.length; at++) sum = (sum * 31 + html.charCodeAt(at)) | 0;
  return sum;
};

/** Follows the browser's own steps. What is entered takes the place of all that was taken back. */
function followSteps(editor: Editor, inputType: string): void {
  const [change, next] = [editor.changes.at(-1), editor.undone.at(-1)];
  if (!/^history/.test(inputType)) editor.undone = [];
  else if (next) next.later += inputType === 'historyUndo' ? 1 : -1;
  if (!change) return;
  const { since, after } = change;
  const now = fingerprintOf(editor.element.html());
  if (inputType === 'historyUndo') {
    // One step of the browser's may hold several letters.
    do since.pop();
    while (since.length && since.at(-1) !== now);
  } else if (now !== (since.at(-1) ?? fingerprintOf(after))) since.push(now);
}

export function bindUndo(editor: Editor): void {
  editor.on('keydown.editing', (event) => {
    if (event.altKey || !(event.ctrlKey || event.metaKey)) return;
    const key = `${event.shiftKey ? 'Shift+' : ''}${event.key?.toLowerCase()}`;
    const isDone = key === 'z' ? takeBack(editor) : /^(?:y|Shift\+z)$/.test(key) && repeat(editor);
    if (isDone) event.preventDefault();
  });
  // The browser's menu has the same commands.
  editor.on('beforeinput.editing', ({ originalEvent }: JQuery.TriggeredEvent) => {
    const { inputType } = originalEvent as InputEvent;
    const isDone =
      inputType === 'historyUndo' ? takeBack(editor) : inputType === 'historyRedo' && repeat(editor);
    if (isDone) originalEvent?.preventDefault();
  });
  editor.on('input.editing', ({ originalEvent }: JQuery.TriggeredEvent) => {
    const { inputType } = (originalEvent ?? {}) as Partial<InputEvent>;
    if (inputType === undefined) forgetSteps(editor);
    else followSteps(editor, inputType);
  });
}
