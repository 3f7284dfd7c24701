// Makes the selected text plain: no list, heading, quotation, link or look.
import { rename, unwrap } from '../cleaning/tree';
import type { Editor } from '../Editor';
import { keepingSelection, pathInside } from '../selection';
import { EDITOR_PARENT_ELEMENTS } from '../settings';
import { undoable } from '../undo';
import { command } from './command';
import { breakLines } from './lines';

const PARENTS = EDITOR_PARENT_ELEMENTS.filter((tag) => tag !== 'p').join();

const [LIST, BLOCK] = ['ul, ol', 'p, div, h1, h2, h3, h4, h5, h6, blockquote, pre, table'];

/** What a list or an item holds, in lines. Nested items follow the text under which they stand. */
function linesOf(holder: Element): Node[] {
  const nodes = [...holder.childNodes].filter((node) => !holder.matches(LIST) || node instanceof Element);
  const opensLine = (node?: Node): boolean =>
    node !== undefined && !(node instanceof Element && node.matches(`li, ${LIST}, ${BLOCK}`));
  return nodes.flatMap((node, at) => {
    if (!opensLine(node)) return node instanceof Element && !node.matches(BLOCK) ? linesOf(node) : [node];
    return opensLine(nodes[at + 1]) ? [node] : [node, document.createElement('br')];
  });
}

/** Puts what a list holds in its place, in lines of their own. */
function unlist(list: Element): void {
  const before = list.previousSibling;
  const endsLine =
    !before ||
    (before instanceof Element ? before.matches(`br, li, ${LIST}, ${BLOCK}`) : !before.textContent?.trim());
  list.replaceWith(...(endsLine ? [] : [document.createElement('br')]), ...linesOf(list));
}

/** Makes a block a paragraph. A paragraph holds no blocks or lists, so one that holds or stands in others just gives way. */
function toParagraph(block: Element): void {
  if (block.matches('pre')) breakLines(block);
  if (block.querySelector(`${LIST}, ${BLOCK}`) || block.parentElement?.closest('p')) unwrap(block);
  else rename(block, 'p');
}

export function clearFormatting(this: Editor): void {
  undoable(this, () => clear(this));
  this.scheduleSync();
}

function clear(editor: Editor): void {
  const [parent, range, root] = [editor.getSelectionParentElement(), editor.getrange(), editor.element[0]];
  if (!parent || !range || !root) return;
  const path = pathInside(editor, parent);
  const around = path[1] ?? root;
  const touched = (holder: Element, selector: string): Element[] => {
    const isOwn = parent !== root && parent.matches(selector);
    const inner = [...(isOwn ? parent : holder).querySelectorAll(selector)];
    return [...(isOwn ? [parent] : []), ...inner.filter((each) => range.intersectsNode(each))];
  };

  // All is looked up first, since the first change moves the selection.
  const aligned = path.find((each) => each.style.textAlign);
  const alignment = aligned?.style.textAlign ?? '';
  const ownList = parent.localName === 'li' && parent.parentElement;
  const lists = ownList ? [ownList] : touched(around, 'ul, ol');
  // The inner blocks come first, and decide whether the outer ones can be paragraphs.
  const blocks = [
    ...touched(parent, PARENTS).reverse(),
    ...path.slice(1).filter((each) => each.matches('blockquote, pre')),
  ];
  const links = touched(parent, 'a');

  keepingSelection(editor, () => {
    for (const list of lists) if (root.contains(list)) unlist(list);
    blocks.forEach(toParagraph);
    links.forEach(unwrap);
  });
  if (links.length) root.normalize();
  if (around !== root) for (const each of around.querySelectorAll('[align]')) each.removeAttribute('align');
  command('removeFormat');
  if (aligned && aligned !== parent) aligned.style.textAlign = alignment;
}
