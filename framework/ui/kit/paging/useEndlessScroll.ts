import { type RefCallback, useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { useStore } from '../follow';
import type { Direction, PagedWindow } from './PagedWindow';

/** The next page is asked for this far before the end, so that it is there when the finger is. */
const AHEAD_PX = 120;

/** Moves a window of pages as its list is scrolled. */
class EndlessScroll<T, K> {
  readonly #list: HTMLElement;
  readonly #pages: PagedWindow<T, K>;
  #lastTop = 0;
  /** A scroll that came while a page was read, and is answered after it. */
  #missed: Direction | undefined;
  /** The first row in view before the rows changed. */
  #anchor: { readonly row: Element; readonly offset: number } | undefined;

  constructor(list: HTMLElement, pages: PagedWindow<T, K>) {
    this.#list = list;
    this.#pages = pages;
  }

  start(): () => void {
    // Only some browsers hold the rows in place by themselves, and none does at the very top.
    this.#list.style.overflowAnchor = 'none';
    this.#list.addEventListener('scroll', this.#onScroll, { passive: true });
    const unsubscribe = this.#pages.subscribe(this.#markPlace);
    return () => {
      this.#list.removeEventListener('scroll', this.#onScroll);
      unsubscribe();
    };
  }

  /** Keeps the scroll position; to be called when the rows have been drawn anew. */
  afterDrawing(): void {
    const [list, pages, anchor] = [this.#list, this.#pages, this.#anchor];
    const moved = anchor?.row.isConnected ? this.#offsetOf(anchor.row) - anchor.offset : 0;
    if (moved) list.scrollTop += moved;
    if (moved || !anchor?.row.isConnected) this.#lastTop = list.scrollTop; // that was no scroll of the user
    this.#anchor = undefined;
    if (pages.isLoading) return;
    const missed = this.#missed;
    this.#missed = undefined;
    if (pages.error) return;
    const cannotScroll = list.clientHeight > 0 && list.scrollHeight <= list.clientHeight;
    if (cannotScroll) void pages.loadNext({ keepsAll: true });
    else if (missed) this.#loadNear(missed);
  }

  readonly #onScroll = (): void => {
    const top = this.#list.scrollTop;
    if (top === this.#lastTop) return;
    const direction = top > this.#lastTop ? 'next' : 'previous';
    this.#lastTop = top;
    if (this.#pages.isLoading) this.#missed = direction;
    else this.#loadNear(direction);
  };

  #loadNear(direction: Direction): void {
    const { scrollTop, scrollHeight, clientHeight } = this.#list;
    if (direction === 'previous' && scrollTop <= AHEAD_PX) void this.#pages.loadPrevious();
    if (direction === 'next' && scrollHeight - scrollTop - clientHeight <= AHEAD_PX)
      void this.#pages.loadNext();
  }

  readonly #markPlace = (): void => {
    const { top } = this.#list.getBoundingClientRect();
    const rows = [...this.#list.querySelectorAll('[data-row]')];
    const row = rows.find((each) => each.getBoundingClientRect().bottom > top);
    this.#anchor = row && { row, offset: this.#offsetOf(row) };
  };

  #offsetOf(row: Element): number {
    return row.getBoundingClientRect().top - this.#list.getBoundingClientRect().top;
  }
}

/**
 * Reads pages as a list is scrolled to either end, and keeps the same rows in view while pages come and go. Gives the
 * `ref` for the element that scrolls, whose height must be limited. Each row carries `data-row` and a lasting `key`.
 */
export function useEndlessScroll<T, K>(pages: PagedWindow<T, K>): RefCallback<HTMLElement> {
  const [list, setList] = useState<HTMLElement | null>(null);
  const scroll = useMemo(() => list && new EndlessScroll(list, pages), [list, pages]);
  const version = useStore(pages, (same) => same.version);
  useEffect(() => scroll?.start(), [scroll]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each version of the window is a new drawing
  useLayoutEffect(() => scroll?.afterDrawing(), [scroll, version]);
  return setList;
}
