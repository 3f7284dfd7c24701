import $ from 'jquery';

/** Times of a frame, in milliseconds; `delta` in seconds. */
export interface FrameTimes {
  readonly last: number;
  readonly delta: number;
  readonly now: number;
}
type Update = (item: RenderLoopItem, times: FrameTimes) => void;
type Timeout = () => void;

export interface RenderLoopItemSettings {
  id?: string;
  /** The item's life in frames. None, 0 or -1 is endless, which needs an id. */
  duration?: number;
  /** Frames to hold back the first update. */
  updateDuration?: number;
  updateCallback?: Update;
  timeoutCallback?: Timeout;
}

/** How long dialogs and popovers fade. */
export const FADE_FRAMES = 10;

/** A timer that counts frames. Its timeout runs on the frame after the last one. */
export class RenderLoopItem {
  readonly id: string;
  readonly duration: number;
  readonly updateDuration: number;
  readonly startTime = performance.now();
  updateCallback?: Update;
  timeoutCallback?: Timeout;
  paused = false;
  elapsedTime = 0;
  timeUntilNextUpdate?: number;
  doRemoveOnNextTick = false;
  noTimeout = false;

  constructor(settings: RenderLoopItemSettings) {
    this.id = settings.id ?? '';
    this.duration = settings.duration || -1;
    if (this.duration < 1 && !this.id)
      throw new Error('cannot build a RenderLoopItem with no duration and no namespace');
    this.updateDuration = settings.updateDuration ?? 1;
    this.setFuncs(settings);
  }
  setFuncs({ updateCallback, timeoutCallback }: RenderLoopItemSettings): void {
    if (typeof updateCallback !== 'function' && typeof timeoutCallback !== 'function')
      throw new Error('cannot register callback to RenderLoop because callback is not a function');
    if (updateCallback) this.updateCallback = updateCallback;
    if (timeoutCallback) this.timeoutCallback = timeoutCallback;
  }
  pause(): void {
    this.paused = true;
  }
  resume(): void {
    this.paused = false;
  }
  /** Ends the item on the next frame, with its timeout unless told otherwise. */
  destroy(noTimeout = false): void {
    this.doRemoveOnNextTick = true;
    this.noTimeout ||= noTimeout;
  }
  /** Counts a frame. */
  tick(times: FrameTimes): void {
    if (!this.paused) this.elapsedTime++;
    if (this.duration > -1 && this.elapsedTime >= this.duration) {
      this.destroy();
      return;
    }
    this.timeUntilNextUpdate ??= this.updateDuration > 1 ? this.updateDuration : 0;
    if (this.timeUntilNextUpdate > 0) this.timeUntilNextUpdate--;
    else this.updateCallback?.(this, times);
  }
}

/** Runs a callback whose failure must not stop the others; the page still hears of it. */
function guard(run: () => void): boolean {
  try {
    run();
    return true;
  } catch (error) {
    setTimeout(() => {
      throw error;
    });
    return false;
  }
}

const FRAME_MS = 1000 / 60;

export const RENDERLOOP_DEFAULTS = { noAutoStart: false };

/**
 * One clock for all timers of the page, driven by its animation frames. It sleeps while there is nothing to count,
 * and it counts at most 60 frames a second: on faster displays timers would end too early.
 */
export class RenderLoop {
  readonly settings: typeof RENDERLOOP_DEFAULTS;
  items: RenderLoopItem[] = [];
  doLoop = false;
  startTime = 0;
  private lastTick = 0;
  private nextTick = 0;
  private request: number | undefined;

  constructor(settings?: Partial<typeof RENDERLOOP_DEFAULTS>) {
    this.settings = { ...RENDERLOOP_DEFAULTS, ...settings };
    if (!this.settings.noAutoStart) this.start();
  }
  /** The element whose own handlers hear the loop's events. */
  get element(): JQuery {
    return $(document.body);
  }
  get queue(): readonly RenderLoopItem[] {
    return this.items;
  }
  get totalDuration(): number {
    return performance.now() - this.startTime;
  }

  start(): void {
    this.doLoop = true;
    this.startTime = this.lastTick = this.nextTick = performance.now();
    this.wake();
  }
  stop(): void {
    this.doLoop = false;
    if (this.request) cancelAnimationFrame(this.request);
    this.request = undefined;
  }

