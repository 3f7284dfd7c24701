import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { FIELDS } from '../../core/focus';
import './Arrange.css';
import { copyOver, followPointer } from '../followPointer';

export interface ArrangeSettings {
  /** The items inside the element; without it, its children. */
  itemsSelector: string | null;
  /** Markup of the element that shows where the item will land. */
  placeholder: string | null;
  placeholderCssClass: string;
  /** The part of an item that must be pressed; without it, the whole item. */
  handle: string | null;
  /** Whether the indexes count only what can be arranged. */
  isVisualItems: boolean;
  useItemDimensions: boolean | 'true';
}
export const ARRANGE_DEFAULTS: ArrangeSettings = {
  itemsSelector: null,
  placeholder: null,
  placeholderCssClass: 'arrange-placeholder',
  handle: null,
  isVisualItems: false,
  useItemDimensions: false,
};

/** The record that the listeners get: the item, from where, over what, to where. */
export interface ArrangeStatus {
  start?: JQuery;
  startIndex?: number;
  over?: JQuery;
  overIndex?: number;
  end?: JQuery;
  endIndex?: number;
}

const EXCLUDED = '[data-arrange-exclude="true"]';
const TAB_STOPS = 'a[href], button, [tabindex]';
/** How long a finger rests on an item without a handle before it drags it. A finger that moves on scrolls. */
const HOLD_MS = 300;

/** The keys and presses that a control has answered. Connected lists hear them together. */
const answered = new WeakSet<object>();

type PagePoint = { readonly pageX: number; readonly pageY: number };

/** Lets the user put the items of a list into another order, by dragging them or with Alt and an arrow key. */
@control('arrange', ARRANGE_DEFAULTS)
export class Arrange extends Control<ArrangeSettings> {
  readonly isTouch = Environment.features.touch;
  handle?: string;
  /** The selector of the other lists whose items join this one. */
  connectWith?: string;
  placeholders = $();
  dragging?: JQuery;
  /** The copy of the dragged item that follows the finger, or the mouse. */
  placeholderTouch?: JQuery;
  /** The point inside the dragged item at which it was taken. */
  offset = { x: 0, y: 0 };
  private status: ArrangeStatus = {};
  private stop?: () => void;

  /** The items that can be arranged, with those of connected lists. */
  get items(): JQuery {
    const { itemsSelector } = this.settings;
    const all = itemsSelector ? this.lists.find(itemsSelector) : this.lists.children();
    return all.not(EXCLUDED).not(this.placeholders.add(this.placeholderTouch ?? []));
  }
  private get lists(): JQuery {
    return this.element.add($(this.connectWith ?? ''));
  }
  /** The item that an element belongs to. */
  private itemOf(target: Element | null): JQuery {
    const { itemsSelector } = this.settings;
    const inside = $(target as HTMLElement).not(this.lists);
    const list = inside.closest(this.lists);
    if (!list.length) return $();
    const item = itemsSelector ? inside.closest(itemsSelector) : inside.parentsUntil(list).addBack().first();
    return item.not(EXCLUDED).not(this.placeholders);
  }

  /** Whether a key or press is this control's: not where only another one knows both lists, or has answered already. */
  private claims(event: JQuery.TriggeredEvent): boolean {
    const press = event.originalEvent ?? event;
    const isNamedOnly = !this.connectWith && this.element.data('connectWith') !== undefined;
    if (isNamedOnly || answered.has(press)) return false;
    answered.add(press);
    return true;
  }

