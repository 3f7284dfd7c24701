/*
 * The shared instance at the end listens on the document as soon as this module is imported. The
 * start of a press registers a timer with the render loop, and its end or a movement destroys that
 * timer, so the event comes only if the wait runs out first. `updated` binds anew, since
 * `mouseEvents` can change which events are heard.
 */
import $ from 'jquery';
import { Environment } from '../core/Environment';
import { math } from '../core/numbers';
import { RenderLoopItem, renderLoop } from './renderLoop';

export const LONGPRESS_DEFAULTS = { delay: 400, mouseEvents: false };

/** Turns a press that is held still into the event "longpress" on the pressed element. */
export class LongPress {
  settings: typeof LONGPRESS_DEFAULTS;
  private timer: RenderLoopItem | undefined;

  constructor(settings: Partial<typeof LONGPRESS_DEFAULTS> = {}) {
    this.settings = { ...LONGPRESS_DEFAULTS, ...settings };
    this.handleEvents();
  }
  updated(settings: Partial<typeof LONGPRESS_DEFAULTS> = {}): this {
    this.settings = { ...this.settings, ...settings };
    return this.teardown().handleEvents();
  }
  handleEvents(): this {
    // Touch wins: the mouse is heard only where there is no touch and `mouseEvents` is set.
    const byTouch = Environment.features.touch || !this.settings.mouseEvents;
    const names = (text: string): string => text.replace(/\S+/g, '$&.longpress');
    $(document)
      .on(names(byTouch ? 'touchstart' : 'mousedown'), (event) => this.begin(event as JQuery.TriggeredEvent))
      .on(names(byTouch ? 'touchend touchcancel touchmove' : 'mouseup mouseout mousemove'), () =>
        this.cancel(),
      );
    return this;
  }
  teardown(): this {
    this.cancel();
    $(document).off('.longpress');
    return this;
  }

  private begin(event: JQuery.TriggeredEvent): void {
    // A second finger also sends 'touchstart', so the earlier wait ends before a new one begins.
    this.cancel();
    this.timer = new RenderLoopItem({
      id: 'longpress-timer',
      duration: math.convertDelayToFPS(this.settings.delay),
      timeoutCallback: () => $(event.target as HTMLElement).trigger('longpress', [event]),
    });
    renderLoop.register(this.timer);
  }
  private cancel(): void {
    this.timer?.destroy(true);
    this.timer = undefined;
  }
}
export const longPress = new LongPress();
