import { ScreenModel } from '../follow';

/** Where the pages of a long list come from. An empty page is the end of the list. */
export interface PageSource<T, K> {
  readonly pagesHeld: number;
  /** Pages count from 1; `after` is the key of the last row of the page before. */
  read(page: number, after: K | undefined): Promise<readonly T[]>;
  keyOf(row: T): K;
}
export type Direction = 'next' | 'previous';

/**
 * The few pages of a long list that are held at a time.
 *
 *   dropped pages │ first … last held │ pages not read, or dropped
 *       ◄── loadPrevious          loadNext ──►
 *
 * A dropped page is read again with the very request that brought it. One read runs at a time. Each operation
 * resolves with whether its answer was taken: not when it failed, and not when another search began meanwhile.
 */
export class PagedWindow<T, K = unknown> extends ScreenModel {
  #source: PageSource<T, K> | undefined;
  #pages: (readonly T[])[] = [];
  #firstPage = 1;
  /** The `after` of each page that can be asked for, by its number. */
  #afters = new Map<number, K>();
  #running: { readonly direction: Direction } | undefined;
  #failure: { readonly direction: Direction; readonly error: Error } | undefined;
  #rows: readonly T[] = [];
  #hasNext = false;

  /** Makes a window over the pages of `source`. Without one it stays empty until `restart`. */
  constructor(source?: PageSource<T, K>) {
    super();
    this.#source = source;
  }

  get rows(): readonly T[] {
    return this.#rows;
  }
  get isLoading(): boolean {
    return this.#running !== undefined;
  }
  /** The end of the list at which rows are being read. */
  get loadingDirection(): Direction | undefined {
    return this.#running?.direction;
  }
  get error(): Error | undefined {
    return this.#failure?.error;
  }
  get hasPrevious(): boolean {
    return this.#firstPage > 1;
  }
  /** The number of the first page that is held. */
  get firstPage(): number {
    return this.#firstPage;
  }

  override start(): () => void {
    void this.restart(this.#source);
    return () => {
      this.#running = undefined;
    };
  }

  /** Forgets all rows and reads the first page of that source. No source leaves the window empty. */
  restart(source: PageSource<T, K> | undefined): Promise<boolean> {
    this.#source = source;
    this.#pages = [];
    this.#rows = [];
    this.#firstPage = 1;
    this.#afters = new Map();
    this.#running = undefined;
    this.#failure = undefined;
    this.#hasNext = source !== undefined;
    if (!source) this.changed();
    return this.loadNext();
  }

  /** `keepsAll` drops no page for it: for a list whose rows don't fill the view yet. */
  loadNext({ keepsAll = false } = {}): Promise<boolean> {
    if (!this.#hasNext) return Promise.resolve(false);
    const page = this.#firstPage + this.#pages.length;
    return this.#load('next', page, (rows, source) => {
      const last = rows.at(-1);
      this.#hasNext = last !== undefined;
      if (last === undefined) return;
      this.#afters.set(page + 1, source.keyOf(last));
      this.#pages.push(rows);
      if (keepsAll || this.#pages.length <= source.pagesHeld) return;
      this.#pages.shift();
      this.#firstPage++;
    });
  }

  loadPrevious(): Promise<boolean> {
    if (!this.hasPrevious) return Promise.resolve(false);
    return this.#load('previous', this.#firstPage - 1, (rows, source) => {
      this.#firstPage--;
      this.#pages.unshift(rows);
      if (this.#pages.length <= source.pagesHeld) return;
      this.#pages.pop();
      this.#hasNext = true;
    });
  }

  /** Asks again for the page whose read has failed. */
  retry(): Promise<boolean> {
    return this.#failure?.direction === 'previous' ? this.loadPrevious() : this.loadNext();
  }

  async #load(
    direction: Direction,
    page: number,
    take: (rows: readonly T[], source: PageSource<T, K>) => void,
  ): Promise<boolean> {
    const source = this.#source;
    if (!source || this.#running) return false;
    const read = { direction };
    this.#running = read;
    this.#failure = undefined;
    this.changed();
    try {
      const rows = await source.read(page, this.#afters.get(page));
      if (this.#running !== read) return false;
      take(rows, source);
      this.#rows = this.#pages.flat();
      return true;
    } catch (error) {
      if (this.#running === read)
        this.#failure = { direction, error: error instanceof Error ? error : new Error(String(error ?? '')) };
      return false;
    } finally {
      if (this.#running === read) {
        this.#running = undefined;
        this.changed();
      }
    }
  }
}
