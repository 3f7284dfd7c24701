// The looks of texts and pictures. A browser that joins two lines, or takes in what was dropped, writes down how the
// text looked in its old place, in styles that nobody asked for.
import { unwrap } from './cleaning/tree';
import { command } from './commands/command';
import type { Editor } from './Editor';
import { keepingSelection } from './selection';
import { contentOf, remember } from './undo';

const STYLED = 'span, img, font, a, b, strong, i, em, u, s, strike';

/** The texts and pictures in some nodes, each once. */
function styledIn(nodes: readonly Node[]): HTMLElement[] {
  const elements = nodes.filter((node) => node instanceof HTMLElement);
  const all = elements.flatMap((each) => [each, ...each.querySelectorAll<HTMLElement>(STYLED)]);
  return [...new Set(all)].filter((each) => each.matches(STYLED));
}

/** What an element looks like, piece by piece, each with the way to take it off. */
function looksOf(element: HTMLElement): Map<string, () => void> {
  const { style } = element;
  const looks = new Map(
    [...style].map((name) => [
      `${name}: ${style.getPropertyValue(name)}`,
      () => {
        style.removeProperty(name);
      },
    ]),
  );
  if (element.localName === 'img')
    for (const name of ['id', 'srcset'])
      looks.set(`${name}=${element.getAttribute(name)}`, () => void element.removeAttribute(name));
  return looks;
}

/** Takes looks as wanted, wherever a command puts them later. */
export function keepLooks(editor: Editor, nodes: readonly Node[]): void {
  for (const element of styledIn(nodes)) for (const look of looksOf(element).keys()) editor.looks.add(look);
}

/** Takes off what inserted elements look like, as far as nothing in the content has looked so before. */
function tidy(editor: Editor, inserted: readonly HTMLElement[]): void {
  for (const element of inserted) {
    for (const [look, takeOff] of looksOf(element)) if (!editor.looks.has(look)) takeOff();
    if (!element.getAttribute('style')) element.removeAttribute('style');
  }
  const bare = inserted.filter((element) => element.localName === 'span' && !element.attributes.length);
  if (!bare.length) return;
  const asInserted = contentOf(editor);
  keepingSelection(editor, () => bare.forEach(unwrap));
  remember(editor, 1, () => {
    // Without the spans, the browser would bring back the old text and leave the new one.
    asInserted();
    command('undo');
  });
}

/** Tidies what keys and commands insert. All that changes without an "input" is the page's, and stays as it is. */
export function watchInsertions(editor: Editor): void {
  const [root] = editor.element;
  if (!root) return;
  editor.insertions?.disconnect();
  keepLooks(editor, [root]);
  const changed = (records: readonly MutationRecord[]): Node[] =>
    records.flatMap(({ type, target, addedNodes }) => (type === 'attributes' ? [target] : [...addedNodes]));
  const insertions = new MutationObserver((records) => keepLooks(editor, changed(records)));
  insertions.observe(root, {
    childList: true,
    subtree: true,
    attributes: true,
    attributeFilter: ['style', 'id', 'srcset'],
  });
  editor.insertions = insertions;
  const tidyInserted = ({ target }: Event): void => {
    if (target !== root) return;
    const added = insertions.takeRecords().flatMap(({ addedNodes }) => [...addedNodes]);
    tidy(
      editor,
      styledIn(added).filter((element) => root.contains(element)),
    );
  };
  // On its way down: between two handlers, the observer would take the insertions for the page's.
  document.addEventListener('input', tidyInserted, true);
  editor.undo(() => document.removeEventListener('input', tidyInserted, true));
}
