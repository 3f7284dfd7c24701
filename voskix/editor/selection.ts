// The window's selection, as far as it lies in the editor. A selection elsewhere counts as none, so that no command
// reaches another editor or the rest of the page.
import { hasNoFocus } from '../core/focus';
import type { Editor } from './Editor';
import { EDITOR_PARENT_ELEMENTS } from './settings';

const elementAt = (node: Node | null | undefined): HTMLElement | undefined =>
  (node instanceof HTMLElement ? node : node?.parentElement) ?? undefined;

/** An element and its ancestors inside the editor, the innermost first. */
export function pathInside(editor: Editor, start: HTMLElement | undefined): HTMLElement[] {
  const [root] = editor.element;
  const path: HTMLElement[] = [];
  for (
    let each = start;
    each && each !== root && root?.contains(each);
    each = each.parentElement ?? undefined
  )
    path.push(each);
  return path;
}

export function getrange(this: Editor): Range | undefined {
  const selection = getSelection();
  const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined;
  return range && this.element[0]?.contains(range.commonAncestorContainer) ? range : undefined;
}
export function getSelectionStart(this: Editor): HTMLElement | undefined {
  return elementAt(this.getrange()?.startContainer);
}
/** The innermost element that holds all of the selection. */
export function getSelectionParentElement(this: Editor): HTMLElement | undefined {
  return elementAt(this.getrange()?.commonAncestorContainer);
}
/** The editable element, if the selection is in it. */
export function getSelectionElement(this: Editor): HTMLElement | undefined {
  return this.getrange() && this.element[0];
}
/** The block that a node stands in: its paragraph parent, or else its outermost element. */
export function getSelectionData(this: Editor, node: Node | null): { el?: HTMLElement; tagName?: string } {
  const path = pathInside(this, elementAt(node));
  const el = path.find((each) => EDITOR_PARENT_ELEMENTS.includes(each.localName)) ?? path.at(-1);
  return { el, tagName: el?.localName };
}
export function isListItemChild(this: Editor, element: HTMLElement): boolean {
  return pathInside(this, element.parentElement ?? undefined).some((each) => each.localName === 'li');
}

/** The element with a tag that holds the selection, or else the first one that the selection overlaps. */
export function findElementInSelection(this: Editor, tag: string, root?: Element): HTMLElement | undefined {
  const [range, parent] = [this.getrange(), this.getSelectionParentElement()];
  if (!range || !parent) return undefined;
  const around = parent.closest<HTMLElement>(tag);
  if (around && around !== root && (!root || root.contains(around))) return around;
  if (range.collapsed) return undefined;
  return [...parent.querySelectorAll<HTMLElement>(tag)].find((element) => {
    const contents = document.createRange();
    contents.selectNodeContents(element);
    const startsBeforeEnd = range.compareBoundaryPoints(Range.END_TO_START, contents) < 0;
    return startsBeforeEnd && range.compareBoundaryPoints(Range.START_TO_END, contents) > 0;
  });
}

export function saveSelection(this: Editor): Range[] {
  const range = this.getrange();
  return range ? [range.cloneRange()] : [];
}
export function restoreSelection(ranges: readonly Range[] | undefined): void {
  const [range] = ranges ?? [];
  if (range)
    getSelection()?.setBaseAndExtent(
      range.startContainer,
      range.startOffset,
      range.endContainer,
      range.endOffset,
    );
}

/** Focuses what is being edited, with a saved selection or the last one that the editor had. */
export function focusAt(editor: Editor, saved: readonly Range[] | undefined = editor.saveSelection()): void {
  const range = saved[0] ?? editor.selectionRange;
  editor.getCurrentElement()[0]?.focus();
  const isInside = range && editor.element[0]?.contains(range.commonAncestorContainer);
  if (!isInside || editor.sourceViewActive()) return;
  // Setting the same selection again would forget a format that was switched on for the next letter.
  const now = editor.getrange();
  const ends = [Range.START_TO_START, Range.END_TO_END];
  if (!now || ends.some((how) => now.compareBoundaryPoints(how, range))) restoreSelection([range]);
}

/** The ends of the selection, each as the way down to its node: it leads to the same place in a copy. */
export type Place = readonly (readonly number[])[];

