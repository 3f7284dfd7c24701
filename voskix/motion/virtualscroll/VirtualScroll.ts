import { Control, control } from '../../core/Control';
import { asText } from '../../core/escape';
import type { Given } from '../../core/settings';
import { type DrawnRows, drawRows } from './drawRows';
import './VirtualScroll.css';

/** Any list with a length that can be sliced. */
export interface Rows {
  readonly length: number;
  slice(start: number, end: number): ArrayLike<unknown>;
}
export interface VirtualScrollSettings {
  /** The height of the scrolling box, in pixels. */
  height: number;
  /** The height of every row, in pixels. */
  itemHeight: number;
  /** Rows drawn beyond the visible ones, on either side. */
  bufferSize: number;
  data: Rows | null;
  scrollTop: number;
  itemCount: number;
  /** The markup of a row, and its position among those drawn. Data in it must be escaped. */
  itemTemplate: ((item: never, position: number) => string) | null;
  /** The index of the first row. Accepted but ignored: the scroll position decides which row is first. */
  startIndex: number;
}
export const VIRTUALSCROLL_DEFAULTS: VirtualScrollSettings = {
  height: 300,
  itemHeight: 50,
  bufferSize: 20,
  data: [],
  scrollTop: 0,
  itemCount: 0,
  itemTemplate: null,
  startIndex: 0,
};

const DEFAULT_TEMPLATE = `<div class="jov-virtual-scroll-item">\${productName}</div>`;
const DEFAULT_BUFFER = 20;

/** A long list of which the page holds only the rows in view and some beyond. */
@control('virtualscroll', VIRTUALSCROLL_DEFAULTS, { key: 'virtual-scroll', restarts: true })
export class VirtualScroll extends Control<VirtualScrollSettings> {
  container?: HTMLElement;
  itemContainer?: HTMLElement;
  /** Whether the rows are those of a data grid. */
  isTable = false;
  lastStart = -1;
  lastEnd = -1;
  /** The pending request for an animation frame. */
  timeout = 0;
  private viewport?: HTMLElement;
  private drawn?: DrawnRows;

  /** Asks for a drawing in the next frame, so that a burst of scroll events ends in one. */
  readonly scrollHandler = (): void => {
    cancelAnimationFrame(this.timeout);
    this.timeout = requestAnimationFrame(() => {
      this.scrollTop = this.container?.scrollTop ?? 0;
    });
  };

  override build(): void {
    const find = (selector: string): HTMLElement | undefined => this.element.find(selector)[0];
    const isRebuilt = Boolean(this.container);
    this.container = find('.jov-virtual-scroll');
    this.viewport = find('.jov-virtual-scroll-viewport');
    this.itemContainer = find('.contents');
    this.isTable = Boolean(find('.jov-data-grid-container'));
    this.settings.itemCount = this.data?.length ?? 0;
    this.forgetWindow();
    this.applyHeight();
    // The box and the rows must agree on the position, or the box shows a part of the list that is not drawn.
    if (this.container && (isRebuilt || this.scrollTop)) {
      this.settings.scrollTop = Math.min(this.scrollTop, Math.max(0, this.viewPortHeight - this.height));
      this.container.scrollTop = this.scrollTop;
    }
    this.renderItems(isRebuilt);
  }
  override handleEvents(): void {
    if (this.container) this.listen(this.container, 'scroll', this.scrollHandler);
    this.undo(() => cancelAnimationFrame(this.timeout));
  }
  /** Draws the list anew where it stands. Given settings return its position to the default, like all others. */
  override updated(given?: Given<VirtualScrollSettings>): this {
    this.settings.scrollTop = this.container?.scrollTop ?? 0;
    return super.updated(given);
  }
  unbind(): this {
    return this.teardown();
  }

  get data(): Rows | null {
    return this.settings.data;
  }
  /** Shows another list, from its beginning. */
  set data(data: Rows | null) {
    this.settings.data = data;
    if (!data) return;
    this.settings.itemCount = data.length;
    this.settings.scrollTop = 0;
    this.forgetWindow();
    this.applyHeight();
    if (this.container) this.container.scrollTop = 0;
    this.renderItems(true);
  }
  get scrollTop(): number {
    return this.settings.scrollTop;
  }
  set scrollTop(top: number) {
    if (this.container && this.container.scrollTop !== top) {
      this.container.scrollTop = top; // which renders by its event
      return;
    }
    this.settings.scrollTop = top;
    this.renderItems(false);
  }
  scrollTo(index: number): void {
    this.scrollTop = index * this.itemHeight;
  }

  get height(): number {
    return this.data?.length ? this.settings.height : 0;
  }
  set height(height: number) {
    this.settings.height = height;
  }
  get itemHeight(): number {
    return this.settings.itemHeight;
  }
  set itemHeight(height: number) {
    this.settings.itemHeight = height;
  }
  get bufferSize(): number {
    return this.settings.bufferSize || DEFAULT_BUFFER;
  }
  set bufferSize(size: number) {
    this.settings.bufferSize = size;
  }
  get itemCount(): number {
    return this.settings.itemCount;
  }
  set itemCount(count: number) {
    this.settings.itemCount = count;
  }
  get startIndex(): number {
    return Math.max(0, Math.floor(this.scrollTop / this.itemHeight) - this.bufferSize);
  }
  get offsetY(): number {
    return this.startIndex * this.itemHeight;
  }
  get viewPortHeight(): number {
    return this.itemCount * this.itemHeight;
  }
  visibleItemCount(): number {
    const count = Math.ceil(this.height / this.itemHeight) + 2 * this.bufferSize;
    return Math.min(this.itemCount - this.startIndex, count);
  }

  applyHeight(): void {
    const { container, viewport } = this;
    if (container) container.style.height = `${this.settings.height}px`;
    if (viewport) viewport.style.height = `${this.viewPortHeight}px`;
    this.shift();
    if (container && this.isTable) container.style.overflow = 'inherit';
  }
  private shift(): void {
    if (this.itemContainer) this.itemContainer.style.transform = `translateY(${this.offsetY}px)`;
  }
  private forgetWindow(): void {
    this.lastStart = this.lastEnd = -1;
    this.drawn = undefined;
  }

  /** Draws the rows of the window. Rows that stay in it, with the same markup, keep their elements. */
  renderItems(force: boolean): void {
    const { data, itemContainer } = this;
    if (!data || !itemContainer || (!data.length && !force)) return;
    const start = this.startIndex;
    const end = start + this.visibleItemCount();
    if (start === this.lastStart && end === this.lastEnd) return;
    this.lastStart = start;
    this.lastEnd = end;
    const rows = Array.from(data.slice(start, end), (item, position) => this.itemTemplate(item, position));
    this.shift();
    this.drawn = drawRows(itemContainer, start, rows, this.drawn);
    this.raise('afterrendered', this);
  }
  itemTemplate(item: unknown, position = 0): string {
    return (
      this.settings.itemTemplate?.(item as never, position) ?? this.injectTemplate(DEFAULT_TEMPLATE, item)
    );
  }
  /** Fills each "${field}" with the item's field, as text. */
  injectTemplate(text: string, item: unknown): string {
    const fields = item as Readonly<Record<string, unknown>>;
    return text.replace(/\$\{(.+?)\}/g, (_, name: string) => asText(fields[name]));
  }
}
