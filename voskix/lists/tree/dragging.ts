// Moves nodes by dragging: before or after another node, or into it.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Drag, type DragPosition } from '../../motion/drag/Drag';
import type { OldData } from './adding';
import { type DropDirection, dropDirection } from './dropDirection';
import { setTreeIcon, treeIconOf } from './icons';
import { groupOf, isOpen, itemHas, linksUnder, renumber } from './nodes';
import { isOnFolderIcon } from './selection';
import type { Tree } from './Tree';

/**
 * What one drag knows. The start fields are set once at dragstart, the over fields are replaced at
 * each move, and a completed drop clears the whole from the tree.
 */
export interface TreeSortState {
  startIndex: number;
  startNode: JQuery;
  startIcon: string;
  startUl: JQuery;
  startLi: JQuery;
  startFolderNode: JQuery;
  startWidth: number;
  overNode: JQuery | null;
  overIndex: number | null;
  overDirection: DropDirection | null;
}

const NO_TARGET = { overNode: null, overIndex: null, overDirection: null };
const WAIT_MS = 10;
/** How far outside the tree a drag may go. */
const MARGIN = 20;
const SLACK = 2;

const draggableLinks = (tree: Tree): HTMLElement[] =>
  linksUnder(tree.element[0]).filter((link) => link.matches(tree.linkSelector));

export function createSortable(this: Tree): void {
  if (!this.settings.sortable) return;
  this.targetArrow = this.element.prev('.tree-drag-target-arrow');
  // Since this runs again after each load of data, an arrow that already stands before the tree is
  // used again.
  if (!this.targetArrow.length)
    this.targetArrow = $('<div class="tree-drag-target-arrow">').insertBefore(this.element);
  const isCurrent = this.ticket('sortable');
  const attach = (): void => {
    if (!isCurrent()) return;
    // Links that are still being drawn would be missed, so this tries again every 10 ms until
    // loading ends. A link that has its drag is passed over, which makes repeated calls harmless
    // to it.
    if (this.loading) this.after(WAIT_MS, attach);
    else
      for (const link of draggableLinks(this))
        if (!controlOf(link, 'drag')) new Drag(link, { clone: true, clonePosIsFixed: true });
  };
  this.after(WAIT_MS, attach);
}

export function endSorting(tree: Tree): void {
  if (!tree.targetArrow.length) return;
  for (const link of linksUnder(tree.element[0])) controlOf(link, 'drag')?.destroy();
  tree.targetArrow.remove();
  // The empty set tells a second call that there is nothing left to end.
  tree.targetArrow = $();
}

export function bindDragging(tree: Tree): void {
  let [mayDrag, isDragging] = [false, false];
  const note = (event: JQuery.TriggeredEvent): void => {
    // A press with another button than the main one, or on the folder icon, is noted here so that
    // the dragstart after it is refused.
    mayDrag = !event.button && !isOnFolderIcon(event.currentTarget, event);
  };
  tree.on('pointerdown mousedown', tree.linkSelector, (event) => {
    note(event);
    if (event.type === 'mousedown') event.preventDefault();
  });
  // A finger that turns out to scroll ends the drag, and must not drop the node where it happens to be.
  const cancel = (): void => void Object.assign(tree.sortable ?? {}, NO_TARGET);
  // Listening in the capture phase hears the event even if an element below stops it. The removal
  // needs the same flag to find this listener.
  addEventListener('pointercancel', cancel, true);
  tree.undo(() => removeEventListener('pointercancel', cancel, true));

  tree.on('dragstart', (event, _position: unknown, clone?: JQuery) => {
    const link = $(event.target);
    isDragging = mayDrag && !!clone && link.is(tree.linkSelector);
    if (isDragging && clone) start(tree, link, clone);
    else
      link
        .removeClass('is-dragging')
        .parent()
        .find(clone ?? $())
        .remove();
    event.preventDefault();
    event.stopImmediatePropagation();
  });
  tree.on('drag', (_event, { left, top }: DragPosition, clone: JQuery) => {
    // The place goes over in page coordinates, and setDragOver takes the scrolling off again: a
    // top of 100 with scrollY 300 is passed as 400 and measured as 100.
    if (isDragging) tree.setDragOver(clone, { left: left + scrollX, top: top + scrollY });
  });
  tree.on('dragend', (event, _position: unknown, clone?: JQuery) => {
    clone?.remove();
    hideTarget(tree);
    if (isDragging) drop(tree, event);
    isDragging = false;
  });
}

