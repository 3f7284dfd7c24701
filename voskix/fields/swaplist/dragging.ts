// Dragging: the browser's own for a mouse, and touches on an item's handle for a finger, which elsewhere scrolls.
import $ from 'jquery';
import { translate } from '../../locale/translate';
import { copyOver } from '../../motion/followPointer';
import { finishMove, takeItem } from './moving';
import type { SwapList } from './SwapList';

type Point = { readonly clientX: number; readonly clientY: number };
const DROPPABLE = '.listview ul:not(.is-not-droppable)';

const gripOf = ({ targets }: SwapList): string | undefined => targets.first().attr('data-swap-handle');
/**
 * The changed touches still hold the finger when it has just been lifted. A mouse event has none
 * and gives undefined, which is how the handlers tell the two apart.
 */
const touchOf = (event: JQuery.TriggeredEvent): Touch | undefined =>
  (event.originalEvent as Partial<TouchEvent> | undefined)?.changedTouches?.[0];
const transferOf = (event: JQuery.TriggeredEvent): DataTransfer | null | undefined =>
  (event.originalEvent as Partial<DragEvent> | undefined)?.dataTransfer;

/**
 * Runs again after each drawing, since new items have neither the attribute nor the class. The
 * order matters: the items come from the targets, and the handle is looked up in them.
 */
export function makeDraggable(this: SwapList): void {
  if (!this.isDragAndDropSupports()) return;
  this.targets = this.containers.find('.listview ul');
  this.items = this.targets.children('li:not(.is-disabled)');
  const grip = gripOf(this);
  // A handle counts only if some item really contains it; otherwise the whole item can be dragged
  // by mouse.
  this.handle = grip && !this.isTouch && this.targets.find(grip).length ? grip : null;
  this.clearDropeffects();
  this.setAttr(this.items, { draggable: true });
  this.setClass(this.handle ? this.items.find(this.handle) : this.items, 'draggable');
  // Listeners of "touchmove" are passive, so only the style keeps the page from scrolling under a drag.
  if (grip) this.setStyle(this.items.find(grip), { 'touch-action': 'none' });
}

/** Takes an item up, and gives the copy that shows it or, for several, their number. */
function begin(swap: SwapList, item: JQuery, isTouch: boolean): JQuery {
  const { settings, element } = swap;
  takeItem(swap, item);
  // Read only after takeItem, which resets the selections and puts a new array in place of the old
  // one.
  const { items } = swap.selections;
  const copy = copyOver(item, $('<ul id="sl-placeholder-container" aria-hidden="true">').appendTo(element));
  // The copy gets an id of its own, by which clearSelections finds and removes it, and leaves the
  // tab order.
  copy.attr({ id: 'sl-placeholder-touch', tabindex: null });
  if (items.length > 1 && settings.itemContentTempl) {
    const counter = settings.itemContentTempl.clone();
    counter.find(`.${settings.numOfSelectionsClass}`).text(items.length);
    // The translation goes in as a text node, so no markup in it is parsed. With three items the
    // copy shows 3 and then this text.
    counter
      .find(`.${settings.numOfSelectionsClass}-text`)
      .append(document.createTextNode(translate('ItemsSelected')));
    copy.find(`.${settings.itemContentClass}`).empty().append(counter.children());
  }
  for (const each of items) each.addClass(isTouch ? 'is-dragging-touch' : 'is-dragging');
  swap.setAttr(swap.targets.filter(DROPPABLE), { 'aria-dropeffect': 'move' });
  return copy;
}

/** Shows where the items would land in the list under the pointer, if there is one. */
function moveOver(swap: SwapList, under: Element | null, clientY: number): void {
  const { selections } = swap;
  // Outside the page's elements the argument is null, which no list contains, so the set is empty
  // and the move has no target.
  const list = swap.targets.filter(DROPPABLE).filter((_index, each) => each.contains(under));
  const others = list.children('li:not(#sl-placeholder, .hidden, .is-dragging, .is-dragging-touch)');
  // The first item whose middle lies below the pointer. With items 40 high at 100 and 140, a
  // pointer at 125 is past the middle at 120 but not the one at 160, so the items land before the
  // second; at 170 they go to the end.
  const related = others.get().find((each) => {
    const { top, height } = each.getBoundingClientRect();
    return clientY < top + height / 2;
  });
  swap.element.find('.over').removeClass('over');
  list.add(others.filter((_index, each) => each.contains(under))).addClass('over');
  selections.droptarget = list.length ? list.closest(swap.containers) : null;
  selections.related = related ? $(related) : null;
  selections.placeholder ??= $('<li id="sl-placeholder" role="presentation">');
  if (related) selections.placeholder.insertBefore(related);
  else list.append(selections.placeholder.detach());
}

