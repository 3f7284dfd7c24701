// Text that stands in no block, as a page may bring it, or as what is left of a list.
import type { Editor } from './Editor';
import { keepingSelection } from './selection';
import { EDITOR_PARENT_ELEMENTS } from './settings';

const BLOCKS = [
  ...EDITOR_PARENT_ELEMENTS.filter((tag) => tag !== 'code'),
  'div, ul, ol, dl, table, hr, figure, section',
].join();
const TEXTS = 'b, strong, i, em, u, s, strike, font, span, a';

const isText = (node: Node): boolean =>
  Boolean(node.textContent?.trim()) &&
  (node instanceof Text || (node instanceof Element && node.matches(TEXTS)));

/** The runs of nodes that stand between the blocks and have loose text. A sentence with a bold word is one run. */
function looseRuns(root: Element): ChildNode[][] {
  const runs: ChildNode[][] = [[]];
  for (const node of root.childNodes)
    if (node instanceof Element && (node.matches(BLOCKS) || node.querySelector(BLOCKS))) runs.push([]);
    else runs.at(-1)?.push(node);
  return runs.filter((run) => run.some(isText));
}

/** The tag of a new paragraph. */
export const separatorOf = ({ settings }: Editor): string =>
  settings.paragraphSeparator === 'p' ? 'p' : 'div';

function wrap(root: Element, tag: string): void {
  for (const run of looseRuns(root)) {
    const paragraph = document.createElement(tag);
    run[0]?.before(paragraph);
    paragraph.append(...run);
  }
}

/** Puts loose text into paragraphs, also that of some cells. */
export function wrapLooseText(editor: Editor, cells: readonly Element[] = []): void {
  for (const root of [...editor.element, ...cells])
    if (looseRuns(root).length) keepingSelection(editor, () => wrap(root, separatorOf(editor)));
}

export function isEmptyLine(editor: Editor, html: string): boolean {
  const tag = separatorOf(editor);
  return ['<br>', `<${tag}><br></${tag}>`].includes(html.trim());
}
/** Empties an editor that only holds a line break. */
export function takeEmptyLine(editor: Editor): void {
  if (isEmptyLine(editor, editor.element.html())) editor.emptyLine = editor.element.contents().detach().get();
}

/** Puts back what stood in an editor without text: the browser's steps only fit on the same nodes. */
export function returnEmptyLine(editor: Editor): void {
  if (editor.element.is(':empty')) editor.element[0]?.append(...editor.emptyLine);
  editor.emptyLine = [];
}

/** Markup as it will be when its loose text stands in paragraphs. */
export function withoutLooseText(editor: Editor, html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  wrap(body, separatorOf(editor));
  return body.innerHTML;
}