export function placeOf(editor: Editor): Place | undefined {
  const selection = editor.getrange() && getSelection();
  const wayTo = (node: Node | null, offset: number): number[] => {
    const way = [offset];
    for (let each = node; each && each !== editor.element[0]; each = each.parentNode)
      way.unshift([...(each.parentNode?.childNodes ?? [])].indexOf(each as ChildNode));
    return way;
  };
  if (!selection) return undefined;
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection;
  return [wayTo(anchorNode, anchorOffset), wayTo(focusNode, focusOffset)];
}
export function returnTo(editor: Editor, place: Place | undefined): void {
  const [root] = editor.element;
  const [anchor, focus] = (place ?? []).map((way) => {
    const node = way.slice(0, -1).reduce<Node | undefined>((each, at) => each?.childNodes[at], root);
    return node && ([node, way.at(-1) ?? 0] as const);
  });
  if (anchor && focus) getSelection()?.setBaseAndExtent(...anchor, ...focus);
}

/** Moves nodes about and leaves the selection in its text. A range alone collapses when its text is moved. */
export function keepingSelection(editor: Editor, move: () => void): void {
  const selection = editor.getrange() && getSelection();
  if (!selection) {
    move();
    return;
  }
  const marks: Text[] = [];
  // An end that stands in no text, as in an empty line, is marked by an empty one.
  const textAt = (node: Node | null, offset: number): readonly [Text, number] | undefined => {
    if (!node || node instanceof Text) return node ? [node, offset] : undefined;
    const mark = new Text();
    marks.push(mark);
    node.insertBefore(mark, node.childNodes[offset] ?? null);
    return [mark, 0];
  };
  const anchor = textAt(selection.anchorNode, selection.anchorOffset);
  const focus = selection.isCollapsed ? anchor : textAt(selection.focusNode, selection.focusOffset);
  move();
  const [start, end] = [anchor, focus].map(
    (place) => place?.[0].isConnected && ([place[0], Math.min(place[1], place[0].length)] as const),
  );
  // While the user leaves, nothing has the focus, and a selection would take it back.
  if (start && end && hasNoFocus()) {
    editor.selectionRange?.setStart(...start);
    editor.selectionRange?.setEnd(...end);
  } else if (start && end) selection.setBaseAndExtent(...start, ...end);
  for (const mark of marks) mark.remove();
}

/** Runs a change that puts the same text into other nodes, and leaves the selection where it was in that text. */
export function keepingPlaceInText(editor: Editor, change: () => void): void {
  const [root] = editor.element;
  const selection = editor.getrange() && getSelection();
  const { anchorNode, anchorOffset = 0, focusNode, focusOffset = 0 } = selection || {};
  const placeOfEnd = (node: Node, offset: number) => {
    const before = document.createRange();
    before.setStart(root ?? node, 0);
    before.setEnd(node, offset);
    return { length: before.toString().length, isAtStart: offset === 0 };
  };
  const isInText = anchorNode instanceof Text && focusNode instanceof Text;
  const ends = isInText ? [placeOfEnd(anchorNode, anchorOffset), placeOfEnd(focusNode, focusOffset)] : [];
  change();
  const [anchor, focus] = ends.map(({ length, isAtStart }) => {
    const texts = document.createTreeWalker(root ?? document, NodeFilter.SHOW_TEXT);
    let rest = length;
    for (let node = texts.nextNode(); node instanceof Text; node = texts.nextNode()) {
      if (isAtStart ? rest < node.length : rest <= node.length) return [node, rest] as const;
      rest -= node.length;
    }
    return undefined;
  });
  if (selection && anchor && focus) selection.setBaseAndExtent(...anchor, ...focus);
}

export function checkSelection(this: Editor): Editor {
  const [selection, holder] = [getSelection(), this.getSelectionElement()];
  if (selection && holder && !this.sourceViewActive()) this.checkSelectionElement(selection, holder);
  else this.hideToolbarActions();
  return this;
}
export function checkSelectionElement(this: Editor, selection: Selection, holder: HTMLElement): void {
  if (!this.element.is(holder)) return;
  this.selection = selection;
  [this.selectionRange] = this.saveSelection();
  this.checkActiveButtons();
}

/** Lets the buttons follow the selection, also where a finger drags its handles and no key or mouse tells of it. */
export function followSelection(editor: Editor): void {
  const check = editor.debounced(editor.settings.delay, () => void editor.checkSelection());
  editor.on('mouseup.editing', () => void editor.checkSelection());
  editor.listen(document, 'selectionchange.editing', () => {
    const [range] = editor.saveSelection();
    if (!range) return;
    editor.selectionRange = range;
    check();
  });
}