  register(item: RenderLoopItem): RenderLoopItem;
  register(update?: Update, timeout?: Timeout, duration?: number | string, id?: string): RenderLoopItem;
  register(
    first?: RenderLoopItem | Update,
    timeout?: Timeout,
    duration?: number | string,
    id?: string,
  ): RenderLoopItem {
    const item =
      first instanceof RenderLoopItem ? first : this.buildRenderLoopItem(first, timeout, duration, id);
    this.items.push(item);
    this.wake();
    return item;
  }
  /** Makes an item from the arguments of `register`. A text in place of the duration is the id, unless one follows. */
  buildRenderLoopItem(
    updateCallback?: Update,
    timeoutCallback?: Timeout,
    duration?: number | string,
    id?: string,
  ): RenderLoopItem {
    const name = id || (typeof duration === 'string' ? duration : '');
    const frames = typeof duration === 'string' && !id ? -1 : Number(duration ?? -1);
    return new RenderLoopItem({ updateCallback, timeoutCallback, duration: frames || -1, id: name });
  }

  unregister(first: Update | string | undefined, id?: string): RenderLoopItem | undefined {
    return this.remove(this.searchFor(first, id, 'remove an entry from the RenderLoop queue.'));
  }
  getFromQueue(first: Update | string | undefined, id?: string): RenderLoopItem | undefined {
    return this.find(typeof first === 'string' ? { id: first } : { updateCallback: first, id }).at(-1);
  }
  pause(first: Update | string | undefined, id?: string): RenderLoopItem | undefined {
    const item = this.find(this.searchFor(first, id, 'pause an entry in the RenderLoop queue.')).at(-1);
    item?.pause();
    return item;
  }
  resume(first: Update | string | undefined, id?: string): RenderLoopItem | undefined {
    const item = this.find(this.searchFor(first, id, 'resume an entry in the RenderLoop queue.')).at(-1);
    item?.resume();
    return item;
  }

  /** Takes out the items that match and runs their timeouts. */
  remove(target: RenderLoopItem | RenderLoopItemSettings): RenderLoopItem | undefined {
    const found = this.find(target);
    this.items = this.items.filter((item) => !found.includes(item));
    for (const item of found) {
      if (!item.noTimeout) guard(() => item.timeoutCallback?.());
      this.element.triggerHandler('remove.renderLoop', [item]);
    }
    return found.at(-1);
  }

  private searchFor(first: Update | string | undefined, id: string | undefined, purpose: string) {
    if (typeof first === 'string') return { id: first };
    if (typeof first !== 'function' && typeof id !== 'string')
      throw new Error(`must provide either a callback function or a namespace string to ${purpose}`);
    return { updateCallback: first, id };
  }
  private find(target: RenderLoopItem | RenderLoopItemSettings): RenderLoopItem[] {
    if (target instanceof RenderLoopItem) return this.items.filter((item) => item === target);
    const { updateCallback, id } = target;
    return this.items.filter((item) =>
      updateCallback ? item.updateCallback === updateCallback : !!id && item.id === id,
    );
  }

  private wake(): void {
    if (!this.doLoop || !this.items.length || this.request) return;
    this.lastTick = this.nextTick = performance.now();
    this.request = requestAnimationFrame(this.frame);
  }
  private readonly frame = (): void => {
    this.request = undefined;
    const now = performance.now();
    if (now >= this.nextTick - FRAME_MS / 4) {
      // A late frame does not make the next ones early.
      this.nextTick = Math.max(this.nextTick + FRAME_MS, now);
      this.tick({ last: this.lastTick, delta: (now - this.lastTick) / 1000, now });
      this.lastTick = now;
    }
    if (this.doLoop && this.items.length) this.request ??= requestAnimationFrame(this.frame);
  };
  private tick(times: FrameTimes): void {
    for (const item of [...this.items]) {
      if (!this.items.includes(item)) continue; // an earlier one has removed it
      if (item.doRemoveOnNextTick) this.remove(item);
      else if (!guard(() => item.tick(times))) item.destroy(true);
    }
  }
}

/** The loop of the page. */
export const renderLoop = new RenderLoop(globalThis.VoskConfig?.renderLoop);
