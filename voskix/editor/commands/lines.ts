// Commands for blocks. A browser carries them out line by line: it leaves a new block in the paragraph around it, and
// doubles or moves lines that share a bold word or a link.
import type { Editor } from '../Editor';
import { wrapLooseText } from '../looseText';
import { keepingPlaceInText, keepingSelection } from '../selection';
import { undoable } from '../undo';
import { command } from './command';

const WITH_LINES = 'p, h1, h2, h3, h4, h5, h6, blockquote, pre, div';
const HOLDERS = `${WITH_LINES}, li, td, th`;
const WITHOUT_TEXT = 'img, hr, svg, video, audio';

const isEmpty = (content: ParentNode & Node, also = ''): boolean =>
  !content.textContent && !content.querySelector(WITHOUT_TEXT + also);

/** What stands behind a node in a block, which is the range's end. */
function restAfter(node: Element, block: Element): Range {
  let last = node;
  while (!last.nextSibling && last.parentElement && last.parentElement !== block) last = last.parentElement;
  const rest = document.createRange();
  rest.setStartAfter(last);
  rest.setEndAfter(block);
  return rest;
}

/** The line breaks of a block that part the selected lines from each other and from the rest. */
function breaksIn(block: Element, selected: Range): Element[] {
  const breaks = [...block.querySelectorAll('br')].filter(
    // The last one of a block only gives its line some height.
    (each) => each.closest(HOLDERS) === block && !isEmpty(restAfter(each, block).cloneContents(), ', br'),
  );
  const sides = breaks.map((each) => selected.comparePoint(each, 0));
  const end = sides.indexOf(1);
  return breaks.slice(Math.max(0, sides.lastIndexOf(-1)), end < 0 ? undefined : end + 1);
}

/** Puts all that stands behind a line break into a block of its own, which looks the same. */
function partAt(lineBreak: Element): void {
  const block = lineBreak.closest(WITH_LINES);
  if (!block) return;
  block.after(restAfter(lineBreak, block).extractContents());
  lineBreak.remove();
  if (isEmpty(block, ', br')) block.append(lineBreak);
}

/** Writes the line breaks of a text as elements, which hold outside a `pre` too. */
export function breakLines(holder: Element): void {
  const walker = document.createTreeWalker(holder, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const text = walker.currentNode as Text;
    const at = text.data.indexOf('\n');
    if (at < 0) continue;
    const rest = text.splitText(at);
    rest.deleteData(0, 1);
    rest.before(document.createElement('br'));
  }
}

/** Gives each selected line a block of its own. */
export function partLines(editor: Editor): void {
  const selected = (selector: string): Element[] => {
    const range = editor.getrange();
    return [...editor.element.find(selector)].filter((each) => range?.intersectsNode(each));
  };
  wrapLooseText(editor, selected('td:has(br), th:has(br)'));
  selected('pre').forEach(breakLines);
  keepingSelection(editor, () => {
    const range = editor.getrange();
    const breaks = range ? selected(WITH_LINES).flatMap((block) => breaksIn(block, range)) : [];
    breaks.forEach(partAt);
  });
}

/** Takes blocks out of paragraphs, and items out of items. Loaded again, they would not stand there any more. */
function freeBlocks(editor: Editor): void {
  const inner = `li > li, p :is(${WITH_LINES}, ul, ol, table)`;
  for (let [block] = editor.element.find(inner); block; [block] = editor.element.find(inner)) {
    const holder = block.parentElement?.closest(block.matches('li') ? 'li' : 'p');
    if (!holder) return;
    const rest = restAfter(block, holder).extractContents();
    holder.after(block, ...(isEmpty(rest) ? [] : [rest]));
    if (isEmpty(holder)) holder.remove();
  }
}

/** Runs commands for the blocks of the selected lines, as one step. */
export function changeBlocks(editor: Editor, run: () => void): void {
  undoable(editor, () => {
    partLines(editor);
    run();
    keepingSelection(editor, () => freeBlocks(editor));
  });
}

/** Makes the selected lines a list, or a list lines. The browser would leave the caret before the list. */
export const toggleList = (editor: Editor, action: string): void =>
  changeBlocks(editor, () => keepingPlaceInText(editor, () => command(action)));