  override build(): void {
    const { placeholder, placeholderCssClass, itemsSelector, handle } = this.settings;
    this.status = {};
    this.handle = handle ?? this.element.attr('data-arrange-handle');
    this.connectWith = this.element.attr('data-arrange-connectWith');
    const connected = $(this.connectWith ?? '').data('connectWith', this.connectWith ?? '');
    const kind = itemsSelector
      ? (this.items[0]?.localName ?? 'div')
      : this.element.is('ul, ol')
        ? 'li'
        : 'div';
    this.placeholders = $(placeholder ?? `<${kind}>`).addClass(placeholderCssClass);
    this.placeholders.toggleClass('draggable', !this.isTouch);
    const grips = this.handle ? this.items.find(this.handle) : this.items;
    const gripClasses = `draggable ${this.handle ? 'arrange-handle' : 'arrange-item'}`;
    grips.addClass(gripClasses);
    // The keys need the focus in the item: on a part of it, else on the item itself.
    const items = this.items.attr('aria-keyshortcuts', 'Alt+ArrowUp Alt+ArrowDown');
    const stops = items.not(TAB_STOPS).not(items.has(TAB_STOPS)).attr('tabindex', 0);
    this.undo(() => {
      connected.removeData('connectWith');
      grips.removeClass(gripClasses);
      items.removeAttr('aria-keyshortcuts');
      stops.removeAttr('tabindex');
      this.clearDrag();
    });
  }
  override handleEvents(): void {
    for (const list of this.lists) {
      this.listen(list, 'keydown', (event) => {
        const { rtl } = Environment;
        const ways = { ArrowUp: false, ArrowDown: true, ArrowLeft: rtl, ArrowRight: !rtl };
        const isLater = ways[event.key as keyof typeof ways];
        const target = event.target as HTMLElement;
        if (!event.altKey || isLater === undefined || target.matches(FIELDS) || !this.claims(event)) return;
        event.preventDefault();
        this.step(this.itemOf(target), isLater);
      });
      this.listen(list, 'pointerdown', (event) => {
        const item = this.itemOf(event.target as HTMLElement);
        const [element] = item;
        if (event.button !== 0 || !element || this.dragging) return;
        const isIn = (selector: string): boolean =>
          $(event.target as HTMLElement).closest(selector, element).length > 0;
        if (isIn(FIELDS) || (this.handle && !isIn(this.handle)) || !this.claims(event)) return;
        const press = event.originalEvent as PointerEvent;
        this.stop?.();
        this.stop = followPointer(press, {
          holdMs: press.pointerType === 'touch' && !this.handle ? HOLD_MS : 0,
          start: () => this.beginDrag(item, press),
          move: (_x, _y, point) => this.moveOver(point),
          end: () => this.endDrag(),
        });
      });
      // Only a listener that is there before the finger comes down, and is not passive, can hold the page still.
      const holdPage = (event: Event): void => {
        if (this.dragging && event.cancelable) event.preventDefault();
      };
      list.addEventListener('touchmove', holdPage, { passive: false });
      this.undo(() => list.removeEventListener('touchmove', holdPage));
    }
  }

  /** The position of an item in its list; with visual items, among those that can be arranged. */
  getVisualIndex(item: JQuery): number {
    const { isVisualItems } = this.settings;
    const others = item
      .parent()
      .children()
      .not(this.placeholderTouch ?? []);
    const counted = isVisualItems ? others.not(EXCLUDED) : others;
    return counted.not(item.is(this.placeholders) ? (this.dragging ?? []) : this.placeholders).index(item);
  }
  /** Moves a copy so that the finger of a touch or pointer event stays where it took the item. */
  dragTouchElement(event: PagePoint | { readonly changedTouches: ArrayLike<PagePoint> }, copy: JQuery): void {
    const point = ('changedTouches' in event && event.changedTouches?.[0]) || (event as PagePoint);
    copy.offset({ left: point.pageX - this.offset.x, top: point.pageY - this.offset.y });
  }
  /** The item whose rectangle holds a point of the page. */
  getElementByTouchInList(items: JQuery, pageX: number, pageY: number): JQuery | undefined {
    const [x, y] = [pageX - scrollX, pageY - scrollY];
    const found = items.get().findLast((item) => {
      const { left, right, top, bottom } = item.getBoundingClientRect();
      return x >= left && x < right && y >= top && y < bottom;
    });
    return found && $(found);
  }

  private mayMove(item: JQuery): boolean {
    Object.assign(this.status, { start: item, startIndex: this.getVisualIndex(item) });
    return String(this.ask('beforearrange', this.status)).toLowerCase() !== 'false';
  }
  private tellOver(item: HTMLElement): void {
    Object.assign(this.status, { over: $(item), overIndex: this.getVisualIndex(this.placeholders) });
    this.ask('draggingarrange', this.status);
  }
  private tellMoved(item: JQuery): void {
    Object.assign(this.status, { end: item, endIndex: this.getVisualIndex(item) });
    this.ask('arrangeupdate', this.status);
  }

  /** Moves an item one place on in its list, or back. */
  private step(item: JQuery, isLater: boolean): void {
    const neighbour = item[isLater ? 'nextAll' : 'prevAll']().filter(this.items).first();
    if (!neighbour.length || this.dragging || !this.mayMove(item)) return;
    const focused = document.activeElement as HTMLElement | null;
    neighbour[isLater ? 'after' : 'before'](item);
    focused?.focus(); // which moving it has taken away
    this.tellMoved(item);
  }