function end(swap: SwapList, isCancelled: boolean): void {
  const { selections } = swap;
  selections.placeholder?.remove();
  // Without a target finishMove asks nothing and moves nothing; it only clears the state of the
  // move.
  if (isCancelled) selections.droptarget = null;
  swap.element.find('.is-dragging, .is-dragging-touch').removeClass('is-dragging is-dragging-touch');
  finishMove(swap, true);
  swap.clearDropeffects();
}

function followFinger(swap: SwapList, item: JQuery, point: Point): void {
  const { selections, offset } = swap;
  // The drag begins with the first movement, not with the touch, so a mere tap on the handle takes
  // nothing up. Once begin has set dragged, later movements only shift the copy.
  if (!selections.dragged) selections.placeholderTouch = begin(swap, item, true);
  selections.placeholderTouch?.css({
    left: point.clientX - (offset?.x ?? 0),
    top: point.clientY - (offset?.y ?? 0),
  });
  // Touch events keep going to the element where the finger came down, so the element now under it
  // has to be looked up by its position.
  moveOver(swap, document.elementFromPoint(point.clientX, point.clientY), point.clientY);
}

export function bindDragging(swap: SwapList): void {
  // This object may be kept for good, because clearSelections resets it in place instead of
  // replacing it.
  const { selections } = swap;
  const on = (events: string, selector: string, handler: (event: JQuery.TriggeredEvent) => unknown): void =>
    swap.on(events.replace(/\S+/g, '$&.drag'), selector, handler);
  const isOnGrip = ({ target }: JQuery.TriggeredEvent): boolean =>
    $(target).closest(gripOf(swap) ?? '').length > 0;
  /** The item on whose handle a finger lies. */
  let touched: JQuery | undefined;

  // The press is remembered here because dragstart names the dragged item as its target, not the
  // part of it that was pressed.
  on('mousedown touchstart mouseup touchend', '.listview li', (event) => {
    selections.isHandle = isOnGrip(event) && ['mousedown', 'touchstart'].includes(event.type);
  });
  on('selectstart', '.listview li[draggable="true"]', () => false);
  on('dragstart', '.is-not-droppable', () => false);

  on(swap.dragStart, swap.dragElements, (event) => {
    const item = swap.items.filter(event.currentTarget);
    const point = touchOf(event) ?? event;
    const { left = 0, top = 0 } = item[0]?.getBoundingClientRect() ?? {};
    if (!item.length || event.type === 'gesturestart') return;
    // The distance from the item's corner to the pointer keeps the copy from jumping. An item at
    // 20, 200 touched at 30, 210 gives 10, 10; with the finger at 130, 260 the copy stands at 120,
    // 250.
    swap.offset = { x: (point.clientX ?? 0) - left, y: (point.clientY ?? 0) - top };
    if (event.type === 'touchstart') touched = isOnGrip(event) ? item : undefined;
    else if (touched || (swap.handle && !selections.isHandle)) event.preventDefault();
    else {
      // The browser takes its picture of the copy at once.
      const copy = begin(swap, item, false);
      transferOf(event)?.setData('text/plain', copy.text());
      if (copy[0]) transferOf(event)?.setDragImage(copy[0], swap.offset.x, swap.offset.y);
      swap.after(0, () => copy.parent().remove());
    }
  });
  on(`${swap.dragEnterWhileDragging} ${swap.dragOverWhileDragging} drop`, DROPPABLE, (event) => {
    const point = touchOf(event);
    if (touched && point) followFinger(swap, touched, point);
    // A drag that did not begin in this swap list leaves dragged empty and keeps the browser's
    // default.
    if (point || !selections.dragged) return;
    if (event.type.startsWith('drag')) moveOver(swap, event.target, event.clientY ?? 0);
    // Cancelling the default of a dragover is what tells the browser that a drop is allowed here.
    event.preventDefault();
  });
  on(swap.dragEnd, DROPPABLE, (event) => {
    touched = undefined;
    // The browser reports the effect "none" when a drag was given up or ended where nothing
    // accepts it. A lifted finger has no such report and counts as a drop.
    if (selections.dragged)
      end(swap, event.type === 'touchcancel' || transferOf(event)?.dropEffect === 'none');
  });
}