function start(tree: Tree, link: JQuery, clone: JQuery): void {
  clone
    .addClass('is-dragging-clone')
    .attr('aria-hidden', 'true')
    .children('.tree-checkbox, .tree-badge')
    .remove();
  // For a top-level node this list is the tree itself. `not` then drops it, startFolderNode is
  // empty, and the drop has no folder to turn back into a file.
  const startUl = link.parent().parent();
  tree.sortable = {
    startIndex: $(draggableLinks(tree)).index(link),
    startNode: link,
    startIcon: treeIconOf(link).getIconName() ?? '',
    startUl,
    startLi: link.parent(),
    startFolderNode: startUl.not(tree.element).prev('a'),
    startWidth: link.outerWidth() ?? 0,
    ...NO_TARGET,
  };
  tree.ask('sortstart', tree.sortable);
}

function hideTarget(tree: Tree): void {
  tree.targetArrow.removeAttr('style');
  tree.element.find('.is-over').removeClass('is-over');
}

/** The node that a copy is over, at a place in the window. */
function targetAt(tree: Tree, state: TreeSortState, left: number, top: number): Partial<TreeSortState> {
  const { startIndex, startLi, startUl, startWidth: width } = state;
  const area = tree.element[0]?.getBoundingClientRect() ?? new DOMRect();
  // The copy is placed by its left edge, so its width is added to the margin on that side: with
  // the tree at 200 and a copy 150 wide, a left above 30 still counts.
  const isInside =
    top > area.top - MARGIN &&
    top < area.bottom + MARGIN &&
    left > area.left - MARGIN - width &&
    left < area.right + MARGIN;
  const links = isInside ? draggableLinks(tree) : [];
  // The slack makes neighbouring rows overlap, and the lower one wins: with rows at 0 to 24 and 24
  // to 48, a top of 23 fits both and gives the second. Links in closed folders have no height and
  // are left out.
  const overIndex = links.findLastIndex((link) => {
    const box = link.getBoundingClientRect();
    return box.height > 0 && top > box.top - SLACK && top < box.bottom + SLACK;
  });
  const link = links[overIndex];
  // A node cannot land on itself or on a node inside it, as its item would have to be put into
  // itself.
  if (!link || startLi.has(link).length) return NO_TARGET;
  const isSibling = startUl.is(link.parentElement?.parentElement ?? []);
  const overDirection = dropDirection({ left, top, width }, link.getBoundingClientRect(), {
    isRightAfter: isSibling && overIndex === startIndex + 1,
    isRightBefore: isSibling && overIndex === startIndex - 1,
  });
  return overDirection ? { overNode: $(link), overIndex, overDirection } : NO_TARGET;
}

/** Decides and shows where the node would land, for its copy at a place in the page. */
export function setDragOver(this: Tree, clone: JQuery, place: { left: number; top: number }): void {
  const state = this.sortable;
  if (!state) return;
  const { overNode, overDirection } = Object.assign(
    state,
    targetAt(this, state, place.left - scrollX, place.top - scrollY),
  );
  hideTarget(this);
  setTreeIcon(treeIconOf(clone), overDirection ? state.startIcon : 'icon-cancel');
  const box = overNode?.[0]?.getBoundingClientRect();
  if (overDirection === 'over') overNode?.addClass('is-over');
  else if (box) {
    const top = (overDirection === 'up' ? box.top : box.bottom) - 1.5;
    // The arrow has to be displayed before `offset`, which cannot place a hidden element.
    this.targetArrow
      .css({ display: 'block', width: box.width })
      .offset({ left: box.left + scrollX, top: top + scrollY });
  }
}

function drop(tree: Tree, event: JQuery.TriggeredEvent): void {
  const state = tree.sortable;
  const target = state?.overNode?.[0];
  // After a cancelled or refused place the direction is null, and the markup stays as it was.
  if (!state?.overDirection || !target) return;
  const { startLi, startUl, startFolderNode, overDirection } = state;
  // Going over a node puts the item last in its folder. Below an open folder it becomes the first
  // child instead, because that is the place right under the folder's row.
  if (overDirection === 'over') {
    // A file needs its list first, or groupOf would find nothing to append the item to.
    if (!itemHas(target, 'folder')) tree.convertFileToFolder(target);
    $(groupOf(target) ?? []).append(startLi);
    if (!isOpen(target)) tree.toggleNode(target, event);
  } else if (overDirection === 'up') $(target).parent().before(startLi);
  else if (isOpen(target)) $(groupOf(target) ?? []).prepend(startLi);
  else $(target).parent().after(startLi);

  const old: OldData | undefined = startFolderNode.data('oldData');
  // This is asked after the move, when the old list no longer counts the item. A folder emptied by
  // it turns back only if its oldData says that it was a file.
  if (!startUl.children('li').length && old?.type === 'file') tree.convertFolderToFile(startFolderNode);
  // The markup is final from here on. The dataset is read from it before the selection and counts
  // are renewed, so that a sortend handler finds them in step.
  renumber(tree, tree.element[0], true);
  tree.syncDataset();
  if (tree.isMultiselect) tree.initSelected();
  tree.updateAutoChildrenCount();
  tree.ask('sortend', state);
  tree.sortable = undefined;
}