  private beginDrag(item: JQuery, press: PointerEvent): boolean {
    if (!this.mayMove(item)) return false;
    const { left = 0, top = 0 } = item.offset() ?? {};
    this.offset = { x: press.pageX - left, y: press.pageY - top };
    this.placeholderTouch = copyOver(item, item.parent()).addClass('arrange-copy');
    if (press.pointerType === 'touch')
      this.placeholderTouch.addClass('is-touch').attr('id', 'arrange-placeholder-touch');
    if (String(this.settings.useItemDimensions) === 'true')
      this.placeholders.css({ width: item.outerWidth() ?? '', height: item.outerHeight() ?? '' });
    this.dragging = item.addClass('arrange-dragging');
    item.after(this.placeholders).hide();
    this.element.addClass('has-arrange-placeholder');
    return true;
  }

  /** Moves the copy, and puts the placeholder before or after the item under the pointer, by the half that it is on. */
  private moveOver(point: PointerEvent): void {
    const { clientX: x, clientY: y, pageX, pageY } = point;
    if (this.placeholderTouch) this.dragTouchElement(point, this.placeholderTouch);
    // Only the list that is seen there counts: one that is scrolled aside may lie behind it, with its items.
    const seen = $(document.elementFromPoint?.(x, y) ?? []).closest(this.lists);
    const [list] = seen;
    const items = this.items.filter((_at, item) => !list || list.contains(item) || item.contains(list));
    const [over] = this.getElementByTouchInList(items, pageX, pageY) ?? [];
    const [placeholder] = this.placeholders;
    if (!placeholder) return;
    if (!over) {
      this.moveInto(seen, placeholder, y);
      return;
    }
    const box = over.getBoundingClientRect();
    const gap = placeholder.getBoundingClientRect();
    // Items below each other may overlap by a rounding error.
    const isInRow = gap.top < box.bottom - 1 && gap.bottom > box.top + 1;
    const isLater = isInRow ? x > box.left + box.width / 2 !== Environment.rtl : y > box.top + box.height / 2;
    const before = this.getVisualIndex(this.placeholders);
    const parent = placeholder.parentElement;
    over[isLater ? 'after' : 'before'](placeholder);
    const overIndex = this.getVisualIndex(this.placeholders);
    if (overIndex === before && parent === placeholder.parentElement) return;
    this.tellOver(over);
    // A row of tabs would run away under the pointer, or turn to those that it hides.
    if (isInRow) return;
    // The pointer can go on only where the next item is in sight.
    const ahead = this.placeholders[overIndex > before ? 'nextAll' : 'prevAll']();
    const [next = placeholder] = ahead.filter(this.items).not(this.dragging ?? []);
    next.scrollIntoView?.({ block: 'nearest', inline: 'nearest', behavior: 'smooth' });
  }

  /** Puts the placeholder where the pointer is in another list, between its items or on the room that they leave. */
  private moveInto(list: JQuery, placeholder: HTMLElement, y: number): void {
    // In its own list it would jump, as often as the pointer passes a gap.
    if (!list.length || list.has(placeholder).length) return;
    const items = this.items.not(this.dragging ?? []).filter((_index, item) => list.has(item).length > 0);
    const next = items.get().find((item) => item.getBoundingClientRect().top > y);
    const over = next ?? items.get(-1);
    if (over) $(over)[next ? 'before' : 'after'](placeholder);
    else list.prepend(placeholder);
    // The pointer may go on to that item, which has the placeholder beside it already.
    if (over) this.tellOver(over);
  }

  private endDrag(): void {
    const item = this.dragging;
    if (!item) return;
    // The page has drawn the list anew meanwhile, and has the item there already.
    if (!item[0]?.isConnected) {
      this.clearDrag();
      return;
    }
    const from = item.parent();
    this.placeholders.after(item);
    this.clearDrag();
    if (this.getVisualIndex(item) !== this.status.startIndex || !item.parent().is(from)) this.tellMoved(item);
  }
  /** Takes back all that shows a drag. */
  private clearDrag(): void {
    this.stop?.();
    this.placeholderTouch?.remove();
    this.placeholderTouch = undefined;
    this.placeholders.detach();
    this.dragging?.removeClass('arrange-dragging').show();
    this.dragging = undefined;
    this.element.removeClass('has-arrange-placeholder');
  }
}
