import { renderLoop } from '../../page/renderLoop';
import { callers, isTool, patch } from './patch';

interface Timer {
  readonly kind: string;
  readonly place: string;
  readonly delayMs: number;
  readonly dueMs: number;
  fire(): void;
  cancel(): void;
}
type Start = (run: (...args: unknown[]) => void, delayMs?: number, ...args: unknown[]) => number;

const KINDS = [
  ['setTimeout', 'clearTimeout'],
  ['setInterval', 'clearInterval'],
  ['requestAnimationFrame', 'cancelAnimationFrame'],
] as const;
/** Delays up to this one are those of fading and opening. Longer ones, such as a toast's life, are left to run. */
const SHORT_MS = 1000;
/** Timers that are not a control's own: the render loop's frame, and the end of a slide, which is the element's. */
const SHARED = /^(?:page\/renderLoop|core\/animation)\./;

const nextFrame = (): Promise<unknown> => new Promise((done) => requestAnimationFrame(done));

/** Keeps track of the timers that are started from its construction until `stop`. */
export class Timers {
  private readonly pending = new Map<string, Timer>();
  private readonly earlierItems = [...renderLoop.items];
  private readonly restores = KINDS.flatMap(([start, cancel]) => this.track(start, cancel));

  /** Brings transitions and short timers to their end without waiting for them. */
  async settle(): Promise<void> {
    for (let round = 0; round < 12; round++) {
      await nextFrame();
      for (const animation of document.getAnimations())
        if (animation.effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY) animation.finish();
      const items = this.loopItems().filter(({ duration }) => duration > 0 && duration <= SHORT_MS * 0.06);
      for (const item of items) item.elapsedTime = item.duration;
      const short = [...this.pending].filter(
        ([, each]) => each.kind === 'setTimeout' && each.delayMs <= SHORT_MS,
      );
      short.sort(([, one], [, other]) => one.dueMs - other.dueMs);
      for (const [key, timer] of short) if (this.pending.has(key)) timer.fire();
      if (!items.length && !short.length) return;
    }
  }

  /** Describes the timers that still wait. Timeouts without a delay do not count: promises of jQuery use them. */
  leaks(): string[] {
    const waiting = [...this.pending].filter(([, { place }]) => !SHARED.test(place));
    const items = this.loopItems().filter((item) => !(item.doRemoveOnNextTick && item.noTimeout));
    return [
      ...waiting
        .filter(([, { kind, delayMs }]) => kind !== 'setTimeout' || delayMs > 0)
        .map(([, { kind, place }]) => `${kind} from ${place}`),
      ...items.map(({ id, duration }) => `render-loop item "${id}" of ${duration} frames`),
    ];
  }

  /** Ends the tracking, and all that is left, so that it cannot disturb the next example. */
  stop(): void {
    for (const restore of this.restores) restore();
    for (const timer of this.pending.values()) if (!SHARED.test(timer.place)) timer.cancel();
    for (const item of this.loopItems()) item.destroy(true);
  }

  private loopItems() {
    return renderLoop.items.filter((item) => !this.earlierItems.includes(item));
  }

  private track(start: (typeof KINDS)[number][0], cancel: (typeof KINDS)[number][1]): (() => void)[] {
    // Timeouts and intervals share their numbers, and either function cancels both.
    const keyOf = (id: number): string => `${start === 'requestAnimationFrame'}${id}`;
    const clear = (window[cancel] as (id: number) => void).bind(window);
    const forget = (id: number): void => {
      this.pending.delete(keyOf(id));
      clear(id);
    };
    const starter =
      (original: Start): Start =>
      (run, delayMs = 0, ...args) => {
        const places = callers();
        if (isTool(places[0])) return original.call(window, run, delayMs, ...args);
        const fire = (...given: unknown[]): void => {
          if (start !== 'setInterval') forget(id);
          run(...given);
        };
        const id = original.call(window, fire, delayMs, ...args);
        this.pending.set(keyOf(id), {
          kind: start,
          place: places.find((place) => !/^(?:core\/Control|deps\/)/.test(place)) ?? places[0] ?? '',
          delayMs,
          dueMs: performance.now() + delayMs,
          fire: () => fire(...args),
          cancel: () => clear(id),
        });
        return id;
      };
    return [
      patch(window, start, (original) => starter(original as Start)),
      patch(window, cancel, () => forget),
    ];
  }
}
