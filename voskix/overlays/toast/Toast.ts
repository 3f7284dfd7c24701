import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { math } from '../../core/numbers';
import type { Given } from '../../core/settings';
import { Locale } from '../../locale/Locale';
import type { RenderLoopItem } from '../../page/renderLoop';
import { listenFirst } from '../listenFirst';
import * as dragging from './dragging';
import { containerOf, toastElement } from './markup';
import './Toast.css';

export const TOAST_POSITIONS = ['top right', 'top left', 'bottom right', 'bottom left'] as const;

export interface ToastSettings {
  title: string;
  message: string;
  position: (typeof TOAST_POSITIONS)[number];
  /** The toast is not seen: it exists for a moment, to be read out. */
  audibleOnly: boolean;
  progressBar: boolean;
  /** The toast's life in milliseconds. */
  timeout: number;
  /** The message may hold links, line breaks and paragraphs. */
  allowLink: boolean;
  draggable: boolean;
  /** Keeps the place that the container was dragged to in local storage. */
  savePosition: boolean;
  /** Names a container of its own, and the key of its stored place. */
  uniqueId?: string;
  attributes?: AutomationAttributes;
}
export const TOAST_DEFAULTS: ToastSettings = {
  title: '(Title)',
  message: '(Content)',
  position: 'top right',
  audibleOnly: false,
  progressBar: true,
  timeout: 6000,
  allowLink: false,
  draggable: false,
  savePosition: false,
};

const AUDIBLE_MS = 100;
const CLOSING_FRAMES = 20;

interface Shown {
  readonly container: JQuery;
  /** The namespace of the toast's handlers. */
  readonly scope: string;
  readonly timer: RenderLoopItem;
}

/** Short messages in a corner of the page. Each call shows one more; the control ends with its last toast. */
@control('toast', TOAST_DEFAULTS, { refreshes: false, restarts: true })
export class Toast extends Control<ToastSettings> {
  uniqueId: string | undefined;
  /** The number of toasts in the container after the last `show`. */
  toastIndex: number | undefined;
  private readonly toasts = new Map<HTMLElement, Shown>();
  private shownCount = 0;

  createDraggable = dragging.createDraggable;
  savePosition = dragging.savePosition;
  restorePosition = dragging.restorePosition;
  canUseLocalStorage = dragging.canUseLocalStorage;
  isPosInViewport = dragging.isPosInViewport;

  override build(): void {
    this.show();
  }
  override updated(given?: Given<ToastSettings>): this {
    this.merge(given);
    this.show();
    return this;
  }

  show(): void {
    const { settings } = this;
    if (settings.audibleOnly) settings.timeout = AUDIBLE_MS;
    this.uniqueId = settings.uniqueId ? this.generateUniqueId('usersettings-position') : '';
    const container = containerOf(this.uniqueId, settings);
    const toast = toastElement(settings).appendTo(container);
    this.toastIndex = container.children('.toast').length;
    this.mark(toast);
    this.mark(toast.children('.btn-close'), 'btn-close');

    const duration = math.convertDelayToFPS(settings.timeout);
    const [bar] = toast.children('.toast-progress');
    const timer = this.inLoop({
      duration,
      updateCallback: ({ elapsedTime }) => {
        const share = ((duration - elapsedTime) / duration) * 100;
        bar?.style.setProperty('width', `${Locale.isRTL() ? 100 - share : share}%`);
      },
      timeoutCallback: () => this.remove(toast),
    });
    const shown = { container, timer, scope: `.toast-${++this.shownCount}` };
    for (const each of toast) this.toasts.set(each, shown);
    this.bind(toast, shown);
    this.createDraggable(toast, container);
  }

  generateUniqueId(suffix: string): string {
    return `toast-${this.settings.uniqueId ?? ''}-${suffix}`.replaceAll('--', '-').replace(/-$/, '');
  }
  /** Ends the handlers and the timer of one toast. */
  unbind([toast]: JQuery, _index?: number): void {
    const shown = toast && this.toasts.get(toast);
    shown?.timer.destroy(true);
    if (shown) this.off(shown.scope);
  }
  /** Closes one toast. */
  remove(toast: JQuery, _index?: number): void {
    this.unbind(toast);
    const finish = (): void => {
      this.drop(toast);
      if (!this.toasts.size) this.destroy();
    };
    if (toast.hasClass('audible')) finish();
    else {
      toast.children('[aria-live]').attr({ 'aria-live': '', 'aria-relevant': '' });
      toast.addClass('effect-scale-hide');
      this.inLoop({ duration: CLOSING_FRAMES, timeoutCallback: finish });
    }
  }
  override teardown(): this {
    super.teardown();
    for (const toast of this.toasts.keys()) this.drop($(toast));
    this.toastIndex = this.uniqueId = undefined;
    return this;
  }

  private bind(toast: JQuery, { scope, timer }: Shown): void {
    const scoped = (events: string) => events.replace(/\S+/g, `$&${scope}`);
    this.listen(toast, scoped('mousedown touchstart'), () => timer.pause());
    // The press may end anywhere, above all after a drag.
    this.listen(document, scoped('mouseup touchend touchcancel'), () => timer.resume());
    const close = toast.children('.btn-close');
    this.listen(close, scoped('click'), () => this.remove(toast));
    // The focus would go with the button, and whoever is typing would go on into nothing.
    this.listen(close, scoped('mousedown'), (event) => event.preventDefault());
    listenFirst(this, `keydown.${scope.slice(1)}`, (event) => {
      if (event.ctrlKey && event.key?.toLowerCase() === 'p') timer.pause();
      // Escape closes the oldest toast that is seen, and nothing below it.
      const [oldest] = [...this.toasts.keys()].filter(
        (each) => !each.matches('.audible, .effect-scale-hide'),
      );
      if (event.key !== 'Escape' || !toast.is(oldest ?? [])) return;
      event.stopImmediatePropagation();
      event.preventDefault();
      this.remove(toast);
    });
    // Either key of the two may be released first.
    this.listen(document, scoped('keyup'), (event) => {
      if (/^(?:p|control)$/i.test(event.key ?? '')) timer.resume();
    });
  }
  /** Takes a toast out of the page, and with the last one its container. */
  private drop(toast: JQuery): void {
    for (const each of toast) {
      const container = this.toasts.get(each)?.container;
      this.toasts.delete(each);
      $(each).remove();
      if (!container?.children('.toast').length) container?.remove();
    }
  }
}
