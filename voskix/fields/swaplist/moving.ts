// A move: take the selected items, ask "beforeswap", place them, bring the datasets in step, tell "swapupdate".
import '../../core/highlight';
import type { ListView } from '../../lists/listview/ListView';
import type { ItemRecord } from '../listbuilder/entries';
import { holds } from './datasets';
import type { Container, SwapList } from './SwapList';

export interface Move {
  items: ItemRecord[];
  from: JQuery;
  to?: JQuery;
}
/** The state of the move that is under way. */
export interface Selections {
  items: JQuery[];
  itemsData: ItemRecord[];
  /** The copy that moves in place of each item that its list keeps. */
  copies: Map<JQuery, JQuery>;
  /** The containers from which and to which the items move. */
  owner: JQuery | null;
  droptarget: JQuery | null;
  /** The item before which they land; without it they go to the end. */
  related: JQuery | null;
  /** Whether the dragged item is one of the selected ones, which then all move. */
  isInSelection: boolean | null;
  isHandle: boolean | null;
  /** The line where the items will land; after a drop, the first of them. */
  placeholder: JQuery | null;
  /** The copy that follows a finger. */
  placeholderTouch: JQuery | null;
  dragged: JQuery | null;
  draggedIndex: number | null;
  move: Move | null;
}
export const noSelections = (): Selections => ({
  items: [],
  itemsData: [],
  copies: new Map(),
  owner: null,
  droptarget: null,
  related: null,
  isInSelection: null,
  isHandle: null,
  placeholder: null,
  placeholderTouch: null,
  dragged: null,
  draggedIndex: null,
  move: null,
});

export function clearSelections(this: SwapList): void {
  Object.assign(this.selections, noSelections());
  this.element.find('ul, li').removeClass('over is-dragging is-dragging-touch');
  this.element
    .find('#sl-placeholder-container, #sl-placeholder-touch, #sl-placeholder-touch2, #sl-placeholder')
    .remove();
}

export function setSelectionsItems(this: SwapList, container: Container): void {
  // What was selected before a search goes along.
  const selected = new Set<object | undefined>(this.listOf(container)?.selectedRecords);
  this.selections.itemsData.push(...this.getDataList(container).filter((record) => selected.has(record)));
}

export function moveElements(this: SwapList, source: Container, target?: Container | null): void {
  if (!target || !this.listOf(target)) return;
  takeSelected(this, source);
  this.selections.droptarget = this.resolve(target);
  finishMove(this);
}

/** Begins a move with the selected items of a list. */
function takeSelected(swap: SwapList, source: Container): void {
  swap.clearSelections();
  swap.selections.owner = swap.resolve(source);
  swap.setSelectionsItems(source);
  swap.selections.items = swap.selections.itemsData.map(({ node }) => node);
}

/** Begins a move with one item: together with the other selected ones if it is selected, else alone. */
export function takeItem(swap: SwapList, item: JQuery): void {
  const container = item.closest(swap.containers);
  const isInSelection = item.hasClass('is-selected');
  if (!isInSelection) {
    swap.unselectElements(swap.listOf(container));
    swap.listOf(container)?.select(item);
  }
  takeSelected(swap, container);
  Object.assign(swap.selections, { isInSelection, dragged: item, draggedIndex: item.index() });
}

/** Ends a move. With `takesFocus` the focus follows the items, as it does after a drop or a key. */
export function finishMove(swap: SwapList, takesFocus = false): void {
  const { selections } = swap;
  const { owner, droptarget, items, itemsData, related } = selections;
  const list = droptarget && swap.listOf(droptarget);
  if (owner && droptarget) swap.unselectElements(swap.listOf(owner));
  selections.move = { items: itemsData, from: swap.getContainer(itemsData) };
  if (
    !owner ||
    !list ||
    !items.length ||
    String(swap.ask('beforeswap', selections.move)).toLowerCase() === 'false'
  ) {
    swap.clearSelections();
    return;
  }

  const isReorder = owner.is(droptarget);
  const sourceKeeps = !isReorder && swap.isKeepInList(owner);
  const hasCopies = !isReorder && swap.hasCopies;
  const kept = hasCopies ? swap.getDataList(droptarget) : [];
  const arrived: JQuery[] = [];
  for (const item of items) {
    if (holds(kept, item)) {
      if (!sourceKeeps) item.remove();
      continue;
    }
    const moved = (sourceKeeps ? item.clone().removeAttr('id') : item).unhighlight();
    if (sourceKeeps) selections.copies.set(item, moved);
    if (related) related.before(moved);
    else list.element.find('ul').first().append(moved);
    arrived.push(moved);
  }
  selections.placeholder = (takesFocus && arrived[0]) || null;
  swap.afterUpdate(list);
}

export function afterUpdate(this: SwapList, list: ListView): void {
  const { owner, droptarget, placeholder, items, move } = this.selections;
  if (!owner || !droptarget) return;
  if (placeholder) list.focus(placeholder);
  const focused = list.rows.index(list.rows.filter(':focus'));
  this.unselectElements(list);
  this.syncDataset(owner, droptarget);
  for (const each of [owner, droptarget]) this.updateAttributes(each.find('.listview'));
  if (items.length && move) this.ask('swapupdate', Object.assign(move, { to: droptarget }));
  this.clearDropeffects();
  this.clearSelections();
  if (focused >= 0) list.focus(list.rows[focused]);
}
