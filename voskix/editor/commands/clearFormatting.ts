// Makes the selected text plain: no list, heading, quotation, link or look.
import { rename, unwrap } from '../cleaning/tree';
import type { Editor } from '../Editor';
import { keepingSelection, pathInside } from '../selection';
import { EDITOR_PARENT_ELEMENTS } from '../settings';
import { command } from './command';

const PARENTS = EDITOR_PARENT_ELEMENTS.filter((tag) => tag !== 'p').join();

/** Replaces a list by one line for each of its items. */
function flatten(list: Element): void {
  const items = [...list.querySelectorAll('li')];
  list.replaceWith(...items.flatMap((item) => [item.textContent, document.createElement('br')]));
}

/** Makes a block a paragraph. Paragraphs cannot be nested, so one that holds or stands in another just gives way. */
function toParagraph(block: Element): void {
  if (block.querySelector('p') || block.parentElement?.closest('p')) unwrap(block);
  else rename(block, 'p');
}

export function clearFormatting(this: Editor): void {
  const [parent, range, root] = [this.getSelectionParentElement(), this.getrange(), this.element[0]];
  if (!parent || !range || !root) return;
  const path = pathInside(this, parent);
  const around = path[1] ?? root;
  const touched = (holder: Element, selector: string): Element[] =>
    parent !== root && parent.matches(selector)
      ? [parent]
      : [...holder.querySelectorAll(selector)].filter((each) => range.intersectsNode(each));

  // All is looked up first, since the first change moves the selection.
  const aligned = path.find((each) => each.style.textAlign);
  const alignment = aligned?.style.textAlign ?? '';
  const ownList = parent.localName === 'li' && parent.parentElement;
  const lists = ownList ? [ownList] : touched(around, 'ul, ol');
  const blocks = [
    ...touched(parent, PARENTS),
    ...path.slice(1).filter((each) => each.matches('blockquote, pre')),
  ];
  const links = touched(parent, 'a');

  keepingSelection(this, () => {
    for (const list of lists) if (root.contains(list)) flatten(list);
    blocks.forEach(toParagraph);
    links.forEach(unwrap);
  });
  if (links.length) root.normalize();
  if (around !== root) for (const each of around.querySelectorAll('[align]')) each.removeAttribute('align');
  command('removeFormat');
  if (aligned && aligned !== parent) aligned.style.textAlign = alignment;
  this.scheduleSync();
}
