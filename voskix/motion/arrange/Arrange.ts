import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { Environment } from '../../core/Environment';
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
  /** The indexes count only what can be arranged. */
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

/** What the listeners get: the item, from where, over what, to where. */
export interface ArrangeStatus {
  start?: JQuery;
  startIndex?: number;
  over?: JQuery;
  overIndex?: number;
  end?: JQuery;
  endIndex?: number;
}

const EXCLUDED = '[data-arrange-exclude="true"]';
const FIELDS = 'input, textarea, select, [contenteditable]';
const TAB_STOPS = 'a[href], button, [tabindex]';

/** Lets the user put the items of a list into another order, by dragging them or with Alt and an arrow key. */
@control('arrange', ARRANGE_DEFAULTS)
export class Arrange extends Control<ArrangeSettings> {
  handle?: string;
  placeholders = $();
  dragging?: JQuery;
  private status: ArrangeStatus = {};
  private copy?: JQuery;
  private stop?: () => void;

  /** With those of connected lists. */
  get items(): JQuery {
    const { itemsSelector } = this.settings;
    return (itemsSelector ? this.lists.find(itemsSelector) : this.lists.children()).not(EXCLUDED);
  }
  private get lists(): JQuery {
    return this.element.add($(this.element.attr('data-arrange-connectWith') ?? ''));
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

  override build(): void {
    const { placeholder, placeholderCssClass, itemsSelector, handle } = this.settings;
    this.status = {};
    this.handle = handle ?? this.element.attr('data-arrange-handle');
    const kind = itemsSelector
      ? (this.items[0]?.localName ?? 'div')
      : this.element.is('ul, ol')
        ? 'li'
        : 'div';
    this.placeholders = $(placeholder ?? `<${kind}>`).addClass(placeholderCssClass);
    const grips = this.handle ? this.items.find(this.handle) : this.items;
    grips.addClass('draggable');
    // The keys need the focus in the item: on a part of it, else on the item itself.
    const items = this.items.attr('aria-keyshortcuts', 'Alt+ArrowUp Alt+ArrowDown');
    const stops = items.not(TAB_STOPS).not(items.has(TAB_STOPS)).attr('tabindex', 0);
    this.undo(() => {
      grips.removeClass('draggable');
      items.removeAttr('aria-keyshortcuts');
      stops.removeAttr('tabindex');
      this.drop();
    });
  }
  override handleEvents(): void {
    for (const list of this.lists) {
      this.listen(list, 'keydown', (event) => {
        const { rtl } = Environment;
        const ways = { ArrowUp: false, ArrowDown: true, ArrowLeft: rtl, ArrowRight: !rtl };
        const isLater = ways[event.key as keyof typeof ways];
        const target = event.target as HTMLElement;
        if (!event.altKey || isLater === undefined || target.matches(FIELDS)) return;
        event.preventDefault();
        this.step(this.itemOf(target), isLater);
      });
      this.listen(list, 'pointerdown', (event) => {
        const item = this.itemOf(event.target as HTMLElement);
        const [element] = item;
        if (event.button !== 0 || !element || this.dragging) return;
        const isIn = (selector: string): boolean =>
          $(event.target as HTMLElement).closest(selector, element).length > 0;
        if (isIn(FIELDS) || (this.handle && !isIn(this.handle))) return;
        this.stop = followPointer(event.originalEvent as PointerEvent, {
          start: () => this.take(item),
          move: (x, y, { clientX, clientY }) => {
            this.copy?.css('translate', `${x}px ${y}px`);
            this.moveOver(clientX, clientY);
          },
          end: () => this.finish(),
        });
      });
    }
  }

  /** The position in its list; with visual items, among those that can be arranged. */
  getVisualIndex(item: JQuery): number {
    const { isVisualItems } = this.settings;
    const others = item
      .parent()
      .children()
      .not(this.copy ?? []);
    const counted = isVisualItems ? others.not(EXCLUDED) : others;
    return counted.not(item.is(this.placeholders) ? (this.dragging ?? []) : this.placeholders).index(item);
  }

  private mayMove(item: JQuery): boolean {
    Object.assign(this.status, { start: item, startIndex: this.getVisualIndex(item) });
    return String(this.ask('beforearrange', this.status)).toLowerCase() !== 'false';
  }
  private tellMoved(item: JQuery): void {
    Object.assign(this.status, { end: item, endIndex: this.getVisualIndex(item) });
    this.ask('arrangeupdate', this.status);
  }

  /** One place on in its list, or back. */
  private step(item: JQuery, isLater: boolean): void {
    const neighbour = item[isLater ? 'nextAll' : 'prevAll']().filter(this.items).first();
    if (!neighbour.length || this.dragging || !this.mayMove(item)) return;
    const focused = document.activeElement as HTMLElement | null;
    neighbour[isLater ? 'after' : 'before'](item);
    focused?.focus(); // which moving it has taken away
    this.tellMoved(item);
  }

  private take(item: JQuery): boolean {
    if (!this.mayMove(item)) return false;
    this.copy = copyOver(item, item.parent()).addClass('arrange-copy');
    if (String(this.settings.useItemDimensions) === 'true')
      this.placeholders.css({ width: item.outerWidth() ?? '', height: item.outerHeight() ?? '' });
    this.dragging = item.addClass('arrange-dragging');
    item.after(this.placeholders).hide();
    this.element.addClass('has-arrange-placeholder');
    return true;
  }

  /** The placeholder goes before or after the item under the pointer, by the half that it is on. */
  private moveOver(x: number, y: number): void {
    const [over] = this.itemOf(document.elementFromPoint(x, y));
    const [placeholder] = this.placeholders;
    if (!over || !placeholder) return;
    const box = over.getBoundingClientRect();
    const gap = placeholder.getBoundingClientRect();
    const isInRow = gap.top < box.bottom && gap.bottom > box.top;
    const isLater = isInRow ? x > box.left + box.width / 2 !== Environment.rtl : y > box.top + box.height / 2;
    const before = this.getVisualIndex(this.placeholders);
    const parent = placeholder.parentElement;
    over[isLater ? 'after' : 'before'](placeholder);
    const overIndex = this.getVisualIndex(this.placeholders);
    if (overIndex === before && parent === placeholder.parentElement) return;
    Object.assign(this.status, { over: $(over), overIndex });
    this.ask('draggingarrange', this.status);
  }

  private finish(): void {
    const item = this.dragging;
    if (!item) return;
    const from = item.parent();
    this.placeholders.after(item);
    this.drop();
    if (this.getVisualIndex(item) !== this.status.startIndex || !item.parent().is(from)) this.tellMoved(item);
  }
  /** Takes back all that shows a drag. */
  private drop(): void {
    this.stop?.();
    this.copy?.remove();
    this.copy = undefined;
    this.placeholders.detach();
    this.dragging?.removeClass('arrange-dragging').show();
    this.dragging = undefined;
    this.element.removeClass('has-arrange-placeholder');
  }
}
